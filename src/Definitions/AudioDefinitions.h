#pragma once

// Every sound of the game by the name that the code plays it under: how loud, how far, how often.
// Change the table in AudioDefinitions.cpp.

#include <cstdint>
#include <string_view>
#include <vector>

namespace Ordovan {

enum class AudioCueSection : std::int32_t { Cue, Weapon, Motor, Ambience, Music };

/// What a player can turn up and down on its own.
enum class AudioGroup : std::int32_t { Master, Music, Voice, Sfx, Ambient, Ui };

/// Who is heard when too many sounds play.
enum class AudioPriority : std::int32_t { Low, Normal, High };

struct AudioCueDefinition {
    std::string_view Id;
    AudioCueSection Section{};
    AudioGroup Group{};
    AudioPriority Priority{};
    /// Recordings to choose from.
    int SourceVariants = 1;
    float Volume = 1;
    float Pitch = 1;
    /// World units; 0 for the usual range.
    float Range = 0;
    /// Seconds before it may play again.
    float Cooldown = 0;
    /// The title of a piece of music.
    std::string_view Title{};
    /// The playlist: "PeaceTime" or "Combat".
    std::string_view Style{};
    /// Drowns the other effects.
    bool Heavy = false;
};

/// Throws ArgumentError when a value makes no sound.
void Validate(const AudioCueDefinition& cue);

namespace AudioDefinitions {

const AudioCueDefinition* TryGet(std::string_view id);
inline bool Contains(std::string_view id) {
    return TryGet(id) != nullptr;
}
/// By id.
const std::vector<AudioCueDefinition>& All();

}  // namespace AudioDefinitions

}  // namespace Ordovan
