#pragma once

// Finds each unit its way: straight on where nothing is between, else with the path finder. Units go on along the old
// way while they wait for a new one.
//
//     ways.Seek(record, unit, definition, now);   // on every turn of a unit on the ground
//     const auto corner = ways.NextCorner(record.Journey, unit.Position, hull);
//     ways.Ask();                                 // once all had their turn

#include <deque>
#include <optional>

#include "Rules/Orders/Marching/Footwork.h"
#include "Rules/Orders/Tasks/OrderBook.h"

namespace Ordovan::Rules {

using namespace Match;

class WayFinder {
public:
    /// Answers in a row that there is no way, before a unit gives up.
    static constexpr int MaxNoPath = 3;

    WayFinder(const MatchState& state, const UnitGround& ground, Footwork& footwork, Rules::Navigation& navigation,
              OrderBook& book)
        : state_(state), ground_(ground), footwork_(footwork), navigation_(navigation), book_(book) {}

    /// Takes an answer that has come, and looks for a way if need be. False when there is none.
    bool Seek(UnitRecord& record, EntityState& unit, const UnitDefinition& definition, double now);
    /// Where the unit is to go from `here`; none while it knows no way.
    std::optional<WorldPosition> NextCorner(Journey& journey, const WorldPosition& here, const Hull& hull) const;
    /// Puts the open questions to the path finder, the oldest first, as many as it takes.
    void Ask();

private:
    void TakeAnswer(UnitRecord& record, const WorldPosition& here, double now);
    bool IsStillFree(const Journey& journey, const WorldPosition& here, const Hull& hull) const;

    const MatchState& state_;
    const UnitGround& ground_;
    Footwork& footwork_;
    Rules::Navigation& navigation_;
    OrderBook& book_;
    std::deque<EntityKey> questions_;
};

}  // namespace Ordovan::Rules
