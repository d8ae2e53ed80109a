#pragma once

#include <filesystem>
#include <functional>
#include <string>
#include <vector>

#include "Match/Progress/ProgressDocument.h"

namespace Ordovan::Platform {

/// The player's progress on this device. Every change is written at once, and a crash at any moment loses none that
/// was: the profile is replaced in one step, and the one before it is kept. What can't be read is moved aside, never
/// deleted. Several games may run at the same time: each adds its own changes to what the others have saved.
///
///     LocalStore store(PersistentFolder());
///     store.CompleteTraining();
///     if (!store.IsSaved()) Tell(store.LastTrouble());   // and Flush() now and then
class LocalStore {
public:
    enum class Trouble {
        None,
        /// The profile was damaged, and the copy before it was taken.
        Recovered,
        /// There was no sound copy either: the player starts anew.
        Lost,
        /// Another version of the game wrote it. Nothing is saved, so that nothing of it is lost.
        Foreign,
        ReadFailed,
        WriteFailed,
        /// There is no folder to keep anything in.
        Unavailable
    };
    friend constexpr Trouble LastOf(Trouble) { return Trouble::Unavailable; }

    /// Reads what is there. It never fails: without a profile, or even without a folder (an empty path), the player can
    /// play all the same.
    explicit LocalStore(std::filesystem::path folder);

    const Match::LocalProgress& Progress() const { return progress_; }

    void Keep(const Match::LocalSettings& settings);
    void CompleteTraining();
    /// `xp` is what was awarded; 0 unless the answer is Awarded.
    Match::LocalAwardStatus Award(const Match::LocalMatchResult& result, std::int64_t& xp);

    /// Writes what could not be written yet. Whether everything is on the disk now.
    bool Flush();
    bool IsSaved() const { return savedRevision_ == progress_.Revision; }
    /// What the player should know; None again once later changes were saved.
    Trouble LastTrouble() const { return trouble_; }

private:
    using Change = std::function<void(Match::LocalProgress&)>;

    void Load();
    void Note(Change change);
    void Repeat(const Match::LocalProgress& found);
    void Write();
    /// For a profile that can't be used: it is never overwritten.
    std::filesystem::path AsidePlace() const;

    std::filesystem::path folder_;
    Match::LocalProgress progress_;
    /// As this game has them: another one may have saved others.
    Match::LocalSettings settings_;
    /// In `progress_`, but not on the disk.
    std::vector<Change> unsaved_;
    /// None while the disk has nothing of this.
    std::int64_t savedRevision_ = -1;
    Trouble trouble_ = Trouble::None;
};

}  // namespace Ordovan::Platform
