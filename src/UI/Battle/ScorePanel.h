#pragma once

#include <array>
#include <vector>

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Who has destroyed and lost how much, as long as Tab is held, or the left of a gamepad's cross. For fingers, it
/// stands above the pause menu. What players keep to themselves is left open.
class ScorePanel final : public BattlePanel {
public:
    explicit ScorePanel(const BattleDesk& desk);

    void Update() override;

private:
    /// Name, team, kills, losses and credits.
    using Cells = std::array<Engine::Label*, 5>;

    void Fit(Engine::Label& cell, std::size_t column) const;
    Cells AddCells() const;
    void Fill(const Match::PlayerPicture& picture);

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& panel_;
    Phrase& title_;
    /// One for each who plays, from the first look on.
    std::vector<Cells> rows_;
};

}  // namespace Ordovan::UI
