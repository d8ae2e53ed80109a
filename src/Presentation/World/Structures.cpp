/*
 * Builds the aprons, bridges and landmarks of a map under the site's root, and paints the ground
 * around them to match. Bridges and landmarks come back keyed by their obstacle's place in the
 * blueprint's list, each with a whole node and, where there is one, a ruin that ShowRuin swaps in.
 * WearConcrete makes the pixels that BuildAprons needs, and so has to finish first. Landmarks take
 * their models from ModelsOf, and are then placed by Settle if they are houses and by Fit if not.
 */
#include "Presentation/World/Structures.h"

#include "Content/Landscape/Apron.h"
#include "Content/Landscape/Bridge.h"
#include "Content/ModelLibrary.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Match/Map/MapFeatureLayout.h"
#include "Presentation/World/Chance.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// The part of a box on the ground that lies on the map.
struct Footprint {
    Vector2 Low;
    Vector2 High;

    // The map begins at 0, so a box that lies wholly outside ends up with Low beyond High: a
    // center at -10 and a size of 12 give 0 and -4.
    Footprint(const MapTerrain& terrain, const Vector2& center, const Vector2& size)
        : Low(glm::max(center - size / 2.0f, Vector2(0))),
          High(glm::min(center + size / 2.0f, Vector2(terrain.Width(), terrain.Height()))) {}

    // Asked this way round, a box with a NaN in it counts as empty too.
    bool IsEmpty() const { return !(Low.x < High.x) || !(Low.y < High.y); }
    Vector2 Size() const { return High - Low; }
    Vector2 Middle() const { return (Low + High) / 2.0f; }
    Vector3 Center() const { return {Middle().x, 0, Middle().y}; }
};

/// Several take turns by the piece's variant.
struct LandmarkModels {
    // It needs at least one name, because the variant is taken modulo the size of the list.
    std::vector<std::string> Whole;
    /// Only of what infantry can hold.
    std::vector<std::string> Ruined{};
};

// Roles without a second list never get a ruin, so ShowRuin does nothing for them. The two lists
// may differ in length, since each is indexed by its own size: variant 10 takes RuinedHouse_2 of
// the eight ruins.
LandmarkModels ModelsOf(Match::LandmarkRole role, const MapSite& site) {
    using enum Match::LandmarkRole;
    switch (role) {
        case MilitaryBuilding:
            break;
        case CivilianBuilding:
            return {{site.Look.Houses.begin(), site.Look.Houses.end()},
                    {"RuinedHouse_0", "RuinedHouse_1", "RuinedHouse_2", "RuinedHouse_3", "RuinedHouse_4",
                     "RuinedHouse_5", "RuinedHouse_6", "RuinedHouse_7"}};
        case Tower:
            return {{"WatchTower"}, {"RuinedWatchTower"}};
        case Bunker:
            return {{"Bunker"}, {"RuinedBunker"}};
        case Shelter:
            return {{"Bunker"}};
        case Wreck:
            return {{"TankWreck_0", "TankWreck_1", "TankWreck_2", "TankWreck_3"}};
        case AircraftWreck:
            return {{"PlaneWreck"}};
        case Radar:
            return {{"RadarDish"}};
        case Hangar:
        case RuinedHangar:
            return {{"Hangar"}, {"RuinedHangar"}};
        case Generator:
            return {{"Generator"}};
        case Trench:
            return {{"Trench_" + site.Blueprint().Biome()}};
        case Sandbag:
            return {{"SandbagWall"}};
        case ControlTower:
            return {{"ControlTower"}, {"RuinedControlTower"}};
        case Tent:
            return {{"Tent"}};
    }
    // Military buildings end up here, and so would a role that has no case above.
    return {{"Garrison"}, {"RuinedGarrison"}};
}

