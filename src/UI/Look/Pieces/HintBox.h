#pragma once

#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// Shows the hint of what the mouse rests on, in a small box beside it. One serves all panels.
class HintBox {
public:
    explicit HintBox(const Look& look);

    /// Once a frame; `seconds` since the last one.
    void Update(float seconds);

private:
    void Show(const Engine::Element& about);
    /// To the alarms, which lie over it.
    void GiveWay();

    OwnedCanvas canvas_;
    Engine::Image& box_;
    /// The first line of several is a name.
    Engine::Label& name_;
    Engine::Label& text_;
    Engine::Handle<const Engine::Element> about_;
    float rested_ = 0;
    /// Until something else is explained.
    bool isDismissed_ = false;
    Subscription pressed_;
};

}  // namespace Ordovan::UI
