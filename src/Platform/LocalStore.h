#pragma once

#include <filesystem>
#include <string>

#include "Core/Profile/ProgressDocument.h"

namespace Ordovan::Platform {

/// The player's progress on this device. A crash at any moment loses at most the latest change: the profile is replaced
/// in one step, and the one before it is kept. What can't be read is moved aside, never deleted.
///
///     LocalStore store(PersistentFolder());
///     store.Progress.CompleteTraining();
///     store.Flush();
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
        WriteFailed
    };

    /// Reads what is there. It never fails: without a profile, the player can play all the same.
    explicit LocalStore(std::filesystem::path folder);

    Core::LocalProgress Progress;

    /// Writes what has changed. Whether everything is on the disk now; if not, it may be tried again.
    bool Flush();
    bool IsSaved() const { return savedRevision_ == Progress.Revision; }
    Trouble LastTrouble() const { return trouble_; }

private:
    void Load();
    void Write();
    /// Where the profile goes that is about to be replaced.
    std::filesystem::path KeepPlace(Core::DocumentState current) const;

    std::filesystem::path folder_;
    /// None while the disk has nothing of this.
    std::int64_t savedRevision_ = -1;
    Trouble trouble_ = Trouble::None;
};

}  // namespace Ordovan::Platform
