#pragma once

#include <array>
#include <memory>
#include <typeindex>
#include <utility>
#include <vector>

#include "Base/Event.h"
#include "Base/Faults.h"
#include "Engine/Scene/CallList.h"
#include "Engine/Scene/Clock.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Engine {

/// A tree of nodes and the frame that moves it. The application runs the steps of a frame with the interface and the
/// drawing between them; a test or a tool runs whole frames:
///
///     Scene scene;
///     scene.Root().AddChild("Tank").Add<Turret>();
///     scene.RunFrame(1.0 / 60);
class Scene {
public:
    Scene();
    ~Scene();
    Scene(const Scene&) = delete;
    Scene& operator=(const Scene&) = delete;

    Node& Root() { return *root_; }
    Clock& Time() { return time_; }

    // One frame, in this order. An error in a component is logged, and the others go on.
    void BeginFrame(double seconds);
    void Update();
    void LateUpdate();
    void DrawOverlay();
    /// Frees what was destroyed; never call it from a component.
    void EndFrame();
    void RunFrame(double seconds);

    /// The errors of components so far.
    std::int64_t FaultCount() const { return faults_.Count(); }

    /// The scene's only `Type`, such as its list of renderers: made when it is first asked for, and it outlives all
    /// components.
    template <typename Type>
    Type& Shared();

    /// What happens to the application; components subscribe.
    Event<bool> FocusChanged;
    Event<bool> PauseChanged;
    Event<> Quitting;

private:
    friend class CallList;
    friend class Component;
    friend class Node;

    void Run(FrameCall call);
    /// One call to a component; what it throws is logged here.
    void Call(Component& component, void (Component::*call)());
    void AddToLists(Component& component);
    void Bury(std::unique_ptr<Node> node) { deadNodes_.push_back(std::move(node)); }
    void Bury(std::unique_ptr<Component> component) { deadComponents_.push_back(std::move(component)); }

    Clock time_;
    Faults faults_{"OV Scene"};
    std::vector<std::pair<std::type_index, std::shared_ptr<void>>> shared_;
    std::array<CallList, static_cast<std::size_t>(FrameCall::Count)> lists_;
    std::uint64_t lastSequence_ = 0;
    std::vector<std::unique_ptr<Component>> deadComponents_;
    std::vector<std::unique_ptr<Node>> deadNodes_;
    std::unique_ptr<Node> root_;
};

template <typename Type>
Type& Scene::Shared() {
    for (const auto& [type, object] : shared_) {
        if (type == typeid(Type)) {
            return *static_cast<Type*>(object.get());
        }
    }
    auto object = std::make_shared<Type>();
    shared_.emplace_back(typeid(Type), object);
    return *object;
}

}  // namespace Ordovan::Engine
