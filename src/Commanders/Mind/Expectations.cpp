#include "Commanders/Mind/Expectations.h"

#include <algorithm>

#include "Commanders/Mind/AiBlackboard.h"
#include "Rules/Economy/EconomyRules.h"

namespace Ordovan::Commanders {
namespace {

/// An airfield soon has so many aircraft.
constexpr int FirstSquadron = 5;
/// So many soldiers are a crowd.
constexpr int CrowdSize = 10;
/// So many credits in tanks each soldier stops.
constexpr double TanksForSoldier = 150;
/// Against so few, nobody is trained who does nothing else.
constexpr int FewForTanks = 5;

/// So near to its yard, soldiers and towers guard an enemy's base.
constexpr double YardRadius = 120;
/// Whoever sees the yard again after so long is there another time.
constexpr double VisitSeconds = 20;
/// Whoever passes sees one part after the other.
constexpr double LookSeconds = 8;
/// So long, nothing great is built.
constexpr double MemorySeconds = 60;

/// What comes in each second.
constexpr double Income = 12;
/// The cheapest who come in crowds.
constexpr double SoldierPrice = 200;
/// Some of it isn't spent yet.
constexpr double SpentShare = 0.8;

bool IsTank(const EntityState& unit) {
    return UnitDefinitions::Get(unit.DefinitionId).ArmorType == ArmorType::HeavyVehicle &&
           UnitDefinitions::Get(unit.DefinitionId).Damage > 0;
}

bool IsSoldier(const EntityState& unit) {
    return UnitDefinitions::Get(unit.DefinitionId).ArmorType == ArmorType::Infantry;
}

}  // namespace

void Expectations::Update(const AiBlackboard& board) {
    LookAtYard(board);
    const auto strengthOf = [&](bool (*isOfKind)(const EntityState&)) {
        std::vector<EntityState> units;
        std::ranges::copy_if(board.Enemies, std::back_inserter(units), isOfKind);
        return AiBlackboard::StrengthOf(units);
    };
    const int forTanks = static_cast<int>(strengthOf(IsTank) / TanksForSoldier);
    forTanks_ = std::max(forTanks_, forTanks);
    seenSoldiers_ = std::max(seenSoldiers_, static_cast<int>(strengthOf(IsSoldier) / SoldierPrice));
    soldiers_ = std::max(seenSoldiers_, SoldiersOutOfSight(board));
    const auto tanks = std::ranges::count_if(board.Enemies, IsTank);
    army_ = std::max({army_, soldiers_, board.EnemyInfantry + board.EnemyArmor - static_cast<int>(tanks) + forTanks});
    strength_ = std::max({strength_, AiBlackboard::StrengthOf(board.Enemies), SoldierPrice * soldiers_});

    const bool hasFactoryOnly = board.Traces.Knows("WarFactory") && !board.Traces.Knows("Barracks");
    areTanksComing_ = hasFactoryOnly || (forTanks_ > FewForTanks && forTanks_ > soldiers_);
    const bool mayHaveAirfield = board.Elapsed >= board.Habits().AircraftAt && !knowsBase_;
    aircraft_ =
        std::max({aircraft_, board.EnemyAir, board.Traces.Knows("Airfield") || mayHaveAirfield ? FirstSquadron : 0});
}

bool Expectations::IsCrowdComing() const {
    return soldiers_ >= CrowdSize && !areTanksComing_;
}

void Expectations::LookAtYard(const AiBlackboard& board) {
    if (const auto yard = board.FindYardInSight()) {
        if (!visitedAt_ || board.Now - sawYardAt_ > VisitSeconds) {
            yardGuard_.reset();
            visitedAt_ = board.Now;
        }
        sawYardAt_ = board.Now;
        const WorldPosition place = board.World.State().TryGetEntity(*yard)->Position;
        // Aircraft guard nothing.
        std::vector<EntityState> aircraft;
        std::ranges::copy_if(board.Enemies, std::back_inserter(aircraft), [&](const EntityState& enemy) {
            return GroundDistance(enemy.Position, place) < YardRadius &&
                   UnitDefinitions::Has(enemy.DefinitionId, &UnitDefinition::IsAir);
        });
        yardGuard_ = std::max(yardGuard_.value_or(0),
                              board.EnemyStrengthAt(place, YardRadius) - AiBlackboard::StrengthOf(aircraft));
    }
    hasLooked_ = visitedAt_ && board.Now - *visitedAt_ >= LookSeconds;
    knowsBase_ = hasLooked_ && board.Now - sawYardAt_ < MemorySeconds;
}

int Expectations::SoldiersOutOfSight(const AiBlackboard& board) const {
    // One alone couldn't train a crowd. Whoever has a tank has hidden a factory.
    const bool hasBarracksOnly = knowsBase_ && board.Traces.Count("Barracks") > 1 && forTanks_ == 0 &&
                                 !board.Traces.Knows("WarFactory") && !board.Traces.Knows("CommunicationsCenter");
    return hasBarracksOnly ? static_cast<int>(SpentShare * Unseen(board) / SoldierPrice) : 0;
}

double Expectations::Unseen(const AiBlackboard& board) {
    const auto economy = EconomyRulesOptions::FromMode(board.World.State().Kind());
    return economy.StartingCredits + Income * economy.IncomeMultiplier * board.Elapsed - board.Traces.Spent();
}

}  // namespace Ordovan::Commanders
