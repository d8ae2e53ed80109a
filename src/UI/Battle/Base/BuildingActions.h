#pragma once

#include "UI/Battle/Base/TargetTool.h"

namespace Ordovan::UI {

/// What the target tool is for while a producer gets its rally point.
inline constexpr std::string_view RallyPurpose = "rally";

/// What the player can do with one of their own buildings, at the prices of their faction.
struct OwnBuilding {
    Match::EntityKey Key;
    /// None for what can't be sold.
    std::optional<double> Refund{};
    /// Share of its health that is left.
    double Health = 1;
    /// 0 while it is whole.
    double RepairPrice = 0;
    bool CanRepair = false;
    /// The player has paid for it already.
    bool IsRepairing = false;
    bool HasRallyPoint = false;

    bool operator==(const OwnBuilding&) const = default;

    /// None for anything else than a building that stands and is the player's.
    static std::optional<OwnBuilding> Find(const Match::PlayerPicture& picture, const Match::EntityKey& key);
};

/// Sells, repairs and sends out from the building that is selected. Hidden while there is none.
class BuildingActions {
public:
    BuildingActions(const BattleDesk& desk, Engine::Element& parent, TargetTool& target);

    void Show(const std::optional<OwnBuilding>& building);
    /// The buttons stand above each other, or side by side.
    void Stack(bool stacked);
    void Update();

private:
    void Submit(Match::CommandKind kind) const;
    /// A click sells. Of fingers, which slip, the first one asks and the second one sells.
    void Sell();
    void AskToSell(bool asking);
    void ChooseRallyPoint();

    const BattleDesk& desk_;
    TargetTool& target_;
    Engine::Element& section_;
    Engine::Element& row_;
    PushButton& sell_;
    PushButton& repair_;
    PushButton& rally_;
    std::optional<OwnBuilding> shown_;
    /// When a finger was asked whether it means to sell; none without a question.
    std::optional<double> askedAt_;
};

}  // namespace Ordovan::UI
