#include "UI/Battle/Map/MinimapPicture.h"

#include <algorithm>

#include "Core/Battlefield/Hazards/BlueCrystal.h"
#include "Definitions/BuildingDefinitions.h"
#include "Presentation/World/BiomeLook.h"

namespace Ordovan::UI {

using Engine::Color;
using Engine::Vector2;

namespace {

constexpr Color Crystal = Color::Hex(0xE06CFF);
constexpr Color BlueCrystal = Color::Hex(0x50AAFF);
constexpr Color Bridge = Color::Hex(0x8C8272);
constexpr Color Rock = Color::Hex(0x4C4A47);

enum class Side { Own, Ally, Enemy, Neutral };

struct SideColors {
    Color Building;
    Color Unit;
};
/// By Side. Own and enemy differ in brightness too, for eyes that don't tell red from green.
constexpr SideColors Colors[] = {
    {Color::Hex(0x78DCFF), Color::Hex(0x5AC8FF)},
    {Color::Hex(0x6EEBA0), Color::Hex(0x46D782)},
    {Color::Hex(0xE63C37), Color::Hex(0xFF463C)},
    {Color::Hex(0xFFCD50), Color::Hex(0xC8C8C8)},
};

Side SideOf(const Core::ViewEntity& entity, const Core::PlayerSeat& player) {
    if (entity.Owner == 0 || entity.Team <= 0) {
        return Side::Neutral;
    }
    return entity.Owner == player.Owner ? Side::Own : entity.Team == player.Team ? Side::Ally : Side::Enemy;
}

Vector2 SizeOf(const Core::MapBlueprint& map) {
    return {map.MapWidth(), map.MapHeight()};
}

Vector2 Flat(const Core::WorldPosition& position) {
    return {position.X, position.Z};
}

int Texels(int cells) {
    return std::clamp(2 * cells, 64, 512);
}

}  // namespace

MinimapPicture::MinimapPicture(const Core::MapBlueprint& map)
    : map_(map),
      land_(SizeOf(map), Texels(map.GridWidth()), Texels(map.GridHeight())),
      marks_(SizeOf(map), Texels(map.GridWidth()), Texels(map.GridHeight())) {
    for (const Core::CellCoordinate& cell : Core::SelectBlueCrystal(map)) {
        blue_.insert(cell.X + cell.Z * map.GridWidth());
    }
}

const MapPlot& MinimapPicture::DrawLand(const Roads& roads) {
    using Core::ObstacleKind;
    const Presentation::BiomeLook& look = Presentation::LookOf(map_.Biome());
    land_.Fill(Mix(look.Ground.Base, Color::Hex(0x000000), 0.25f));
    for (const Core::BaseSite& site : map_.BaseSites()) {
        const Color apron = Mix(look.Ground.Base, Color::Hex(0x8A8D90), 0.5f);
        land_.Box(Flat(site.Position), Vector2(static_cast<float>(site.ApronSize)), apron);
    }
    for (const auto& road : roads) {
        land_.Line(road, Mix(look.Ground.Base, Color::Hex(0x968060), 0.45f));
    }
    // Bridges lie over rivers, and rocks over both.
    const auto draw = [&](ObstacleKind kind, Color color) {
        for (const Core::ObstacleGeometry& obstacle : map_.Obstacles()) {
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

const MapPlot& MinimapPicture::Show(const Core::PlayerPicture& picture) {
    marks_.Fill({0, 0, 0, 0});
    DrawCrystal(picture);
    const auto each = [&](Core::EntityKind kind, const auto& draw) {
        for (const auto& entity : *picture.View->Entities) {
            if (entity->Key.Kind == kind && entity->IsAlive) {
                draw(*entity, Colors[static_cast<int>(SideOf(*entity, picture.Player))]);
            }
        }
    };
    each(Core::EntityKind::Building, [this](const Core::ViewEntity& building, const SideColors& colors) {
        DrawBuilding(building, colors.Building);
    });
    each(Core::EntityKind::Unit, [this](const Core::ViewEntity& unit, const SideColors& colors) {
        marks_.Box(Flat(unit.Position), Vector2(0), colors.Unit, 3);
    });
    DrawObjectives(*picture.View);
    return marks_;
}

void MinimapPicture::DrawCrystal(const Core::PlayerPicture& picture) {
    const float cell = static_cast<float>(map_.MapWidth()) / static_cast<float>(map_.GridWidth());
    for (const Core::ResourceCellSnapshot& crystal : *picture.Crystal) {
        const bool blue = blue_.contains(crystal.Cell.X + crystal.Cell.Z * map_.GridWidth());
        const Vector2 center = (Vector2(crystal.Cell.X, crystal.Cell.Z) + 0.5f) * cell;
        marks_.Box(center, Vector2(cell), blue ? BlueCrystal : Crystal);
    }
}

void MinimapPicture::DrawBuilding(const Core::ViewEntity& building, Color color) {
    const BuildingDefinition* definition = BuildingDefinitions::TryGet(building.DefinitionId);
    const float cell = static_cast<float>(map_.MapWidth()) / static_cast<float>(map_.GridWidth());
    const Vector2 cells = definition ? Vector2(definition->FootprintX, definition->FootprintZ) : Vector2(1);
    marks_.Box(Flat(building.Position), cells * cell, building.IsBuilt ? color : Mix(color, Color{}, 0.35f), 3);
}

void MinimapPicture::DrawObjectives(const Core::ViewProjection& view) {
    for (const Core::BridgeSnapshot& bridge : *view.Bridges) {
        if (bridge.Destroyed) {
            marks_.Box(Flat(bridge.Center), {bridge.SizeX, 0.6 * bridge.SizeZ}, Color::Hex(0x285FAA));
        }
    }
    for (const Core::ControlPointSnapshot& point : *view.ControlPoints) {
        const Color color = point.Contested                      ? Color::Hex(0xFFD750)
                            : point.OwnerTeam <= 0               ? Color::Hex(0xEBEBE1)
                            : point.OwnerTeam == view.ViewerTeam ? Colors[0].Building
                                                                 : Colors[2].Building;
        marks_.Diamond(Flat(point.Center), 4, color);
        marks_.Diamond(Flat(point.Center), 1, Color::Hex(0x141414));
    }
}

}  // namespace Ordovan::UI
