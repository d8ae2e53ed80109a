#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Says beside the pointer what a right click would order there.
class OrderHint final : public BattlePanel {
public:
    explicit OrderHint(const BattleDesk& desk);

    void Update() override;

private:
    struct Hint {
        std::string_view Key;
        Engine::Color Color;
    };

    std::optional<Hint> Find() const;
    bool IsEngineerSelected() const;

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Phrase& text_;
    double nextLook_ = 0;
};

}  // namespace Ordovan::UI
