#include "Presentation/FirstPerson/FpsAim.h"

#include "Definitions/BuildingDefinitions.h"
#include "Match/Steering/AimVolumeConfig.h"

namespace Ordovan::Presentation {

using namespace Engine;
namespace Volumes = Match::AimVolumeConfig;

namespace {

constexpr double Nearest = 0.5;
constexpr double Farthest = 200;
constexpr float ChestHeight = 1;

Match::WorldPosition PlaceOf(const Vector3& point) {
    return {point.x, point.y, point.z};
}

/// On the ground.
bool IsAhead(const Vector3& point, const Ray& sight) {
    const Vector3 way = point - sight.Origin;
    return way.x * sight.Direction.x + way.z * sight.Direction.z > 0;
}

/// `share` is the part of its width that it fills.
Volumes::Box BoxOf(const Match::ObstacleGeometry& obstacle, double share) {
    const double x = obstacle.SizeX * share / 2;
    const double z = obstacle.SizeZ * share / 2;
    return {{obstacle.CenterX - x, 0, obstacle.CenterZ - z},
            {obstacle.CenterX + x, obstacle.Height, obstacle.CenterZ + z}};
}

/// How far along the sight it stands; none when it is missed.
std::optional<double> WayTo(const Input::VisibleEntity& entity, const Ray& sight, const EntityView& entities,
                            const Match::MapBlueprint& map) {
    const Match::WorldPosition from = PlaceOf(sight.Origin);
    const Match::WorldPosition way = PlaceOf(sight.Direction);
    if (const BuildingDefinition* building = BuildingDefinitions::TryGet(entity.DefinitionId)) {
        return Volumes::RayBox(from, way, Volumes::BuildingVolume(*building, entity.Position, map.GridSize()));
    }
    const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId);
    return unit ? Volumes::RayToUnit(from, way, *unit, entity.Position, entities.LastSeen(entity.Key)->Heading,
                                     entity.Position.Y)
                : std::nullopt;
}

/// The same for the house in which a soldier stands.
std::optional<double> WayToHouse(const Match::WorldPosition& soldier, const Ray& sight,
                                 const Match::MapBlueprint& map) {
    for (const Match::ObstacleGeometry& house : map.Obstacles()) {
        const auto wall = house.Height > 0 && house.DistanceTo(soldier) == 0
                              ? Volumes::RayBox(PlaceOf(sight.Origin), PlaceOf(sight.Direction), BoxOf(house, 1))
                              : std::nullopt;
        if (wall) {
            // Of several inside, whoever is nearest to where the player looks comes first.
            const Vector3 window = sight.Origin + sight.Direction * static_cast<float>(*wall);
            return *wall + 1e-3 * GroundDistance(PlaceOf(window), soldier);
        }
    }
    return std::nullopt;
}

/// `onPlain` gives places along the sight by their height above the ground. Farthest when it stays above.
template <typename Function>
double WayToGround(const Function& onPlain) {
    constexpr double Step = 2;
    double above = onPlain(0).y;
    for (double way = Step; way <= Farthest; way += Step) {
        const double next = onPlain(way).y;
        if (next <= 0 && above > 0) {
            return way - Step * next / (next - above);
        }
        above = next;
    }
    return Farthest;
}

}  // namespace

FpsAim FpsAim::Along(const Ray& sight, const EntityView& entities, const Match::MapBlueprint& map,
                     const GroundSwell& land, const std::optional<Vector3>& gun) {
    FpsAim aim;
    const auto onPlain = [&](double way) {
        const Vector3 point = sight.Origin + sight.Direction * static_cast<float>(way);
        return point - Vector3(0, land.HeightAt(point.x, point.z), 0);
    };
    double nearest = WayToGround(onPlain);
    if (nearest < Farthest) {
        aim.Point = onPlain(nearest);
    }
    for (const Input::VisibleEntity& entity : entities.GetVisibleEntities()) {
        if (!entity.IsAlive || entity.Team == entities.ViewerTeam()) {
            continue;
        }
        const Vector3 rise(
            0, land.HeightAt(static_cast<float>(entity.Position.X), static_cast<float>(entity.Position.Z)), 0);
        const Ray level{sight.Origin - rise, sight.Direction};
        const auto house = gun && entity.IsGarrisoned ? WayToHouse(entity.Position, level, map) : std::nullopt;
        const auto way = house ? house : WayTo(entity, level, entities, map);
        if (!way || *way <= Nearest || *way >= nearest) {
            continue;
        }
        const Vector3 point = house ? Vector3(entity.Position.X, ChestHeight, entity.Position.Z)
                                    : level.Origin + level.Direction * static_cast<float>(*way);
        // One that comes between the eye and the gun isn't what the player aims at.
        const bool isWall = house || entity.Key.Kind == Match::EntityKind::Building;
        if (!isWall || !gun || IsAhead(point, {*gun, sight.Direction})) {
            nearest = *way;
            aim = {entity.Key, point};
        }
    }
    return aim;
}

float RoomAlong(const Ray& way, float most, const EntityView& entities, const Match::MapBlueprint& map) {
    constexpr float Distance = 0.6f;
    // Rocks don't fill the corners of their boxes.
    constexpr double Solid = 0.76;
    float room = most;
    for (const Match::ObstacleGeometry& rock : map.Obstacles()) {
        const auto wall = rock.BlocksNavigation && rock.Height > 0
                              ? Volumes::RayBox(PlaceOf(way.Origin), PlaceOf(way.Direction), BoxOf(rock, Solid))
                              : std::nullopt;
        if (wall && *wall > 0) {
            room = std::min(room, static_cast<float>(*wall) - Distance);
        }
    }
    for (const Input::VisibleEntity& entity : entities.GetVisibleEntities()) {
        if (entity.Key.Kind != Match::EntityKind::Building) {
            continue;
        }
        const auto wall = WayTo(entity, way, entities, map);
        // Whoever flies or stands over a building is not walled in.
        if (wall && *wall > 0) {
            room = std::min(room, static_cast<float>(*wall) - Distance);
        }
    }
    return std::max(room, Distance);
}

}  // namespace Ordovan::Presentation
