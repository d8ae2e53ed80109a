#pragma once

// Where a commander believes the enemy to be: where they started, until somebody has looked there, and what has been
// seen of them, until somebody sees that it's gone. For an enemy who has left no trace, it knows which part of the map
// nobody has looked at for longest.

#include <map>
#include <optional>
#include <string_view>
#include <vector>

#include "Rules/Computers/AiWorldView.h"

namespace Ordovan::Commanders {

using namespace Match;
using namespace Rules;

class EnemyTraces {
public:
    explicit EnemyTraces(const AiWorldView& world);

    /// `enemies` are the units in sight.
    void Update(const std::vector<BuildingSnapshot>& buildings, const std::vector<EntityState>& enemies, double now);

    /// A construction yard or vehicle, or a starting place that nobody has looked at: whoever has none of them has
    /// lost.
    std::optional<WorldPosition> Heart() const;
    /// The heart, else any building.
    std::optional<WorldPosition> Base() const;

    /// Whether such a building has been seen, and not seen to be gone.
    bool Knows(std::string_view buildingType) const { return Count(buildingType) > 0; }
    /// They have what calls strikes or bombers, which come soon.
    bool KnowsStriker() const { return Knows("CommunicationsCenter") || Knows("Airfield"); }
    /// So many of them.
    int Count(std::string_view buildingType) const;
    /// What the buildings cost that are known and weren't there from the start.
    double Spent() const;

    /// Where to look next for an enemy without a trace. Nobody else is sent there for a while.
    WorldPosition TakeUnseenPlace(const WorldPosition& from);

private:
    struct Trace {
        WorldPosition Position;
        Name DefinitionId;
    };

    using Seen = std::map<EntityKey, Trace>;

    /// Whether a yard that belongs to the starting place would be in sight.
    bool IsSeenAround(const WorldPosition& start) const;
    void Keep(const EntityState& entity);
    Seen::const_iterator Find(std::string_view type) const;
    WorldPosition MiddleOf(std::size_t sector) const;

    const AiWorldView& world_;
    std::vector<WorldPosition> starts_;
    Seen seen_;
    /// When somebody last looked at each part of the map, row by row.
    std::vector<double> lookedAt_;
    double now_ = 0;
};

}  // namespace Ordovan::Commanders
