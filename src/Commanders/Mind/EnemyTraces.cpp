#include "Commanders/Mind/EnemyTraces.h"

#include <algorithm>
#include <array>

#include "Match/Entities/McvConfig.h"

namespace Ordovan::Commanders {
namespace {

/// Along each side of the map. A unit in the middle of one sees all of it.
constexpr int Sectors = 8;
/// From the middle of a starting place, along both axes: its yard may stand so far away.
constexpr double YardReach = 24;
/// World units a second: a place that is so much farther must have been unseen a second longer.
constexpr double SearchSpeed = 8;
/// On the match clock: what nobody has ever seen comes first.
constexpr double Never = -600;

}  // namespace

EnemyTraces::EnemyTraces(const AiWorldView& world)
    : world_(world), starts_(world.EnemyStarts()), lookedAt_(Sectors * Sectors, Never) {}

void EnemyTraces::Update(const std::vector<BuildingSnapshot>& buildings, const std::vector<EntityState>& enemies,
                         double now) {
    now_ = now;
    const auto isInSight = [&](const WorldPosition& place) { return world_.IsInSight(place); };
    std::erase_if(starts_, [&](const WorldPosition& start) { return IsSeenAround(start); });
    std::erase_if(seen_, [&](const auto& entry) { return isInSight(entry.second.Position); });
    for (const BuildingSnapshot& building : buildings) {
        const BuildingDefinition* definition = BuildingDefinitions::TryGet(building.DefinitionId);
        const auto entity = definition && !definition->IsWall && !definition->IsMine
                                ? world_.State().TryGetLiving(building.Key)
                                : std::nullopt;
        if (entity && world_.IsHostile(*entity) && world_.IsInSight(*entity)) {
            Keep(*entity);
        }
    }
    for (const EntityState& enemy : enemies) {
        if (enemy.DefinitionId == McvConfig::McvId) {
            Keep(enemy);
        }
    }
    for (std::size_t sector = 0; sector < lookedAt_.size(); ++sector) {
        if (isInSight(MiddleOf(sector))) {
            lookedAt_[sector] = now;
        }
    }
}

bool EnemyTraces::IsSeenAround(const WorldPosition& start) const {
    return std::ranges::all_of(std::array{-YardReach, YardReach}, [&](double x) {
        return world_.IsInSight(WorldPosition{start.X + x, 0, start.Z - YardReach}) &&
               world_.IsInSight(WorldPosition{start.X + x, 0, start.Z + YardReach});
    });
}

void EnemyTraces::Keep(const EntityState& entity) {
    seen_[entity.Key] = {entity.Position, entity.DefinitionId};
}

std::optional<WorldPosition> EnemyTraces::Heart() const {
    for (const std::string_view type : {McvConfig::YardId, McvConfig::McvId}) {
        const auto trace = Find(type);
        if (trace != seen_.end()) {
            return trace->second.Position;
        }
        if (!starts_.empty()) {
            return starts_.front();
        }
    }
    return std::nullopt;
}

double EnemyTraces::Spent() const {
    double spent = 0;
    for (const std::string_view given : {"PowerPlant", "Refinery"}) {
        spent -= BuildingDefinitions::Get(given).Cost;
    }
    for (const auto& [key, trace] : seen_) {
        const BuildingDefinition* building = BuildingDefinitions::TryGet(trace.DefinitionId);
        spent += building ? building->Cost : 0;
    }
    return std::max(0.0, spent);
}

int EnemyTraces::Count(std::string_view buildingType) const {
    return static_cast<int>(std::ranges::count_if(
        seen_, [type = Name(buildingType)](const auto& seen) { return seen.second.DefinitionId == type; }));
}

EnemyTraces::Seen::const_iterator EnemyTraces::Find(std::string_view type) const {
    return std::ranges::find_if(seen_, [&](const auto& entry) { return entry.second.DefinitionId == type; });
}

std::optional<WorldPosition> EnemyTraces::Base() const {
    const auto heart = Heart();
    return heart || seen_.empty() ? heart : std::optional(seen_.begin()->second.Position);
}

WorldPosition EnemyTraces::TakeUnseenPlace(const WorldPosition& from) {
    std::size_t best = 0;
    const auto worth = [&](std::size_t sector) {
        return now_ - lookedAt_[sector] - GroundDistance(from, MiddleOf(sector)) / SearchSpeed;
    };
    for (std::size_t sector = 1; sector < lookedAt_.size(); ++sector) {
        best = worth(sector) > worth(best) ? sector : best;
    }
    lookedAt_[best] = now_;
    return MiddleOf(best);
}

WorldPosition EnemyTraces::MiddleOf(std::size_t sector) const {
    const auto middle = [](std::size_t index, double size) {
        return (static_cast<double>(index) + 0.5) * size / Sectors;
    };
    const MatchState& state = world_.State();
    return {middle(sector % Sectors, state.MapWidth()), 0, middle(sector / Sectors, state.MapHeight())};
}

}  // namespace Ordovan::Commanders
