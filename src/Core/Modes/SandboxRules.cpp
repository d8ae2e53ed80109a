/*
 * Keeps the privileges, fog and practice targets of a sandbox match in step across the building,
 * production, economy and visibility rules. The constructor takes over the options already in
 * force there; TrySetOptions later changes them together. Tick must be called regularly, as it
 * withdraws the fog reveal when another human takes part and forgets dead targets.
 */
#include "Core/Modes/SandboxRules.h"

#include <algorithm>

#include "Base/Errors.h"

namespace Ordovan::Core {

// `match_` has to be declared before `team_`, whose initial value is read through it.
SandboxRules::SandboxRules(std::int64_t owner, EconomyRules& economy, ProductionRules& production,
                           TeamVisibility& visibility)
    : match_(economy.Authority()),
      owner_(owner),
      team_(match_.State().TeamOf(owner)),
      economy_(economy),
      production_(production),
      visibility_(visibility) {
    const RosterEntry* player = match_.State().FindPlayer(owner);
    if (match_.State().Kind() != MatchKind::Sandbox) {
        throw ArgumentError("SandboxRules requires a Sandbox match kind.", "economy");
    }
    if (!player || !player->Participating || player->Namespace != ActorNamespace::Human) {
        throw ArgumentError("humanOwner must be an admitted participating Human roster member.", "owner");
    }
    if (economy.Options().FreeCreditsOwner != owner || production.Options().Privileges.SandboxOwner != owner ||
        economy.Buildings().Options().Privileges.SandboxOwner != owner) {
        throw ArgumentError("The privileges of a sandbox match must be its owner's.", "owner");
    }
    // Three options are read back from the rules that apply them; the fog reveal comes from the
    // mode's definition and is therefore passed on to visibility here.
    options_ = {.FreeCredits = economy.HasFreeCredits(owner),
                .UnlockTech = economy.Buildings().HasTechUnlockFor(owner),
                .RevealFog = ModeDefinitions::Sandbox.Options.RevealFog,
                .Instant = economy.Buildings().IsInstantFor(owner)};
    visibility.SetSandboxReveal(team_, options_.RevealFog);
}

bool SandboxRules::IsSoloPresenceValid() const {
    // The lobby counts as valid. Computer players and humans who don't participate are no
    // obstacle.
    return match_.IsValid() && std::ranges::none_of(match_.State().Roster(), [this](const RosterEntry& player) {
               return player.Participating && player.Namespace == ActorNamespace::Human && player.Owner != owner_;
           });
}

// Admission is checked before the handle is dereferenced for its owner. If production refuses,
// buildings still have their old policy, because the first change comes after the last question.
// The revision moves on even when the new options equal the old.
bool SandboxRules::TrySetOptions(const ActorHandle& actor, const SandboxOptionsDefinition& options) {
    const MatchStamp& stamp = match_.Stamp();
    BuildingRules& buildings = economy_.Buildings();
    // Whoever can be asked now can't refuse afterwards, so that all of them change or none.
    if (!match_.Authority().Admitted(actor) || actor->Owner() != owner_ || !IsSoloPresenceValid() ||
        !buildings.CanSetSandboxPolicy(stamp, owner_) || !production_.CanSetSandboxPolicy(stamp, owner_) ||
        !economy_.CanSetSandboxPolicy(stamp, owner_)) {
        return false;
    }
    buildings.TrySetSandboxPolicy(stamp, owner_, options.UnlockTech, options.Instant);
    production_.TrySetSandboxPolicy(stamp, owner_, options.UnlockTech, options.Instant);
    economy_.TrySetSandboxPolicy(stamp, owner_, options.FreeCredits);
    visibility_.SetSandboxReveal(team_, options.RevealFog);
    options_ = options;
    revision_ = NextCounter(revision_);
    return true;
}

int SandboxRules::UnitCount() const {
    // Without a count the limit itself is reported, so that a caller sees a full map and not an
    // empty one.
    return static_cast<int>(production_.CountUnits().value_or(UnitLimit));
}

bool SandboxRules::CanCreateUnit(std::int64_t owner) const {
    // Team 0 is refused, and so is a lobby, which IsSoloPresenceValid would accept.
    return match_.IsCurrent() && match_.State().TeamOf(owner) != 0 && production_.HasRoomForUnit();
}

bool SandboxRules::TryMarkPassive(const EntityKey& unit) {
    if (!match_.IsCurrent() || unit.Kind != EntityKind::Unit || !match_.State().TryGetLiving(unit)) {
        return false;
    }
    // Marking the same unit twice leaves a single entry.
    passive_.insert(unit);
    visibility_.SetUnitPassive(unit, true);
    return true;
}

void SandboxRules::Tick() {
    if (!match_.IsCurrent()) {
        return;
    }
    // `options_` stays as chosen, so the reveal returns once the owner is alone again.
    visibility_.SetSandboxReveal(team_, options_.RevealFog && IsSoloPresenceValid());
    std::erase_if(passive_, [this](const EntityKey& unit) {
        const bool isGone = !match_.State().TryGetLiving(unit);
        if (isGone) {
            // Cleared before the key is erased, since afterwards nothing here would remember to do
            // it.
            visibility_.SetUnitPassive(unit, false);
        }
        return isGone;
    });
}

}  // namespace Ordovan::Core
