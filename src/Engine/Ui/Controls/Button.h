#pragma once

#include "Engine/Ui/Controls/Selectable.h"

namespace Ordovan::Engine {

/// An image to click. What it says is a child of it.
class Button : public Selectable {
public:
    using Selectable::Selectable;

    std::function<void()> OnClick;

    void Submit() override;

protected:
    void HearPointer(PointerPhase phase, const PointerEvent& event) override;
};

}  // namespace Ordovan::Engine
