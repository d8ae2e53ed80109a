/*
 * Plays one RushPlan as a small state machine: train a crowd, board carriers if the plan has them,
 * meet near the enemy, then attack until none are left and start over. With each new picture Act
 * tries to lead the units, then to build, then to train, and stops at the first that claims the
 * look. The stage and the time it began are shared by the methods and change through Enter, which
 * the time limits rely on.
 */
#include "Rusher.h"

#include <algorithm>

#include "Match/Entities/IdsOf.h"

namespace Ordovan::Tools {

using namespace Match;
namespace {

/// One order a second.
constexpr double Pause = 1;
// So few wait in each building that credits stay free for the next order.
constexpr std::size_t Queue = 2;
constexpr std::string_view Carrier = "APC";
// Both the size of a boarding group and the count at which a carrier is full.
constexpr std::size_t Seats = 5;
constexpr double BoardingSeconds = 15;
constexpr double MeetingRadius = 30;
constexpr double MeetingShare = 0.85;
constexpr double MeetingSeconds = 80;
/// An enemy so near is fought first.
constexpr double GuardRadius = 40;
/// Between two orders to attack.
constexpr double AttackSeconds = 4;

}  // namespace

// The table is built on the first call and lives until the program ends, so pointers from TryFind
// and the reference in a Rusher stay valid.
std::span<const RushPlan> Rusher::Plans() {
    static const std::vector<RushPlan> plans{
        {.Name = "flamethrowers",
         .Buildings = {"Barracks", "Barracks", "Barracks"},
         .Unit = "Flamethrower",
         .Crowd = 14,
         .MeetingDistance = 130},
        {.Name = "grenadiers",
         .Buildings = {"Barracks", "Barracks", "Barracks"},
         .Unit = "Grenadier",
         .Crowd = 17,
         .MeetingDistance = 130,
         .BeatsGuard = true},
        {.Name = "carriers",
         .Buildings = {"Barracks", "WarFactory"},
         .Unit = "Flamethrower",
         .Crowd = 10,
         .MeetingDistance = 30,
         .Carriers = 2},
        {.Name = "gunships", .Buildings = {"CommunicationsCenter", "Airfield"}, .Unit = "Gunship", .Crowd = 2},
        {.Name = "engineers", .Buildings = {"Barracks"}, .Unit = "Engineer", .Crowd = 4},
    };
    return plans;
}

const RushPlan* Rusher::TryFind(std::string_view name) {
    const auto plan = std::ranges::find(Plans(), name, &RushPlan::Name);
    return plan == Plans().end() ? nullptr : &*plan;
}

// Keeps a reference to the plan, which must outlive the player.
Rusher::Rusher(Hosting::MatchSession& match, std::int64_t owner, const RushPlan& plan)
    : ScriptedPlayer(match, owner, Pause, Pause), plan_(plan) {}

// Training comes last, so it gets the credits that leading and building leave alone. Carriers are
// trained before the crowd.
void Rusher::Act() {
    if (Leads() || Builds()) {
        return;
    }
    TryTrain(Own(Carrier).size() < plan_.Carriers ? Carrier : plan_.Unit, Queue);
}

// True ends the look; false lets Act go on to build and train. Reinforcements are thus trained
// during the march and the attack too, and Own picks them up for the next order.
bool Rusher::Leads() {
    const std::vector<EntityKey> units = Own(plan_.Unit);
    switch (stage_) {
        case Stage::Training:
            if (units.size() < plan_.Crowd || Own(Carrier).size() < plan_.Carriers) {
                return false;
            }
            // The look is spent here even if no march is ordered, as for gunships, whose
            // MeetingDistance is 0. They pass through Meeting on the next look and attack after
            // that.
            Enter(plan_.Carriers > 0 ? Stage::Boarding : Stage::Meeting);
            if (plan_.Carriers == 0 && plan_.MeetingDistance > 0) {
                Send(CommandKind::Move, units, MeetingPlace());
            }
            return true;
        case Stage::Boarding:
            return Boards();
        case Stage::Meeting:
            if (plan_.Carriers > 0) {
                return GetsOut();
            }
            if (plan_.MeetingDistance == 0 || HaveMet(units)) {
                Enter(Stage::Attacking);
            }
            return false;
        case Stage::Attacking:
            if (units.empty()) {
                Enter(Stage::Training);
            }
            return Attacks();
    }
    return false;
}

bool Rusher::Boards() {
    const std::vector<EntityKey> units = Own(plan_.Unit);
    const std::vector<EntityKey> carriers = Own(Carrier);
    const auto& transports = *Picture().View->OwnTransports;
    // True for an empty list as well, so with no transports listed the stage does not wait.
    const bool isFull =
        std::ranges::all_of(transports, [](const auto& transport) { return transport.Passengers.size() >= Seats; });
    if (units.empty() || isFull || Picture().ElapsedSeconds >= stageSince_ + MeetingSeconds) {
        Enter(Stage::Meeting);
        Send(CommandKind::Move, carriers, MeetingPlace());
        return true;
    }
    // Carrier i takes units from i * 5 up to the next five: of 7 units, the first carrier gets 0
    // to 4 and the second 5 and 6. One order goes out per look, so the second carrier has its turn
    // a look later.
    for (std::size_t i = 0; i < carriers.size() && i * Seats < units.size(); ++i) {
        const auto boarded = boardedAt_.find(carriers[i]);
        // A carrier is left alone for 15 seconds after its order, so that the units can walk to
        // it, and is then ordered again for those who did not make it.
        if (boarded == boardedAt_.end() || Picture().ElapsedSeconds >= boarded->second + BoardingSeconds) {
            boardedAt_[carriers[i]] = Picture().ElapsedSeconds;
            const auto first = units.begin() + static_cast<std::ptrdiff_t>(i * Seats);
            const auto last = units.begin() + static_cast<std::ptrdiff_t>(std::min(units.size(), (i + 1) * Seats));
            Order(CommandKind::LoadTransport, Payload::UnitsTarget{IdsOf({first, last}), carriers[i]});
            return true;
        }
    }
    return false;
}

bool Rusher::GetsOut() {
    // Deals with the first loaded carrier found and returns, so carriers unload one after another.
    // The attack begins once no carrier in view has passengers.
    for (const auto& transport : *Picture().View->OwnTransports) {
        const auto carrier = Picture().View->Find(transport.Transport);
        if (carrier && !transport.Passengers.empty()) {
            // After 80 seconds they get out wherever they are, so a blocked carrier cannot hold up
            // the attack for good.
            const bool isThere = GroundDistance(carrier->Position, MeetingPlace()) < MeetingRadius / 2 ||
                                 Picture().ElapsedSeconds >= stageSince_ + MeetingSeconds;
            if (isThere) {
                Order(CommandKind::UnloadTransport, Payload::Entity{carrier->Key});
            }
            return isThere;
        }
    }
    Enter(Stage::Attacking);
    return false;
}

bool Rusher::Attacks() {
    const std::vector<EntityKey> units = Own(plan_.Unit);
    if (units.empty() || Picture().ElapsedSeconds < attackedAt_ + AttackSeconds) {
        return false;
    }
    attackedAt_ = Picture().ElapsedSeconds;
    // The first unit stands for the whole crowd when looking for guards. Its key comes from the
    // same picture, so Find has it.
    const WorldPosition place = Picture().View->Find(units.front())->Position;
    const auto guard = std::ranges::find_if(*Picture().View->Entities, [&](const auto& entity) {
        return IsEnemy(*entity) && entity->Key.Kind == EntityKind::Unit && !entity->IsRemembered &&
               entity->DefinitionId != "Harvester" && GroundDistance(entity->Position, place) < GuardRadius;
    });
    if (plan_.BeatsGuard && guard != Picture().View->Entities->end()) {
        Send(CommandKind::AttackMove, units, (*guard)->Position);
        return true;
    }
    // A remembered yard will do here, unlike a remembered guard. Until one is known, the units
    // fight their way to the enemy's start.
    const auto yard = std::ranges::find_if(*Picture().View->Entities, [&](const auto& entity) {
        return IsEnemy(*entity) && entity->DefinitionId == "ConstructionYard";
    });
    if (yard != Picture().View->Entities->end()) {
        Order(CommandKind::AttackTarget, Payload::UnitsTarget{IdsOf(units), (*yard)->Key});
    } else {
        Send(CommandKind::AttackMove, units, EnemyStart());
    }
    return true;
}

bool Rusher::Builds() {
    // Waits until everything is finished, or a plant still going up would be followed by another
    // on each look. If the plant cannot be placed, the look is left to training.
    if (IsShortOfPower() && std::ranges::all_of(*Picture().Buildings, &BuildingSnapshot::IsBuilt)) {
        return TryBuild("PowerPlant");
    }
    // The plan names a building as often as it wants it: with two Barracks standing and three
    // listed, 2 < 3 asks for another. The order of the list is the order of building.
    const auto missing = std::ranges::find_if(plan_.Buildings, [&](std::string_view building) {
        return Count(building) < std::ranges::count(plan_.Buildings, building);
    });
    if (missing != plan_.Buildings.end()) {
        TryBuild(*missing);
    }
    // True even when TryBuild failed, which holds back training and saves the credits for the
    // missing building.
    return missing != plan_.Buildings.end();
}

bool Rusher::HaveMet(const std::vector<EntityKey>& units) const {
    const auto there = std::ranges::count_if(units, [&](const EntityKey& unit) {
        return GroundDistance(Picture().View->Find(unit)->Position, MeetingPlace()) < MeetingRadius;
    });
    // Measured against the plan's crowd and not the units alive: of 14, 0.85 makes 11.9, so 12
    // must be there. Losses on the way can make that impossible, hence the time limit.
    return static_cast<double>(there) >= MeetingShare * static_cast<double>(plan_.Crowd) ||
           Picture().ElapsedSeconds >= stageSince_ + MeetingSeconds;
}

WorldPosition Rusher::MeetingPlace() const {
    const WorldPosition enemy = EnemyStart();
    const WorldPosition home = OwnStart();
    // The share of the way back from the enemy to home. With the enemy at X 600, home at X 100 and
    // the same Z, a distance of 130 gives 130 / 500 = 0.26, and so X 470.
    const double share = plan_.MeetingDistance / GroundDistance(home, enemy);
    return {enemy.X + (home.X - enemy.X) * share, 0, enemy.Z + (home.Z - enemy.Z) * share};
}

void Rusher::Enter(Stage stage) {
    stage_ = stage;
    stageSince_ = Picture().ElapsedSeconds;
}

}  // namespace Ordovan::Tools
