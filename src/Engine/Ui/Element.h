#pragma once

// Everything that the interface shows is a tree of elements below a canvas. Panels build it in code and change it
// later; what changed is laid out and drawn anew, the rest costs nothing.
//
//     auto& card = canvas.Add<Image>("Card", Placement::At(Anchor::Center, {0, 0}, {480, 640}), GlassSprite());
//     auto& title = card.Add<Label>("Title", Placement::Fill(12), "Settings", TextStyle{.Size = 22});
//     auto& close = card.Add<Button>("Close", Placement::At(Anchor::TopRight, {-8, -8}, {44, 44}));
//     close.OnClick = [this] { Hide(); };
//
// The parent owns its children. Keep a reference to what lives as long as you do, a Handle to the rest.

#include <functional>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "Engine/Input/InputDevices.h"
#include "Engine/Object.h"
#include "Engine/Ui/Layout.h"
#include "Engine/Ui/Transform2D.h"

namespace Ordovan::Engine {

class Canvas;
class Painter;
class UserInterface;

/// A mouse or a finger at an element.
struct PointerEvent {
    /// Pixels of the screen, y up.
    Vector2 Position{0};
    /// Pixels since the last event.
    Vector2 Movement{0};
    /// A finger counts as the left button.
    MouseButton Button = MouseButton::Left;
    /// The finger, or -1 for the mouse.
    std::int64_t Touch = -1;
};

enum class PointerPhase { Enter, Leave, Down, Drag, Up, Click };

/// Calls for elements that are no controls. Whoever sets one makes the element a target of pointers.
struct PointerCalls {
    using Call = std::function<void(const PointerEvent&)>;
    Call Enter;
    Call Leave;
    Call Down;
    /// While a button is held that went down here, wherever the pointer is.
    Call Drag;
    Call Up;
    /// Down and up on this element, without a scroll view having taken the movement.
    Call Click;
};

class Element : public Object {
public:
    Element() = default;
    ~Element() override;

    // The tree. A later child is drawn over an earlier one.

    /// Makes a child; `content` goes to the constructor of its kind.
    template <typename Kind = Element, typename... Content>
    Kind& Add(std::string name, const Placement& placement = {}, Content&&... content) {
        auto child = std::make_unique<Kind>(std::forward<Content>(content)...);
        Kind& added = *child;
        Adopt(std::move(child), std::move(name), placement);
        return added;
    }
    const std::string& Name() const { return name_; }
    Element* Parent() const { return parent_; }
    std::span<const std::unique_ptr<Element>> Children() const { return children_; }
    /// The first child of that name; "Visuals/Frame" goes deeper.
    Element* Find(std::string_view path) const;
    bool IsWithin(const Element& ancestor) const;
    /// The canvas that it belongs to.
    Canvas& Root() const { return *canvas_; }
    bool IsAttached() const { return canvas_ != nullptr; }
    UserInterface& Ui() const;

    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void MoveToFront();
    void MoveToBack() { SetSiblingIndex(0); }

    /// Gone at once for layout, pointers and drawing, and for every handle; the memory follows after the frame.
    void Destroy();
    void DestroyChildren();

    void SetActive(bool active);
    /// Its own switch, whatever its parents say.
    bool IsSelfActive() const { return active_; }
    bool IsVisible() const;

    // Placement and size, in units of the canvas.

    const Placement& GetPlacement() const { return placement_; }
    void SetPlacement(const Placement& placement);
    void SetPosition(Vector2 position);
    void SetSize(Vector2 size);
    /// About the pivot: degrees against the clock.
    void SetRotation(float degrees);
    void SetScale(Vector2 scale);

    /// As laid out now, with every change up to this call: the lower left corner in the parent, and the size.
    Rectangle Bounds() const;
    Vector2 Size() const;
    /// The box around it in the space of another element of the same canvas, or in pixels of the screen.
    Rectangle BoundsIn(const Element& other) const;
    Rectangle ScreenBounds() const;
    /// From pixels of the screen to units from its lower left corner.
    Vector2 FromScreen(Vector2 point) const;

    // Layout.

    void SetLayout(const Layout& layout);
    const Layout& GetLayout() const { return layout_; }
    void SetSizeHint(const SizeHint& hint);
    const SizeHint& GetSizeHint() const { return sizeHint_; }
    /// Takes its width, its height or both from what its content prefers.
    void SetFit(bool width, bool height);
    bool FitsWidth() const { return fitWidth_; }
    bool FitsHeight() const { return fitHeight_; }
    float PreferredWidth() const;
    /// Height at that width, since text may break.
    float PreferredHeight(float width) const;

