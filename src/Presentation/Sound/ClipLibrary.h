#pragma once

#include <atomic>
#include <filesystem>
#include <map>
#include <memory>
#include <string>
#include <thread>

#include "Definitions/AudioDefinitions.h"
#include "Definitions/Faction.h"
#include "Engine/Audio/AudioClip.h"

namespace Ordovan::Presentation {

/// The recordings of the cues. They are read beside the game from the start; what isn't there yet stays silent.
///
/// A file is named for its cue and the number of the recording, such as "Cannon_2.ogg". What only the Syndicate says
/// lies in a folder "syndicate".
///
///     if (Engine::AudioClip* clip = library.Find(cue, 2, Faction::Syndicate)) ...
class ClipLibrary {
public:
    /// All folders below are searched, too.
    explicit ClipLibrary(const std::filesystem::path& folder);

    /// `number` is below the cue's SourceVariants. Null when it isn't read yet, or there is none.
    Engine::AudioClip* Find(const AudioCueDefinition& cue, int number, Faction speaker = Faction::Vanguard);
    /// For tests and tools, which don't wait for anything else.
    void WaitUntilRead() { reader_.join(); }

private:
    struct Recording {
        std::filesystem::path File;
        /// The reader's until IsRead.
        Engine::AudioSamples Samples{};
        std::atomic<bool> IsRead = false;
        /// Made when it is first asked for.
        std::unique_ptr<Engine::AudioClip> Clip{};
    };

    void ReadAll(const std::stop_token& stop);

    /// By name, with "syndicate/" before theirs. Nothing is added once the reader has begun.
    std::map<std::string, Recording, std::less<>> recordings_;
    std::jthread reader_;
};

}  // namespace Ordovan::Presentation
