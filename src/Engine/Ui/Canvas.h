#pragma once

#include "Engine/Render/DrawList.h"
#include "Engine/Ui/Element.h"

namespace Ordovan::Engine {

class FontLibrary;

/// The root of a tree of elements, over the whole screen. A panel makes its own:
///
///     Canvas& canvas = ui.AddCanvas("LobbyPanel", 20);
///     canvas.OnKey = [this](Key key) { return key == Key::Escape && Close(); };
///     canvas.SetModal(true);
///
/// Keys go to the topmost canvas that is shown, and on to the next one below until somebody takes them.
class Canvas : public Element {
public:
    /// Canvases of a higher order are drawn later; of the same order, those made later.
    int Order() const { return order_; }

    /// A key went down. True takes it from everything below, and from the game until it is released.
    std::function<bool(Key)> OnKey;
    /// While it is shown, nothing below it hears keys or pointers.
    void SetModal(bool modal) { modal_ = modal; }
    bool IsModal() const { return modal_; }

    /// Calls `place` now and whenever the screen or the scale has changed, for what depends on the room.
    void KeepPlaced(std::function<void()> place);
    /// The part of it that no notch or rounded corner of the screen covers.
    Element& SafeArea();

    /// Pixels per unit. Follows UserInterface::SetScale unless set here.
    float Scale() const { return scale_; }
    void SetScale(float scale);

private:
    friend class Element;
    friend class UserInterface;

    Canvas(UserInterface& ui, std::string name, int order);
    void FitScreen(Vector2 pixels);
    void PlaceSafeArea();
    void FollowScale(float scale);
    /// True when there was something to draw anew.
    bool Render(FontLibrary& fonts);
    static void Paint(const Element& element, const Transform2D& above, Painter& painter);
    /// Adds the pointer targets below a point, in the order in which they are drawn.
    static void FindHits(Element& element, const Transform2D& above, Vector2 point, std::vector<Element*>& hits);

    UserInterface& ui_;
    int order_;
    float scale_ = 1;
    bool hasOwnScale_ = false;
    bool modal_ = false;
    Handle<Element> safeArea_;
    std::function<void()> place_;
    Vector2 screen_{0};
    // Of the whole tree; kept until something changes.
    DrawList drawn_;
    bool redraw_ = true;
};

}  // namespace Ordovan::Engine
