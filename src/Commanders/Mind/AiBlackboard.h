#pragma once

// What a computer commander finds when it looks at the match, anew for each decision, and the two things that it does
// most: build and train. Its nodes read this and give their orders through it; what a node must remember, it keeps.

#include <optional>
#include <string_view>
#include <vector>

#include "Commanders/Mind/AiOrders.h"
#include "Commanders/Mind/AiPersonality.h"
#include "Commanders/Mind/EnemySearch.h"
#include "Rules/Computers/AiWorldView.h"

namespace Ordovan::Commanders {

using namespace Match;
using namespace Rules;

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
    /// Since the first decision.
    double Elapsed = 0;
    double Credits = 0;
    /// Something has brought credits in the last minutes.
    bool HasIncome = true;
    /// So little crystal is left that nobody needs a second harvester. It grows back in time.
    bool IsMapBarren = false;
    /// Things take longer for want of power.
    bool IsShortOfPower = false;

    /// The commander's living units, by id.
    std::vector<EntityState> OwnUnits;
    /// Those of them that are armed.
    std::vector<EntityState> Fighters;
    /// Units in sight.
    std::vector<EntityState> Enemies;
    /// Everybody's, by id, finished or not.
    std::vector<BuildingSnapshot> Buildings;
    /// The construction yard, else any building; none for a commander who has lost them all.
    std::optional<WorldPosition> Base;
    /// Where to attack.
    std::optional<WorldPosition> EnemyBase;

    int Harvesters = 0;
    /// All units but harvesters, construction vehicles and decoys.
    int ArmySize = 0;
    /// The enemy's infantry in sight.
    int EnemyInfantry = 0;
    int EnemyArmor = 0;
    int EnemyAir = 0;
    /// Enemies stand in the middle of the base.
    bool IsUnderAttack = false;
    /// The army has been sent to the enemy in this decision.
    bool HasJustAttacked = false;

    /// Own buildings, finished or not.
    int Count(std::string_view buildingType) const;
    bool Owns(std::string_view buildingType) const { return Count(buildingType) > 0; }
    const EntityState* FindOwnUnit(std::string_view unitType) const;
    const EntityState* FindOwnEngineer() const;

    const CommanderHabits& Habits() const { return HabitsOf(Difficulty); }
    /// Something comes in, the base is calm, and somebody guards it: there is time to save for something better.
    bool CanSave() const;
    /// It could be built if there were more credits.
    bool OnlyLacksCreditsFor(std::string_view buildingType) const;
    /// Whether so many credits are left when the unit is paid.
    bool CanAfford(std::string_view unitType, double reserve = 0) const;

    /// Places it as near to the middle of the base as it can.
    bool TryBuild(std::string_view buildingType);
    /// A building that could train the unit and has nothing to do.
    std::optional<EntityKey> FindIdleProducer(std::string_view unitType) const;
    bool TryProduce(std::string_view unitType);
    /// Sells so many of its buildings that the price can be paid, the newest first, but none that bring something in.
    /// None at all when they don't suffice.
    bool TrySellFor(double price);
    /// One at a time, when so many credits are left.
    bool TryTrainEngineer(double reserve = 0);

private:
    void LookAtCredits();
    void LookAtBuildings();
    void LookAtUnits();
    void CountOwnUnit(const EntityState& unit);
    void CountEnemy(const EntityState& unit);
    std::optional<CellCoordinate> FindSite(const BuildingDefinition& building) const;

    std::optional<double> startedAt_;
    double lastIncomeAt_ = 0;
    /// For what was sold in the last decision; it is no income.
    double refunds_ = 0;
    EnemySearch search_;
};

}  // namespace Ordovan::Commanders
