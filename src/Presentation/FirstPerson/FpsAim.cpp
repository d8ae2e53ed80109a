#include "Presentation/FirstPerson/FpsAim.h"

#include "Definitions/BuildingDefinitions.h"
#include "Match/Steering/AimVolumeConfig.h"

namespace Ordovan::Presentation {

using namespace Engine;
namespace Volumes = Match::AimVolumeConfig;

namespace {

constexpr double Nearest = 0.5;
constexpr double Farthest = 200;

Match::WorldPosition PlaceOf(const Vector3& point) {
    return {point.x, point.y, point.z};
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
                     const GroundSwell& land) {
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
        const auto way = WayTo(entity, {sight.Origin - rise, sight.Direction}, entities, map);
        if (way && *way > Nearest && *way < nearest) {
            nearest = *way;
            aim = {entity.Key, sight.Origin - rise + sight.Direction * static_cast<float>(nearest)};
        }
    }
    return aim;
}

float RoomAlong(const Ray& way, float most, const EntityView& entities, const Match::MapBlueprint& map) {
    constexpr float Distance = 0.6f;
    // Rocks don't fill the corners of their boxes.
    constexpr double Solid = 0.38;
    float room = most;
    for (const Match::ObstacleGeometry& rock : map.Obstacles()) {
        const Volumes::Box box{{rock.CenterX - Solid * rock.SizeX, 0, rock.CenterZ - Solid * rock.SizeZ},
                               {rock.CenterX + Solid * rock.SizeX, rock.Height, rock.CenterZ + Solid * rock.SizeZ}};
        const auto wall = rock.BlocksNavigation && rock.Height > 0
                              ? Volumes::RayBox(PlaceOf(way.Origin), PlaceOf(way.Direction), box)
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
