#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <string>

#include "Definitions/AudioDefinitions.h"
#include "Definitions/Faction.h"
#include "Engine/Audio/AudioClip.h"

namespace Ordovan::Presentation {

/// The recordings of the cues. Each is read when it is first heard.
///
/// A file is named for its cue and the number of the recording, such as "Cannon_2.ogg". What only the Syndicate says
/// lies in a folder "syndicate".
///
///     if (Engine::AudioClip* clip = library.Find(cue, 2, Faction::Syndicate)) ...
class ClipLibrary {
public:
    /// All folders below are searched, too.
    explicit ClipLibrary(const std::filesystem::path& folder);

    /// `number` is below the cue's SourceVariants. Null when there is none.
    Engine::AudioClip* Find(const AudioCueDefinition& cue, int number, Faction speaker = Faction::Vanguard);

private:
    struct Recording {
        std::filesystem::path File;
        bool IsRead = false;
        /// Made when it is first asked for.
        std::unique_ptr<Engine::AudioClip> Clip{};
    };

    /// By name, with "syndicate/" before theirs.
    std::map<std::string, Recording, std::less<>> recordings_;
};

}  // namespace Ordovan::Presentation
