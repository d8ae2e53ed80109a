/*
 * Takes hit points from entities and records what happened for later reading. Apply works on a
 * fresh copy of the victim, writes it back, and removes the entity once no hit points are left.
 * Report turns hits and deaths into readouts, which wait in a ring of fixed size until Take
 * fetches them, oldest first.
 */
#include "Core/Combat/Casualties.h"

#include <algorithm>

#include "Base/Numbers.h"
#include "Core/Support/SupplyConfig.h"

namespace Ordovan::Core {

// When the ring is full, the oldest readout gives way. Were Capacity 4, with first_ at 0 and
// count_ at 4, they would become 1 and 3, and the new readout would go to slot (1 + 3) % 4 = 0.
void ReadoutQueue::Add(const CombatReadout& readout) {
    if (count_ == Capacity) {
        first_ = (first_ + 1) % Capacity;
        --count_;
        dropped_ = NextCounter(dropped_);
    }
    ring_[(first_ + count_) % Capacity] = readout;
    ++count_;
}

std::vector<CombatReadout> ReadoutQueue::Take(std::size_t most) {
    std::vector<CombatReadout> taken;
    taken.reserve(std::min(most, count_));
    for (; taken.size() < most && count_ > 0; --count_) {
        taken.push_back(ring_[first_]);
        first_ = (first_ + 1) % Capacity;
    }
    return taken;
}

// True only when this hit killed a unit that is no decoy; survivors, buildings and victims already
// gone give false.
bool Casualties::Apply(const EntityKey& victimKey, const Hit& hit) {
    auto victim = field_.TryLive(victimKey);
    if (!victim) {
        return false;
    }
    Hit dealt = hit;
    // Readouts tell what was really lost: 50 damage on 30 hit points counts as 30 and leaves
    // exactly 0.
    dealt.Damage = std::min(hit.Damage, victim->HitPoints);
    victim->HitPoints -= dealt.Damage;
    if (!field_.Authority().TryUpdateEntity(*victim)) {
        return false;
    }
    Report(CombatReadoutKind::Hit, *victim, dealt);
    if (victim->IsAlive() || !field_.Authority().RemoveEntity(victimKey)) {
        return false;
    }
    fighters_.Remove(victimKey);
    field_.Policy.OnDestroyed(*victim, hit.Attacker);

    const bool isUnit = victimKey.Kind == EntityKind::Unit;
    const bool isDecoy = isUnit && SupplyConfig::IsDecoy(victim->DefinitionId);
    if (isDecoy) {
        dealt.Cause = DamageCause::DecoyPop;
    }
    // Carries the same damage as the Hit readout before it, so a sum over both kinds would count
    // the last blow twice.
    Report(CombatReadoutKind::Destroyed, *victim, dealt);
    return isUnit && !isDecoy;
}

void Casualties::ReportHit(const WorldPosition& position, const Hit& hit) {
    EntityState nothing;
    nothing.Position = position;
    Report(CombatReadoutKind::Hit, nothing, hit);
}

void Casualties::Report(CombatReadoutKind kind, const EntityState& victim, const Hit& hit) {
    Readouts.Add({.Kind = kind,
                  .Attacker = hit.Attacker,
                  .Target = victim.Key,
                  .Origin = hit.Origin,
                  .Position = victim.Position,
                  .Weapon = NameOf(hit.Cause),
                  .Damage = hit.Damage,
                  .TargetOwner = victim.Owner});
}

}  // namespace Ordovan::Core
