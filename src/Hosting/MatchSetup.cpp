#include "Hosting/MatchSetup.h"

#include <algorithm>

namespace Ordovan::Hosting {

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

}  // namespace Ordovan::Hosting
