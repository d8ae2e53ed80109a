#pragma once

#include "Engine/Ui/Controls/Button.h"

namespace Ordovan::Engine {

/// On or off. Its mark shows only while it is on.
class Toggle : public Button {
public:
    explicit Toggle(Color color = {}) : Toggle(Sprite{}, color) {}
    explicit Toggle(const Sprite& sprite, Color color = {});

    std::function<void(bool on)> OnChange;

    bool IsOn() const { return mark_.IsSelfActive(); }
    /// Without a call of OnChange.
    void SetOn(bool on) { mark_.SetActive(on); }
    Image& Mark() { return mark_; }

    void Submit() override;

private:
    Image& mark_;
};

}  // namespace Ordovan::Engine
