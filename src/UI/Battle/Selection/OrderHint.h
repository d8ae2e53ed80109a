#pragma once

#include "Definitions/UnitDefinitions.h"
#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Says beside the pointer what lies below it, and what a right click there would do. On touchscreens, a finger that
/// rests asks for it.
class OrderHint final : public BattlePanel {
public:
    explicit OrderHint(const BattleDesk& desk);

    void Update() override;

private:
    struct Hint {
        std::string Name{};
        /// Key of the order; empty when a click gives none.
        std::string_view Order{};
        Engine::Color Color = Palette::Soft;
    };

    void Tell(const std::optional<Hint>& hint);
    // The lower left corner of the card.
    Engine::Vector2 AboveFinger(Engine::Vector2 finger) const;
    Engine::Vector2 BesidePointer(Engine::Vector2 pointer) const;

    std::optional<Hint> Find() const;
    /// What a left click orders, which selects otherwise: a key that was hit by accident may have asked for it.
    std::optional<Hint> FindNext() const;
    /// None away from the battlefield; empty where the ground is bare.
    std::optional<Hint> FindPlace() const;
    Hint Describe(const Match::ViewEntity& entity) const;
    std::string NameOfOthers(const Match::ViewEntity& entity) const;
    std::optional<Hint> FindStructure(const Match::WorldPosition& ground) const;
    Hint FindCrystal(const Match::WorldPosition& ground) const;

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    Engine::Image& card_;
    Engine::Label& name_;
    Phrase& order_;
    const std::vector<Match::CellCoordinate> blueCells_;
    double nextLook_ = 0;
};

}  // namespace Ordovan::UI
