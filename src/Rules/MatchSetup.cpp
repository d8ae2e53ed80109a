#include "Rules/MatchSetup.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Definitions/ContentRevision.h"
#include "Definitions/GameDefinition.h"
#include "Rules/Navigation/Navigation.h"

namespace Ordovan::Rules {

namespace {

void CheckBlueprint(const MapBlueprint& blueprint) {
    if (blueprint.GridSize() != GameDefinition::Default.GridSize) {
        throw ArgumentError("Blueprint grid size must match pinned GameDefinition grid (combat reach/footprints).",
                            "blueprint");
    }
    if (blueprint.RulesRevision() != RulesVersion) {
        throw ArgumentError("Blueprint rules revision is incompatible with pinned definitions.", "blueprint");
    }
    if (std::int64_t{blueprint.GridWidth()} * blueprint.GridHeight() > Navigation::MaxGridCells) {
        throw ArgumentError("Blueprint exceeds the navigation cell budget.", "blueprint");
    }
}

void CheckBaseSites(const MapBlueprint& blueprint, const std::vector<RosterEntry>& roster) {
    const auto hasSite = [&](const RosterEntry& player) {
        return !player.Participating ||
               std::ranges::find(blueprint.BaseSites(), player.Team, &BaseSite::TeamId) != blueprint.BaseSites().end();
    };
    if (!std::ranges::all_of(roster, hasSite)) {
        throw ArgumentError("Every participating team needs a blueprint base site.", "roster");
    }
}

/// Lessons and sandboxes belong to one human.
void CheckLonePlayer(const std::vector<RosterEntry>& roster) {
    const auto isHuman = [](const RosterEntry& player) {
        return player.Participating && player.Namespace == ActorNamespace::Human;
    };
    if (std::ranges::count_if(roster, isHuman) != 1) {
        throw ArgumentError("This kind of match requires exactly one participating human.", "roster");
    }
}

}  // namespace

void MatchSetup::Check() const {
    Options.Check();
    CheckBlueprint(*Blueprint);
    if (Roster.size() > CoreLimits::MaxActors) {
        throw ArgumentError("Roster too large.", "roster");
    }
    CheckBaseSites(*Blueprint, Roster);
    if (!IsContest(Kind)) {
        CheckLonePlayer(Roster);
    }
}

std::int64_t MatchSetup::FindOpponent() const {
    const auto human = std::ranges::find(Roster, HumanOwner, &RosterEntry::Owner);
    const auto opponent = std::ranges::find_if(Roster, [&](const RosterEntry& player) {
        return player.Participating && player.Namespace == ActorNamespace::Ai && human != Roster.end() &&
               player.Team != human->Team;
    });
    return opponent != Roster.end() ? opponent->Owner : 0;
}

std::uint32_t MatchSetup::SeedOf(std::uint32_t salt) const {
    // A negative seed of the options counts with all its upper bits set.
    const std::int64_t base = Options.Seed ? *Options.Seed : Blueprint->Provenance().SeedOrCursor;
    const auto bits = static_cast<std::uint64_t>(base);
    const std::uint32_t mixed = salt ^ static_cast<std::uint32_t>(bits) ^ static_cast<std::uint32_t>(bits >> 32);
    return mixed == 0 ? salt : mixed * 2654435761u;
}

}  // namespace Ordovan::Rules
