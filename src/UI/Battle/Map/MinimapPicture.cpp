#include "UI/Battle/Map/MinimapPicture.h"

#include <algorithm>

#include "Definitions/BuildingDefinitions.h"
#include "Match/Map/BlueCrystal.h"
#include "Presentation/World/BiomeLook.h"
#include "UI/Look/Palette.h"

namespace Ordovan::UI {

using Engine::Color;
using Engine::Vector2;

namespace {

constexpr Color BlueCrystal = Color::Hex(0x50AAFF);
constexpr Color Bridge = Color::Hex(0x8C8272);
constexpr Color Rock = Color::Hex(0x4C4A47);

/// Derricks and the like, which wait for somebody to take them.
constexpr Color Offer = Color::Hex(0xFFCD50);

Vector2 SizeOf(const Match::MapBlueprint& map) {
    return {map.MapWidth(), map.MapHeight()};
}

Vector2 Flat(const Match::WorldPosition& position) {
    return {position.X, position.Z};
}

int Texels(int cells) {
    return std::clamp(2 * cells, 64, 512);
}

}  // namespace

MinimapPicture::MinimapPicture(const Match::MapBlueprint& map)
    : map_(map),
      blue_(map.GridWidth(), map.GridHeight()),
      land_(SizeOf(map), Texels(map.GridWidth()), Texels(map.GridHeight())),
      marks_(SizeOf(map), Texels(map.GridWidth()), Texels(map.GridHeight())) {
    for (const Match::CellCoordinate& cell : Match::SelectBlueCrystal(map)) {
        blue_.Add(cell);
    }
}

const MapPlot& MinimapPicture::DrawLand(const Roads& roads) {
    using Match::ObstacleKind;
    const Presentation::BiomeLook& look = Presentation::LookOf(map_.Biome());
    land_.Fill(Mix(look.Ground.Base, Color::Hex(0x000000), 0.25f));
    for (const Match::BaseSite& site : map_.BaseSites()) {
        const Color apron = Mix(look.Ground.Base, Color::Hex(0x8A8D90), 0.5f);
        land_.Box(Flat(site.Position), Vector2(static_cast<float>(site.ApronSize)), apron);
    }
    for (const auto& road : roads) {
        land_.Line(road, Mix(look.Ground.Base, Color::Hex(0x968060), 0.45f));
    }
    // Bridges lie over rivers, and rocks over both.
    const auto draw = [&](ObstacleKind kind, Color color) {
        for (const Match::ObstacleGeometry& obstacle : map_.Obstacles()) {
            if (obstacle.Kind == kind && (obstacle.BlocksNavigation || kind == ObstacleKind::Bridge)) {
                land_.Box({obstacle.CenterX, obstacle.CenterZ}, {obstacle.SizeX, obstacle.SizeZ}, color);
            }
        }
    };
    draw(ObstacleKind::River, Mix(look.Water, Color::Hex(0x2A5F8F), 0.5f));
    draw(ObstacleKind::Bridge, Bridge);
    draw(ObstacleKind::Rock, Rock);
    draw(ObstacleKind::Custom, Rock);
    return land_;
}

const MapPlot& MinimapPicture::Show(const Match::PlayerPicture& picture) {
    marks_.Fill({0, 0, 0, 0});
    DrawCrystal(picture);
    const Presentation::PlayerColors colors(picture.Player, *picture.Players);
    const auto each = [&](Match::EntityKind kind, const auto& draw) {
        for (const auto& entity : *picture.View->Entities) {
            if (entity->Key.Kind == kind && entity->IsAlive) {
                draw(*entity, colors.Of(entity->Owner, entity->Team).Sign);
            }
        }
    };
    each(Match::EntityKind::Building, [this](const Match::ViewEntity& building, const Color& color) {
        DrawBuilding(building, building.Team > 0 ? color : Offer);
    });
    each(Match::EntityKind::Unit, [this](const Match::ViewEntity& unit, const Color& color) {
        marks_.Box(Flat(unit.Position), Vector2(0), color, 3);
    });
    DrawObjectives(*picture.View, colors);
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

void MinimapPicture::DrawObjectives(const Match::ViewProjection& view, const Presentation::PlayerColors& colors) {
    for (const Match::BridgeSnapshot& bridge : *view.Bridges) {
        if (bridge.Destroyed) {
            marks_.Box(Flat(bridge.Center), {bridge.SizeX, 0.6 * bridge.SizeZ}, Color::Hex(0x285FAA));
        }
    }
    for (const Match::ControlPointSnapshot& point : *view.ControlPoints) {
        const Color color = point.Contested        ? Color::Hex(0xFFD750)
                            : point.OwnerTeam <= 0 ? Color::Hex(0xEBEBE1)
                                                   : colors.Of(point.Owner, point.OwnerTeam).Sign;
        marks_.Diamond(Flat(point.Center), 4, color);
        marks_.Diamond(Flat(point.Center), 1, Color::Hex(0x141414));
    }
}

}  // namespace Ordovan::UI
