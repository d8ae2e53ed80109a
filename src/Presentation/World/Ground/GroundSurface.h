#pragma once

#include "Presentation/World/MapSite.h"

namespace Ordovan::Presentation {

/// The part of the land that the painted picture covers.
Engine::Rectangle PaintedArea(const MapTerrain& terrain);

/// A tile of each soil.
using SoilPixels = std::array<std::vector<std::uint8_t>, 3>;
GradualOf<SoilPixels> MixSoils(const GroundColors& colors);

struct PreparedGround {
    PaintedGround Paint;
    std::vector<Engine::MeshData> Pieces;
};

/// The ground with its painted picture, in pieces of which a camera sees only a few, and the land around it. Whatever
/// marks the ground has done so. The work is in preparing it, which any thread can do.
GradualOf<PreparedGround> PrepareGround(const MapSite& site);
/// Gives what the ground is painted with.
Engine::Material& BuildGround(MapSite& site, PreparedGround ground, SoilPixels soils);

struct PreparedWater {
    std::vector<std::uint8_t> Shores;
    std::vector<std::uint8_t> Ripples;
    Engine::MeshData Sheet;
};

/// Rivers and lakes, one sheet for all; the banks are painted.
Gradual PaintBanks(MapSite& site);
GradualOf<PreparedWater> PrepareWater(const MapTerrain& terrain);
void BuildWater(MapSite& site, PreparedWater water);

}  // namespace Ordovan::Presentation
