#include "Rules/Modes/SandboxRules.h"

namespace Ordovan::Rules {

SandboxRules::SandboxRules(std::int64_t owner, EconomyRules& economy, BuildingRules& buildings,
                           const ProductionRules& production, TeamVisibility& visibility)
    : match_(economy.Authority().State()),
      team_(match_.TeamOf(owner)),
      economy_(economy),
      buildings_(buildings),
      production_(production),
      visibility_(visibility) {
    visibility.SetSandboxReveal(team_, options_.RevealFog);
}

void SandboxRules::SetOptions(const SandboxOptionsDefinition& options) {
    buildings_.SetPrivileges(options.UnlockTech, options.Instant);
    economy_.SetFreeCredits(options.FreeCredits);
    visibility_.SetSandboxReveal(team_, options.RevealFog);
    options_ = options;
    revision_ = NextCounter(revision_);
}

bool SandboxRules::CanCreateUnit(std::int64_t owner) const {
    return match_.TeamOf(owner) != 0 && production_.HasRoomForUnits(1);
}

void SandboxRules::MarkPassive(const EntityKey& unit) {
    passive_.insert(unit);
    visibility_.SetUnitPassive(unit, true);
}

void SandboxRules::Forget(const EntityKey& unit) {
    if (passive_.erase(unit) > 0) {
        visibility_.SetUnitPassive(unit, false);
    }
}

}  // namespace Ordovan::Rules
