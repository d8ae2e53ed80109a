#pragma once

#include "UI/Look/InterfaceKit.h"

namespace Ordovan::Gallery {

/// A sidebar as a panel of the game builds it: credits and power, tabs, and cards to build from.
class PanelSample {
public:
    explicit PanelSample(const UI::Look& look);

    void Show(bool shown) { canvas_->SetActive(shown); }

private:
    void Place();
    void Refresh();

    UI::Look look_;
    UI::OwnedCanvas canvas_;
    Engine::Image* panel_;
    UI::Figure* credits_;
    UI::Figure* power_;
    Engine::ScrollView* cards_;
    double owned_ = 1840;
};

}  // namespace Ordovan::Gallery
