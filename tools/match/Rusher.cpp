#include "Rusher.h"

#include <algorithm>
#include <limits>
#include <numbers>

#include "Base/Trigonometry.h"
#include "Definitions/UnitDefinitions.h"
#include "Match/Entities/IdsOf.h"

namespace Ordovan::Tools {

using namespace Match;
namespace {

/// One order a second.
constexpr double Pause = 1;
/// So near to the yard, all shoot at nothing else.
constexpr double YardRadius = 70;
/// Between two orders to the same units.
constexpr double OrderSeconds = 12;
/// Between the straight way to the enemy and the place where they meet.
constexpr double SideAngle = std::numbers::pi / 6;
constexpr std::size_t Queue = 2;

}  // namespace

std::span<const RushPlan> Rusher::Plans() {
    static const std::vector<RushPlan> plans{
        {"early-grenadiers", {"Barracks", "Barracks", "Barracks"}, 1, "Grenadier", 80},
        {"grenadiers", {"Barracks", "Barracks"}, 1, "Grenadier", 140, 300},
        {"late-grenadiers", {"Refinery", "Barracks", "Barracks"}, 1, "Grenadier", 210, 300},
        {"tanks", {"WarFactory", "WarFactory"}, 3, "MediumTank", 300},
        {"bombers", {"CommunicationsCenter", "Airfield", "WarFactory", "ServiceDepot"}, 3, "Bomber", 320, 180, true},
        {"gunships",
         {"Barracks", "GuardTower", "GuardTower", "GuardTower", "CommunicationsCenter", "Airfield"},
         3,
         "Gunship",
         300,
         180,
         true},
    };
    return plans;
}

const RushPlan* Rusher::TryFind(std::string_view name) {
    const auto plan = std::ranges::find(Plans(), name, &RushPlan::Name);
    return plan == Plans().end() ? nullptr : &*plan;
}

Rusher::Rusher(Hosting::MatchSession& match, std::int64_t owner, const RushPlan& plan)
    : ScriptedPlayer(match, owner, Pause, Pause), plan_(plan) {}

void Rusher::Act() {
    if ((Picture().ElapsedSeconds >= plan_.AttackAt ? Attacks() : Meets()) || Builds()) {
        return;
    }
    TryTrain(plan_.Unit, Queue);
}

std::vector<EntityKey> Rusher::TakeIdle(double seconds) {
    std::vector<EntityKey> idle = Own(plan_.Unit);
    std::erase_if(idle, [&](const EntityKey& unit) {
        const auto sent = sent_.find(unit);
        return sent != sent_.end() && Picture().ElapsedSeconds < sent->second + seconds;
    });
    idle.resize(std::min(idle.size(), static_cast<std::size_t>(CoreLimits::MaxSelection)));
    for (const EntityKey& unit : idle) {
        sent_[unit] = Picture().ElapsedSeconds;
    }
    return idle;
}

bool Rusher::Attacks() {
    const std::vector<EntityKey> units = TakeIdle(OrderSeconds);
    if (units.empty()) {
        return false;
    }
    const auto yard = std::ranges::find_if(*Picture().View->Entities, [&](const auto& entity) {
        return IsEnemy(*entity) && entity->DefinitionId == "ConstructionYard";
    });
    const auto first = Picture().View->Find(units.front());
    const bool isAircraft = UnitDefinitions::Get(plan_.Unit).IsAir;
    if (yard != Picture().View->Entities->end() &&
        (isAircraft || GroundDistance(first->Position, (*yard)->Position) < YardRadius)) {
        Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(units), (*yard)->Key});
    } else {
        Send(CommandKind::AttackMove, units, EnemyStart());
    }
    return true;
}

bool Rusher::Meets() {
    const std::vector<EntityKey> units =
        plan_.MeetingDistance > 0 ? TakeIdle(std::numeric_limits<double>::max()) : std::vector<EntityKey>{};
    if (units.empty()) {
        return false;
    }
    Send(CommandKind::Move, units, MeetingPlace());
    return true;
}

bool Rusher::Builds() {
    if (plan_.Strikes && Count("CommunicationsCenter") > 0 &&
        std::ranges::any_of(*Picture().View->OwnAbilities,
                            [](const auto& ability) { return ability.Ability == "ion" && ability.Available; })) {
        Order(CommandKind::IonStrike, Payload::At{EnemyStart(), "ion"});
        return true;
    }
    if (IsShortOfPower() && std::ranges::all_of(*Picture().Buildings, &BuildingSnapshot::IsBuilt)) {
        return TryBuild("PowerPlant");
    }
    if (Own("Harvester").size() < plan_.Harvesters && TryTrain("Harvester", Queue)) {
        return true;
    }
    for (const std::string_view building : plan_.Buildings) {
        // The first refinery was there before.
        const auto wanted = std::ranges::count(plan_.Buildings, building) + (building == "Refinery" ? 1 : 0);
        if (Count(building) < wanted) {
            TryBuild(building);
            return true;
        }
    }
    return false;
}

WorldPosition Rusher::MeetingPlace() const {
    const WorldPosition enemy = EnemyStart();
    const auto yard =
        std::ranges::find(*Picture().Buildings, Name("ConstructionYard"), &BuildingSnapshot::DefinitionId);
    const auto home = yard != Picture().Buildings->end() ? Picture().View->Find(yard->Key) : nullptr;
    if (!home) {
        return enemy;
    }
    const double angle = Atan2(home->Position.Z - enemy.Z, home->Position.X - enemy.X) + SideAngle;
    return {enemy.X + plan_.MeetingDistance * Cos(angle), 0, enemy.Z + plan_.MeetingDistance * Sin(angle)};
}

}  // namespace Ordovan::Tools
