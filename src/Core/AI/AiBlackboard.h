#pragma once

// What a computer commander finds when it looks at the match, anew for each decision, and the two things that it does
// most: build and train. Its nodes read this and give their orders through it; what a node must remember, it keeps.

#include <optional>
#include <string_view>
#include <vector>

#include "Core/AI/AiOrders.h"
#include "Core/AI/AiPersonality.h"
#include "Core/AI/AiWorldView.h"

namespace Ordovan::Core {

class AiBlackboard {
public:
    AiBlackboard(const AiWorldView& world, AiOrders& orders, AiDifficulty difficulty, AiPersonality personality)
        : World(world), Orders(orders), Difficulty(difficulty), Personality(personality) {}

    void Update(double now);

    const AiWorldView& World;
    AiOrders& Orders;
    const AiDifficulty Difficulty;
    const AiPersonality Personality;

    /// The match clock.
    double Now = 0;
    double Credits = 0;
    /// Something has brought credits in the last minutes.
    bool HasIncome = true;
    /// Things take longer for want of power.
    bool IsShortOfPower = false;

    /// The commander's living units, by id.
    std::vector<EntityState> OwnUnits;
    /// Everybody's, by id, finished or not.
    std::vector<BuildingSnapshot> Buildings;
    /// The construction yard, else any building; none for a commander who has lost them all.
    std::optional<WorldPosition> Base;

    int Harvesters = 0;
    /// All units but harvesters, construction vehicles and decoys.
    int ArmySize = 0;
    /// The enemy's infantry in sight.
    int EnemyInfantry = 0;
    int EnemyArmor = 0;
    int EnemyAir = 0;
    /// Enemies stand in the base.
    bool IsUnderAttack = false;

    /// Own buildings, finished or not.
    int Count(std::string_view buildingType) const;
    bool Owns(std::string_view buildingType) const { return Count(buildingType) > 0; }
    const EntityState* FindOwnUnit(std::string_view unitType) const;

    /// Whether so many credits are left when the unit is paid.
    bool CanAfford(std::string_view unitType, double reserve = 0) const;

    /// Places it as near to the middle of the base as it can.
    bool TryBuild(std::string_view buildingType);
    /// A building that could train the unit and has nothing to do.
    std::optional<EntityKey> FindIdleProducer(std::string_view unitType) const;
    bool TryProduce(std::string_view unitType);

private:
    void LookAtCredits();
    void LookAtBuildings();
    void LookAtUnits();
    void CountOwnUnit(const EntityState& unit);
    void CountEnemy(const EntityState& unit);
    std::optional<CellCoordinate> FindSite(const BuildingDefinition& building) const;

    double lastIncomeAt_ = 0;
};

}  // namespace Ordovan::Core