/// Turns the model as its cluster is turned, and stretches it into its box.
void Fit(Node& node, const Content::Model& model, const Match::ObstacleGeometry& obstacle, int quarter) {
    const Vector3 size = model.LocalBounds().Size();
    const bool turned = quarter % 2 != 0;
    // The scale works on the model's own axes, before the turn. For a box of 20 by 10 and one
    // quarter, the model is made 10 wide and 20 deep, and the turn then lays it along the box.
    const Vector2 box = turned ? Vector2(obstacle.SizeZ, obstacle.SizeX) : Vector2(obstacle.SizeX, obstacle.SizeZ);
    const Vector3 scale(box.x / size.x, static_cast<float>(obstacle.Height) / size.y, box.y / size.z);
    const Quaternion turn = Rotation({0, -90.0f * static_cast<float>(quarter), 0});
    const Vector3 middle = model.LocalBounds().Center();
    // A model need not be centered on its origin. Its middle is scaled and turned as the model
    // will be, then taken off, so that the middle lands on the obstacle's. Height is left out,
    // which keeps the model's own ground level at 0.
    const Vector3 off = turn * (Vector3(middle.x, 0, middle.z) * scale);
    node.SetLocalPose(Vector3(obstacle.CenterX, 0, obstacle.CenterZ) - off, turn);
    node.SetLocalScale(scale);
}

/// Nobody builds a village with a ruler: each house looks its own way, and stands where it likes within its box.
void Settle(Node& node, const Match::ObstacleGeometry& obstacle, int variant) {
    /// The plot that houses are made for.
    constexpr Vector3 Plot(15, 11, 15);
    // The variant is the seed, so a house needs no stored pose; houses of one variant draw the
    // same numbers.
    Chance chance(static_cast<std::uint32_t>(variant));
    // The shorter side counts, so that a long box does not stretch the house.
    const auto plot = static_cast<float>(std::min(obstacle.SizeX, obstacle.SizeZ));
    const float share = chance.Between(0.76f, 1);
    const float free = 1 - share;
    // The smaller the house, the more freely it turns and moves. With a share of 0.76 it turns up
    // to 34 degrees off a right angle, and on a plot of 15 moves up to 2.4 units; with a share of
    // 1 it is 17 degrees and 0.8 units.
    const float yaw = 90 * static_cast<float>(chance.Below(4)) + chance.Between(-1, 1) * (17 + 70 * free);
    const float room = 0.8f + 0.45f * free * plot;
    const Vector2 shift(chance.Between(-room, room), chance.Between(-room, room));
    node.SetLocalPose({obstacle.CenterX + shift.x, 0, obstacle.CenterZ + shift.y}, Rotation({0, yaw, 0}));
    // Height shrinks less than width: a share of 0.76 still leaves about 0.86 of the height.
    const float height = (0.4f + 0.6f * share) * static_cast<float>(obstacle.Height);
    node.SetLocalScale(Vector3(share * plot, height, share * plot) / Plot);
}

Material& Concrete() {
    return Content::ModelMaterial();
}

Material& WornConcrete(AssetSet& assets, std::vector<std::uint8_t> wear) {
    // A copy, so that the changes below do not reach the material that the models and bridges
    // share.
    Surface surface = Concrete();
    surface.DetailMap = {};
    // Not as grain, which low quality does without: the plates would be bare. Middle grey leaves them as they are.
    surface.BaseColor = {4.6f, 4.6f, 4.6f};
    surface.BaseMap = assets.Keep("Worn concrete",
                                  {.Width = SoilTile::Texels,
                                   .Height = SoilTile::Texels,
                                   .Filter = TextureFilter::Trilinear,
                                   .Mipmaps = true,
                                   .Repeat = true,
                                   .Anisotropy = 4},
                                  std::move(wear));
    // The aprons' texture coordinates are in units, so the picture repeats every 17 of them.
    surface.Tiling = Vector2(1 / 17.0f);
    return assets.Keep("Worn concrete", surface);
}

}  // namespace

bool Structure::ShowRuin(bool isRuin) const {
    // The whole model's active flag is the only record of the state, so exactly one of the two
    // must be active from the start. The result is true only if something changed.
    if (!Ruin || Whole->IsSelfActive() != isRuin) {
        return false;
    }
    Whole->SetActive(!isRuin);
    Ruin->SetActive(isRuin);
    return true;
}

std::vector<Vector2> LandmarkPlaces(const Match::MapBlueprint& blueprint) {
    std::map<int, Bounds> clusters;
    for (const Match::ObstacleGeometry& obstacle : blueprint.Obstacles()) {
        if (const auto landmark = Match::MapFeatureLayout::TryParseLandmark(obstacle.Name)) {
            // Only the centers of the pieces count, not their sizes. The place is the middle of
            // the box around them, not their average: centers at 10, 12 and 30 give 20.
            clusters[landmark->Cluster].Grow(Vector3(obstacle.CenterX, 0, obstacle.CenterZ));
        }
    }
    std::vector<Vector2> places;
    for (const auto& [cluster, box] : clusters) {
        places.emplace_back(box.Center().x, box.Center().z);
    }
    return places;
}

