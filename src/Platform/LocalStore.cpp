#include "Platform/LocalStore.h"

#include <utility>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Log.h"
#include "Base/Text.h"

namespace Ordovan::Platform {

using namespace Match;

namespace {

constexpr const char* Current = "profile.json";
constexpr const char* Previous = "profile.prev.json";
constexpr const char* Temporary = "profile.json.tmp";
constexpr const char* Lock = "profile.lock";
constexpr int MaxDamagedFiles = 5;

/// None when there is no such file.
std::optional<ProgressReading> Read(const std::filesystem::path& file) {
    const auto bytes = ReadFile(file, MaxDocumentSize + 1);
    if (!bytes) {
        return std::nullopt;
    }
    return bytes->size() > MaxDocumentSize
               ? ProgressReading{DocumentState::Foreign}
               : ReadProgress({reinterpret_cast<const char*>(bytes->data()), bytes->size()});
}

/// What the player has changed from `before` to `now`, and the rest as it is found.
LocalSettings Combine(LocalSettings found, const LocalSettings& before, const LocalSettings& now) {
    const auto take = [&](auto setting) {
        if (now.*setting != before.*setting) {
            found.*setting = now.*setting;
        }
    };
    take(&LocalSettings::Locale);
    take(&LocalSettings::MasterVolume);
    take(&LocalSettings::MusicVolume);
    take(&LocalSettings::VoiceVolume);
    take(&LocalSettings::SfxVolume);
    take(&LocalSettings::AmbientVolume);
    return found;
}

}  // namespace

LocalStore::LocalStore(std::filesystem::path folder) : folder_(std::move(folder)) {
    if (folder_.empty()) {
        trouble_ = Trouble::Unavailable;
    } else {
        Load();
        settings_ = progress_.Settings;
    }
}

void LocalStore::Load() {
    try {
        auto found = Read(folder_ / Current);
        const bool isIntact = found && found->State == DocumentState::Intact;
        const bool isMissing = !found;
        if (!found || found->State == DocumentState::Damaged) {
            found = Read(folder_ / Previous);
        }
        if (found && found->State == DocumentState::Foreign) {
            trouble_ = Trouble::Foreign;
        } else if (found && found->State == DocumentState::Intact) {
            savedRevision_ = isIntact ? found->Progress.Revision : -1;
            trouble_ = isIntact ? Trouble::None : Trouble::Recovered;
            Repeat(found->Progress);
        } else {
            trouble_ = found || !isMissing ? Trouble::Lost : Trouble::None;
        }
    } catch (const IoError& error) {
        if (trouble_ != Trouble::ReadFailed) {
            Log::Warning("OV Profile", error.what());
        }
        trouble_ = Trouble::ReadFailed;
    }
}

void LocalStore::Repeat(const LocalProgress& found) {
    progress_ = found;
    for (const Change& change : unsaved_) {
        change(progress_);
    }
}

void LocalStore::Note(Change change) {
    unsaved_.push_back(std::move(change));
    Flush();
}

void LocalStore::Keep(const LocalSettings& settings) {
    const auto change = [before = std::exchange(settings_, settings), settings](LocalProgress& progress) {
        return progress.Change(Combine(progress.Settings, before, settings));
    };
    if (change(progress_)) {
        Note(change);
    }
}

void LocalStore::CompleteTraining() {
    if (progress_.CompleteTraining()) {
        Note([](LocalProgress& progress) { progress.CompleteTraining(); });
    }
}

LocalAwardStatus LocalStore::Award(const LocalMatchResult& result, std::int64_t& xp) {
    const std::int64_t before = progress_.Revision;
    const LocalAwardStatus status = progress_.Apply(result, xp);
    if (progress_.Revision != before) {
        Note([result](LocalProgress& progress) {
            std::int64_t again = 0;
            progress.Apply(result, again);
        });
    }
    return status;
}

bool LocalStore::Flush() {
    if (trouble_ == Trouble::ReadFailed) {
        Load();
    }
    // What could not be read may be sound: writing over it could lose everything.
    if (IsSaved() || trouble_ == Trouble::Foreign || trouble_ == Trouble::ReadFailed ||
        trouble_ == Trouble::Unavailable) {
        return IsSaved();
    }
    try {
        const FileLock lock(folder_ / Lock);
        Write();
        savedRevision_ = progress_.Revision;
        if (trouble_ == Trouble::WriteFailed || !unsaved_.empty()) {
            trouble_ = Trouble::None;
        }
        unsaved_.clear();
    } catch (const Error& error) {
        if (trouble_ != Trouble::WriteFailed) {
            Log::Warning("OV Profile", error.what());
        }
        trouble_ = trouble_ == Trouble::Foreign ? trouble_ : Trouble::WriteFailed;
    }
    return IsSaved();
}

void LocalStore::Write() {
    const auto current = Read(folder_ / Current);
    if (current && current->State == DocumentState::Foreign) {
        trouble_ = Trouble::Foreign;
        throw IoError("Another version of the game has written the profile.");
    }
    if (current && current->State == DocumentState::Intact && current->Progress.Revision != savedRevision_) {
        Repeat(current->Progress);
        if (progress_ == current->Progress) {
            return;
        }
    }
    const std::string text = WriteProgress(progress_);
    const std::vector<std::uint8_t> bytes(text.begin(), text.end());
    const auto temporary = folder_ / Temporary;
    WriteFileDurably(temporary, bytes);
    if (ReadFile(temporary, MaxDocumentSize) != bytes) {
        throw IoError("The disk gives back another profile than was written.");
    }
    if (current && current->State != DocumentState::Intact) {
        ReplaceFile(temporary, folder_ / Current, AsidePlace());
        return;
    }
    const auto previous = Read(folder_ / Previous);
    if (previous && previous->State != DocumentState::Intact) {
        ReplaceFile(folder_ / Previous, AsidePlace());
    }
    ReplaceFile(temporary, folder_ / Current, folder_ / Previous);
}

std::filesystem::path LocalStore::AsidePlace() const {
    for (int i = 0; i < MaxDamagedFiles; ++i) {
        const std::string number = i == 0 ? "" : "." + ToText(i);
        const auto place = folder_ / ("profile.corrupt" + number + ".json");
        if (!std::filesystem::exists(place)) {
            return place;
        }
    }
    throw IoError("Too many damaged profiles lie in " + folder_.string());
}

}  // namespace Ordovan::Platform
