#include "Commanders/Army/ArmyNode.h"

#include <algorithm>
#include <array>
#include <functional>
#include <utility>

namespace Ordovan::Commanders {
namespace {

/// So many soldiers who hit aircraft then stay at home, with all vehicles that are made for it.
constexpr int AirGuard = 6;
/// From here, artillery reaches the yard.
constexpr double DoorstepRadius = 60;
/// Enemies so near to the yard soon get there.
constexpr double ApproachRadius = 250;
/// Farther out, only so many meet a crowd as are surely stronger, or one dog would lure the whole army away.
constexpr double Superiority = 2;
/// Between two scouts.
constexpr double ScoutSeconds = 30;
/// So many go at once to an enemy's yard when they are stronger than its guard.
constexpr std::size_t LeastToOverrun = 6;
/// Of the strongest enemies that were ever seen: so many may come back to defend it, or be on their way here.
constexpr double ShareElsewhere = 0.3;
/// So much strength stays at home then, in credits, or such a share of it, or of what the enemy hasn't shown: a yard
/// without a guard may be a bait.
constexpr double LastGuard = 800;
constexpr double LastShare = 0.3;
constexpr double UnseenShare = 0.4;
/// Farther from the yard, nobody runs after aircraft, which would shoot one after the other. Under the towers, they
/// fall.
constexpr double AirDefenceRadius = 60;
/// In credits: engineers and harvesters don't fight, but somebody has to see to them.
constexpr double LeastStrength = 300;
/// So many shoot a building down before others stand beside it.
constexpr double PartyStrength = 2000;

/// They take turns.
constexpr std::array Approaches{Approach::Straight, Approach::Left, Approach::Right};

double SpeedOf(const EntityState& unit) {
    return UnitDefinitions::Get(unit.DefinitionId).Speed;
}

/// So many make an attack.
int Needed(const AiBlackboard& board) {
    return std::clamp(AiPersonalityProfile::AttackThreshold(board.Personality, board.Difficulty),
                      board.Habits().SmallestWave, board.Habits().LargestArmy);
}

/// Takes them out of `units`: so many that they have the strength, or all.
std::vector<EntityState> TakeNearest(std::vector<EntityState>& units, const WorldPosition& place, double strength) {
    std::ranges::stable_sort(units, {}, [&](const EntityState& unit) { return GroundDistance(unit.Position, place); });
    std::vector<EntityState> nearest;
    for (auto next = units.begin(); next != units.end() && AiBlackboard::StrengthOf(nearest) < strength; ++next) {
        nearest.push_back(*next);
    }
    units.erase(units.begin(), units.begin() + static_cast<std::ptrdiff_t>(nearest.size()));
    return nearest;
}

/// Takes those out of `units` who guard the base, or whoever waits for the army to leave would find nobody there.
void LeaveGuard(const AiBlackboard& board, std::vector<EntityState>& units) {
    // Nobody holds a crowd as well, nor dies as soon on the way.
    if (!board.MustEnd()) {
        std::erase_if(units, [](const EntityState& unit) { return unit.DefinitionId == "Sniper"; });
    }
    const double crowd = board.Crowd ? Superiority * board.EnemyStrengthAt(*board.Crowd) : 0;
    const double unseen = board.Habits().GuardForUnseen * Expectations::Unseen(board);
    TakeNearest(units, board.Crowd.value_or(*board.Base), std::max({crowd, unseen, board.Habits().HomeGuard}));
}

}  // namespace

bool ArmyNode::Tick(AiBlackboard& board) {
    CallHome(board);
    std::erase_if(waves_, [&](AttackWave& wave) { return !wave.Tick(board); });
    std::vector<EntityState> units = ThoseAtHome(board);
    return GuardHome(board, units) && SendOut(board, units);
}

bool ArmyNode::GuardHome(AiBlackboard& board, std::vector<EntityState>& units) {
    if (board.Base) {
        Posts::WatchDerricks(board, units);
        demolition_.Tick(board, units);
        trucks_.Tick(board, units);
    }
    const double defence = AiBlackboard::StrengthOf(units);
    const std::vector<EntityState> reserve = Posts::TakeReserve(board, units);
    if (board.Base && charge_.Update(board) && !board.AreVehiclesArriving && !board.MustEnd()) {
        Posts::Shelter(board, units);
        return false;
    }
    if (board.Intruder && !Defend(board, units, defence)) {
        return false;
    }
    if (!board.Traces.Heart()) {
        search_.Tick(board, units);
        return false;
    }
    if (!board.Base) {
        return false;
    }
    RazeOutpost(board, units);
    posts_.Gather(board, units);
    units.insert(units.end(), reserve.begin(), reserve.end());
    return true;
}

bool ArmyNode::SendOut(AiBlackboard& board, std::vector<EntityState>& units) {
    Scout(board, units);
    if (TryOverrun(board, units)) {
        return true;
    }
    LeaveAirGuard(board, units);
    LeaveGuard(board, units);
    // The pause becomes shorter when a battle must end.
    nextDepartureAt_ = std::min(nextDepartureAt_, board.Now + board.Habits().DeparturePause);
    if (board.Now < nextDepartureAt_) {
        return false;
    }
    if (board.Elapsed < board.Habits().FirstAttackAt) {
        Raid(board, units);
        return false;
    }
    if (static_cast<int>(units.size()) < Needed(board)) {
        return false;
    }
    units.resize(std::min(units.size(), static_cast<std::size_t>(board.Habits().LargestWave)));
    SetOut(board, units, AttackWave::Purpose::Attack);
    return true;
}

std::vector<EntityState> ArmyNode::ThoseAtHome(const AiBlackboard& board) const {
    std::vector<EntityState> units;
    std::ranges::copy_if(board.Fighters, std::back_inserter(units), [&](const EntityState& unit) {
        return std::ranges::none_of(waves_, [&](const AttackWave& wave) { return wave.Has(unit); });
    });
    return units;
}

void ArmyNode::CallHome(const AiBlackboard& board) {
    if (board.Crowd && board.EnemyStrengthAt(*board.Crowd) > AiBlackboard::StrengthOf(ThoseAtHome(board))) {
        std::erase_if(waves_, [&](const AttackWave& wave) { return wave.IsNearerTo(board, *board.Base); });
    }
}

void ArmyNode::LeaveAirGuard(const AiBlackboard& board, std::vector<EntityState>& units) {
    // The few that an easy commander has would all stay.
    if (board.MustEnd() || board.Expected.Aircraft() == 0 || board.Difficulty == AiDifficulty::Easy) {
        return;
    }
    int missing = AirGuard;
    std::erase_if(units, [&](const EntityState& unit) {
        return UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::HuntsAircraft) ||
               (UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::CanHitAir) && missing-- > 0);
    });
}

