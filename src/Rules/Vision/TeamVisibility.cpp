#include "Rules/Vision/TeamVisibility.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "Base/Errors.h"

namespace Ordovan::Rules {

namespace {

constexpr int MaxTeam = 64;
/// Neither storm nor night takes more from anybody.
constexpr int LeastRadius = 4;

double ValidMultiplier(double value) {
    return value > 0 && value <= 1 ? value : 1;
}

int ReducedRadius(int radius, double multiplier) {
    if (multiplier >= 1) {
        return radius;
    }
    return std::max(std::min(radius, LeastRadius), static_cast<int>(RoundHalfToEven(multiplier * radius)));
}

}  // namespace

TeamVisibility::TeamVisibility(const MatchState& match)
    : match_(match), gridSize_(match.GridSize()), gridWidth_(match.GridWidth()), gridHeight_(match.GridHeight()) {}

void TeamVisibility::Update() {
    for (auto& [team, sight] : sights_) {
        sight.Next.Clear();
    }
    const SharedList<EntityState> entities = match_.SnapshotEntities();
    for (const EntityState& entity : *entities) {
        const int team = match_.TeamOf(entity.Owner);
        if (team == 0 || !entity.IsAlive()) {
            continue;
        }
        if (entity.Key.Kind == EntityKind::Building) {
            AddVision(team, entity.Position, VisionBuildingRadius, multiplier_);
        } else if (entity.Key.Kind == EntityKind::Unit && !passiveUnits_.contains(entity.Key)) {
            AddVision(team, entity.Position, VisionUnitRadius, multiplier_ * unitMultiplier_);
        }
    }
    AddExtraVision();
    for (auto& [team, sight] : sights_) {
        sight.TakeNext();
        NoteOthers(team, sight);
    }
}

void TeamVisibility::NoteOthers(int team, TeamSight& sight) const {
    std::swap(sight.Seen, sight.SeenBefore);
    sight.Seen.clear();
    const SharedList<EntityState> entities = match_.SnapshotEntities();
    for (const EntityState& entity : *entities) {
        if (entity.Key.Kind == EntityKind::Unit && match_.TeamOf(entity.Owner) != team && IsVisible(team, entity)) {
            sight.Seen.emplace(entity.Key, entity.Position);
        }
    }
}

void TeamVisibility::AddExtraVision() {
    std::vector<VisionSource> sources;
    for (const auto& sourcesOfOne : ExtraVisionSources) {
        std::ranges::copy(sourcesOfOne(), std::back_inserter(sources));
    }
    sources.resize(std::min<std::size_t>(sources.size(), MaxExtraVisionSources));
    for (const VisionSource& source : sources) {
        if (source.Team > 0 && source.RadiusCells > 0) {
            AddVision(source.Team, source.Position, std::min(source.RadiusCells, MaxExtraVisionRadius), multiplier_);
        }
    }
}

void TeamVisibility::AddVision(int team, const WorldPosition& position, int radius, double multiplier) {
    if (const auto cell = CellAt(position)) {
        TeamSight& sight = sights_.try_emplace(team, gridWidth_, gridHeight_).first->second;
        sight.Next.AddDisc(cell->X, cell->Z, ReducedRadius(radius, multiplier));
    }
}

void TeamVisibility::TeamSight::TakeNext() {
    if (Next.HasSameCells(Visible)) {
        return;
    }
    std::swap(Visible, Next);
    VisibleList = Share(Visible.Cells());
    ++Revision;
    Explored.Add(Visible);
    if (Explored.Cells().size() != ExploredList->size()) {
        ExploredList = Share(Explored.Cells());
    }
}

void TeamVisibility::SetSandboxReveal(int team, bool enabled) {
    if (team < 1 || team > MaxTeam) {
        throw ArgumentRangeError("team");
    }
    revealedTeam_ = enabled ? std::optional(team) : std::nullopt;
}

void TeamVisibility::SetUnitPassive(const EntityKey& unit, bool passive) {
    if (!passive) {
        passiveUnits_.erase(unit);
    } else if (unit.IsValid()) {
        passiveUnits_.insert(unit);
    }
}

void TeamVisibility::SetVisionMultiplier(double multiplier) {
    multiplier_ = ValidMultiplier(multiplier);
}

void TeamVisibility::SetUnitVisionMultiplier(double multiplier) {
    unitMultiplier_ = ValidMultiplier(multiplier);
}

std::int64_t TeamVisibility::GetRevision(int team) const {
    const TeamSight* sight = FindSight(team);
    return sight ? sight->Revision : 0;
}

FogCellState TeamVisibility::GetCellState(int team, int cellX, int cellZ) const {
    if (cellX < 0 || cellX >= gridWidth_ || cellZ < 0 || cellZ >= gridHeight_) {
        return FogCellState::Unexplored;
    }
    if (IsRevealed(team)) {
        return FogCellState::Visible;
    }
    const TeamSight* sight = FindSight(team);
    if (!sight || !sight->Explored.Contains(cellX, cellZ)) {
        return FogCellState::Unexplored;
    }
    return sight->Visible.Contains(cellX, cellZ) ? FogCellState::Visible : FogCellState::Explored;
}

FogCellState TeamVisibility::StateAt(int team, const WorldPosition& position) const {
    const auto cell = CellAt(position);
    return cell ? GetCellState(team, cell->X, cell->Z) : FogCellState::Unexplored;
}

bool TeamVisibility::IsPositionVisible(int team, const WorldPosition& position) const {
    return StateAt(team, position) == FogCellState::Visible;
}

bool TeamVisibility::IsVisible(int team, const EntityState& target) const {
    return team > 0 && target.Position.IsFinite() &&
           (match_.TeamOf(target.Owner) == team || IsPositionVisible(team, target.Position));
}

std::optional<WorldPosition> TeamVisibility::LastSeen(int team, const EntityKey& unit) const {
    if (const TeamSight* sight = FindSight(team)) {
        for (const auto* seen : {&sight->Seen, &sight->SeenBefore}) {
            if (const auto found = seen->find(unit); found != seen->end()) {
                return found->second;
            }
        }
    }
    return std::nullopt;
}

bool TeamVisibility::IsReplicatedTo(int team, const EntityState& target) const {
    if (team <= 0 || !target.Position.IsFinite()) {
        return false;
    }
    if (target.Key.Kind == EntityKind::Resource) {
        return true;
    }
    const bool isNeutralBuilding = target.Key.Kind == EntityKind::Building && match_.TeamOf(target.Owner) == 0;
    return isNeutralBuilding ? StateAt(team, target.Position) != FogCellState::Unexplored : IsVisible(team, target);
}

SharedList<int> TeamVisibility::GetVisibleCells(int team) const {
    const TeamSight* sight = FindSight(team);
    return sight ? sight->VisibleList : EmptyList<int>();
}

SharedList<int> TeamVisibility::GetExploredCells(int team) const {
    const TeamSight* sight = FindSight(team);
    return sight ? sight->ExploredList : EmptyList<int>();
}

std::optional<CellCoordinate> TeamVisibility::CellAt(const WorldPosition& position) const {
    const double x = std::floor(position.X / gridSize_);
    const double z = std::floor(position.Z / gridSize_);
    if (!position.IsFinite() || !(x >= 0 && x < gridWidth_ && z >= 0 && z < gridHeight_)) {
        return std::nullopt;
    }
    return CellCoordinate{static_cast<std::int32_t>(x), static_cast<std::int32_t>(z)};
}

const TeamVisibility::TeamSight* TeamVisibility::FindSight(int team) const {
    const auto found = sights_.find(team);
    return found == sights_.end() ? nullptr : &found->second;
}

}  // namespace Ordovan::Rules
