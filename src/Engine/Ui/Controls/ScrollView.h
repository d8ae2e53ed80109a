#pragma once

#include "Engine/Ui/Image.h"

namespace Ordovan::Engine {

/// A window on content that is longer than it. Moves by wheel and by dragging, never past the ends.
///
///     auto& list = panel.Add<ScrollView>("List", Placement::Fill(8));
///     list.Content().SetLayout(StackLayout{.Spacing = 4, .ExpandWidth = true});
///     list.Content().SetFit(false, true);
///     list.Content().Add<Label>(...);
class ScrollView : public Image {
public:
    explicit ScrollView(Axis axis = Axis::Vertical, Color background = {0, 0, 0, 0});

    /// As wide as the view and pinned to its top, or as high and pinned to its left. Its length is its own: set its
    /// size or let it fit.
    Element& Content() { return content_; }

    /// Units for a notch of the wheel.
    void SetWheelStep(float step) { wheelStep_ = step; }

    /// A thin bar beside the view that shows how much there is and where the view stands in it. Only there when it can
    /// move; without a colour it isn't seen.
    void SetMark(Color color) { Change(mark_, color); }

    /// 1 is the top, 0 the bottom; sideways, 0 is the left.
    float Position() const;
    /// Also ends the movement that goes on after a drag.
    void SetPosition(float position);
    /// Moves just as far as needed to show something in the content.
    void Reveal(const Element& element);

protected:
    friend class GamepadFocus;
    friend class PointerRouter;

    void Draw(Painter& painter) const override;
    void OnArranged() override;
    bool Tick(float seconds) override;

private:
    float Room() const;
    /// True when it could move at all.
    bool MoveTo(float offset);

    void Wheel(Vector2 notches);
    void Drag(Vector2 pixels);
    void EndDrag();
    /// True when it was still moving on after a drag, too fast for anybody to hit what stands there.
    bool Stop();

    Axis axis_;
    float wheelStep_ = 24;
    /// How far the content has moved on, in units.
    float offset_ = 0;
    // Units a second; measured while dragging.
    float speed_ = 0;
    float dragged_ = 0;
    bool dragging_ = false;
    Element& content_;
    Color mark_{0, 0, 0, 0};
};

}  // namespace Ordovan::Engine
