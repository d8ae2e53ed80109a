/*
 * Runs one of the frame's calls on its components in order. Add only queues a component, and Run
 * merges the queue into members_ before it starts, so members_ doesn't grow while it is being
 * walked. The component's listed_ bit keeps it from being queued twice.
 */
#include "Engine/Scene/CallList.h"

#include <algorithm>
#include <array>
#include <tuple>

#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

namespace {

// Indexed by FrameCall, so the order must match its values.
constexpr std::array<void (Component::*)(), static_cast<std::size_t>(FrameCall::Count)> Methods{
    &Component::Start, &Component::Update, &Component::LateUpdate, &Component::DrawOverlay};

}  // namespace

void CallList::Add(Component& component) {
    if ((component.calls_ & Bit()) && !(component.listed_ & Bit())) {
        component.listed_ |= Bit();
        joining_.push_back(&component);
    }
}

void CallList::Join() {
    const auto earlier = [](const Component* a, const Component* b) {
        return std::tie(a->order_, a->sequence_) < std::tie(b->order_, b->sequence_);
    };
    const auto middle = static_cast<std::ptrdiff_t>(members_.size());
    std::sort(joining_.begin(), joining_.end(), earlier);
    members_.insert(members_.end(), joining_.begin(), joining_.end());
    // Both halves are sorted by now, which the merge relies on.
    std::inplace_merge(members_.begin(), members_.begin() + middle, members_.end(), earlier);
    joining_.clear();
}

void CallList::Run(Scene& scene) {
    if (!joining_.empty()) {
        Join();
    }
    bool anyLeft = false;
    for (Component*& member : members_) {
        if (member->running_ && (member->calls_ & Bit())) {
            if (call_ == FrameCall::Start) {
                // Cleared before the call, so that Start comes once; the next run then drops the
                // component.
                member->calls_ &= static_cast<std::uint8_t>(~Bit());
            }
            scene.Call(*member, Methods[static_cast<std::size_t>(call_)]);
        } else {
            member->listed_ &= static_cast<std::uint8_t>(~Bit());
            // Only emptied here, as erasing would upset the loop. With its bit cleared, the
            // component can be added again.
            member = nullptr;
            anyLeft = true;
        }
    }
    if (anyLeft) {
        std::erase(members_, nullptr);
    }
}

void CallList::DropDestroyed() {
    const auto destroyed = [](const Component* component) { return component->IsExpired(); };
    std::erase_if(members_, destroyed);
    std::erase_if(joining_, destroyed);
}

}  // namespace Ordovan::Engine