bool ArmyNode::Defend(AiBlackboard& board, std::vector<EntityState>& units, double defence) {
    const WorldPosition& place = *board.Intruder;
    const double distance = GroundDistance(place, *board.Base);
    const double intruders = board.EnemyStrengthAt(place);
    const double enemies = std::max(intruders, board.EnemyStrengthAt(*board.Base, ApproachRadius));
    // For a derrick, nobody runs into an army that may be on its way.
    const double seen = distance > AiBlackboard::TownRadius ? board.Expected.Strength() : 0;
    const bool areStronger = std::max(enemies, seen) > defence;
    if (enemies > Superiority * defence && distance > DoorstepRadius && board.EnemyInfantry > board.EnemyArmor) {
        // Not even towers help against so many on foot. At the yard, they arrive one after another.
        Posts::FallBack(board, units);
        return false;
    }
    const bool isFarOff =
        distance > Posts::YardRadius && GroundDistance(place, Posts::WaitingPlace(board)) > AiBlackboard::FightRadius;
    const bool isAirRaid = board.EnemyAir > 0 && board.EnemyAir >= board.EnemyInfantry + board.EnemyArmor;
    if (isAirRaid && distance > AiBlackboard::TownRadius) {
        // Nobody reaches it there, and a single gunship would keep the whole army at home.
        return true;
    }
    if ((areStronger && isFarOff) || (isAirRaid && distance > AirDefenceRadius)) {
        // On the way there, all would fall one after another. Under their towers, they fight together.
        posts_.Gather(board, units);
        return false;
    }
    std::vector<EntityState> defenders =
        areStronger || (distance <= Posts::YardRadius && intruders >= AiBlackboard::LeastCrowd)
            ? std::exchange(units, {})
            : TakeNearest(units, place, Superiority * std::max(intruders, LeastStrength));
    if (board.Now >= nextDefenceAt_ && board.Orders.Send(CommandKind::AttackMove, defenders, place)) {
        nextDefenceAt_ = board.Now + board.Habits().DefencePause;
    }
    return !units.empty();
}

