#pragma once

// Finds each unit its way: straight on where nothing is between, else with the path finder. Units go on along the old
// way while they wait for a new one.
//
//     ways.Seek(tank);      // on every turn of a unit on the ground
//     const auto corner = ways.NextCorner(tank);
//     ways.Ask();           // once all had their turn

#include <deque>
#include <map>
#include <optional>

#include "Rules/Orders/Marching/Footwork.h"
#include "Rules/Orders/Marching/Walker.h"

namespace Ordovan::Rules {

using namespace Match;

class WayFinder {
public:
    /// Answers in a row that there is no way, before a unit gives up.
    static constexpr int MaxNoPath = 3;
    /// So much longer than the straight line may the way be to an enemy whom nobody has told a unit to attack. It
    /// drives around a block of buildings, and doesn't march to the next bridge for someone on the other bank.
    static constexpr double LongestDetour = 128;

    WayFinder(const MatchState& state, const UnitGround& ground, Footwork& footwork, Rules::Navigation& navigation,
              OrderBook& book)
        : state_(state), ground_(ground), footwork_(footwork), navigation_(navigation), book_(book) {}

    /// Takes an answer that has come, and looks for a way if need be. False when there is none.
    bool Seek(Walker& walker);
    /// A way may lead by now to where a unit is to go that waits for one, or into a house that was a ruin. Looks only
    /// when the ground has changed, or now and then for an enemy.
    bool HasOpened(const Walker& walker) const;
    /// Where the unit is to go from here; none while it knows no way.
    std::optional<WorldPosition> NextCorner(const Walker& walker) const;
    /// Puts the open questions to the path finder, as many as it takes: in turn for all players, the oldest first.
    void Ask();

private:
    /// Where the unit goes when the bridge is down to which its group was sent: all of them meet on the same side.
    WorldPosition OnOneBank(UnitOrder& order, const WorldPosition& here) const;
    /// Where the one is whose way a unit shares; none for who goes alone.
    std::optional<WorldPosition> GuideOf(const UnitOrder& order, const WorldPosition& here) const;
    void TakeAnswer(UnitRecord& record, const EntityState& unit, const Hull& hull);
    /// Nobody shoots down what belongs to their own side: they wait in front of it.
    bool IsHostile(std::int64_t building, const EntityState& unit) const;
    bool CanGoOn(const Journey& journey, const WorldPosition& here, const Hull& hull) const;
    bool MayLeadOn(const UnitRecord& record, const WorldPosition& here, const Hull& hull) const;
    /// Soldiers on the march go around crystal, unless they are on it or sent there. Everybody goes around poison; only
    /// fights that take place there don't wait.
    HarmfulGround AvoidedBy(const UnitOrder& order, const EntityState& unit, const UnitDefinition& definition) const;
    /// The team of the unit, if there is poison that harms it; else 0.
    int PoisonFor(const EntityState& unit) const;
    /// Poison has come or gone since the unit found its way, and another may be better.
    bool MayHaveBetterWay(const Journey& journey, const EntityState& unit, Hull hull) const;
    bool IsStillFree(const Journey& journey, const WorldPosition& here, const Hull& hull) const;

    const MatchState& state_;
    const UnitGround& ground_;
    Footwork& footwork_;
    Rules::Navigation& navigation_;
    OrderBook& book_;
    /// By player.
    std::map<std::int64_t, std::deque<EntityKey>> questions_;
    std::int64_t lastAsker_ = 0;
};

}  // namespace Ordovan::Rules
