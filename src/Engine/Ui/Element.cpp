/*
 * Keeps the tree of elements: who owns whom, the order of siblings, which canvas they belong to,
 * and how points pass between an element's units and the screen. A parent owns its children
 * through children_, while parent_ and canvas_ only point back. Setters of placement and look
 * compare first and report only real changes: what can shift the layout goes to PlacementChanged,
 * what only alters the picture goes to Redraw, which raises a flag on the canvas. Visibility and
 * interactability aren't stored for the whole chain but found by walking up parent_ each time.
 */
#include "Engine/Ui/Element.h"

#include <algorithm>

#include "Engine/Ui/Canvas.h"
#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

Element::~Element() = default;

void Element::Adopt(std::unique_ptr<Element> child, std::string name, const Placement& placement) {
    child->name_ = std::move(name);
    child->placement_ = placement;
    child->parent_ = this;
    // Reaches what the child's constructor has already added below it; those had no canvas until
    // now.
    child->JoinCanvas(canvas_);
    Element& added = *child;
    children_.push_back(std::move(child));
    // Comes last, when the parent, the canvas and the place among the siblings are all set.
    added.PlacementChanged();
}

std::unique_ptr<Element> Element::Release(Element& child) {
    // The child has to be one of this element's own, since its index is counted in its parent's
    // list.
    const auto place = children_.begin() + child.SiblingIndex();
    std::unique_ptr<Element> released = std::move(*place);
    children_.erase(place);
    // Before parent_ is cut, while the child can still reach the parent that it leaves.
    child.PlacementChanged();
    child.parent_ = nullptr;
    return released;
}

void Element::JoinCanvas(Canvas* canvas) {
    canvas_ = canvas;
    for (const auto& child : children_) {
        child->JoinCanvas(canvas);
    }
}

UserInterface& Element::Ui() const {
    // Only for attached elements, as canvas_ is used unchecked; IsAttached tells.
    return canvas_->ui_;
}

Element* Element::Find(std::string_view path) const {
    const auto slash = path.find('/');
    // "Visuals/Frame" gives the name "Visuals" and searches that child for "Frame". Without a
    // slash, npos as the length takes the whole path.
    const std::string_view name = path.substr(0, slash);
    for (const auto& child : children_) {
        if (child->name_ == name) {
            // The first child of that name decides: if nothing below it fits, later siblings of
            // the same name aren't tried.
            return slash == std::string_view::npos ? child.get() : child->Find(path.substr(slash + 1));
        }
    }
    return nullptr;
}

// An element counts as within itself.
bool Element::IsWithin(const Element& ancestor) const {
    const Element* element = this;
    while (element && element != &ancestor) {
        element = element->parent_;
    }
    return element != nullptr;
}

int Element::SiblingIndex() const {
    if (!parent_) {
        return 0;
    }
    const auto& siblings = parent_->children_;
    const auto place = std::ranges::find(siblings, this, &std::unique_ptr<Element>::get);
    return static_cast<int>(place - siblings.begin());
}

void Element::SetSiblingIndex(int index) {
    if (!parent_) {
        return;
    }
    auto& siblings = parent_->children_;
    const int from = SiblingIndex();
    // An index out of range lands at the nearer end. The list holds at least this element, so the
    // upper bound is never below 0.
    const int to = std::clamp(index, 0, static_cast<int>(siblings.size()) - 1);
    const auto begin = siblings.begin();
    if (from < to) {
        // Of A B C D, moving B from 1 to 3 rotates the last three and gives A C D B. The other
        // branch moves D from 3 to 1 and gives A D B C.
        std::rotate(begin + from, begin + from + 1, begin + to + 1);
    } else if (to < from) {
        std::rotate(begin + to, begin + from, begin + from + 1);
    } else {
        return;
    }
    PlacementChanged();
}

void Element::MoveToFront() {
    if (parent_) {
        SetSiblingIndex(static_cast<int>(parent_->children_.size()) - 1);
    }
}

void Element::ExpireAll() {
    Expire();
    for (const auto& child : children_) {
        child->ExpireAll();
    }
}

void Element::Destroy() {
    if (IsExpired()) {
        return;
    }
    // Expires the whole branch first, so that a second Destroy on any part of it returns at the
    // top.
    ExpireAll();
    UserInterface* ui = canvas_ ? &canvas_->ui_ : nullptr;
    // Takes over the ownership. With a canvas it passes to Bury, which keeps this object from
    // being freed in its own method; without one, `self` frees it on return. An element without a
    // parent has nothing to hand over.
    std::unique_ptr<Element> self = parent_ ? parent_->Release(*this) : nullptr;
    if (ui) {
        ui->Bury(*this, std::move(self));
    }
}

void Element::DestroyChildren() {
    while (!children_.empty()) {
        children_.back()->Destroy();
    }
}

void Element::SetActive(bool active) {
    if (active_ != active) {
        active_ = active;
        PlacementChanged();
    }
}

bool Element::IsVisible() const {
    const Element* element = this;
    while (element && element->active_) {
        element = element->parent_;
    }
    return element == nullptr;
}

