#pragma once

#include <filesystem>
#include <future>
#include <thread>

#include "Engine/Audio/AudioClip.h"

namespace Ordovan::Engine {

/// Decodes an MP3 file beside the game. Ask once a frame; dropping the request ends the work.
///
///     Mp3Request request(AssetFolder() / "Music" / "Combat_1.mp3");
///     ...
///     if (request.IsFinished()) clip = std::make_unique<AudioClip>("Music.Combat.1", request.Take());
class Mp3Request {
public:
    explicit Mp3Request(std::filesystem::path file);

    /// Done or failed.
    bool IsFinished() const;
    /// Once. Throws IoError when the file can't be read as music.
    AudioSamples Take() { return result_.get(); }

private:
    std::future<AudioSamples> result_;
    std::jthread worker_;
};

}  // namespace Ordovan::Engine
