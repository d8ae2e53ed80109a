#pragma once

#include "Engine/Ui/UiFixture.h"
#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// Panels on a screen of 800 x 600, without a window.
class LookFixture : public Engine::UiFixture {
protected:
    void PressKey(Engine::Key key) {
        input.Keyboard.Pressed.set(static_cast<std::size_t>(key));
        Frame();
        input.Keyboard.Pressed.reset();
    }

    Engine::RecordingBackend backend;
    Icons icons{backend};
    Look look{ui, icons};
};

}  // namespace Ordovan::UI
