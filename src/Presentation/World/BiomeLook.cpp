#include "Presentation/World/BiomeLook.h"

#include <map>

#include "Definitions/BiomeDefinitions.h"

namespace Ordovan::Presentation {

using Engine::Color;

namespace {

Color ToColor(const Rgb24& color) {
    return {static_cast<float>(color.R) / 255, static_cast<float>(color.G) / 255, static_cast<float>(color.B) / 255};
}

using Place = DecorLayer::Place;
using Engine::RenderQuality;

DecorLayer Trees(std::vector<std::string_view> models, float weight, float smallest = 1.2f, float largest = 1.9f) {
    return {.Models = std::move(models),
            .Grows = Place::Wood,
            .Weight = weight,
            .MinScale = smallest,
            .MaxScale = largest,
            .Cluster = 0.55f};
}

DecorLayer Bushes(std::string_view model, float weight) {
    return {.Models = {model}, .Weight = weight, .MinScale = 0.7f, .MaxScale = 1.4f, .Cluster = 0.95f};
}

DecorLayer Grass(std::string_view model, float weight, Place place = Place::Meadow) {
    return {.Models = {model},
            .Grows = place,
            .Weight = weight,
            .MinScale = 1,
            .MaxScale = 2.3f,
            .Cluster = 0.85f,
            .Shadows = false,
            .From = place == Place::Bank ? RenderQuality::Low : RenderQuality::Medium};
}

DecorLayer Stones(const std::array<Name, 3>& rocks, float weight, Place place) {
    return {.Models = {rocks.begin(), rocks.end()},
            .Grows = place,
            .Weight = weight,
            .MinScale = 0.5f,
            .MaxScale = 1.7f,
            .Cluster = 0.92f,
            .IsPlant = false};
}

/// What all biomes have in the same way.
BiomeLook Complete(std::string_view biome, BiomeLook look) {
    const BiomeDefinition& definition = BiomeDefinitions::Get(biome);
    look.Plain = ToColor(definition.GroundColor);
    look.Cliff = ToColor(definition.CliffColor);
    look.Water = definition.WaterColor ? ToColor(*definition.WaterColor) : Color{0.06f, 0.42f, 0.52f, 0.85f};
    if (look.IsBlighted) {
        // Its basalt would be as dark on a map as land that nobody has seen.
        look.Plain = look.Ground.Base;
        // It has been standing for a while.
        look.Water = Engine::Mix(look.Water, Color{0.36f, 0.36f, 0.16f}, 0.55f);
    }
    const auto own = [&](std::string_view kind) { return std::string(kind) + "_" + std::string(biome); };
    for (std::size_t i = 0; i < look.Rocks.size(); ++i) {
        const std::string variant = "_" + std::to_string(i);
        look.Rocks[i] = own("Rock") + variant;
        look.Outcrops[i] = own("Outcrop") + variant;
        look.Slabs[i] = own("Slab") + variant;
    }
    look.Pebble = own("Pebble");
    look.Decor.push_back(Stones(look.Rocks, 0.07f, Place::Meadow));
    look.Decor.push_back(Stones(look.Rocks, 0.12f, Place::Bank));
    return look;
}

std::map<std::string_view, BiomeLook> MakeLooks() {
    constexpr Color WarmSun{1, 0.96f, 0.9f};
    const std::pair<std::string_view, BiomeLook> rows[] = {
        {"temperate",
         {.Ground = {.Base = Color::Hex(0x6C7A46),
                     .Dirt = {0.6f, 0.49f, 0.34f},
                     .Rock = {0.46f, 0.43f, 0.35f},
                     .Scorch = {0.12f, 0.11f, 0.1f},
                     .LightTone = {1.23f, 1.12f, 1.0f},
                     .DarkTone = {0.72f, 0.87f, 0.8f},
                     .PatchStrength = 0.85f},
          .Decor = {Trees({"Pine_0", "Pine_1", "Pine_2"}, 0.36f), Trees({"Oak_0", "Oak_1", "Oak_2"}, 0.24f),
                    Bushes("Bush_temperate", 0.12f), Grass("Grass_temperate", 0.4f),
                    Grass("Grass_reed", 0.08f, Place::Bank)},
          .Sights = {OpenSight::Slabs, OpenSight::Wrecks, OpenSight::Blossoms, OpenSight::Field, OpenSight::Field,
                     OpenSight::Copse, OpenSight::Copse, OpenSight::Copse, OpenSight::Giant},
          .Blossoms = {"Grass_tall", "Flowers_white", "Flowers_yellow", "Flowers_red"},
          .Turf = 0.8f,
          .Craters = 30,
          .Ambient = Color::Hex(0x464B46),
          .Fog = Color::Hex(0xAFC3BE),
          .Sun = WarmSun}},
        {"desert",
         {.Ground = {.Soils = {SoilKind::Sand, SoilKind::Earth, SoilKind::Scree},
                     .Base = Color::Hex(0xB0946A),
                     .Dirt = {0.66f, 0.5f, 0.34f},
                     .Rock = {0.6f, 0.42f, 0.29f},
                     .Scorch = {0.24f, 0.2f, 0.16f},
                     .LightTone = {1.21f, 1.14f, 1.04f},
                     .DarkTone = {0.86f, 0.8f, 0.75f},
                     .PatchStrength = 0.75f,
                     .Drift = 2,
                     .Wear = 0.9f},
          .Houses = {"Adobe_0", "Adobe_1", "Adobe_2"},
          .Decor = {Trees({"Cactus_0", "Cactus_1"}, 0.2f, 0.9f, 1.7f),
                    Trees({"DeadTree_0", "DeadTree_1"}, 0.07f),
                    {.Models = {"Palm_0", "Palm_1"},
                     .Grows = Place::Bank,
                     .Weight = 0.14f,
                     .MinScale = 1.1f,
                     .MaxScale = 1.8f,
                     .Cluster = 0.5f},
                    Bushes("Bush_desert", 0.2f),
                    Grass("Grass_desert", 0.4f),
                    Grass("Grass_reed", 0.08f, Place::Bank)},
          .Blossoms = {"Grass_straw", "Bush_desert"},
          .Craters = 22,
          .Ambient = Color::Hex(0x554B41),
          .Fog = Color::Hex(0xE1CDAF),
          .Sun = WarmSun,
          // Bluer, concrete and steel would look like the armies of blue players.
          .Moon = {0.49f, 0.58f, 0.71f},
          .Weather = {.Falls = Downfall::Sand,
                      .Clear = 0.7,
                      .Light = 0.9,
                      .Mist = 0,
                      .Air = Color::Hex(0xC8A070),
                      .HasLightning = false}}},
        {"arctic",
         {.Ground = {.Soils = {SoilKind::Snow, SoilKind::Earth, SoilKind::Scree},
                     .Base = Color::Hex(0xC4CEDA),
                     .Dirt = {0.55f, 0.5f, 0.45f},
                     .Rock = {0.5f, 0.54f, 0.58f},
                     .Scorch = {0.4f, 0.44f, 0.48f},
                     .LightTone = {1.08f, 1.08f, 1.1f},
                     .DarkTone = {0.82f, 0.87f, 0.95f},
                     .PatchStrength = 0.75f,
                     .Drift = 2,
                     .Wear = 0.75f},
          .Houses = {"SnowHouse_0", "SnowHouse_1", "SnowHouse_2"},
          .Decor = {Trees({"SnowPine_0", "SnowPine_1"}, 0.6f), Trees({"DeadTree_0"}, 0.05f),
                    Bushes("Bush_arctic", 0.12f), Grass("Grass_arctic", 0.3f)},
          .Blossoms = {"Grass_frost", "Bush_arctic"},
          .Craters = 22,
          .CraterDepth = 0.4f,
          .Ambient = Color::Hex(0x50555F),
          .Fog = Color::Hex(0xDCE3EA),
          .Sun = {0.95f, 0.92f, 0.86f},
          // On snow, a blue night would swallow blue armies.
          .Moon = {0.52f, 0.55f, 0.6f},
          .Weather = {.Falls = Downfall::Snow,
                      .Clear = 0.6,
                      .Light = 0.88,
                      .Mist = 0.15,
                      .Air = Color::Hex(0xC0C8D0),
                      .HasLightning = false}}},
        {"river",
         {.Ground = {.Base = Color::Hex(0x64784A),
                     .Dirt = {0.56f, 0.46f, 0.32f},
                     .Rock = {0.46f, 0.43f, 0.35f},
                     .Scorch = {0.12f, 0.11f, 0.1f},
                     .LightTone = {1.23f, 1.13f, 1.0f},
                     .DarkTone = {0.7f, 0.87f, 0.82f},
                     .PatchStrength = 0.85f},
          .Decor = {Trees({"Birch_0", "Birch_1"}, 0.24f), Trees({"Oak_0", "Oak_1", "Oak_2"}, 0.28f),
                    Trees({"Pine_0"}, 0.1f), Bushes("Bush_temperate", 0.12f), Grass("Grass_temperate", 0.36f),
                    Grass("Grass_reed", 0.16f, Place::Bank)},
          .Sights = {OpenSight::Slabs, OpenSight::Wrecks, OpenSight::Blossoms, OpenSight::Field, OpenSight::Field,
                     OpenSight::Copse, OpenSight::Copse, OpenSight::Giant},
          .Blossoms = {"Grass_tall", "Flowers_yellow", "Flowers_white"},
          .Turf = 0.8f,
          .Craters = 24,
          .Ambient = Color::Hex(0x444A46),
          .Fog = Color::Hex(0xB9CDD7),
          .Sun = WarmSun,
          .Weather = {.Mist = 0.3}}},
        {"wasteland",
         {.Ground = {.Soils = {SoilKind::Ash, SoilKind::Earth, SoilKind::Scree},
                     .Base = Color::Hex(0x6E6870),
                     .Dirt = {0.42f, 0.34f, 0.25f},
                     .Rock = {0.42f, 0.38f, 0.4f},
                     .Scorch = {0.08f, 0.07f, 0.07f},
                     .LightTone = {1.5f, 1.44f, 1.32f},
                     .DarkTone = {0.62f, 0.58f, 0.62f},
                     .PatchStrength = 0.6f,
                     .Drift = 2.4f,
                     .Wear = 0.9f},
          .Houses = {"BurntHouse_0", "BurntHouse_1", "BurntHouse_2"},
          .Decor = {Trees({"CharredTree_0", "CharredTree_1"}, 0.45f), Bushes("Bush_wasteland", 0.14f),
                    Grass("Grass_wasteland", 0.35f)},
          .Blossoms = {"Grass_wasteland", "Bush_wasteland"},
          .IsBlighted = true,
          .Craters = 40,
          .CraterDepth = 0.6f,
          .Ambient = Color::Hex(0x5A5262),
          .Fog = Color::Hex(0xA08670),
          .Sun = {1, 0.87f, 0.7f},
          .Moon = {0.52f, 0.61f, 0.68f},
          .Weather = {.Falls = Downfall::Ash, .Clear = 0.65, .Light = 0.9, .Mist = 0.25, .Air = Color::Hex(0xA08E78)},
          .Picture = {.Exposure = 0.5f, .Saturation = 1.08f}}},
    };
    std::map<std::string_view, BiomeLook> looks;
    for (const auto& [biome, look] : rows) {
        looks.emplace(biome, Complete(biome, look));
    }
    return looks;
}

}  // namespace

const BiomeLook& LookOf(std::string_view biome) {
    static const auto& looks = *new std::map<std::string_view, BiomeLook>(MakeLooks());
    const auto found = looks.find(biome);
    return found == looks.end() ? looks.at("temperate") : found->second;
}

}  // namespace Ordovan::Presentation
