/*
 * Sets up a match between two computer commanders on a generated map and offers what one seat
 * would see and be sent. The constructor starts the match, Play moves it on in small steps, and
 * Draw and Bootstrap read from its present state. Tests therefore call Play first if they need a
 * battle with something in it.
 */
#pragma once

// Two computers fight, and one of them is a player somewhere else: their pictures go through text and frames.
//
//     WatchedBattle battle;
//     battle.Play(300);
//     Send(*battle.Draw());

#include <memory>

#include "Commanders/ComputerCommanders.h"
#include "Definitions/ContentRevision.h"
#include "Hosting/MatchSession.h"
#include "Hosting/Players/PlayerPictures.h"
#include "Networking/Wire/BootstrapText.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Networking {

struct WatchedBattle {
    static constexpr std::int64_t Player = 1001;

    explicit WatchedBattle(std::string_view biome = "temperate", std::uint32_t seed = 12)
        : Setup(SetupOf(biome, seed)) {
        Match.Start();
    }

    // Static, because it runs while the first member is being initialised and no other exists yet.
    // Map, options and ids all take the same seed, so equal arguments give equal setups.
    static Rules::MatchSetup SetupOf(std::string_view biome, std::uint32_t seed) {
        Rules::MatchSetup setup;
        setup.Blueprint = std::make_shared<const Match::MapBlueprint>(
            Rules::MapGenerator::Generate(std::string(biome), Rules::MapGenerator::SeedFromNumber(seed)));
        setup.Roster = {{Player, 1, Match::ActorNamespace::Ai},
                        {-1, 2, Match::ActorNamespace::Ai, true, Faction::Syndicate}};
        setup.HumanOwner = 0;
        setup.Options.AiFactory = Commanders::ComputerCommanders();
        setup.Options.DeadlineSeconds = 1800;
        setup.Options.Seed = static_cast<std::int32_t>(seed);
        setup.Options.Ids = SeededIds(seed);
        return setup;
    }

    void Play(double seconds) {
        // Advances in steps of 0.05, so 300 seconds are about 6000 steps. With 0 or less nothing
        // happens.
        for (double played = 0; played < seconds; played += 0.05) {
            Match.Advance(0.05);
        }
    }

    /// What the player's seat draws.
    std::shared_ptr<const Match::PlayerPicture> Draw() {
        // Copies the picture, since the sample lists of players and missing players have to be put
        // into it.
        Match::PlayerPicture picture = *Seat.Take();
        picture.Players = Players;
        picture.Missing = Missing;
        return std::make_shared<const Match::PlayerPicture>(std::move(picture));
    }

    /// What the player's connection begins with.
    Networking::Bootstrap Bootstrap() {
        const Match::MatchStamp& stamp = Match.Rules().Stamp();
        // The roster is copied into the descriptor, so changing the namespace below leaves Setup,
        // and the computer that plays, as they are.
        MatchDescriptor match{.ProcessId = {1, 2},
                              .Stamp = stamp,
                              .Mode = RoomMode::Coop,
                              .BlueprintHash = Setup.Blueprint->BlueprintHash(),
                              .Roster = Setup.Roster};
        // Nobody else may know that a computer plays here.
        match.Roster.front().Namespace = Match::ActorNamespace::Human;
        return {.Binding = {stamp, ContentRevision(), std::string(RulesVersion), 1, "session", 1},
                .Match = match,
                .Owner = Player,
                .Map = Setup.Blueprint,
                .LastSequence = 7};
    }

    // The order of these members matters: Match is built from Setup, and Seat from Match.
    Rules::MatchSetup Setup;
    Hosting::MatchSession Match{Setup};
    Hosting::PlayerPictures Seat{Match, Player};
    SharedList<Match::MatchPlayer> Players = Share<Match::MatchPlayer>(
        {{{Player, 1, Faction::Vanguard}, "", false}, {{-1, 2, Faction::Syndicate}, "", true}});
    SharedList<Match::MissingPlayer> Missing =
        Share<Match::MissingPlayer>({{5, 42}, {6}, {7, {}, "abandon"}, {8, {}, {}, true}});
};

}  // namespace Ordovan::Networking
