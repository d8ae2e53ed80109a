#pragma once

// What a computer commander finds when it looks at the match, anew for each decision. Its nodes read this and give
// their orders through it; what a node must remember, it keeps.

#include <array>
#include <optional>
#include <string_view>
#include <vector>

#include "Commanders/Mind/AiOrders.h"
#include "Commanders/Mind/AiPersonality.h"
#include "Commanders/Mind/EnemyTraces.h"
#include "Commanders/Mind/Expectations.h"
#include "Commanders/Mind/TowerPlaces.h"
#include "Match/Entities/GroundVector.h"
#include "Rules/Computers/AiWorldView.h"

namespace Ordovan::Commanders {

using namespace Match;
using namespace Rules;

/// Runs to the enemy's base to see what stands there.
constexpr std::string_view ScoutId = "AttackDog";

class AiBlackboard {
public:
    AiBlackboard(const AiWorldView& world, AiOrders& orders, AiDifficulty difficulty, AiPersonality personality)
        : World(world),
          Orders(orders),
          Difficulty(difficulty),
          Personality(personality),
          Traces(world),
          Towers(world) {}

    void Update(double now);

    const AiWorldView& World;
    AiOrders& Orders;
    const AiDifficulty Difficulty;
    const AiPersonality Personality;

    EnemyTraces Traces;
    Expectations Expected;
    TowerPlaces Towers;

    /// The match clock.
    double Now = 0;
    /// Since the first decision.
    double Elapsed = 0;
    double Credits = 0;
    /// For what was sold in the last decision; it is no income.
    double Refunds = 0;
    /// Something has brought credits in the last minutes.
    bool HasIncome = true;
    /// Things take longer for want of power.
    bool IsShortOfPower = false;

    /// The commander's living units, by id.
    std::vector<EntityState> OwnUnits;
    /// Those of them that are armed.
    std::vector<EntityState> Fighters;
    /// Units in sight.
    std::vector<EntityState> Enemies;
    /// Their supply trucks near the base. They are counted nowhere else, since nobody fights them like others.
    std::vector<EntityState> EnemyTrucks;
    /// Everybody's, by id, finished or not.
    std::vector<BuildingSnapshot> Buildings;
    /// The commander's of these.
    std::vector<BuildingSnapshot> OwnBuildings;
    /// The construction yard, else any building; none for a commander who has lost them all.
    std::optional<WorldPosition> Base;

    int Harvesters = 0;
    /// All units but harvesters, construction vehicles and decoys.
    int ArmySize = 0;
    /// The enemy's infantry in sight.
    int EnemyInfantry = 0;
    int EnemyArmor = 0;
    int EnemyAir = 0;
    /// Enemies stand in the middle of the base.
    bool IsUnderAttack = false;
    /// Vehicles that run soldiers over will be there within seconds.
    bool AreVehiclesArriving = false;
    /// The enemy who has come nearest to the middle of the base, if any of its buildings is in danger.
    std::optional<WorldPosition> Intruder;
    /// The strongest of the enemies who are together near the base, if they are worth so many credits.
    static constexpr double LeastCrowd = 1000;
    std::optional<WorldPosition> Crowd;
    bool IsCrowdOnFoot() const { return Crowd && EnemyInfantry > EnemyArmor; }

    /// Farther from the middle of the base stand no own buildings but derricks.
    static constexpr double TownRadius = 150;

    /// No aircraft is in sight, or only some that keep away while an army waits elsewhere: they may only be there to
    /// frighten.
    bool IsAirQuiet() const;

    /// An enemy's derrick at which an engineer has just died: whoever guards it would get one after another.
    std::optional<EntityKey> GuardedDerrick;
    /// Where the own ones stand, and those that will soon be: an engineer is on his way there.
    std::vector<WorldPosition> Derricks;

    /// Own buildings, finished or not.
    int Count(std::string_view buildingType) const;
    /// Own towers and bunkers.
    int CountDefences() const;
    bool Owns(std::string_view buildingType) const { return Count(buildingType) > 0; }
    const EntityState* FindOwnUnit(std::string_view unitType) const;
    const EntityState* FindOwnEngineer() const;

    /// What units are worth in a fight, in credits; the wounded less.
    static double StrengthOf(const std::vector<EntityState>& units);
    /// Who stands so far from each other can soon fight.
    static constexpr double FightRadius = 50;
    /// Strength of the enemies in sight around there, defences included.
    double EnemyStrengthAt(const WorldPosition& place, double radius = FightRadius) const;

    /// A battle between computers has lasted too long. Everybody attacks now, and nobody defends or repairs.
    bool MustEnd() const { return mustEnd_; }
    /// None unless it is an enemy's, stands and is in sight.
    std::optional<EntityState> TryGetEnemy(const BuildingSnapshot& building) const;
    /// An enemy's construction yard that can be aimed at.
    std::optional<EntityKey> FindYardInSight() const;
    /// What an enemy has built nearest to this base, from where towers or soldiers may soon come.
    std::optional<WorldPosition> FindOutpost() const;

    const CommanderHabits& Habits() const;
    /// So many more must be able to fight before anything else matters.
    int MissingGuards() const;
    /// Both sides run to the derricks, and it builds only what a guard needs.
    bool IsOpening() const { return Elapsed < Habits().OpeningSeconds; }
    /// It looks at what its enemies build, and trains whoever beats them.
    bool IsWatching() const { return Elapsed < Habits().WatchesUntil; }
    /// Credits that are kept for them and for the first towers.
    double GuardReserve() const;
    /// Something comes in, the base is calm, and somebody guards it: there is time to save for something better.
    bool CanSave() const;

    /// So far from the middle of the base towards the crowd that is near, else towards the enemy's base. Only for who
    /// has a base.
    WorldPosition TowardsEnemy(double distance) const;
    /// Between the yard and the enemy: towers stand there, and soldiers wait under them.
    WorldPosition Front() const;
    /// To one side of the way to the enemy, so long.
    GroundVector AcrossFront(double length) const;
    /// Where towers meet aircraft: two on the enemy's way to the yard, and one on each side of it.
    std::array<WorldPosition, 4> AgainstAircraft() const;

private:
    void LookAtCredits();
    void LookAtBuildings();
    void LookAtUnits();
    void CountOwnUnit(const EntityState& unit);
    void CountEnemy(const EntityState& unit);
    void FindIntruder();
    void FindCrowd();
    bool HasLastedTooLong() const;
    /// Because its side is outnumbered.
    int MoreGuards() const;

    std::optional<double> startedAt_;
    double lastIncomeAt_ = 0;
    bool lackedPower_ = false;
    bool mustEnd_ = false;
    /// Some aircraft are over the base, or soon will be.
    bool isAirNear_ = false;
};

}  // namespace Ordovan::Commanders
