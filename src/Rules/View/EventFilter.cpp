#include "Rules/View/EventFilter.h"

namespace Ordovan::Rules {
namespace {

std::optional<EntityKey> KnownKey(const EntityKey& key) {
    return key.IsValid() ? std::optional(key) : std::nullopt;
}

}  // namespace

std::optional<ProjectedReadout> EventFilter::Tell(const CombatReadout& readout) const {
    const bool seesOrigin = Sees(readout.Origin);
    // Players learn what hits them also where nobody is left to see it.
    const bool seesImpact = Sees(readout.Position) || IsTeamMate(readout.TargetOwner);
    // Who fires into the fog must not learn that something was there.
    const bool isTold = seesImpact || (seesOrigin && readout.Kind == CombatReadoutKind::Shot);
    if (!isTold) {
        return std::nullopt;
    }
    ProjectedReadout told{.Kind = readout.Kind, .Cause = readout.Cause};
    if (seesOrigin) {
        told.Attacker = KnownKey(readout.Attacker);
        told.Origin = readout.Origin;
    }
    if (seesImpact) {
        told.Target = KnownKey(readout.Target);
        told.Position = readout.Position;
        told.Damage = readout.Damage;
        told.ImpactAt = readout.ImpactAt;
    }
    return told;
}

std::optional<AbilityReadout> EventFilter::Tell(const AbilityReadout& strike) const {
    // Everybody is warned of a strike, but not of an airdrop.
    if (strike.Kind != CommandKind::IonStrike && !IsTeamMate(strike.Owner) && !Sees(strike.Position)) {
        return std::nullopt;
    }
    AbilityReadout told = strike;
    if (strike.Owner != viewer_) {
        told.Owner = 0;
        if (strike.LaunchOrigin && !Sees(*strike.LaunchOrigin)) {
            told.LaunchOrigin.reset();
        }
    }
    return told;
}

}  // namespace Ordovan::Rules
