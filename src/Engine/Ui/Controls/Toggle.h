#pragma once

#include "Engine/Ui/Controls/Selectable.h"

namespace Ordovan::Engine {

/// On or off. Its mark shows only while on.
class Toggle : public Selectable {
public:
    explicit Toggle(const Sprite& sprite = {}, Color color = {});

    std::function<void(bool on)> OnChange;

    bool IsOn() const { return on_; }
    /// Without a call of OnChange.
    void SetOn(bool on);
    Image& Mark() { return mark_; }

    void Submit() override;

private:
    bool on_ = false;
    Image& mark_;
};

}  // namespace Ordovan::Engine
