#pragma once

// Troops whom one order has sent somewhere, who get there together: whoever is far ahead of most of the fighters on the
// ground waits for them, unless somebody fights there already. Whoever can't stand up to a tank stays among them.
//
//     speed *= company.PaceOf(record, unit.Position, definition, book, state);

#include <algorithm>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

#include "Definitions/UnitDefinitions.h"
#include "Rules/Orders/Tasks/OrderBook.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {

using namespace Match;

class Company {
public:
    /// The others go by the `core`. Nobody waits for aircraft.
    Company(std::vector<EntityKey> fighters, std::vector<EntityKey> core)
        : fighters_(std::move(fighters)), core_(std::move(core)) {}

    /// Those who were to form another one march with these.
    void Admit(const Company& others);

    /// The unit can be ahead of the others: dogs and those who hunt aircraft are lost against tanks.
    static bool MayLead(const UnitDefinition& unit) {
        return unit.IsAir || (unit.Damage > 0 && !unit.IsDecoy && !unit.TargetsOnly && !unit.HuntsAircraft);
    }

    /// Aircraft that come along stay with the others.
    bool IsOnGround() const { return !core_.empty(); }
    const std::vector<EntityKey>& Fighters() const { return fighters_; }
    /// Where the one is whose way a unit takes that sets out from `here`; none when nobody is near who walks.
    std::optional<WorldPosition> GuideFrom(const WorldPosition& here, const MatchState& state) const;
    /// The fighter is far behind most of the others.
    bool IsLate(const EntityKey& fighter) const { return std::ranges::find(late_, fighter) != late_.end(); }
    /// The part of its speed at which a unit marches on, from 0 to 1.
    double PaceOf(const UnitRecord& unit, const WorldPosition& here, const UnitDefinition& definition,
                  const OrderBook& book, const MatchState& state);
    /// The order is to be carried out together with them.
    bool Includes(const UnitOrder& order) const;
    /// Most of the core are far ahead of this unit.
    bool HasLeftBehind(const UnitRecord& unit, const WorldPosition& here) const;

    /// Near this place, somebody who is still hurt is repaired before they attack: until then, nobody sets out from
    /// there.
    bool AwaitsRepair(const WorldPosition& here) const;

    /// Fighters go as fast as they can: whom they are sent for would get away.
    void Hurry() { isHurrying_ = true; }
    /// Where it was sent, one of them has found an enemy's building.
    void FindBase(const WorldPosition& place) { base_ = place; }
    /// They are to destroy what stands around that place; none while they are only to be there.
    const std::optional<WorldPosition>& Base() const { return base_; }

private:
    /// How far one of them has to go.
    using Way = std::pair<double, EntityKey>;

    /// The unit does nothing else before it marches with them.
    bool IsOnWay(const UnitRecord& unit) const;
    /// The unit marches with them once it has done something else.
    bool ComesLater(const UnitRecord& unit) const;
    /// Where the unit is repaired before it marches with them; none for who is as good as new.
    std::optional<WorldPosition> DepotOf(const UnitRecord& unit, const MatchState& state) const;
    void LookAround(const OrderBook& book, const MatchState& state);
    void FindLate(const std::vector<Way>& ways, double mainWay, const MatchState& state);
    /// How far a unit has to go until it is where the company is sent; none for who does something else by now.
    std::optional<double> WayLeft(const UnitRecord& unit, const WorldPosition& here) const;

    std::vector<EntityKey> fighters_;
    std::vector<EntityKey> core_;
    double nextLook_ = 0;
    bool isHurrying_ = false;
    /// Most of the core wait until a way leads on, or all of them have something else to do first.
    bool isShutOut_ = false;
    /// How far most of the core have to go at least, how fast they are, and when that has last changed.
    double mainWay_ = 0;
    double mainSpeed_ = 0;
    std::vector<EntityKey> late_;
    /// The speed of the slowest who are falling behind.
    double lateSpeed_ = 0;
    double lastProgress_ = 0;
    /// How far the foremost has to go who fights; none while nobody does.
    std::optional<double> frontWay_;
    /// Where some of them are repaired first.
    std::vector<WorldPosition> depots_;
    std::optional<WorldPosition> base_;
};

}  // namespace Ordovan::Rules
