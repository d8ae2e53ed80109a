#pragma once

#include <filesystem>
#include <memory>

#include "Engine/Audio/AudioClip.h"

struct stb_vorbis;

namespace Ordovan::Engine {

/// Reads an Ogg Vorbis file, the one format of the game's sounds: loops end at the exact sample.
///
///     AudioClip click("UiClick", VorbisFile::ReadAll(file));
class VorbisFile {
public:
    /// Throws IoError when it can't be read as sound.
    explicit VorbisFile(const std::filesystem::path& path);

    /// Goes on at this second; past the end, nothing comes.
    void Seek(double seconds);
    /// What comes next, at most this long; no values at the end.
    AudioSamples Read(double seconds);

    static AudioSamples ReadAll(const std::filesystem::path& path);

private:
    struct Close {
        void operator()(stb_vorbis* decoder) const;
    };

    std::unique_ptr<stb_vorbis, Close> decoder_;
    int rate_ = 0;
    int channels_ = 0;
};

}  // namespace Ordovan::Engine
