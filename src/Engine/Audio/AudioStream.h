#pragma once

#include <condition_variable>
#include <deque>
#include <filesystem>
#include <mutex>
#include <optional>
#include <thread>

#include "Engine/Audio/AudioClip.h"

namespace Ordovan::Engine {

/// A long piece, such as music, that is decoded beside the game, a few seconds before it is heard.
///
///     source.Play(std::make_unique<AudioStream>(AssetFolder() / "music" / "March.ogg"));
class AudioStream {
public:
    explicit AudioStream(std::filesystem::path file);

    /// The next part; none while it isn't ready, and at the end.
    std::optional<AudioSamples> TryTake();
    /// All parts were taken. A file that can't be read is logged and has none.
    bool IsFinished() const;

private:
    void Decode(const std::stop_token& stop);
    /// Waits until there is room. False when nobody listens any more.
    bool Hand(AudioSamples part, const std::stop_token& stop);

    std::filesystem::path file_;
    mutable std::mutex mutex_;
    std::condition_variable_any taken_;
    std::deque<AudioSamples> parts_;
    bool decoded_ = false;
    /// The last one: it uses the others.
    std::jthread worker_;
};

}  // namespace Ordovan::Engine
