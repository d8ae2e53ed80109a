#pragma once

#include <array>
#include <string_view>
#include <vector>

#include "Base/Name.h"
#include "Engine/Render/RenderSettings.h"
#include "Presentation/World/Ground/GroundColors.h"
#include "Presentation/World/Sky/Weather.h"

namespace Ordovan::Presentation {

/// One sort of plant or stone that is strewn over a map.
struct DecorLayer {
    enum class Place {
        Meadow,
        /// Beside rocks and hills, where no column passes.
        Wood,
        /// Along the water.
        Bank
    };

    /// By name.
    std::vector<std::string_view> Models;
    Place Grows = Place::Meadow;
    /// Its share of all decor.
    float Weight = 0.1f;
    float MinScale = 0.85f;
    float MaxScale = 1.15f;
    /// 0 stands evenly, 1 in groups with gaps between them.
    float Cluster = 0.5f;
    bool Shadows = true;
    bool IsPlant = true;
    /// The lowest quality at which it is drawn.
    Engine::RenderQuality From = Engine::RenderQuality::Low;
};

/// Something to remember in the open, see FurnishOpenLand.
enum class OpenSight : std::uint8_t { Blossoms, Slabs, Wrecks, Field, Copse, Giant };

/// Everything that changes the look of a battlefield with its biome.
struct BiomeLook {
    GroundColors Ground{};
    Engine::Color Water{};
    /// Its ground and its rocks as maps draw them.
    Engine::Color Plain{};
    Engine::Color Cliff{};
    /// Models of single stones, of rocks as large as a house, and of what lies flat on the ground. Each land has its
    /// own, named after it, such as "Slab_desert_0".
    std::array<Name, 3> Rocks{};
    std::array<Name, 3> Outcrops{};
    std::array<Name, 3> Slabs{};
    /// What only somebody close to it sees.
    Name Pebble{};
    /// Where people still could live.
    std::array<std::string_view, 3> Houses{"House_0", "House_1", "House_2"};
    std::vector<DecorLayer> Decor{};
    /// What lies in the open; one that is listed twice comes twice as often.
    std::vector<OpenSight> Sights{OpenSight::Slabs, OpenSight::Wrecks, OpenSight::Blossoms, OpenSight::Copse,
                                  OpenSight::Copse};
    /// What grows in thick patches. The first also lines streams and fields.
    std::vector<std::string_view> Blossoms{};
    /// How much of the open ground bears grass that only somebody close to it sees, from 0 to 1.
    float Turf = 0.2f;
    /// Burst earth, sulphur, and what is left of those who lived here.
    bool IsBlighted = false;
    int Craters = 22;
    /// How black they are.
    float CraterDepth = 0.42f;
    /// By day.
    Engine::Color Ambient{};
    Engine::Color Fog{};
    Engine::Color Sun{};
    /// Lights all of the night.
    Engine::Color Moon{0.54f, 0.63f, 0.8f};
    Climate Weather{};
    /// How the finished picture is developed.
    Engine::Look Picture{};
};

/// An unknown biome looks temperate.
const BiomeLook& LookOf(std::string_view biome);

}  // namespace Ordovan::Presentation
