#pragma once

#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// Shows players who walk among the controls, with a gamepad or with keys, which one they would press.
class FocusRing {
public:
    explicit FocusRing(const Look& look);

    /// Each frame, once the interface has heard the gamepad.
    void Update();

private:
    OwnedCanvas canvas_;
    /// A dark edge keeps the bright one in sight on every ground.
    Engine::Image& edge_;
    Engine::Image& ring_;
};

}  // namespace Ordovan::UI
