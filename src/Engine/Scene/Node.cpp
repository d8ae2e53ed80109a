#include "Engine/Scene/Node.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

namespace {

/// A copy to walk over while components are called, since they may change the list. Whatever leaves it meanwhile
/// lives until the end of the frame.
template <typename Type>
std::vector<Type*> Snapshot(const std::vector<std::unique_ptr<Type>>& owners) {
    std::vector<Type*> objects;
    objects.reserve(owners.size());
    for (const auto& owner : owners) {
        objects.push_back(owner.get());
    }
    return objects;
}

}  // namespace

Node::Node(Scene& scene, Node* parent, std::string name)
    : parent_(parent), active_(!parent || parent->active_), scene_(scene), name_(std::move(name)) {}

Node::~Node() = default;

Node& Node::AddChild(std::string name) {
    hasChildren_ = true;
    return *children_.emplace_back(std::unique_ptr<Node>(new Node(scene_, this, std::move(name))));
}

std::unique_ptr<Node> Node::Release() {
    auto& siblings = parent_->children_;
    // The newest are removed most often.
    const auto self =
        std::find_if(siblings.rbegin(), siblings.rend(), [this](const auto& node) { return node.get() == this; });
    std::unique_ptr<Node> released = std::move(*self);
    siblings.erase(std::next(self).base());
    return released;
}

Node* Node::FindChild(std::string_view path) const {
    const std::string_view name = path.substr(0, path.find('/'));
    const auto child = std::ranges::find(children_, name, [](const auto& node) { return node->Name(); });
    if (child == children_.end()) {
        return nullptr;
    }
    return name.size() == path.size() ? child->get() : (*child)->FindChild(path.substr(name.size() + 1));
}

void Node::SetActive(bool active) {
    selfActive_ = active;
    RefreshActive();
}

void Node::RefreshActive() {
    const bool active = selfActive_ && !destroyed_ && (!parent_ || parent_->active_);
    if (active == active_) {
        return;
    }
    active_ = active;
    TellWatch();
    for (Component* component : Snapshot(components_)) {
        component->RefreshRunning();
    }
    for (Node* child : Snapshot(children_)) {
        child->RefreshActive();
    }
}

void Node::Attach(std::unique_ptr<Component> component, int order, std::uint8_t calls) {
    Component& added = *component;
    added.order_ = order;
    added.calls_ = calls;
    added.sequence_ = ++scene_.lastSequence_;
    components_.push_back(std::move(component));
    added.RefreshRunning();
}

void Node::Destroy() {
    if (destroyed_) {
        return;
    }
    destroyed_ = true;
    RefreshActive();
    AnnounceDestroyed();
    ExpireAll();
    if (parent_) {
        scene_.Bury(Release());
        parent_ = nullptr;
    }
}

void Node::AnnounceDestroyed() {
    for (Component* component : Snapshot(components_)) {
        component->AnnounceDestroyed();
    }
    for (Node* child : Snapshot(children_)) {
        child->AnnounceDestroyed();
    }
}

void Node::ExpireAll() {
    destroyed_ = true;
    Expire();
    for (const auto& component : components_) {
        component->Expire();
    }
    for (const auto& child : children_) {
        child->ExpireAll();
    }
}

Node& Node::Clone(Node& parent, bool active) const {
    CloneMap nodes;
    Node& copy = CloneNodes(parent, nodes);
    CloneComponents(nodes);
    copy.SetActive(active);
    return copy;
}

Node& Node::CloneNodes(Node& parent, CloneMap& nodes) const {
    Node& copy = parent.AddChild(name_);
    // Only the topmost is switched on later; until then nothing below it runs.
    copy.selfActive_ = selfActive_ && !nodes.copies_.empty();
    copy.active_ = false;
    copy.position_ = position_;
    copy.rotation_ = rotation_;
    copy.scale_ = scale_;
    copy.isScaled_ = isScaled_;
    nodes.copies_.emplace(this, &copy);
    for (const auto& child : children_) {
        child->CloneNodes(copy, nodes);
    }
    return copy;
}

void Node::CloneComponents(const CloneMap& nodes) const {
    Node& copy = *nodes.copies_.at(this);
    for (const auto& component : components_) {
        const std::size_t before = copy.components_.size();
        component->CloneTo(copy, nodes);
        for (std::size_t i = before; i < copy.components_.size(); ++i) {
            copy.components_[i]->enabled_ = component->enabled_;
        }
    }
    for (const auto& child : children_) {
        child->CloneComponents(nodes);
    }
}

}  // namespace Ordovan::Engine
