#include "Platform/LocalStore.h"

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/Log.h"
#include "Base/Text.h"

namespace Ordovan::Platform {

using namespace Core;

namespace {

constexpr const char* Current = "profile.json";
constexpr const char* Previous = "profile.prev.json";
constexpr const char* Temporary = "profile.json.tmp";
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

}  // namespace

LocalStore::LocalStore(std::filesystem::path folder) : folder_(std::move(folder)) {
    try {
        Load();
    } catch (const IoError& error) {
        Log::Warning("OV Profile", error.what());
        trouble_ = Trouble::ReadFailed;
    }
}

void LocalStore::Load() {
    auto found = Read(folder_ / Current);
    const bool isIntact = found && found->State == DocumentState::Intact;
    const bool isMissing = !found;
    if (!found || found->State == DocumentState::Damaged) {
        found = Read(folder_ / Previous);
    }
    if (found && found->State == DocumentState::Foreign) {
        trouble_ = Trouble::Foreign;
    } else if (found && found->State == DocumentState::Intact) {
        Progress = std::move(found->Progress);
        savedRevision_ = isIntact ? Progress.Revision : -1;
        trouble_ = isIntact ? Trouble::None : Trouble::Recovered;
    } else if (found || !isMissing) {
        trouble_ = Trouble::Lost;
    }
}

bool LocalStore::Flush() {
    if (IsSaved()) {
        return true;
    }
    // What could not be read may be sound: writing over it could lose everything.
    if (trouble_ == Trouble::Foreign || trouble_ == Trouble::ReadFailed) {
        return false;
    }
    try {
        Write();
        savedRevision_ = Progress.Revision;
        if (trouble_ == Trouble::WriteFailed) {
            trouble_ = Trouble::None;
        }
    } catch (const Error& error) {
        Log::Warning("OV Profile", error.what());
        trouble_ = trouble_ == Trouble::Foreign ? trouble_ : Trouble::WriteFailed;
    }
    return IsSaved();
}

void LocalStore::Write() {
    const std::string text = WriteProgress(Progress);
    const std::vector<std::uint8_t> bytes(text.begin(), text.end());
    const auto temporary = folder_ / Temporary;
    WriteFileDurably(temporary, bytes);
    if (ReadFile(temporary, MaxDocumentSize) != bytes) {
        throw IoError("The disk gives back another profile than was written.");
    }
    // Another version of the game may have been here since.
    const auto current = Read(folder_ / Current);
    if (current && current->State == DocumentState::Foreign) {
        trouble_ = Trouble::Foreign;
        throw IoError("Another version of the game has written the profile.");
    }
    ReplaceFile(temporary, folder_ / Current, KeepPlace(current ? current->State : DocumentState::Intact));
}

std::filesystem::path LocalStore::KeepPlace(DocumentState current) const {
    if (current == DocumentState::Intact) {
        return folder_ / Previous;
    }
    std::filesystem::path place = folder_ / "profile.corrupt.json";
    for (int i = 1; i < MaxDamagedFiles && std::filesystem::exists(place); ++i) {
        place = folder_ / ("profile.corrupt." + ToText(i) + ".json");
    }
    return place;
}

}  // namespace Ordovan::Platform
