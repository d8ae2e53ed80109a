#pragma once

#include <cstdint>
#include <type_traits>

#include "Engine/Object.h"

namespace Ordovan::Engine {

class CloneMap;
class Node;
class Scene;

/// What a node does or shows. Made by `node.Add<Turret>(...)`: the constructor gets the node first and may build
/// children; it has run before Add returns. Only the calls that a type overrides cost anything.
///
///     class Turret : public Component {
///     public:
///         static constexpr int Order = 20;
///         using Component::Component;
///         void Update() override { GetNode().SetLocalRotation(Rotation({0, Angle, 0})); }
///         float Angle = 0;
///     };
class Component : public Object {
public:
    /// Place within each call of the frame: lower ones first, equal ones as they were added. A type hides it with its
    /// own number.
    static constexpr int Order = 0;

    explicit Component(Node& node) : node_(&node) {}

    Node& GetNode() const { return *node_; }
    Scene& GetScene() const;

    /// The component's own switch.
    bool IsEnabled() const { return enabled_; }
    void SetEnabled(bool enabled);
    /// Enabled on an active node: takes part in frames.
    bool IsRunning() const { return running_; }

    /// Removes only this component; see Node::Destroy.
    void Destroy();

    /// Called at once, whenever IsRunning changes.
    virtual void Enabled() {}
    virtual void Disabled() {}
    /// Called once, in the frame that it first runs in, before anything else of that frame.
    virtual void Start() {}
    virtual void Update() {}
    /// After the updates of all components.
    virtual void LateUpdate() {}
    /// After that, to draw with the immediate layer of the interface.
    virtual void DrawOverlay() {}
    /// Called at once when it is destroyed, enabled or not. The destructor follows at the end of the frame.
    virtual void Destroyed() {}

    /// Adds an equal component to `copy`. Parts of a model do it; what isn't a model's own stays behind, as here.
    /// References to other nodes are translated: `added.Muzzle = nodes.Of(Muzzle)`.
    virtual void CloneTo([[maybe_unused]] Node& copy, [[maybe_unused]] const CloneMap& nodes) const {}

private:
    friend class CallList;
    friend class Node;
    friend class Scene;

    void RefreshRunning();
    void AnnounceDestroyed();

    Node* node_;
    std::uint64_t sequence_ = 0;
    int order_ = 0;
    /// One bit for each FrameCall: overridden, and waiting in the scene's list.
    std::uint8_t calls_ = 0;
    std::uint8_t listed_ = 0;
    bool enabled_ = true;
    bool running_ = false;
    bool destroyed_ = false;
};

/// The calls that a scene makes in each frame.
enum class FrameCall : std::uint8_t { Start, Update, LateUpdate, DrawOverlay, Count };

/// Which of them a type overrides, as bits.
template <typename Type>
constexpr std::uint8_t OverriddenCalls() {
    // A method found in Component itself was not overridden. One that can't be named is private, so it was.
    const auto bit = [](bool inherited, FrameCall call) { return inherited ? 0 : 1 << static_cast<int>(call); };
    using Inherited = void (Component::*)();
    return static_cast<std::uint8_t>(
        bit(
            requires { requires std::is_same_v<decltype(&Type::Start), Inherited>; }, FrameCall::Start) |
        bit(
            requires { requires std::is_same_v<decltype(&Type::Update), Inherited>; }, FrameCall::Update) |
        bit(
            requires { requires std::is_same_v<decltype(&Type::LateUpdate), Inherited>; }, FrameCall::LateUpdate) |
        bit(
            requires { requires std::is_same_v<decltype(&Type::DrawOverlay), Inherited>; }, FrameCall::DrawOverlay));
}

}  // namespace Ordovan::Engine
