#include "Presentation/Sound/ClipLibrary.h"

#include <utility>

#include "Base/Faults.h"
#include "Base/Log.h"
#include "Engine/Audio/VorbisFile.h"

namespace Ordovan::Presentation {

namespace {

constexpr std::string_view Syndicate = "syndicate";

std::string NameOf(const std::filesystem::path& file) {
    const bool isTheirs = file.parent_path().filename() == Syndicate;
    return (isTheirs ? std::string(Syndicate) + '/' : "") + file.stem().string();
}

}  // namespace

ClipLibrary::ClipLibrary(const std::filesystem::path& folder) {
    std::error_code failure;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder, failure)) {
        if (entry.path().extension() == ".ogg") {
            recordings_[NameOf(entry.path())].File = entry.path();
        }
    }
    if (recordings_.empty()) {
        Log::Warning("OV Audio", "There are no sounds in " + folder.string());
    }
}

Engine::AudioClip* ClipLibrary::Find(const AudioCueDefinition& cue, int number, Faction speaker) {
    const std::string name = std::string(cue.Id) + '_' + std::to_string(number);
    auto found = recordings_.end();
    if (speaker == Faction::Syndicate) {
        found = recordings_.find(std::string(Syndicate) + '/' + name);
    }
    if (found == recordings_.end()) {
        found = recordings_.find(name);
    }
    if (found == recordings_.end()) {
        return nullptr;
    }
    Recording& recording = found->second;
    if (!std::exchange(recording.IsRead, true)) {
        Faults("OV Audio").Guard(recording.File.string(), [&] {
            recording.Clip =
                std::make_unique<Engine::AudioClip>(found->first, Engine::VorbisFile::ReadAll(recording.File));
        });
    }
    return recording.Clip.get();
}

}  // namespace Ordovan::Presentation