GradualOf<std::vector<std::uint8_t>> WearConcrete() {
    const std::vector<std::uint8_t> tile = co_await SoilTile::Pixels(SoilKind::Ash);
    std::vector<std::uint8_t> pixels;
    pixels.reserve(tile.size());
    // Reads only the fourth byte of each texel, and writes it out as an opaque grey.
    for (std::size_t i = 3; i < tile.size(); i += 4) {
        // Halves the contrast around middle grey: 0 becomes 64 and 255 becomes 191, so the cast
        // never overflows.
        const auto grey = static_cast<std::uint8_t>(128 + (tile[i] - 128) / 2);
        pixels.insert(pixels.end(), {grey, grey, grey, 255});
    }
    co_return pixels;
}

std::vector<Handle<Node>> BuildAprons(MapSite& site, std::vector<std::uint8_t> wear) {
    std::vector<Handle<Node>> aprons;
    Material& concrete = WornConcrete(site.Assets, std::move(wear));
    for (const Match::BaseSite& base : site.Blueprint().BaseSites()) {
        const Footprint ground(site.Terrain, {base.Position.X, base.Position.Z},
                               Vector2(static_cast<float>(base.ApronSize)));
        // Bases without an apron on the map are skipped, so the result can be shorter than the
        // list of bases and must not be indexed by it.
        if (base.ApronSize <= 0 || ground.IsEmpty()) {
            continue;
        }
        // Not as square as the slabs: once somebody has built on them, only the earth is left.
        for (const Vector2& corner : {Vector2(-1, -1), Vector2(1, -1), Vector2(-1, 1), Vector2(1, 1)}) {
            // On an apron of 40 units each disc lies 10.8 units out both ways and is 16.8 in
            // radius, so together they reach past the edges and corners.
            site.Painter.Disc(GroundLayer::Dirt, ground.Middle() + 0.27f * ground.Size() * corner,
                              0.42f * ground.Size().x, 0.25f, 0.5f);
        }
        Node& apron = site.Root.AddChild("BaseApron_Team" + std::to_string(base.TeamId));
        apron.SetLocalPosition(ground.Center());
        MeshData slabs = Content::Apron(ground.Size().x, ground.Size().y, GroundLevels::Apron);
        // Coordinates in units keep the wear at one scale, however large the apron is or however
        // much the map's edge cuts off.
        for (MeshVertex& vertex : slabs.Vertices) {
            vertex.Uv = {vertex.Position.x, vertex.Position.z};
        }
        apron.Add<MeshRenderer>(site.Assets.Keep("Apron", std::move(slabs)), concrete).Shadows = ShadowCasting::Off;
        aprons.emplace_back(apron);
    }
    return aprons;
}

Structures BuildBridges(MapSite& site) {
    Structures bridges;
    int index = -1;
    for (const Match::ObstacleGeometry& obstacle : site.Blueprint().Obstacles()) {
        // Counted before anything is skipped, because the key is the place among all obstacles,
        // not among bridges.
        ++index;
        if (obstacle.Kind != Match::ObstacleKind::Bridge) {
            continue;
        }
        Footprint ground(site.Terrain, {obstacle.CenterX, obstacle.CenterZ}, {obstacle.SizeX, obstacle.SizeZ});
        if (ground.IsEmpty()) {
            continue;
        }
        // Units drive over every cell that it touches: the railings stand round them.
        const auto cell = static_cast<float>(site.Blueprint().GridSize());
        // Widens the box to whole cells: with cells of 2, a side from 3.5 to 10.5 becomes 2 to 12.
        ground.Low = glm::floor(ground.Low / cell) * cell;
        ground.High = glm::ceil(ground.High / cell) * cell;
        const bool runsAlongX = ground.Size().x > ground.Size().y;
        const float length = std::max(ground.Size().x, ground.Size().y);
        const float width = std::min(ground.Size().x, ground.Size().y);
        Node& bridge = site.Root.AddChild("Bridge_" + obstacle.Name);
        // The parts are built with their length along z, so a bridge along x is turned by a
        // quarter. A square one stays along z.
        bridge.SetLocalPose(ground.Center(), Rotation({0, runsAlongX ? 90.0f : 0.0f, 0}));
        Node& deck = bridge.AddChild("Deck");
        deck.Add<MeshRenderer>(site.Assets.Keep("Bridge deck", Content::BridgeDeck(length, width)), Concrete());
        Node& ruin = bridge.AddChild("Ruin");
        ruin.Add<MeshRenderer>(site.Assets.Keep("Broken bridge", Content::BrokenBridge(length, width)), Concrete());
        // Bridges begin whole, and ShowRuin relies on just one of the two being active.
        ruin.SetActive(false);
        Mesh& end = site.Assets.Keep("Bridge approach", Content::BridgeApproach(width));
        // The ramps hang on the bridge itself, not on the deck, so they stay when the ruin takes
        // its place.
        Node& approach = bridge.AddChild("Approach");
        for (const float side : {-1.0f, 1.0f}) {
            Node& ramp = approach.AddChild(side < 0 ? "Ramp_Near" : "Ramp_Far");
            ramp.SetLocalPose({0, 0, side * length / 2}, Rotation({0, side < 0 ? 180.0f : 0.0f, 0}));
            ramp.Add<MeshRenderer>(end, Concrete());
        }
        // Dirt roads begin at both ends.
        const Vector2 beyond = runsAlongX ? Vector2(13, 0) : Vector2(0, 13);
        // The dirt reaches 13 units past the ends only; the long sides get no extra.
        site.Painter.Rect(GroundLayer::Dirt, ground.Low - beyond, ground.High + beyond, 0.85f, 6);
        bridges.emplace(index, Structure{bridge, deck, ruin});
    }
    return bridges;
}

