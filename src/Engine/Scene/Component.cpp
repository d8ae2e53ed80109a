#include "Engine/Scene/Component.h"

#include <algorithm>

#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

Scene& Component::GetScene() const {
    return node_->GetScene();
}

void Component::SetEnabled(bool enabled) {
    enabled_ = enabled;
    RefreshRunning();
}

void Component::RefreshRunning() {
    const bool running = enabled_ && node_->active_ && !destroyed_;
    if (running == running_) {
        return;
    }
    running_ = running;
    if (running) {
        GetScene().AddToLists(*this);
    }
    GetScene().Call(*this, running ? &Component::Enabled : &Component::Disabled);
}

void Component::AnnounceDestroyed() {
    if (!destroyed_) {
        destroyed_ = true;
        RefreshRunning();
        GetScene().Call(*this, &Component::Destroyed);
    }
}

void Component::Destroy() {
    if (destroyed_) {
        return;
    }
    AnnounceDestroyed();
    Expire();
    auto& siblings = node_->components_;
    const auto self = std::ranges::find(siblings, this, &std::unique_ptr<Component>::get);
    GetScene().Bury(std::move(*self));
    siblings.erase(self);
}

}  // namespace Ordovan::Engine
