#include "Presentation/World/MapWorld.h"

#include "Presentation/World/Ground/GroundSurface.h"
#include "Presentation/World/Ground/MapRoadNetwork.h"
#include "Presentation/World/Scenery.h"

namespace Ordovan::Presentation {

using namespace Core;
using namespace Engine;

namespace {

/// Each texel of the painted ground covers as much, or more where the map is large.
constexpr float TexelSize = 0.5f;
constexpr int MaxTexels = 2048;
constexpr float RoadWidth = 7;

}  // namespace

MapWorld::MapWorld(Node& parent, const MatchStamp& stamp, std::shared_ptr<const MapBlueprint> blueprint)
    : terrain_(stamp, std::move(blueprint)),
      root_(parent.AddChild("[MapView_" + terrain_.Blueprint().MapName() + "]")),
      crystal_(*root_, assets_, terrain_.Blueprint()) {
    try {
        Build();
    } catch (...) {
        root_->Destroy();
        throw;
    }
}

MapWorld::~MapWorld() {
    if (root_) {
        root_->Destroy();
    }
}

void MapWorld::Build() {
    const Rectangle area = PaintedArea(terrain_);
    const float texels = std::max(area.Width, area.Height) / TexelSize;
    MapGroundPainter painter(area, static_cast<int>(std::min<float>(texels, MaxTexels)));
    MapSite site{.Root = *root_,
                 .Terrain = terrain_,
                 .Look = LookOf(terrain_.Blueprint().Biome()),
                 .Assets = assets_,
                 .Painter = painter};
    decor_ = &root_->AddChild("[Decor]").Add<MapDecor>(area);
    BuildAprons(site);
    PaintBanks(site);
    BuildWater(site);
    bridges_ = BuildBridges(site);
    BuildRocks(site, *decor_);
    holders_ = BuildLandmarks(site);
    ClearGround ground(terrain_);
    roads_ = LayRoads(terrain_, LandmarkPlaces(terrain_.Blueprint()));
    for (const RoadLine& road : roads_) {
        site.Painter.Road(road, RoadWidth, 1);
        for (std::size_t i = 1; i < road.size(); ++i) {
            ground.TakeLine(road[i - 1], road[i], RoadWidth / 2 + 2.5f);
        }
    }
    DigCraters(site, ground, site.Look.Craters);
    PlantDecor(site, *decor_, ground);
    decor_->Seal();
    BuildGround(site);
}

}  // namespace Ordovan::Presentation
