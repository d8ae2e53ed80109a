#pragma once

#include <optional>

#include "Bootstrap/Stage.h"
#include "Platform/LocalStore.h"
#include "Presentation/Sound/AudioManager.h"

namespace Ordovan::Bootstrap {

/// Brings the player's language, volumes and kind of window back at the start, and keeps them when they change.
class Preferences {
public:
    /// As the player left it.
    static Engine::WindowOptions WindowFrom(const Engine::StoredSettings& stored);

    Preferences(const Stage& stage, Presentation::AudioManager& audio, Platform::LocalStore& store);

    /// Something may have changed. Written once the player has let go of it for a moment.
    void Note(double now);
    /// Also writes what others have set, and tries again to save all this and the player's progress where that failed.
    void Update(double now);
    void Flush();
    /// False while they can't be written.
    bool AreKept() const { return areKept_; }

private:
    void KeepWindow(const Engine::Window& window);

    const Stage& stage_;
    Presentation::AudioManager& audio_;
    Platform::LocalStore& store_;
    std::optional<double> writeAt_;
    bool areKept_ = true;
    /// Until then, what could not be written waits, and what others have set.
    double retryAt_ = 0;
    Subscription pausing_;
};

}  // namespace Ordovan::Bootstrap
