#include "UI/Battle/Map/MinimapPicture.h"

#include <algorithm>

#include "Base/PerlinNoise.h"
#include "Definitions/BuildingDefinitions.h"
#include "Match/Map/BlueCrystal.h"
#include "Presentation/Units/TeamColors.h"
#include "Presentation/World/Ground/ScalarField.h"
#include "UI/Look/Palette.h"

namespace Ordovan::UI {

using Engine::Color;
using Engine::Vector2;

namespace {

constexpr Color BlueCrystal = Color::Hex(0x50AAFF);
constexpr Color Bridge = Color::Hex(0xB4A78F);
constexpr Color Concrete = Color::Hex(0xB4B6B8);
constexpr Color Road = Color::Hex(0xE6D2A8);
/// In pixels.
constexpr float RoadWidth = 3;
constexpr Color Edge = Color::Hex(0x10141A, 0.8f);

/// Of the same team, but not under the player's command.
constexpr Color Ally = Color::Hex(0x46D782);
/// Derricks and the like, which wait for somebody to take them.
constexpr Color Offer = Color::Hex(0xFFCD50);

Vector2 Flat(const Match::WorldPosition& position) {
    return {position.X, position.Z};
}

MapPlot PlotOf(const Match::MapBlueprint& map, int texelsPerCell) {
    const auto texels = [&](int cells) { return std::clamp(texelsPerCell * cells, 64, 512); };
    return {{map.MapWidth(), map.MapHeight()}, texels(map.GridWidth()), texels(map.GridHeight())};
}

/// Of the land, and of the rocks and ruins that stand on it.
Presentation::ScalarField HeightsOf(const Match::MapBlueprint& map, const Presentation::MapView& land) {
    constexpr float Step = 2;
    Presentation::ScalarField heights(Vector2(0), Step, static_cast<int>(map.MapWidth() / Step) + 1,
                                      static_cast<int>(map.MapHeight() / Step) + 1);
    heights.Fill([&](float x, float z) { return land.HeightAt(x, z); });
    for (const Match::ObstacleGeometry& obstacle : map.Obstacles()) {
        const Vector2 center(obstacle.CenterX, obstacle.CenterZ);
        const bool stands = obstacle.Kind == Match::ObstacleKind::Rock || obstacle.Kind == Match::ObstacleKind::Custom;
        if (!stands || !obstacle.BlocksNavigation || land.HeightAt(center.x, center.y) > 1) {
            continue;
        }
        const Vector2 half = Vector2(obstacle.SizeX, obstacle.SizeZ) / 2.0f;
        const Vector2 low = glm::max(glm::ceil((center - half) / Step), Vector2(0));
        const Vector2 high =
            glm::min(glm::floor((center + half) / Step), Vector2(heights.Width(), heights.Height()) - 1.0f);
        for (int row = static_cast<int>(low.y); row <= static_cast<int>(high.y); ++row) {
            for (int column = static_cast<int>(low.x); column <= static_cast<int>(high.x); ++column) {
                const Vector2 off = (heights.PointAt(column, row) - center) / half;
                // Without its corners
                if (glm::dot(off * off, off * off) < 1.3f) {
                    heights(column, row) = std::max(heights(column, row), static_cast<float>(obstacle.Height));
                }
            }
        }
    }
    return heights;
}

}  // namespace

MinimapPicture::MinimapPicture(const Match::MapBlueprint& map)
    : map_(map),
      ink_(Presentation::LookOf(map.Biome())),
      blue_(map.GridWidth(), map.GridHeight()),
      land_(PlotOf(map, 4)),
      marks_(PlotOf(map, 2)) {
    for (const Match::CellCoordinate& cell : Match::SelectBlueCrystal(map)) {
        blue_.Add(cell);
    }
}

const MapPlot& MinimapPicture::DrawLand(const Presentation::MapView& land) {
    const Presentation::ScalarField heights = HeightsOf(map_, land);
    land_.Paint([&](Vector2 at) {
        const float grain = PerlinNoise(at.x / 45, at.y / 45) + 0.5f * PerlinNoise(at.x / 12, at.y / 12) - 0.75f;
        const float height = heights.At(at.x, at.y);
        // Light from the upper left
        const float slope = height - heights.At(at.x - 4, at.y + 4);
        const Color dry = ink_.LandAt(grain, glm::smoothstep(0.5f, 2.5f, height), 0.09f * slope);
        return Mix(dry, ink_.Water, glm::smoothstep(-1.5f, 1.5f, land.ShoreDistance(at.x, at.y)));
    });
    for (const Match::BaseSite& site : map_.BaseSites()) {
        land_.Box(Flat(site.Position), Vector2(static_cast<float>(site.ApronSize)), Mix(ink_.Plain, Concrete, 0.6f));
    }
    for (const auto& road : land.Roads()) {
        land_.Line(road, RoadWidth, Mix(ink_.Plain, Road, 0.6f));
    }
    for (const Match::ObstacleGeometry& obstacle : map_.Obstacles()) {
        if (obstacle.Kind == Match::ObstacleKind::Bridge) {
            land_.Box({obstacle.CenterX, obstacle.CenterZ}, {obstacle.SizeX, obstacle.SizeZ}, Bridge);
        }
    }
    return land_;
}

const MapPlot& MinimapPicture::Show(const Match::PlayerPicture& picture) {
    marks_.Fill({0, 0, 0, 0});
    DrawCrystal(picture);
    const Match::PlayerSeat& viewer = picture.Player;
    const auto colorOf = [&](const Match::ViewEntity& entity) {
        const bool isAlly = entity.Team == viewer.Team && entity.Owner != viewer.Owner;
        return isAlly ? Ally : Presentation::SignOfTeam(entity.Team, viewer.Team);
    };
    const auto each = [&](Match::EntityKind kind, const auto& draw) {
        for (const auto& entity : *picture.View->Entities) {
            if (entity->Key.Kind == kind && entity->IsAlive) {
                draw(*entity, colorOf(*entity));
            }
        }
    };
    each(Match::EntityKind::Building, [this](const Match::ViewEntity& building, const Color& color) {
        DrawBuilding(building, building.Team > 0 ? color : Offer);
    });
    each(Match::EntityKind::Unit, [this](const Match::ViewEntity& unit, const Color& color) {
        marks_.Box(Flat(unit.Position), Vector2(0), color, 3);
    });
    DrawObjectives(*picture.View);
    marks_.Outline(Edge);
    return marks_;
}

void MinimapPicture::DrawCrystal(const Match::PlayerPicture& picture) {
    const float cell = static_cast<float>(map_.MapWidth()) / static_cast<float>(map_.GridWidth());
    for (const Match::ResourceCellSnapshot& crystal : *picture.Crystal) {
        const bool blue = blue_.Has(crystal.Cell);
        const Vector2 center = (Vector2(crystal.Cell.X, crystal.Cell.Z) + 0.5f) * cell;
        marks_.Box(center, Vector2(cell), blue ? BlueCrystal : Palette::Crystal);
    }
}

void MinimapPicture::DrawBuilding(const Match::ViewEntity& building, Color color) {
    const BuildingDefinition* definition = BuildingDefinitions::TryGet(building.DefinitionId);
    const float cell = static_cast<float>(map_.MapWidth()) / static_cast<float>(map_.GridWidth());
    const Vector2 cells = definition ? Vector2(definition->FootprintX, definition->FootprintZ) : Vector2(1);
    marks_.Box(Flat(building.Position), cells * cell, building.IsBuilt ? color : Mix(color, Color{}, 0.35f), 3);
}

void MinimapPicture::DrawObjectives(const Match::ViewProjection& view) {
    for (const Match::BridgeSnapshot& bridge : *view.Bridges) {
        if (bridge.Destroyed) {
            marks_.Box(Flat(bridge.Center), {bridge.SizeX, 0.6 * bridge.SizeZ}, ink_.Water);
        }
    }
    for (const Match::ControlPointSnapshot& point : *view.ControlPoints) {
        const Color color = point.Contested        ? Color::Hex(0xFFD750)
                            : point.OwnerTeam <= 0 ? Color::Hex(0xEBEBE1)
                                                   : Presentation::SignOfTeam(point.OwnerTeam, view.ViewerTeam);
        marks_.Diamond(Flat(point.Center), 4, color);
        marks_.Diamond(Flat(point.Center), 1, Color::Hex(0x141414));
    }
}

}  // namespace Ordovan::UI
