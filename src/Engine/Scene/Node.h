#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <utility>
#include <vector>

#include "Engine/Math.h"
#include "Engine/Object.h"
#include "Engine/Scene/Component.h"

namespace Ordovan::Engine {

class Scene;

/// Which nodes a search looks at.
enum class Among { All, Active };

/// A place in the scene with a name, children and components. Its parent owns it; others hold a Handle<Node>.
///
///     Node& tank = scene.Root().AddChild("Tank");
///     Node& turret = tank.AddChild("Turret");
///     turret.SetLocalPosition({0, 1.2f, 0});
///     turret.Add<MeshRenderer>(mesh, material);
///     tank.Destroy();
class Node final : public Object {
public:
    ~Node() override;

    const std::string& Name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    Scene& GetScene() const { return scene_; }

    // The tree.
    Node& AddChild(std::string name);
    /// Null only for the root.
    Node* Parent() const { return parent_; }
    const std::vector<std::unique_ptr<Node>>& Children() const { return children_; }
    /// By names from here, such as "Visuals/Hull"; null when there is none.
    Node* FindChild(std::string_view path) const;

    /// Its own switch; IsActive also asks all its parents.
    bool IsSelfActive() const { return selfActive_; }
    bool IsActive() const { return active_; }
    void SetActive(bool active);

    /// Switches it off, takes it out of the tree and lets every handle to it and to all below read as none, at once.
    /// References stay valid until the end of the frame.
    void Destroy();

    /// An equal subtree with what its components copy; with another name or switched off, change the copy. Nothing in
    /// the copy is enabled before it is complete.
    Node& Clone(Node& parent, bool active = true) const;

    // Where it is, within its parent ...
    const Vector3& LocalPosition() const { return position_; }
    const Quaternion& LocalRotation() const { return rotation_; }
    const Vector3& LocalScale() const { return scale_; }
    void SetLocalPosition(const Vector3& position);
    void SetLocalRotation(const Quaternion& rotation);
    void SetLocalScale(const Vector3& scale);
    void SetLocalPose(const Vector3& position, const Quaternion& rotation);

    // ... and in the world.
    const Matrix4& WorldMatrix() const {
        if (moved_) {
            RefreshWorldMatrix();
        }
        return world_;
    }
    Vector3 Position() const { return WorldMatrix()[3]; }
    Quaternion Rotation() const;
    /// Exact unless a parent is scaled unevenly across a turned child.
    Vector3 Scale() const;
    void SetPosition(const Vector3& position);
    void SetRotation(const Quaternion& rotation);
    void SetPose(const Vector3& position, const Quaternion& rotation);
    Vector3 Right() const { return Rotation() * Vector3(1, 0, 0); }
    Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }
    Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }
    Vector3 ToWorld(const Vector3& local) const { return WorldMatrix() * Vector4(local, 1); }
    Vector3 ToLocal(const Vector3& world) const;
    /// Raises `flag` whenever this node moves or is switched, for the one who keeps what follows from that. Null ends
    /// it.
    void Watch(bool* flag) { watch_ = flag; }

    // Components. `Type` may also be an interface that some component has.
    template <typename Type, typename... Arguments>
    Type& Add(Arguments&&... arguments);
    /// Looks on this node itself.
    template <typename Type>
    Type* Find() const;
    /// The first one, here or below.
    template <typename Type>
    Type* FindBelow(Among among = Among::All) const;
    /// All of them, here and below, parents first.
    template <typename Type>
    std::vector<Type*> FindAll(Among among = Among::All) const;

private:
    friend class Component;
    friend class Scene;

    Node(Scene& scene, Node* parent, std::string name);

    std::unique_ptr<Node> Release();
    void Attach(std::unique_ptr<Component> component, int order, std::uint8_t calls);
    void RefreshActive();
    void RefreshWorldMatrix() const;
    void MarkMoved();
    void TellWatch() {
        if (watch_) {
            *watch_ = true;
        }
    }
    void AnnounceDestroyed();
    void ExpireAll();
    Node& CloneNodes(Node& parent, CloneMap& nodes) const;
    void CloneComponents(const CloneMap& nodes) const;
    template <typename Type, typename Visitor>
    bool VisitBelow(Among among, const Visitor& visit) const;

    // Thousands of nodes move in each frame, most of them without children and unscaled: what that takes lies in their
    // first 128 bytes, which are two cache lines.
    Node* parent_;
    bool* watch_ = nullptr;
    /// When this is set, it is set for all below too.
    mutable bool moved_ = true;
    bool selfActive_ = true;
    bool active_;
    bool destroyed_ : 1 = false;
    bool hasChildren_ : 1 = false;
    bool isScaled_ : 1 = false;
    Vector3 position_{0};
    Quaternion rotation_{1, 0, 0, 0};
    mutable Matrix4 world_{1};

    std::vector<std::unique_ptr<Node>> children_;
    Vector3 scale_{1};
    std::vector<std::unique_ptr<Component>> components_;
    Scene& scene_;
    std::string name_;
};

/// While a subtree is cloned: which copy stands for which node.
class CloneMap {
public:
    /// The copy of a node inside the subtree; one outside stands for itself.
    Node* Of(const Handle<Node>& node) const {
        const auto copy = copies_.find(node.Get());
        return copy == copies_.end() ? node.Get() : copy->second;
    }

private:
    friend class Node;
    std::unordered_map<const Node*, Node*> copies_;
};

template <typename Type, typename... Arguments>
Type& Node::Add(Arguments&&... arguments) {
    auto component = std::make_unique<Type>(*this, std::forward<Arguments>(arguments)...);
    Type& added = *component;
    Attach(std::move(component), Type::Order, OverriddenCalls<Type>());
    return added;
}

template <typename Type>
Type* Node::Find() const {
    for (const auto& component : components_) {
        if (auto* found = dynamic_cast<Type*>(component.get())) {
            return found;
        }
    }
    return nullptr;
}

template <typename Type>
Type* Node::FindBelow(Among among) const {
    Type* first = nullptr;
    VisitBelow<Type>(among, [&](Type& found) {
        first = &found;
        return false;
    });
    return first;
}

template <typename Type>
std::vector<Type*> Node::FindAll(Among among) const {
    std::vector<Type*> all;
    VisitBelow<Type>(among, [&](Type& found) {
        all.push_back(&found);
        return true;
    });
    return all;
}

/// False when `visit` has seen enough.
template <typename Type, typename Visitor>
bool Node::VisitBelow(Among among, const Visitor& visit) const {
    if (among == Among::Active && !active_) {
        return true;
    }
    for (const auto& component : components_) {
        if (auto* found = dynamic_cast<Type*>(component.get()); found && !visit(*found)) {
            return false;
        }
    }
    for (const auto& child : children_) {
        if (!child->VisitBelow<Type>(among, visit)) {
            return false;
        }
    }
    return true;
}

}  // namespace Ordovan::Engine