void Element::SetPlacement(const Placement& placement) {
    if (placement_ != placement) {
        placement_ = placement;
        PlacementChanged();
    }
}

void Element::SetPosition(Vector2 position) {
    // Changes a copy, because SetPlacement compares it with the old value; written straight into
    // placement_, the change would go unnoticed.
    Placement placement = placement_;
    placement.Position = position;
    SetPlacement(placement);
}

void Element::SetSize(Vector2 size) {
    Placement placement = placement_;
    placement.Size = size;
    SetPlacement(placement);
}

void Element::SetRotation(float degrees) {
    if (rotation_ != degrees) {
        rotation_ = degrees;
        // Rotation and scale come in only in ToParent, after the layout, so nothing has to be
        // placed anew.
        Redraw();
    }
}

void Element::SetScale(Vector2 scale) {
    if (scale_ != scale) {
        scale_ = scale;
        Redraw();
    }
}

Rectangle Element::Bounds() const {
    if (canvas_) {
        canvas_->Arrange();
    }
    return bounds_;
}

Vector2 Element::Size() const {
    const Rectangle bounds = Bounds();
    return {bounds.Width, bounds.Height};
}

Transform2D Element::ToParent() const {
    const Transform2D moved = Transform2D::Move({bounds_.X, bounds_.Y});
    if (rotation_ == 0 && scale_ == Vector2(1)) {
        return moved;
    }
    // Read from right to left: the pivot goes to the origin, then scale, rotation, and back. With
    // a size of 100 by 40, a pivot of (0.5, 0.5) and a scale of 2, the corner (0, 0) becomes (-50,
    // -20), (-100, -40) and at last (-50, -20), before the move into the parent.
    const Vector2 pivot = placement_.Pivot * Vector2(bounds_.Width, bounds_.Height);
    return moved * Transform2D::Move(pivot) * Transform2D::Rotate(rotation_) * Transform2D::Scale(scale_) *
           Transform2D::Move(-pivot);
}

Transform2D Element::ToScreen() const {
    return parent_ ? parent_->ToScreen() * ToParent() : Transform2D::Scale(Vector2(canvas_->scale_));
}

Rectangle Element::BoundsIn(const Element& other) const {
    // Has to come before ToScreen, which reads bounds_ as they are: Size lays out the canvas.
    const Vector2 size = Size();
    return (other.ToScreen().Inverse() * ToScreen()).BoundsOf({0, 0, size.x, size.y});
}

Rectangle Element::ScreenBounds() const {
    const Vector2 size = Size();
    return ToScreen().BoundsOf({0, 0, size.x, size.y});
}

Vector2 Element::FromScreen(Vector2 point) const {
    canvas_->Arrange();
    return ToScreen().Inverse()(point);
}

PointerCalls& Element::OnPointer() {
    if (!pointerCalls_) {
        pointerCalls_ = std::make_unique<PointerCalls>();
        // Set only when the calls are first made, so a later SetPointerTarget(false) outlasts
        // further calls of OnPointer.
        pointerTarget_ = true;
    }
    return *pointerCalls_;
}

void Element::SetHint(std::string hint) {
    hint_ = std::move(hint);
    // Only ever switches on: an element that was a target for another reason stays one when its
    // hint is cleared.
    pointerTarget_ |= !hint_.empty();
}

const Element* Element::Explained() const {
    const Element* element = this;
    while (element && element->hint_.empty()) {
        element = element->parent_;
    }
    return element;
}

void Element::HearPointer(PointerPhase phase, const PointerEvent& event) {
    if (!pointerCalls_) {
        return;
    }
    // Indexed by PointerPhase, so both must keep the same order: Down is 2 and finds the third
    // entry. A call that nobody has set is empty and gets skipped.
    static constexpr PointerCalls::Call PointerCalls::*calls[] = {&PointerCalls::Enter, &PointerCalls::Leave,
                                                                  &PointerCalls::Down,  &PointerCalls::Drag,
                                                                  &PointerCalls::Up,    &PointerCalls::Click};
    // A copy: the call may destroy this element or set another one.
    if (const PointerCalls::Call call = pointerCalls_.get()->*calls[static_cast<std::size_t>(phase)]) {
        call(event);
    }
}

void Element::SetInteractable(bool interactable) {
    if (interactable_ != interactable) {
        interactable_ = interactable;
        InteractableChanged();
    }
}

// An override has to call this one too, or the elements below it hear nothing.
void Element::InteractableChanged() {
    for (const auto& child : children_) {
        child->InteractableChanged();
    }
}

bool Element::IsInteractable() const {
    const Element* element = this;
    while (element && element->interactable_) {
        element = element->parent_;
    }
    return element == nullptr;
}

void Element::SetClipping(bool clipping) {
    if (clipping_ != clipping) {
        clipping_ = clipping;
        Redraw();
    }
}

void Element::StartTicking() {
    // Without a canvas the call is lost, and joining one later doesn't make up for it.
    if (canvas_) {
        canvas_->ui_.Animate(*this);
    }
}

void Element::Redraw() const {
    if (canvas_) {
        canvas_->redraw_ = true;
    }
}

}  // namespace Ordovan::Engine
