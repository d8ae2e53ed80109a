#pragma once

#include <filesystem>
#include <optional>

#include "Engine/Audio/AudioClip.h"
#include "Engine/Audio/VorbisFile.h"

namespace Ordovan::Engine {

/// A long piece, such as music, that is decoded a part at a time, shortly before it is heard.
///
///     source.Play(std::make_unique<AudioStream>(AssetFolder() / "music" / "March.ogg"));
class AudioStream {
public:
    /// From that second on. A file that can't be read is logged and has no parts.
    explicit AudioStream(const std::filesystem::path& file, double start = 0);

    /// The next part; none at the end.
    std::optional<AudioSamples> TryTake();
    /// All parts were taken.
    bool IsFinished() const { return !file_; }

private:
    std::optional<VorbisFile> file_;
};

}  // namespace Ordovan::Engine
