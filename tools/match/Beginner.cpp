/*
 * Decides on one thing to build or train in each Act, then leads the tanks. Buildings come first;
 * units are trained only when no building was begun. Tanks gather at home and meet intruders until
 * there are enough for an attack, which then goes on until few are left.
 */
#include "Beginner.h"

#include <algorithm>
#include <array>

#include "Match/Map/FindAround.h"

namespace Ordovan::Tools {

using namespace Match;
namespace {

constexpr double FirstLookAt = 15;
/// Between two things that the beginner does.
constexpr double Pause = 6;
constexpr std::size_t Soldiers = 4;
constexpr std::size_t Tanks = 12;
/// With so few, an attack is over.
constexpr std::size_t TooFew = 3;
/// An enemy so near to a building is one that the beginner minds.
constexpr double HomeRadius = 50;

}  // namespace

Beginner::Beginner(Hosting::MatchSession& match, std::int64_t owner)
    : ScriptedPlayer(match, owner, FirstLookAt, Pause) {}

void Beginner::Act() {
    if (!BuildsUp()) {
        // Soldiers only fill the time until there is a war factory. From then on a harvester is
        // replaced if none is left, and everything else goes into tanks.
        const bool wantsSoldier = Own("Minigunner").size() < Soldiers && Count("WarFactory") == 0;
        TryTrain(wantsSoldier ? "Minigunner" : Own("Harvester").empty() ? "Harvester" : "MediumTank", 1);
    }
    LeadTanks();
}

bool Beginner::BuildsUp() {
    const auto wanted = [&]() -> std::string_view {
        if (IsShortOfPower()) {
            return "PowerPlant";
        }
        // In the order of building: the first type with a count of 0 is wanted next, so a lost one
        // is also replaced.
        constexpr std::array<std::string_view, 4> base{"PowerPlant", "Refinery", "Barracks", "WarFactory"};
        const auto missing = std::ranges::find_if(base, [&](std::string_view type) { return Count(type) == 0; });
        return missing == base.end() ? "" : *missing;
    }();
    // One building at a time. While one is unfinished this answers false, and Act trains units
    // instead.
    const bool isBuilding = !std::ranges::all_of(*Picture().Buildings, &BuildingSnapshot::IsBuilt);
    return !wanted.empty() && !isBuilding && TryBuild(wanted);
}

void Beginner::LeadTanks() {
    const std::vector<EntityKey> tanks = Own("MediumTank");
    // Two thresholds keep the attack from flickering: it starts at 12 tanks, goes on with 3, and
    // ends at 2. The tanks then stay back until there are 12 again.
    isAttacking_ = isAttacking_ ? tanks.size() >= TooFew : tanks.size() >= Tanks;
    if (tanks.empty()) {
        return;
    }
    if (isAttacking_) {
        Send(CommandKind::AttackMove, tanks, FindTarget(Picture().View->Find(tanks.front())->Position));
    } else if (const auto intruder = FindIntruder()) {
        Send(CommandKind::AttackMove, tanks, *intruder);
    }
}

// Answers the first enemy unit, in the order of the view, that is less than 50 units from some
// building of the player, or nothing.
std::optional<WorldPosition> Beginner::FindIntruder() const {
    for (const auto& entity : *Picture().View->Entities) {
        if (IsEnemy(*entity) && entity->Key.Kind == EntityKind::Unit &&
            std::ranges::any_of(*Picture().View->Entities, [&](const auto& own) {
                return own->Owner == Owner() && own->Key.Kind == EntityKind::Building &&
                       GroundDistance(own->Position, entity->Position) < HomeRadius;
            })) {
            return entity->Position;
        }
    }
    return std::nullopt;
}

WorldPosition Beginner::FindTarget(const WorldPosition& from) const {
    std::optional<WorldPosition> nearest;
    for (const auto& entity : *Picture().View->Entities) {
        // Derricks are left to engineers.
        const bool isTarget =
            IsEnemy(*entity) && entity->Key.Kind == EntityKind::Building && entity->DefinitionId != "OilDerrick";
        // Distances are taken from the first tank, which stands for the whole group.
        if (isTarget && (!nearest || GroundDistance(entity->Position, from) < GroundDistance(*nearest, from))) {
            nearest = entity->Position;
        }
    }
    // With no enemy building in view, the tanks head for the place where the enemy started.
    return nearest.value_or(EnemyStart());
}

}  // namespace Ordovan::Tools
