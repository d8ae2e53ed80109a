#pragma once

#include "Engine/Ui/Image.h"

namespace Ordovan::Engine {

/// A window on content that is longer than it. Moves by wheel, by dragging and with the focus, never past the ends.
///
///     auto& list = panel.Add<ScrollView>("List", Placement::Fill(8));
///     list.Content().SetLayout(StackLayout{.Spacing = 4, .ExpandWidth = true});
///     list.Content().SetFit(false, true);
///     list.Content().Add<Label>(...);
class ScrollView : public Image {
public:
    explicit ScrollView(Axis axis = Axis::Vertical, Color background = {0, 0, 0, 0});

    /// As wide as the view and pinned to its top (or as high, pinned to its left). Give it a size or a fit.
    Element& Content() { return content_; }
    void SetContentLength(float length);

    /// Units for a notch of the wheel.
    void SetWheelStep(float step) { wheelStep_ = step; }

    /// 1 is the top, or the left.
    float Position() const;
    /// Also ends the movement that goes on after a drag.
    void SetPosition(float position);
    /// Moves just as far as needed to show a descendant of the content.
    void Reveal(const Element& element);

protected:
    void Arranged() override;
    void Tick(float seconds) override;

private:
    Axis axis_;
    float wheelStep_ = 24;
    float offset_ = 0;
    float speed_ = 0;
    Element& content_;
};

}  // namespace Ordovan::Engine
