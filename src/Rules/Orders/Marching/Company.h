#pragma once

// Fighters whom one order has sent somewhere, who get there together: whoever is far ahead of most of the troops on the
// ground waits for them, unless somebody fights there already.
//
//     speed *= company.PaceOf(record, unit.Position, book, state, now);

#include <memory>
#include <optional>
#include <vector>

#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {

using namespace Match;

class Company {
public:
    /// Nobody waits for aircraft.
    Company(std::vector<EntityKey> fighters, std::vector<EntityKey> onGround)
        : fighters_(std::move(fighters)), onGround_(std::move(onGround)) {}

    const std::vector<EntityKey>& Fighters() const { return fighters_; }
    /// The part of its speed at which a unit marches on, from 0 to 1.
    double PaceOf(const UnitRecord& unit, const WorldPosition& here, const OrderBook& book, const MatchState& state,
                  double now);

private:
    void LookAround(const OrderBook& book, const MatchState& state, double now);
    /// How far a unit has to go until it is where the company is sent; none for who does something else by now.
    std::optional<double> WayLeft(const UnitRecord& unit, const WorldPosition& here) const;

    std::vector<EntityKey> fighters_;
    std::vector<EntityKey> onGround_;
    double nextLook_ = 0;
    /// How far most of those on the ground have to go at least, and when that has last changed.
    double mainWay_ = 0;
    double lastProgress_ = 0;
    /// How far the foremost has to go who fights; none while nobody does.
    std::optional<double> frontWay_;
};

}  // namespace Ordovan::Rules