Structures BuildLandmarks(MapSite& site) {
    Structures landmarks;
    int index = -1;
    for (const Match::ObstacleGeometry& obstacle : site.Blueprint().Obstacles()) {
        ++index;
        const auto landmark = Match::MapFeatureLayout::TryParseLandmark(obstacle.Name);
        // A flat obstacle would scale its model to nothing.
        if (!landmark || obstacle.Height <= 0) {
            continue;
        }
        const auto choose = [&](const std::vector<std::string>& names) {
            // A name added to ModelsOf needs a model in the library, since the result is
            // dereferenced at once.
            return Content::FindModel(names[static_cast<std::size_t>(landmark->Variant) % names.size()]);
        };
        const LandmarkModels models = ModelsOf(landmark->Role, site);
        const Content::Model& whole = *choose(models.Whole);
        Node& root = site.Root.AddChild("Custom_" + obstacle.Name);
        Structure structure{root, whole.Place(root)};
        if (!models.Ruined.empty()) {
            // Both models hang on one root and share its pose. Fit measures the whole one, so the
            // ruin is stretched by the same factors.
            structure.Ruin = choose(models.Ruined)->Place(root);
            // Nobody has rebuilt it yet.
            structure.ShowRuin(true);
        }
        if (landmark->Role == Match::LandmarkRole::CivilianBuilding) {
            Settle(root, obstacle, landmark->Variant);
        } else {
            Fit(root, whole, obstacle, landmark->Quarter);
        }
        const Vector2 center(obstacle.CenterX, obstacle.CenterZ);
        const Vector2 half = Vector2(obstacle.SizeX, obstacle.SizeZ) / 2.0f;
        if (landmark->Role == Match::LandmarkRole::CivilianBuilding) {
            // A yard on one side of it, and grass on the other.
            Chance chance(static_cast<std::uint32_t>(landmark->Variant) + 77);
            // The seed differs from the one in Settle, so the yard does not simply follow the
            // house's own draws.
            const float x = chance.Between(-0.8f, 0.8f) * half.x;
            const Vector2 yard = center + Vector2(x, chance.Between(-0.8f, 0.8f) * half.y);
            site.Painter.Disc(GroundLayer::Dirt, yard, chance.Between(0.9f, 1.6f) * half.x, 0.7f, 0.7f);
        } else {
            site.Painter.Rect(GroundLayer::Dirt, center - half, center + half, 0.7f, 9);
        }
        if (landmark->Role == Match::LandmarkRole::AircraftWreck) {
            // The scorched ground reaches beyond the box: halves of 10 and 6 give a radius of 11.
            site.Painter.Disc(GroundLayer::Scorch, center, 0.8f * std::max(half.x, half.y) + 3, 0.9f, 0.7f);
        }
        landmarks.emplace(index, structure);
    }
    return landmarks;
}

}  // namespace Ordovan::Presentation
