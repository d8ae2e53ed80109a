#pragma once

// The fog of war: which cells each team sees now, and which it has ever seen. Whoever decides what a team may know
// asks here. Recomputed in full by Update; in between, every answer is that of the last update.
//
// A cell is named by its index x + z * GridWidth.

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "Base/SharedList.h"
#include "Match/Picture/FogCellState.h"
#include "Rules/State/MatchState.h"
#include "Rules/Vision/CellSet.h"

namespace Ordovan::Rules {

using namespace Match;

/// Something other than a unit or building that sees for a team, such as a captured radio tower.
struct VisionSource {
    int Team = 0;
    WorldPosition Position;
    /// How far it sees, in cells; at most 48 count.
    int RadiusCells = 0;
};

class TeamVisibility {
public:
    static constexpr int VisionUnitRadius = 12;
    static constexpr int VisionBuildingRadius = 16;
    static constexpr int MaxExtraVisionSources = 64;
    static constexpr int MaxExtraVisionRadius = 48;

    explicit TeamVisibility(const MatchState& match);

    /// Looks at the match anew.
    void Update();

    /// Lets one team (1 to 64) see the whole map, in place of any other; `enabled` false ends it for whoever had it.
    void SetSandboxReveal(int team, bool enabled);
    bool IsRevealed(int team) const { return team > 0 && revealedTeam_ == team; }
    /// Such a unit sees nothing.
    void SetUnitPassive(const EntityKey& unit, bool passive);

    /// In a storm everybody sees less far: a factor above 0, up to 1. Other values count as 1.
    void SetVisionMultiplier(double multiplier);
    /// A further factor for units alone: night.
    void SetUnitVisionMultiplier(double multiplier);
    /// Each is asked once in each update; at most 64 sources count.
    std::vector<std::function<std::vector<VisionSource>()>> ExtraVisionSources;

    /// A number that rises whenever the team's visible cells change.
    std::int64_t GetRevision(int team) const;
    FogCellState GetCellState(int team, int cellX, int cellZ) const;
    bool IsPositionVisible(int team, const WorldPosition& position) const;
    /// The team's own, or in its sight.
    bool IsVisible(int team, const EntityState& target) const;
    /// Where the team saw another's unit a moment ago; orders against it may still be on their way.
    std::optional<WorldPosition> LastSeen(int team, const EntityKey& unit) const;
    /// Whether the team is told of the entity at all: also of every crystal cell, and of neutral buildings it once saw.
    bool IsReplicatedTo(int team, const EntityState& target) const;

    /// The cells that the team sees, in the order in which they were first seen. The same list as long as nothing
    /// changed.
    SharedList<int> GetVisibleCells(int team) const;
    SharedList<int> GetExploredCells(int team) const;

private:
    struct TeamSight {
        TeamSight(int gridWidth, int gridHeight)
            : Visible(gridWidth, gridHeight), Explored(gridWidth, gridHeight), Next(gridWidth, gridHeight) {}

        /// Makes Next what is visible.
        void TakeNext();

        CellSet Visible;
        CellSet Explored;
        /// Filled by an update, then compared with what was visible before.
        CellSet Next;
        SharedList<int> VisibleList = EmptyList<int>();
        SharedList<int> ExploredList = EmptyList<int>();
        std::int64_t Revision = 0;
        /// The units of others, as of this update and the one before.
        std::unordered_map<EntityKey, WorldPosition> Seen{};
        std::unordered_map<EntityKey, WorldPosition> SeenBefore{};
    };

    void AddVision(int team, const WorldPosition& position, int radius, double multiplier);
    void AddExtraVision();
    void NoteOthers(int team, TeamSight& sight) const;
    FogCellState StateAt(int team, const WorldPosition& position) const;
    std::optional<CellCoordinate> CellAt(const WorldPosition& position) const;
    const TeamSight* FindSight(int team) const;

    const MatchState& match_;
    double gridSize_;
    int gridWidth_;
    int gridHeight_;
    std::map<int, TeamSight> sights_;
    std::unordered_set<EntityKey> passiveUnits_;
    std::optional<int> revealedTeam_;
    double multiplier_ = 1;
    double unitMultiplier_ = 1;
};

}  // namespace Ordovan::Rules
