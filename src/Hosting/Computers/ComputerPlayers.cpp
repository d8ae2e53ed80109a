/*
 * Gives each participating computer player a seat: a view of the world and a driver made by the
 * options' factory. The constructor fills the seats once, and Tick and Deeds then go through them
 * in roster order. Without a factory, or with a scripted opponent, there are no seats and both do
 * nothing.
 */
#include "Hosting/Computers/ComputerPlayers.h"

#include <algorithm>
#include <iterator>

#include "Commanders/Mind/AiPersonality.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
using namespace Commanders;

ComputerPlayers::ComputerPlayers(MatchRules& rules) : rules_(rules) {
    const MatchSetup& setup = rules.Setup;
    if (!setup.Options.AiFactory || setup.HasScriptedOpponent()) {
        return;
    }
    for (const RosterEntry& player : setup.Roster) {
        if (player.Participating && player.Namespace == ActorNamespace::Ai) {
            rules.Faults.Guard("computer players", [&] { TakeSeat(player); });
        }
    }
}

void ComputerPlayers::TakeSeat(const RosterEntry& player) {
    const MatchSetup& setup = rules_.Setup;
    // On the heap, because the driver gets a reference to World: moving the pointer into seats_
    // leaves the seat where it is.
    auto seat = std::make_unique<Seat>(
        Seat{{player.Owner, *setup.Blueprint, rules_.Economy, rules_.Buildings, rules_.Production, rules_.Visibility},
             nullptr});
    // These lookups capture this and ask the rules anew at each call, so this object must outlive
    // the drivers and stay in place.
    seat->World.SupplyLookup = [this](const EntityKey& truck) { return rules_.Supply.TryGet(truck); };
    seat->World.BridgeLookup = [this] { return rules_.Bridges.Snapshot(); };
    seat->World.StrikeLookup = [this, owner = player.Owner] { return rules_.Strikes.Snapshot(owner); };
    // Mixing in the owner gives players of one match different salts, while the same setup and
    // owner lead to the same personality again. Only the low 32 bits of the owner count.
    const std::uint32_t salt = static_cast<std::uint32_t>(player.Owner) ^ Salt("PERS");
    seat->Driver = setup.Options.AiFactory(
        {.Actor = rules_.Authority.IssueActor(player.Owner, ActorNamespace::Ai),
         .Commands = rules_.Router,
         .World = seat->World,
         .Difficulty = setup.Options.AiDifficulty,
         .Personality = AiPersonalityProfile::FromSeed(static_cast<std::int32_t>(setup.SeedOf(salt)))});
    // A factory may return null. Such a seat is dropped, which is why Tick and Deeds can use
    // Driver unchecked.
    if (seat->Driver) {
        seats_.push_back(std::move(seat));
    }
}

void ComputerPlayers::Tick(double dt) {
    for (const auto& seat : seats_) {
        rules_.Faults.Guard("computer players", [&] { seat->Driver->Tick(dt, rules_.Clock.Now); });
    }
}

std::vector<std::string> ComputerPlayers::Deeds() const {
    std::vector<std::string> deeds;
    std::ranges::transform(seats_, std::back_inserter(deeds), [](const auto& seat) { return seat->Driver->Deeds(); });
    return deeds;
}

}  // namespace Ordovan::Hosting
