#include "Rules/Combat/Casualties.h"

#include <algorithm>

#include "Base/Numbers.h"

namespace Ordovan::Rules {

void ReadoutQueue::Add(const CombatReadout& readout) {
    if (readout.Kind != CombatReadoutKind::Destroyed) {
        if (lesser_ == MaxShotsAndHits) {
            dropped_ = NextCounter(dropped_);
            return;
        }
        ++lesser_;
    }
    readouts_.push_back(readout);
}

bool Casualties::Apply(const EntityKey& victimKey, const Hit& hit) {
    auto victim = field_.TryLive(victimKey);
    if (!victim) {
        return false;
    }
    Hit dealt = hit;
    dealt.Damage = std::min(hit.Damage, victim->HitPoints);
    victim->HitPoints -= dealt.Damage;
    if (!field_.Authority().TryUpdateEntity(*victim)) {
        return false;
    }
    Report(CombatReadoutKind::Hit, *victim, dealt);
    if (victim->IsAlive() || !field_.Authority().RemoveEntity(victimKey)) {
        return false;
    }
    fighters_.Of(victimKey) = {};
    field_.Policy.OnDestroyed(*victim, hit.Owner);

    const bool isUnit = victimKey.Kind == EntityKind::Unit;
    const bool isDecoy = isUnit && UnitDefinitions::Has(victim->DefinitionId, &UnitDefinition::IsDecoy);
    if (isDecoy) {
        dealt.Cause = DamageCause::DecoyPop;
    }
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
                  .Cause = hit.Cause,
                  .Damage = hit.Damage,
                  .TargetOwner = victim.Owner});
}

}  // namespace Ordovan::Rules
