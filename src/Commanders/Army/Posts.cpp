#include "Commanders/Army/Posts.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <optional>
#include <span>

#include "Definitions/GameDefinition.h"

namespace Ordovan::Commanders {
namespace {

/// So near to the front of the base, soldiers are at their place.
constexpr double GatheringRadius = 18;
/// Between two orders to those who have strayed.
constexpr double GatheringSeconds = 2;
/// Before a crowd on foot, soldiers wait in so many squads, so far from each other: a grenade hits all who stand close.
constexpr std::size_t MostSquads = 6;
constexpr double SquadDistance = 10;
/// So near to the middle of their squad, soldiers are at their place.
constexpr double SquadRadius = 12;
/// From the yard, when a crowd on foot comes where no tower stands. Whoever is let near it burns it down within
/// seconds.
constexpr double MeetingDistance = 65;
/// From the yard, when vehicles charge: no strike reaches two places, and whoever shoots the yard is soon in reach.
constexpr double ShelterDistance = 55;
/// From the yard, when aircraft may come. Nearer, the strike that opens their attack would hit all soldiers, too.
constexpr double AirGuardDistance = 75;
/// From the yard to the soldiers behind it: no strike reaches them and those before it.
constexpr double ReserveDistance = 55;
/// So long before the first strike may come, soldiers go apart: they have a way to go.
constexpr double PartingSeconds = 10;
/// By then, tanks and bunkers guard the base, too, and soldiers stay together.
constexpr double PartUntil = 540;

std::vector<EntityState> FarFrom(const WorldPosition& place, double radius, std::span<const EntityState> units) {
    std::vector<EntityState> far;
    std::ranges::copy_if(units, std::back_inserter(far),
                         [&](const EntityState& unit) { return GroundDistance(unit.Position, place) > radius; });
    return far;
}

/// The middle of the commander's towers on the crowd's way to the yard.
std::optional<WorldPosition> AmongTowers(const AiBlackboard& board, const WorldPosition& crowd) {
    // Whoever passes them goes hardly farther.
    constexpr double leastAhead = 0.7;
    WorldPosition sum;
    int towers = 0;
    for (const BuildingSnapshot& building : board.OwnBuildings) {
        const WorldPosition place = building.Footprint.Centre(board.World.State().GridSize());
        if (building.IsBuilt && building.DefinitionId == "GuardTower" &&
            GroundDistance(place, crowd) + leastAhead * GroundDistance(place, *board.Base) <
                GroundDistance(*board.Base, crowd)) {
            sum.X += place.X;
            sum.Z += place.Z;
            ++towers;
        }
    }
    return towers > 0 ? std::optional(WorldPosition{sum.X / towers, 0, sum.Z / towers}) : std::nullopt;
}

/// Side by side across the way of the crowd, a few in each order. Whether anybody had to be sent there.
bool LineUp(AiBlackboard& board, std::vector<EntityState> units, const WorldPosition& middle) {
    const GroundVector across = board.AcrossFront(SquadDistance);
    std::ranges::stable_sort(units, {}, [&](const EntityState& unit) {
        return across.Dot({unit.Position.X, unit.Position.Z});
    });
    const std::size_t size = std::max<std::size_t>(2, (units.size() + MostSquads - 1) / MostSquads);
    const double last = static_cast<double>((units.size() + size - 1) / size) - 1;
    bool isAnySent = false;
    for (std::size_t first = 0; first < units.size(); first += size) {
        const WorldPosition place = across.Scaled(static_cast<double>(first / size) - last / 2).From(middle);
        const auto squad = std::span(units).subspan(first, std::min(size, units.size() - first));
        const std::vector<EntityState> strays = FarFrom(place, SquadRadius, squad);
        isAnySent |= board.Orders.Send(CommandKind::AttackMove, strays, place);
    }
    return isAnySent;
}

/// Whether anybody had to be sent there.
bool GatherAt(const AiBlackboard& board, const std::vector<EntityState>& units, const WorldPosition& place,
              CommandKind march) {
    return board.Orders.Send(march, FarFrom(place, GatheringRadius, units), place);
}

/// Takes the nearest out of `units`, if there are any. Alone, each would soon die to the enemy's.
std::vector<EntityState> TakePairOfDogs(std::vector<EntityState>& units, const WorldPosition& place) {
    const auto distanceOf = [&](const EntityState& unit) {
        return unit.DefinitionId == ScoutId ? GroundDistance(unit.Position, place)
                                            : std::numeric_limits<double>::infinity();
    };
    std::vector<EntityState> pair;
    while (pair.size() < 2) {
        const auto nearest = std::ranges::min_element(units, {}, distanceOf);
        if (nearest == units.end() || nearest->DefinitionId != ScoutId) {
            break;
        }
        pair.push_back(*nearest);
        units.erase(nearest);
    }
    return pair;
}

}  // namespace

WorldPosition Posts::WaitingPlace(const AiBlackboard& board) {
    // Tanks drive past whoever waits farther out.
    if (board.Expected.AreTanksComing() && !board.IsCrowdOnFoot()) {
        return board.Front();
    }
    if (board.Crowd) {
        const auto towers = AmongTowers(board, *board.Crowd);
        return towers ? *towers : board.IsCrowdOnFoot() ? board.TowardsEnemy(MeetingDistance) : board.Front();
    }
    // No strike comes before it has charged.
    const bool mayBeStruck = board.Expected.Aircraft() > 0 && board.Elapsed >= GameDefinition::Default.IonCooldown;
    return mayBeStruck ? board.TowardsEnemy(AirGuardDistance) : board.Front();
}

void Posts::Gather(AiBlackboard& board, const std::vector<EntityState>& units) {
    if (board.Now < nextGatheringAt_) {
        return;
    }
    const WorldPosition place = WaitingPlace(board);
    if (board.IsCrowdOnFoot() ? LineUp(board, units, place) : GatherAt(board, units, place, CommandKind::AttackMove)) {
        nextGatheringAt_ = board.Now + GatheringSeconds;
    }
}

void Posts::Shelter(AiBlackboard& board, const std::vector<EntityState>& units) {
    const GroundVector across = board.AcrossFront(ShelterDistance);
    const std::array places{across.From(*board.Base), across.Scaled(-1).From(*board.Base),
                            board.TowardsEnemy(ShelterDistance)};
    for (std::size_t i = 0; i < places.size(); ++i) {
        std::vector<EntityState> group;
        std::ranges::copy_if(units, std::back_inserter(group), [&](const EntityState& unit) {
            return static_cast<std::size_t>(unit.Key.Id) % places.size() == i;
        });
        GatherAt(board, group, places[i], CommandKind::AttackMove);
    }
}

void Posts::FallBack(AiBlackboard& board, const std::vector<EntityState>& units) {
    GatherAt(board, units, *board.Base, CommandKind::Move);
}

void Posts::WatchDerricks(const AiBlackboard& board, std::vector<EntityState>& units) {
    if (!board.IsOpening()) {
        return;
    }
    // The one in the middle first: both sides run there.
    std::vector<WorldPosition> derricks = board.Derricks;
    const WorldPosition enemy = board.Traces.Base().value_or(*board.Base);
    std::ranges::sort(derricks, {}, [&](const WorldPosition& derrick) {
        return std::fabs(GroundDistance(derrick, *board.Base) - GroundDistance(derrick, enemy));
    });
    for (const WorldPosition& derrick : derricks) {
        for (const EntityState& dog : TakePairOfDogs(units, derrick)) {
            GatherAt(board, {dog}, derrick, CommandKind::AttackMove);
        }
    }
}

std::vector<EntityState> Posts::TakeReserve(AiBlackboard& board, std::vector<EntityState>& units) {
    const bool isWanted = board.Difficulty != AiDifficulty::Easy &&
                          board.Elapsed >= GameDefinition::Default.IonCooldown - PartingSeconds &&
                          board.Elapsed < PartUntil &&
                          (board.Traces.Knows("CommunicationsCenter") || !board.Expected.KnowsBase());
    if (!isWanted || !board.Base || !board.Traces.Heart() || board.IsUnderAttack || board.AreVehiclesArriving ||
        board.IsCrowdOnFoot()) {
        return {};
    }
    const auto half = units.end() - std::ssize(units) / 2;
    std::vector<EntityState> reserve(half, units.end());
    units.erase(half, units.end());
    GatherAt(board, reserve, board.TowardsEnemy(-ReserveDistance), CommandKind::Move);
    return reserve;
}

}  // namespace Ordovan::Commanders
