#include "Rusher.h"

#include <algorithm>
#include <limits>
#include <numbers>
#include <set>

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
        {.Name = "early-grenadiers",
         .Buildings = {"Barracks", "Barracks", "Barracks"},
         .Harvesters = 1,
         .Units = {"Grenadier"},
         .AttackAt = 80},
        {.Name = "grenadiers",
         .Buildings = {"Barracks", "Barracks"},
         .Harvesters = 1,
         .Units = {"Grenadier"},
         .AttackAt = 140,
         .MeetingDistance = 300},
        {.Name = "late-grenadiers",
         .Buildings = {"Refinery", "Barracks", "Barracks"},
         .Harvesters = 1,
         .Units = {"Grenadier"},
         .AttackAt = 210,
         .MeetingDistance = 300},
        {.Name = "ring",
         .Buildings = {"Barracks", "Barracks", "Barracks"},
         .Harvesters = 2,
         .Units = {"Grenadier"},
         .AttackAt = 190,
         .MeetingDistance = 180,
         .Sides = 3,
         .Engineers = 4},
        {.Name = "mixed-ring",
         .Buildings = {"Barracks", "Barracks", "Barracks", "Barracks"},
         .Harvesters = 2,
         .Units = {"Grenadier", "Flamethrower", "RocketSoldier", "Minigunner"},
         .AttackAt = 240,
         .MeetingDistance = 180,
         .Sides = 3,
         .Engineers = 4},
        {.Name = "tanks",
         .Buildings = {"WarFactory", "WarFactory"},
         .Harvesters = 3,
         .Units = {"MediumTank"},
         .AttackAt = 300},
        {.Name = "bombers",
         .Buildings = {"CommunicationsCenter", "Airfield", "WarFactory", "ServiceDepot"},
         .Harvesters = 3,
         .Units = {"Bomber"},
         .AttackAt = 320,
         .MeetingDistance = 180,
         .Strikes = true},
        {.Name = "derricks-and-bombers",
         .Buildings = {"Barracks", "CommunicationsCenter", "Airfield", "WarFactory", "ServiceDepot"},
         .Harvesters = 3,
         .Units = {"Bomber"},
         .AttackAt = 320,
         .MeetingDistance = 180,
         .Engineers = 4,
         .Strikes = true},
        {.Name = "gunships",
         .Buildings = {"Barracks", "GuardTower", "GuardTower", "GuardTower", "CommunicationsCenter", "Airfield"},
         .Harvesters = 3,
         .Units = {"Gunship"},
         .AttackAt = 300,
         .MeetingDistance = 180,
         .Strikes = true},
        {.Name = "derricks-and-gunships",
         .Buildings = {"Barracks", "CommunicationsCenter", "Airfield"},
         .Harvesters = 2,
         .Units = {"Gunship"},
         .AttackAt = 240,
         .MeetingDistance = 180,
         .Engineers = 4,
         .Strikes = true},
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
    if (TakesDerricks() || (Picture().ElapsedSeconds >= plan_.AttackAt ? Attacks() : Meets()) || Builds()) {
        return;
    }
    trained_ += TryTrain(plan_.Units[trained_ % plan_.Units.size()], Queue);
}

std::vector<EntityKey> Rusher::TakeIdle(int side, double seconds) {
    const double now = Picture().ElapsedSeconds;
    std::vector<EntityKey> idle;
    for (const std::string_view type : std::set(plan_.Units.begin(), plan_.Units.end())) {
        for (const EntityKey& unit : Own(type)) {
            // Whoever is new joins the next side.
            const auto [sent, isNew] =
                sent_.try_emplace(unit, Sent{static_cast<int>(sent_.size()) % plan_.Sides, -seconds});
            if (sent->second.Side == side && now >= sent->second.At + seconds) {
                idle.push_back(unit);
            }
        }
    }
    idle.resize(std::min(idle.size(), static_cast<std::size_t>(CoreLimits::MaxSelection)));
    for (const EntityKey& unit : idle) {
        sent_.at(unit).At = now;
    }
    return idle;
}

bool Rusher::SendAny(double idleSeconds, const std::function<void(int, const std::vector<EntityKey>&)>& send) {
    for (int side = 0; side < plan_.Sides; ++side) {
        const std::vector<EntityKey> units = TakeIdle(side, idleSeconds);
        if (!units.empty()) {
            send(side, units);
            return true;
        }
    }
    return false;
}

bool Rusher::Attacks() {
    return SendAny(OrderSeconds, [&](int, const std::vector<EntityKey>& units) {
        const auto yard = std::ranges::find_if(*Picture().View->Entities, [&](const auto& entity) {
            return IsEnemy(*entity) && entity->DefinitionId == "ConstructionYard";
        });
        const auto first = Picture().View->Find(units.front());
        const bool isAircraft = UnitDefinitions::Get(first->DefinitionId).IsAir;
        if (yard != Picture().View->Entities->end() &&
            (isAircraft || GroundDistance(first->Position, (*yard)->Position) < YardRadius)) {
            Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(units), (*yard)->Key});
        } else {
            Send(CommandKind::AttackMove, units, EnemyStart());
        }
    });
}

bool Rusher::Meets() {
    return plan_.MeetingDistance > 0 &&
           SendAny(std::numeric_limits<double>::max(), [&](int side, const std::vector<EntityKey>& units) {
               Send(CommandKind::Move, units, MeetingPlace(side));
           });
}

bool Rusher::TakesDerricks() {
    if (engineers_ < plan_.Engineers && Count("Barracks") > 0 && TryTrain("Engineer", Queue)) {
        ++engineers_;
        return true;
    }
    for (const EntityKey& engineer : Own("Engineer")) {
        const auto derrick = takenBy_.contains(engineer) ? std::nullopt : FindDerrickNear(engineer);
        if (derrick) {
            takenBy_[engineer] = derrick->Key;
            // On the attack, he takes what he finds there.
            Send(CommandKind::AttackMove, {engineer}, derrick->Position);
            return true;
        }
    }
    return false;
}

std::optional<EntityState> Rusher::FindDerrickNear(const EntityKey& engineer) const {
    const WorldPosition place = Picture().View->Find(engineer)->Position;
    std::optional<EntityState> nearest;
    for (const EntityState& derrick : Derricks()) {
        const bool isWanted = derrick.Owner != Owner() && std::ranges::none_of(takenBy_, [&](const auto& taken) {
                                  return taken.second == derrick.Key;
                              });
        if (isWanted &&
            (!nearest || GroundDistance(derrick.Position, place) < GroundDistance(nearest->Position, place))) {
            nearest = derrick;
        }
    }
    return nearest;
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

WorldPosition Rusher::MeetingPlace(int side) const {
    const WorldPosition enemy = EnemyStart();
    const auto yard =
        std::ranges::find(*Picture().Buildings, Name("ConstructionYard"), &BuildingSnapshot::DefinitionId);
    const auto home = yard != Picture().Buildings->end() ? Picture().View->Find(yard->Key) : nullptr;
    if (!home) {
        return enemy;
    }
    const double turn = SideAngle + 2 * std::numbers::pi * side / plan_.Sides;
    const double angle = Atan2(home->Position.Z - enemy.Z, home->Position.X - enemy.X) + turn;
    return {enemy.X + plan_.MeetingDistance * Cos(angle), 0, enemy.Z + plan_.MeetingDistance * Sin(angle)};
}

}  // namespace Ordovan::Tools