    // Pointers and controls.

    /// Whether pointers stop here. Images do so at first, other elements don't.
    void SetPointerTarget(bool target) { pointerTarget_ = target; }
    bool IsPointerTarget() const { return pointerTarget_; }
    PointerCalls& OnPointer();
    /// What it is for, to be shown below a resting mouse: see UserInterface::Explained. Makes it a pointer target.
    void SetHint(std::string hint);
    const std::string& Hint() const { return hint_; }
    /// The nearest that has a hint, itself or around it; null without one.
    const Element* Explained() const;
    /// Off disables every control in it.
    void SetInteractable(bool interactable);
    bool IsInteractable() const;
    /// Draws and touches its children only within its own rectangle.
    void SetClipping(bool clipping);

protected:
    friend class Canvas;
    friend class PointerRouter;
    friend class UserInterface;

    /// Draws its own look; the painter is in this element's units, from its lower left corner.
    virtual void Draw(Painter&) const {}
    /// What the content alone prefers; the height may follow from the width.
    virtual float ContentWidth() const { return 0; }
    virtual float ContentHeight(float /*width*/) const { return 0; }
    /// After the children were placed: a chance to move them with SetBounds.
    virtual void OnArranged() {}
    static void SetBounds(Element& child, const Rectangle& bounds) { child.SetBounds(bounds); }
    /// Without laying out first, as OnArranged needs it.
    static const Rectangle& BoundsNow(const Element& element) { return element.bounds_; }
    /// Its children are placed anew before anybody looks.
    void NeedArrange();
    /// It or something around it was enabled or disabled.
    virtual void InteractableChanged();

    /// Whether it wants to hear of pointers over it or over its children.
    virtual bool HearsPointers() const { return pointerCalls_ != nullptr; }
    /// Whether dragging it means something else than scrolling. A page may be full of such elements, and a finger has
    /// to get past them.
    virtual bool TakesDrag(Vector2 /*way*/, bool /*byFinger*/) const { return pointerCalls_ && pointerCalls_->Drag; }
    virtual void HearPointer(PointerPhase phase, const PointerEvent& event);

    /// Called each frame after StartTicking, until it answers false. Runs on while the game is paused.
    virtual bool Tick(float /*seconds*/) { return false; }
    void StartTicking();

    /// Call it after changes of look.
    void Redraw() const;
    template <typename Value>
    void Change(Value& field, const Value& value) {
        if (field != value) {
            field = value;
            Redraw();
        }
    }
    /// Call it after changes of what the content prefers.
    void Remeasure();

private:
    struct Measure {
        float Width = -1;
        float Height = -1;
        float HeightFor = -1;
    };

    void Adopt(std::unique_ptr<Element> child, std::string name, const Placement& placement);
    std::unique_ptr<Element> Release(Element& child);
    void JoinCanvas(Canvas* canvas);
    void ExpireAll();
    Transform2D ToParent() const;
    Transform2D ToScreen() const;

    // Layout, in Element.Layout.cpp.
    bool HasLayout() const { return layout_.index() != 0; }
    void SetBounds(const Rectangle& bounds);
    void PlacementChanged();
    void RemeasureAll();
    void Arrange();
    void PlaceFreely(Element& child) const;
    void ArrangeStack(const StackLayout& stack);
    void ArrangeGrid(const GridLayout& grid);
    std::vector<Element*> Arranged() const;
    float LayoutWidth() const;
    float LayoutHeight(float width) const;

    std::string name_;
    std::string hint_;
    Element* parent_ = nullptr;
    Canvas* canvas_ = nullptr;
    std::vector<std::unique_ptr<Element>> children_;

    Placement placement_;
    Layout layout_;
    SizeHint sizeHint_;
    std::unique_ptr<PointerCalls> pointerCalls_;
    float rotation_ = 0;
    Vector2 scale_{1};

    Rectangle bounds_;
    mutable Measure measure_;
    // Its children have to be placed anew; or those of something below it.
    bool needsArrange_ = true;
    bool needsArrangeBelow_ = false;

    bool active_ = true;
    bool pointerTarget_ = false;
    bool interactable_ = true;
    bool clipping_ = false;
    bool fitWidth_ = false;
    bool fitHeight_ = false;
};

}  // namespace Ordovan::Engine
