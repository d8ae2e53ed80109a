#include "Rules/Battlefield/Hazards/IonStormRules.h"

#include <algorithm>

namespace Ordovan::Rules {
namespace {

/// Seconds.
struct Interval {
    double Shortest;
    double Longest;

    double Draw(RandomStream& random) const { return Shortest + (Longest - Shortest) * random.Fraction(); }
};

constexpr Interval Pause{360, 480};
constexpr Interval FirstPauseInBlitz{180, 240};
constexpr Interval Duration{30, 45};
constexpr Interval BetweenBolts{4, 7};

constexpr double BoltDamage = 60;
/// Whoever has somebody this near is safe.
constexpr double CompanyRadius = 24;

bool IsAlone(const EntityState& unit, const std::vector<EntityState>& entities) {
    return std::ranges::none_of(entities, [&](const EntityState& other) {
        return std::fabs(other.Position.X - unit.Position.X) <= CompanyRadius &&
               GroundDistance(other.Position, unit.Position) <= CompanyRadius && other.IsAlive() &&
               other.Key.Kind != EntityKind::Resource && other.Key != unit.Key;
    });
}

}  // namespace

IonStormRules::IonStormRules(MatchAuthority& authority, CombatRules& combat, std::uint32_t seed)
    : authority_(authority), combat_(combat), random_(seed) {}

void IonStormRules::Start() {
    const Interval& pause = authority_.State().Kind() == MatchKind::Blitz ? FirstPauseInBlitz : Pause;
    nextStormAt_ = authority_.Now() + pause.Draw(random_);
}

void IonStormRules::Tick() {
    const double now = authority_.Now();
    if (!isActive_) {
        if (now >= nextStormAt_) {
            Begin(now);
        }
    } else if (now >= endsAt_) {
        isActive_ = false;
        nextStormAt_ = now + Pause.Draw(random_);
    } else if (now >= nextBoltAt_) {
        nextBoltAt_ = now + BetweenBolts.Draw(random_);
        StrikeSomebody();
    }
}

void IonStormRules::Begin(double now) {
    isActive_ = true;
    startedAt_ = now;
    endsAt_ = now + Duration.Draw(random_);
    nextBoltAt_ = now + BetweenBolts.Draw(random_);
}

void IonStormRules::StrikeSomebody() {
    std::vector<EntityState> targets;
    const auto entities = authority_.State().SnapshotEntities();
    std::ranges::copy_if(*entities, std::back_inserter(targets), [&](const EntityState& entity) {
        return entity.Key.Kind == EntityKind::Unit && entity.IsAlive() &&
               authority_.State().TeamOf(entity.Owner) != 0 && IsAlone(entity, *entities);
    });
    if (!targets.empty()) {
        const int drawn = random_.Inclusive(0, static_cast<int>(targets.size()) - 1);
        const EntityState& target = targets[static_cast<std::size_t>(drawn)];
        combat_.ApplyHazardDamage(target.Key, BoltDamage, DamageCause::Lightning, target.Position);
    }
}

}  // namespace Ordovan::Rules
