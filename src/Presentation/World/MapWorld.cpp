#include "Presentation/World/MapWorld.h"

#include "Content/ModelLibrary.h"
#include "Presentation/World/Blight.h"
#include "Presentation/World/Fieldworks.h"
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

/// What is known of the land before anything stands on it.
struct Survey {
    std::unique_ptr<const MapTerrain> Terrain;
    std::vector<RoadLine> Roads;
    ClearGround Free;
    PreparedWater Water;
    MapGroundPainter Painter;
};

MapGroundPainter PainterFor(const MapTerrain& terrain) {
    const Rectangle area = PaintedArea(terrain);
    const float texels = std::max(area.Width, area.Height) / TexelSize;
    return {area, static_cast<int>(std::min<float>(texels, MaxTexels))};
}

Survey SurveyLand(std::shared_ptr<const MapBlueprint> blueprint) {
    auto terrain = std::make_unique<const MapTerrain>(std::move(blueprint));
    auto roads = LayRoads(*terrain, LandmarkPlaces(terrain->Blueprint()));
    ClearGround ground(*terrain);
    for (const RoadLine& road : roads) {
        for (std::size_t i = 1; i < road.size(); ++i) {
            ground.TakeLine(road[i - 1], road[i], RoadWidth / 2 + 2.5f);
        }
    }
    PreparedWater water = PrepareWater(*terrain);
    MapGroundPainter painter = PainterFor(*terrain);
    return {std::move(terrain), std::move(roads), std::move(ground), std::move(water), std::move(painter)};
}

/// The first thing that grows in the open.
const Content::Model& WeedOf(const BiomeLook& look) {
    const auto layer = std::ranges::find(look.Decor, DecorLayer::Place::Meadow, &DecorLayer::Grows);
    return *Content::FindModel(layer->Models[0]);
}

}  // namespace

MapWorld::MapWorld(Node& root, std::shared_ptr<const MapBlueprint> blueprint)
    : root_(root), blueprint_(std::move(blueprint)), crystal_(root, assets_, *blueprint_) {}

Gradual MapWorld::Build() {
    const BiomeLook& look = LookOf(blueprint_->Biome());
    auto mixing = Beside(MixSoils, look.Ground);
    auto wearing = Beside(WearConcrete);
    auto surveying = Beside(SurveyLand, blueprint_);
    while (!IsReady(surveying)) {
        co_yield 0.0f;
    }
    Survey survey = surveying.get();
    terrain_ = std::move(survey.Terrain);
    roads_ = std::move(survey.Roads);

    MapSite site{.Root = root_, .Terrain = *terrain_, .Look = look, .Assets = assets_, .Painter = survey.Painter};
    decor_ = &root_.AddChild("[Decor]").Add<MapDecor>(PaintedArea(*terrain_));
    std::vector<Handle<Node>> aprons = BuildAprons(site, wearing.get());
    BuildWater(site, std::move(survey.Water));
    co_yield 0.3f;
    bridges_ = BuildBridges(site);
    co_yield 0.35f;
    BuildRocks(site, *decor_);
    co_yield 0.4f;
    holders_ = BuildLandmarks(site);
    co_yield 0.42f;
    PlaceFieldworks(site, *decor_, survey.Free, roads_);
    if (look.IsBlighted) {
        StrewBlight(site, *decor_, survey.Free, roads_);
    }
    co_yield 0.45f;

    // From here on, the paint dries by itself while the woods grow.
    auto painting = Beside([&] {
        PaintBanks(site);
        PaintScree(site);
        for (const RoadLine& road : roads_) {
            site.Painter.Road(road, RoadWidth, 1);
        }
        if (site.Look.IsBlighted) {
            PaintCracks(site);
        }
        DigCraters(site, survey.Free, site.Look.Craters);
        return PrepareGround(site);
    });
    for (Gradual planting = PlantDecor(site, *decor_, survey.Free); !planting.Advance();) {
        co_yield 0.45f + 0.3f * planting.Share();
    }
    decor_->Seal();
    while (!IsReady(painting)) {
        co_yield 0.8f;
    }
    bases_.emplace(root_, assets_, *terrain_, BuildGround(site, painting.get(), mixing.get()), std::move(aprons),
                   WeedOf(look));
}

}  // namespace Ordovan::Presentation
