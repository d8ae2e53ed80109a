#include "Presentation/Sound/ClipLibrary.h"

#include <algorithm>
#include <vector>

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
    reader_ = std::jthread([this](const std::stop_token& stop) { ReadAll(stop); });
}

void ClipLibrary::ReadAll(const std::stop_token& stop) {
    std::vector<Recording*> all;
    for (auto& [name, recording] : recordings_) {
        all.push_back(&recording);
    }
    // Clicks are short, and wanted first.
    std::ranges::stable_sort(all, {}, [](const Recording* each) { return std::filesystem::file_size(each->File); });
    Faults faults("OV Audio");
    for (Recording* recording : all) {
        if (stop.stop_requested()) {
            return;
        }
        recording->IsRead = faults.Guard(recording->File.string(),
                                         [&] { recording->Samples = Engine::VorbisFile::ReadAll(recording->File); });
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
    if (found == recordings_.end() || !found->second.IsRead) {
        return nullptr;
    }
    Recording& recording = found->second;
    if (!recording.Clip) {
        recording.Clip = std::make_unique<Engine::AudioClip>(found->first, std::move(recording.Samples));
    }
    return recording.Clip.get();
}

}  // namespace Ordovan::Presentation
