#pragma once

#include <array>

#include "UI/Battle/Base/TargetTool.h"

namespace Ordovan::UI {

/// The strikes and the airdrop that the player's buildings allow, each with the time until it is ready. Hidden while
/// there are none.
class Superweapons {
public:
    Superweapons(const BattleDesk& desk, Engine::Element& parent, PointerNote& note, TargetTool& target);

    void Show(const Match::PlayerPicture& picture);
    /// Marks the one for which a target is wanted.
    void Update();

private:
    struct Weapon;
    struct Tile {
        const Weapon* Kind = nullptr;
        Engine::Button* Surface = nullptr;
        Engine::Label* Time = nullptr;
        Meter* Charge = nullptr;
        // As shown
        Match::SafeRefusal Refusal{};
        int SecondsLeft = -1;
    };
    static const std::array<Weapon, 3> All;

    Tile AddTile(const Weapon& weapon);
    void Fill(Tile& tile, const Match::AbilitySnapshot& ability, double now) const;
    void Use(const Tile& tile);

    const BattleDesk& desk_;
    PointerNote& note_;
    TargetTool& target_;
    Engine::Element& row_;
    std::array<Tile, 3> tiles_;
};

}  // namespace Ordovan::UI