void ArmyNode::RazeOutpost(AiBlackboard& board, std::vector<EntityState>& units) {
    const auto outpost =
        board.Difficulty == AiDifficulty::Easy || board.Crowd || board.MustEnd() ? std::nullopt : board.FindOutpost();
    const double guard = outpost ? board.EnemyStrengthAt(*outpost) : 0;
    if (!outpost || AiBlackboard::StrengthOf(units) <= guard) {
        return;
    }
    const std::vector<EntityState> party = TakeNearest(units, *outpost, std::max(Superiority * guard, PartyStrength));
    if (board.Now >= nextRazeAt_ && board.Orders.Send(CommandKind::AttackMove, party, *outpost)) {
        nextRazeAt_ = board.Now + board.Habits().DefencePause;
    }
}

bool ArmyNode::TryOverrun(AiBlackboard& board, std::vector<EntityState> units) {
    if (board.Difficulty == AiDifficulty::Easy) {
        return false;
    }
    const double unseen = std::max(UnseenShare, board.Habits().GuardForUnseen) * Expectations::Unseen(board);
    TakeNearest(units, *board.Base, std::max({LastGuard, LastShare * AiBlackboard::StrengthOf(units), unseen}));
    const auto guard = board.Expected.YardGuard();
    if (!guard || board.Elapsed < board.Habits().OverrunsFrom || *guard >= board.Habits().OverrunsBelow ||
        board.Crowd || units.size() < LeastToOverrun ||
        AiBlackboard::StrengthOf(units) <= *guard + ShareElsewhere * board.Expected.Strength()) {
        return false;
    }
    board.Expected.ForgetYardGuard();
    SetOut(board, units, AttackWave::Purpose::Attack);
    return true;
}

void ArmyNode::Scout(const AiBlackboard& board, std::vector<EntityState>& units) {
    const auto scout = std::ranges::find(units, Name(ScoutId), &EntityState::DefinitionId);
    if (board.IsWatching() && !board.Crowd && board.Now >= nextScoutAt_ && scout != units.end()) {
        nextScoutAt_ = board.Now + ScoutSeconds;
        waves_.emplace_back(board, std::vector{*scout}, Approaches[scouts_++ % Approaches.size()],
                            AttackWave::Purpose::Look);
        units.erase(scout);
    }
}

void ArmyNode::Raid(const AiBlackboard& board, std::vector<EntityState> units) {
    const auto raiders = static_cast<std::size_t>(board.Habits().RaidSize);
    if (raiders == 0 || units.size() <= raiders || board.Elapsed < board.Habits().FirstRaidAt) {
        return;
    }
    std::ranges::stable_sort(units, std::greater(), SpeedOf);
    units.resize(raiders);
    SetOut(board, units, AttackWave::Purpose::Raid);
}

void ArmyNode::SetOut(const AiBlackboard& board, const std::vector<EntityState>& units, AttackWave::Purpose purpose) {
    waves_.emplace_back(board, units, Approaches[departures_++ % Approaches.size()], purpose);
    nextDepartureAt_ = board.Now + board.Habits().DeparturePause;
}

}  // namespace Ordovan::Commanders
