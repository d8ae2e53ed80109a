#pragma once

// A match as the application hosts it, on a small open map: the human in one corner, a computer player in the other,
// crystal between them.
//
//     HostedMatch hosted;
//     hosted.Match.Start();
//     hosted.Play(10);

#include <memory>

#include "Definitions/ContentRevision.h"
#include "Hosting/MatchSession.h"
#include "Hosting/Players/HumanFeedback.h"
#include "Hosting/Players/PlayerPictures.h"
#include "Match/TestGrid.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Hosting {

inline Match::MapBlueprintParts SmallBattlefield() {
    Match::MapBlueprintParts parts = Match::TestGrid::Open(64, 64);
    parts.RulesRevision = RulesVersion;
    parts.AirCruiseHeight = 32;
    parts.BaseSites = {{1, Match::TestGrid::At(10, 10), 0}, {2, Match::TestGrid::At(53, 53), 0}};
    for (int x = 30; x < 34; ++x) {
        parts.ResourceFields.push_back({x, 32, 500, 500});
    }
    return parts;
}

inline Rules::MatchSetup SmallMatch(Match::MatchKind kind = Match::MatchKind::Normal) {
    Rules::MatchSetup setup;
    setup.Blueprint = std::make_shared<const Match::MapBlueprint>(SmallBattlefield());
    setup.Roster = {{1001, 1, Match::ActorNamespace::Human},
                    {2001, 2, Match::ActorNamespace::Ai, true, Faction::Syndicate}};
    setup.Kind = kind;
    setup.HumanOwner = 1001;
    setup.Options.NeutralDerricks = false;
    setup.Options.Ids = SeededIds(1);
    return setup;
}

/// The same with a river and its bridges between the two.
inline Rules::MatchSetup RiverMatch() {
    Rules::MatchSetup setup = SmallMatch();
    setup.Blueprint = std::make_shared<const Match::MapBlueprint>(Rules::MapGenerator::Generate("river", 12));
    return setup;
}

struct HostedMatch {
    static constexpr std::int64_t Human = 1001;
    static constexpr std::int64_t Computer = 2001;

    explicit HostedMatch(Rules::MatchSetup setup = SmallMatch()) : Match(std::move(setup)) {}

    void Play(double seconds) {
        for (double played = 0; played < seconds; played += 0.1) {
            Match.Advance(0.1);
        }
    }
    /// A unit as it leaves its factory.
    Match::EntityKey Add(std::int64_t owner, Name type, double x, double z) {
        const double hitPoints = UnitDefinitions::Get(type).Hp;
        return Match.Rules()
            .Authority.TryAddEntity(Match::EntityKind::Unit, type, owner, {x, 0, z}, hitPoints, hitPoints)
            .value();
    }
    bool Exists(const Match::EntityKey& key) const { return Match.Rules().State().TryGetEntity(key).has_value(); }
    Match::EntityState Entity(const Match::EntityKey& key) const {
        return Match.Rules().State().TryGetEntity(key).value();
    }
    /// The human gives an order.
    void Order(Match::CommandKind kind, Match::CommandPayload payload) {
        const Match::MatchStamp& stamp = Match.Rules().Stamp();
        Match.Rules().Router.Submit(Commander, {stamp.MatchUid, stamp.Epoch, ++LastSequence, kind, std::move(payload)});
        Play(0.1);
    }
    /// Kills everything that the owner could build with.
    void TakeBase(std::int64_t owner) {
        for (const Match::BuildingSnapshot& building : Match.Rules().Buildings.SnapshotBuildings()) {
            if (building.Owner == owner) {
                Match.Rules().Buildings.DestroyBuilding(building.Key);
            }
        }
    }

    /// What the human sees, with all that has happened since they last looked.
    std::shared_ptr<const Match::ViewProjection> See() { return Pictures.Take()->View; }

    MatchSession Match;
    Rules::ActorHandle Commander = Match.Rules().Authority.IssueActor(Human, Match::ActorNamespace::Human);
    HumanFeedback Feedback{Match.Rules(), Commander};
    PlayerPictures Pictures{Match, Human};
    std::int64_t LastSequence = 0;
};

}  // namespace Ordovan::Hosting
