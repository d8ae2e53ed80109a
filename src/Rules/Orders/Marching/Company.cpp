#include "Rules/Orders/Marching/Company.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>
#include <utility>

#include "Base/Numbers.h"

namespace Ordovan::Rules {
namespace {

constexpr double LookSeconds = 0.5;
/// Whoever is farther ahead than this goes more slowly, and stands at twice as much.
constexpr double LongestLead = 24;
/// In seconds: whoever is farther ahead of the others goes on without them.
constexpr double LongestWait = 20;
/// Whoever has so much farther to go than most is late.
constexpr double LateDistance = 12;
/// The others march as slowly as those who fall behind. Nobody does so for who is farther behind than this all the
/// same, nor for one among more than so many.
constexpr double LostDistance = 100;
constexpr std::size_t ManyForOne = 8;
/// Troops that get nowhere for so long are waited for no more.
constexpr double Patience = 10;
constexpr double LeastProgress = 2;
/// The first of them who is so near to a unit leads it.
constexpr double GuideRadius = 128;
/// Whoever is so near to a depot sets out together with those who are repaired there.
constexpr double DepotRadius = 128;
/// Fighters don't wait on a shorter way, such as to the other end of a base that is under attack.
constexpr double ShortWay = 160;

double SpeedOf(const EntityKey& unit, const MatchState& state) {
    return UnitDefinitions::Get(state.TryGetEntity(unit)->DefinitionId).Speed;
}

}  // namespace

void Company::Admit(const Company& others) {
    const auto add = [](std::vector<EntityKey>& units, const std::vector<EntityKey>& more) {
        std::ranges::copy_if(more, std::back_inserter(units),
                             [&](const EntityKey& unit) { return std::ranges::find(units, unit) == units.end(); });
    };
    add(fighters_, others.fighters_);
    add(core_, others.core_);
}

double Company::PaceOf(const UnitRecord& unit, const WorldPosition& here, const UnitDefinition& definition,
                       const OrderBook& book, const MatchState& state) {
    if (core_.empty()) {
        return 1;
    }
    const double now = state.Now();
    if (now >= nextLook_) {
        LookAround(book, state);
        nextLook_ = now + LookSeconds;
    }
    if (AwaitsRepair(here) && unit.IsAttacking()) {
        // One by one, as the depot is done with them, they would all be lost.
        return 0;
    }
    const bool mayLead = MayLead(definition);
    // While others fight, nobody passes them by who can't help.
    const bool isStuck = now > lastProgress_ + Patience && (mayLead || !frontWay_);
    // Aircraft alone could go on where the others wait for a way.
    if ((isStuck && !(definition.IsAir && isShutOut_)) || (mayLead && isHurrying_)) {
        return 1;
    }
    const double way = WayLeft(unit, here).value_or(mainWay_);
    const double lag = (way - mainWay_) / LongestLead;
    if (!mayLead) {
        return Clamp((frontWay_ ? 0 : 1) + lag, 0.0, 1.0);
    }
    const bool isNeeded = frontWay_ && way > *frontWay_ - LongestLead;
    const bool isLate = way > mainWay_ + LateDistance;
    const bool isAlone = !isShutOut_ && mainWay_ - way > LongestWait * mainSpeed_;
    if (isNeeded || isLate || isAlone) {
        return 1;
    }
    const double marchPace = std::min(1.0, lateSpeed_ / definition.Speed);
    // Whoever was far ahead from the beginning arrives with them, too.
    const double leastPace = way / std::max(1.0, mainWay_) * mainSpeed_ / definition.Speed;
    return std::min(marchPace, Clamp(2 + lag, Clamp(leastPace, 0.0, 1.0), 1.0));
}

std::optional<WorldPosition> Company::GuideFrom(const WorldPosition& here, const MatchState& state) const {
    for (const EntityKey& unit : core_) {
        const auto guide = state.TryGetLiving(unit);
        if (guide && GroundDistance(here, guide->Position) <= GuideRadius) {
            return guide->Position;
        }
    }
    return std::nullopt;
}

bool Company::Includes(const UnitOrder& order) const {
    const auto* escort = order.As<Task::Escort>();
    return escort ? escort->Company.get() == this : order.Company.get() == this;
}

bool Company::HasLeftBehind(const UnitRecord& unit, const WorldPosition& here) const {
    const auto way = core_.empty() || lastProgress_ == 0 ? std::nullopt : WayLeft(unit, here);
    return way && *way > mainWay_ + 2 * LongestLead;
}

bool Company::IsOnWay(const UnitRecord& unit) const {
    const UnitOrder* errand = unit.Errand();
    const auto* move = errand ? errand->As<Task::Move>() : nullptr;
    // Also to where the common way begins.
    const bool isComing = move && !move->Depot && ComesLater(unit);
    return isComing || (errand && Includes(*errand)) || unit.AwaitsWay();
}

bool Company::ComesLater(const UnitRecord& unit) const {
    return std::ranges::any_of(unit.Next, [this](const UnitOrder& order) { return Includes(order); });
}

bool Company::AwaitsRepair(const WorldPosition& here) const {
    const auto isNear = [&](const WorldPosition& depot) { return GroundDistance(here, depot) <= DepotRadius; };
    return !isHurrying_ && std::ranges::any_of(depots_, isNear);
}

std::optional<WorldPosition> Company::DepotOf(const UnitRecord& unit, const MatchState& state) const {
    const UnitOrder* errand = unit.Errand();
    const auto* move = errand ? errand->As<Task::Move>() : nullptr;
    const auto* repair = errand ? errand->As<Task::GetRepaired>() : nullptr;
    const bool isSentThere = (move && move->Depot) || (repair && repair->AtDepot);
    const auto entity = isSentThere && ComesLater(unit) ? state.TryGetLiving(unit.Key) : std::nullopt;
    return entity && entity->HitPoints < entity->MaxHitPoints
               ? std::optional(errand->TargetPos.value_or(entity->Position))
               : std::nullopt;
}

void Company::LookAround(const OrderBook& book, const MatchState& state) {
    const auto isOnWay = [&](const EntityKey& key) {
        const UnitRecord* record = book.Find(key);
        return record && IsOnWay(*record);
    };
    // Nobody waits for who has something else to do first, unless that is everybody.
    const bool isHeldUp = std::ranges::none_of(core_, isOnWay);
    const auto wayOf = [&](const EntityKey& key) {
        const auto unit = state.TryGetLiving(key);
        const UnitRecord* record = unit && (isHeldUp || isOnWay(key)) ? book.Find(key) : nullptr;
        return record ? WayLeft(*record, unit->Position) : std::nullopt;
    };
    frontWay_.reset();
    depots_.clear();
    for (const EntityKey& fighter : fighters_) {
        const UnitRecord* record = book.Find(fighter);
        if (const auto depot = record ? DepotOf(*record, state) : std::nullopt) {
            depots_.push_back(*depot);
        }
        const auto way = record && record->IsFighting() ? wayOf(fighter) : std::nullopt;
        if (way && (!frontWay_ || *way < *frontWay_)) {
            frontWay_ = way;
        }
    }
    std::vector<Way> ways;
    std::size_t shutOut = 0;
    for (const EntityKey& unit : core_) {
        if (const auto way = wayOf(unit)) {
            ways.emplace_back(*way, unit);
            shutOut += book.Find(unit)->AwaitsWay() ? 1 : 0;
        }
    }
    isShutOut_ = isHeldUp || 2 * shutOut > ways.size();
    const auto middle = ways.begin() + static_cast<std::ptrdiff_t>(ways.size() / 2);
    std::ranges::nth_element(ways, middle);
    const double mainWay = ways.empty() ? 0 : middle->first;
    mainSpeed_ = ways.empty() || isShutOut_ ? 0 : SpeedOf(middle->second, state);
    FindLate(ways, mainWay, state);
    if (lastProgress_ == 0) {
        isHurrying_ |= mainWay < ShortWay;
        lastProgress_ = state.Now();
    }
    if (std::abs(mainWay - mainWay_) >= LeastProgress) {
        mainWay_ = mainWay;
        lastProgress_ = state.Now();
    }
}

void Company::FindLate(const std::vector<Way>& ways, double mainWay, const MatchState& state) {
    late_.clear();
    std::vector<double> speeds;
    lateSpeed_ = std::numeric_limits<double>::infinity();
    for (const auto& [way, unit] : ways) {
        speeds.push_back(SpeedOf(unit, state));
        if (way > mainWay + LateDistance) {
            late_.push_back(unit);
            if (way < mainWay + LostDistance) {
                lateSpeed_ = std::min(lateSpeed_, speeds.back());
            }
        }
    }
    if (!speeds.empty()) {
        const auto slow = speeds.begin() + static_cast<std::ptrdiff_t>((speeds.size() - 1) / ManyForOne);
        std::ranges::nth_element(speeds, slow);
        lateSpeed_ = std::max(lateSpeed_, *slow);
    }
}

std::optional<double> Company::WayLeft(const UnitRecord& unit, const WorldPosition& here) const {
    double way = 0;
    std::optional<double> wayThere;
    WorldPosition last = here;
    const auto goTo = [&](const WorldPosition& place) {
        way += GroundDistance(last, place);
        last = place;
    };
    const auto add = [&](const UnitOrder& order) {
        const auto goal = order.Goal();
        if (goal && !order.IsOwnFight()) {
            goTo(*goal);
        }
        if (Includes(order)) {
            wayThere = way;
        }
    };
    if (unit.Order && unit.Order->Company) {
        for (std::size_t corner = unit.Journey.PathIndex; corner < unit.Journey.Path.size(); ++corner) {
            goTo(unit.Journey.Path[corner]);
        }
    }
    if (unit.Order && !unit.AwaitsWay()) {
        add(*unit.Order);
    }
    std::ranges::for_each(unit.Next, add);
    return wayThere;
}

}  // namespace Ordovan::Rules
