#include "Presentation/World/MapWorld.h"

#include "Base/Beside.h"
#include "Content/ModelLibrary.h"
#include "Presentation/World/Blight.h"
#include "Presentation/World/Fieldworks.h"
#include "Presentation/World/Ground/GroundSurface.h"
#include "Presentation/World/Ground/MapRoadNetwork.h"
#include "Presentation/World/Ground/Pavement.h"
#include "Presentation/World/OpenLand.h"
#include "Presentation/World/Scenery.h"
#include "Presentation/World/Sky/SkyClouds.h"

namespace Ordovan::Presentation {

using namespace Match;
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

GradualOf<Survey> SurveyLand(std::shared_ptr<const MapBlueprint> blueprint) {
    auto terrain = std::make_unique<const MapTerrain>(std::move(blueprint));
    co_yield 0;
    auto roads = LayRoads(*terrain, LandmarkPlaces(terrain->Blueprint()));
    ClearGround ground(*terrain);
    for (const RoadLine& road : roads) {
        for (std::size_t i = 1; i < road.size(); ++i) {
            ground.TakeLine(road[i - 1], road[i], RoadWidth / 2 + 2.5f);
        }
    }
    co_yield 0;
    PreparedWater water = co_await PrepareWater(*terrain);
    MapGroundPainter painter = PainterFor(*terrain);
    co_return {std::move(terrain), std::move(roads), std::move(ground), std::move(water), std::move(painter)};
}

/// Where no other road goes on.
std::vector<Vector2> LooseEnds(const RoadLine& road, const std::vector<RoadLine>& roads) {
    std::vector<Vector2> ends{road.front(), road.back()};
    std::erase_if(ends, [&](const Vector2& end) {
        return std::ranges::count_if(
                   roads, [&](const RoadLine& other) { return other.front() == end || other.back() == end; }) > 1;
    });
    return ends;
}

/// All that marks the ground, and the ground itself.
GradualOf<PreparedGround> PaintLand(MapSite& site, const std::vector<RoadLine>& roads, const ClearGround& free) {
    co_await PaintBanks(site);
    co_await PaintScree(site);
    for (const RoadLine& road : roads) {
        site.Painter.Road(road, RoadWidth, 1, LooseEnds(road, roads));
        co_yield 0;
    }
    if (site.Look.IsBlighted) {
        co_await PaintCracks(site);
    }
    DigCraters(site, free, site.Look.Craters);
    co_return co_await PrepareGround(site);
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
    auto mixing = Beside(MixSoils(look.Ground));
    auto wearing = Beside(WearConcrete());
    auto paving = Beside(Pavement::Pixels());
    auto surveying = Beside(SurveyLand(blueprint_));
    Survey survey = co_await Ready(surveying);
    terrain_ = std::move(survey.Terrain);
    roads_ = std::move(survey.Roads);

    MapSite site{.Root = root_, .Terrain = *terrain_, .Look = look, .Assets = assets_, .Painter = survey.Painter};
    decor_ = &root_.AddChild("[Decor]").Add<MapDecor>(PaintedArea(*terrain_));
    std::vector<Handle<Node>> aprons = BuildAprons(site, co_await Ready(wearing));
    BuildWater(site, std::move(survey.Water));
    co_yield 0.3f;
    bridges_ = BuildBridges(site);
    co_yield 0.35f;
    BuildRocks(site, *decor_);
    co_yield 0.4f;
    landmarks_ = BuildLandmarks(site);
    co_yield 0.42f;
    runways_ = co_await PlaceFieldworks(site, *decor_, survey.Free, roads_);
    if (look.IsBlighted) {
        StrewBlight(site, *decor_, survey.Free, roads_);
    }
    co_yield 0.44f;
    co_await FurnishOpenLand(site, *decor_, survey.Free);
    co_yield 0.45f;

    // From here on, the paint dries by itself while the woods grow.
    auto painting = Beside(PaintLand(site, roads_, survey.Free));
    for (Gradual planting = PlantDecor(site, *decor_, survey.Free); !planting.Advance();) {
        co_yield 0.45f + 0.3f * planting.Share();
    }
    decor_->Seal();
    co_yield 0.8f;
    SoilPixels soils = co_await Ready(mixing);
    Material& ground = BuildGround(site, co_await Ready(painting), std::move(soils));
    bases_.emplace(root_, assets_, *terrain_, ground, co_await Ready(paving), std::move(aprons), WeedOf(look));
    turf_.emplace(root_, look, std::move(survey.Free), terrain_->Seed());
    root_.AddChild("[SkyClouds]")
        .Add<SkyClouds>(Vector2(blueprint_->MapWidth(), blueprint_->MapHeight()), terrain_->Seed());
}

}  // namespace Ordovan::Presentation
