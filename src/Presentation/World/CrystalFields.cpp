/*
 * Keeps the crystal on the ground in step with what is left in each cell, as instanced copies of a
 * few shared shapes. The constructor makes the renderers and shows the amounts of the blueprint;
 * afterwards Update and Reveal lead to Place, which marks live cells in grown_, empties the pose
 * lists, lets Grow fill them and hands them to the renderers. Shine reads the poses of the glowing
 * stains to set a pool of light over each. Sizes and turns come from hashes of the cell, so a
 * rebuild does not make clusters jump.
 */
#include "Presentation/World/CrystalFields.h"

#include <algorithm>

#include "Content/Model.h"
#include "Match/Map/BlueCrystal.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/World/BiomeLook.h"
#include "Presentation/World/Ground/GroundLevels.h"
#include "Presentation/World/Ground/GroundNoise.h"
#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {

using namespace Match;
using namespace Engine;

namespace {

/// Cells of this size or more show full-grown clusters.
constexpr float FullCellSize = 8;
/// Of the stain under one cell, so that neighbours run into each other.
constexpr float StainRadius = 8.5f;
/// Small ones around the large one of a cell; the last are the first to go.
constexpr int Sprouts = 4;

/// A picture of soaked ground, or of the light in its veins: strongest in the middle, frayed at the edge.
std::vector<std::uint8_t> StainPixels(int side, bool isLight) {
    using GroundNoise::Smooth;
    using GroundNoise::Value;
    std::vector<std::uint8_t> pixels;
    for (int i = 0; i < side * side; ++i) {
        // The middle of a pixel, in a square from -1 to 1: with a side of 128, the first one lies
        // at 0.5 * 2 / 128 - 1, about -0.99.
        const Vector2 at = (Vector2(i % side, i / side) + 0.5f) * (2.0f / static_cast<float>(side)) - 1.0f;
        const float rough = Value(at.x * 3 + 9, at.y * 3 + 9, 5) * 0.6f + Value(at.x * 8 + 20, at.y * 8 + 20, 7) * 0.4f;
        const float edge = Smooth(1, 0.8f, glm::length(at));
        const float inside = edge * Smooth(1, 0.3f, glm::length(at) + 0.6f * (rough - 0.4f));
        const float bend = 0.25f * Value(at.x * 7 + 50, at.y * 7 + 50, 13);
        const float vein = Smooth(0.09f, 0, std::abs(Value(at.x * 3.3f + 40 + bend, at.y * 3.3f + 40, 11) - 0.5f));
        const float strength = isLight ? inside * (0.22f + 0.78f * vein) : 0.95f * inside;
        const auto tone = static_cast<std::uint8_t>(isLight ? 255 : 120 + 135 * rough);
        pixels.insert(pixels.end(), {tone, tone, tone, static_cast<std::uint8_t>(255 * strength)});
    }
    return pixels;
}

Material& StainMaterial(AssetSet& assets, bool isBlue, bool isLight) {
    constexpr int Side = 128;
    Surface stain(isLight ? MaterialRole::Unlit : MaterialRole::Decal);
    if (isLight) {
        stain.SetBlend(BlendMode::Additive);
        // After the stain, or the stain would be blended over the light.
        stain.Queue = RenderQueue::Decal + 1;
        stain.BaseColor = isBlue ? Color{0.1f, 0.36f, 0.95f} : Color{0.08f, 0.75f, 0.24f};
    } else {
        stain.BaseColor = isBlue ? Color::Hex(0x2E3D66) : Color::Hex(0x1C3A26);
    }
    stain.BaseMap = assets.Keep("Crystal stain",
                                {.Width = Side, .Height = Side, .Filter = TextureFilter::Trilinear, .Mipmaps = true},
                                StainPixels(Side, isLight));
    return assets.Keep("Crystal stain", stain);
}

MeshData StainShape() {
    // In pieces that follow the land.
    constexpr int Pieces = 4;
    MeshData stain;
    for (int piece = 0; piece < Pieces * Pieces; ++piece) {
        const Vector3 at(static_cast<float>(piece % Pieces) + 0.5f, 0, static_cast<float>(piece / Pieces) + 0.5f);
        stain.Append(MeshData::Plane(),
                     Pose(at * (2.0f / Pieces) - Vector3(1, 0, 1), Rotation({}), Vector3(0.2f / Pieces)));
    }
    for (MeshVertex& vertex : stain.Vertices) {
        vertex.Uv = Vector2(vertex.Position.x, vertex.Position.z) * 0.5f + 0.5f;
    }
    return stain;
}

}  // namespace

void CrystalFields::Copies::Add(const Matrix4& pose) {
    const Vector3 at(pose[3]);
    Poses.push_back(pose);
    Box.Grow(Bounds{at - StainRadius, at + Vector3(StainRadius)});
}

// MakeKind runs while beds_, light_ and the members after them do not exist yet, so it may use
// only what it is given. The blueprint is kept by reference and must outlive this object.
CrystalFields::CrystalFields(Node& root, AssetSet& assets, const MapBlueprint& blueprint)
    : blueprint_(blueprint),
      blueCells_(SelectBlueCrystal(blueprint)),
      toxic_(MakeKind(root, assets, false)),
      blue_(MakeKind(root, assets, true)),
      light_(root.AddChild("Crystal light").Add<LightPools>()) {
    for (int shape = 0; shape < Content::CrystalShapes; ++shape) {
        Mesh& mesh = assets.Keep("Crystal bed", Content::CrystalBed(shape));
        beds_[static_cast<std::size_t>(shape)].Shown =
            &root.AddChild("Crystal bed").Add<InstancedRenderer>(mesh, Material::Default(MaterialRole::Lit));
    }
    std::vector<ResourceCellSnapshot> cells;
    for (const ResourceFieldCell& cell : blueprint.ResourceFields()) {
        cells.push_back({{cell.CellX, cell.CellZ}, cell.Amount, cell.MaxAmount});
    }
    Update(Share(std::move(cells)));
}

CrystalFields::Kind CrystalFields::MakeKind(Node& root, AssetSet& assets, bool isBlue) const {
    const std::string name = isBlue ? "Blue crystal" : "Crystal";
    Kind kind;
    for (int shape = 0; shape < Content::CrystalShapes; ++shape) {
        Mesh& mesh = assets.Keep(
            name, Content::CrystalCluster(isBlue ? Content::CrystalKind::Blue : Content::CrystalKind::Toxic, shape));
        kind.Clusters[static_cast<std::size_t>(shape)].Shown =
            &root.AddChild(name).Add<InstancedRenderer>(mesh, Content::ModelMaterial());
    }
    Mesh& stain = assets.Keep(name, StainShape());
    for (const bool isLight : {false, true}) {
        Copies& copies = isLight ? kind.Light : kind.Stain;
        copies.Shown =
            &root.AddChild(name + " stain").Add<InstancedRenderer>(stain, StainMaterial(assets, isBlue, isLight));
        copies.Shown->Shadows = ShadowCasting::Off;
    }
    return kind;
}

void CrystalFields::Update(const SharedList<ResourceCellSnapshot>& cells) {
    if (cells != cells_) {
        cells_ = cells;
        Place();
    }
}

void CrystalFields::Reveal(const std::function<bool(CellCoordinate)>& test) {
    // Kept and asked again at each later Place, so what it refers to must live on. When its
    // answers change, the fields follow only after another Reveal or a new list.
    isRevealed_ = test;
    Place();
}

void CrystalFields::Shine(float darkness) {
    constexpr float Reach = 15;
    constexpr float Height = 3;
    // Snow throws back more light than earth, and needs less to shine.
    const float pallor = LookOf(blueprint_.Biome()).Ground.Base.G;
    const float share = Nightfall::Lamplight(darkness) * std::min(1.0f, 0.4f / pallor);
    light_.Pools.clear();
    if (share == 0) {
        return;
    }
    for (const auto& [kind, tint] :
         {std::pair(&toxic_, Vector3(0.07f, 0.5f, 0.16f)), {&blue_, {0.08f, 0.24f, 0.55f}}}) {
        // One pose for each cell shown by the last Place. Place leaves the pools alone, so they
        // follow a harvest at the next call of Shine.
        for (const Matrix4& pose : kind->Light.Poses) {
            const Vector3 at(pose[3].x, Height, pose[3].z);
            light_.Pools.push_back({.From = at, .To = at, .Radius = Reach, .Radiance = tint * share});
        }
    }
}

// Cells beyond the edge count as bare. The range is tested first, since the index would otherwise
// reach another row or leave grown_.
bool CrystalFields::HasCrystal(int x, int z) const {
    return x >= 0 && z >= 0 && x < blueprint_.GridWidth() && z < blueprint_.GridHeight() &&
           grown_[static_cast<std::size_t>(z) * blueprint_.GridWidth() + x];
}

// Whatever Place empties and hands over must be listed here; a list left out would keep its old
// poses and grow with each rebuild.
std::vector<CrystalFields::Copies*> CrystalFields::All() {
    std::vector<Copies*> all{&toxic_.Stain, &toxic_.Light, &blue_.Stain, &blue_.Light};
    for (Shapes* shapes : {&toxic_.Clusters, &blue_.Clusters, &beds_}) {
        for (Copies& copies : *shapes) {
            all.push_back(&copies);
        }
    }
    return all;
}

void CrystalFields::Place() {
    std::vector<ResourceCellSnapshot> live;
    grown_.assign(static_cast<std::size_t>(blueprint_.GridWidth()) * blueprint_.GridHeight(), false);
    // All live cells are marked before any is grown, because Grow counts neighbours in grown_.
    // Hidden ones are marked too, so revealing a cell does not change the size of the next.
    for (const ResourceCellSnapshot& cell : *cells_) {
        const auto [x, z] = cell.Cell;
        const bool isOnMap = x >= 0 && z >= 0 && x < blueprint_.GridWidth() && z < blueprint_.GridHeight();
        // A positive MaxAmount is also what the division in Grow needs.
        if (isOnMap && cell.Amount > 0 && cell.MaxAmount > 0) {
            grown_[static_cast<std::size_t>(z) * blueprint_.GridWidth() + x] = true;
            live.push_back(cell);
        }
    }
    for (Copies* copies : All()) {
        copies->Poses.clear();
        copies->Box = {};
    }
    for (const ResourceCellSnapshot& cell : live) {
        if (isRevealed_(cell.Cell)) {
            Grow(std::ranges::find(blueCells_, cell.Cell) != blueCells_.end() ? blue_ : toxic_, cell);
        }
    }
    for (Copies* copies : All()) {
        copies->Shown->SetPoses(copies->Poses, copies->Box);
    }
}

void CrystalFields::Grow(Kind& kind, const ResourceCellSnapshot& cell) {
    const auto [x, z] = cell.Cell;
    const auto cellSize = static_cast<float>(blueprint_.GridSize());
    const float scale = std::min(cellSize / FullCellSize, 1.0f);
    // Always the same for the same cell, from -1 to 1.
    const auto chance = [x, z](std::uint32_t about) { return 2 * GroundNoise::Hash(x, z, about) - 1; };
    int neighbours = 0;
    // The cell itself is among the nine, so the count runs from 1 to 9, and the factor below from
    // 0.91 for a lone cell to 1.39 in the middle of a field.
    for (int near = 0; near < 9; ++near) {
        neighbours += HasCrystal(x + near % 3 - 1, z + near / 3 - 1) ? 1 : 0;
    }
    // The root keeps clusters large until late: with a quarter left it gives 0.5, and a factor of
    // 0.35 + 0.65 * 0.5 = 0.675.
    const auto left = static_cast<float>(std::sqrt(std::min(cell.Amount / cell.MaxAmount, 1.0)));
    // A field is highest in its middle.
    const float size = scale * (0.35f + 0.65f * left) * (0.85f + 0.06f * static_cast<float>(neighbours));
    const Vector3 middle((static_cast<float>(x) + 0.5f) * cellSize, 0, (static_cast<float>(z) + 0.5f) * cellSize);
    // Uses the hashes number + 1 to number + 3 besides number itself. The callers pass 10, 40, 50,
    // 60 and 70, clear of the 1 to 6, 20 to 23 and 30 to 33 used directly, so that no two choices
    // go hand in hand.
    const auto put = [&](const Vector3& at, float large, std::uint32_t number) {
        const std::uint32_t shape = GroundNoise::Mix(x, z, number) % Content::CrystalShapes;
        const Quaternion turn = Rotation({9 * chance(number + 1), 180 * chance(number + 2), 9 * chance(number + 3)});
        kind.Clusters[shape].Add(Pose(at, turn, Vector3(large)));
        return shape;
    };
    const Vector3 at = middle + Vector3(chance(1), 0, chance(2)) * (1.9f * scale);
    const std::uint32_t shape = put(at, size * (1.15f + 0.3f * chance(3)), 10);
    beds_[shape].Add(Pose(at, Rotation({0, 180 * chance(4), 0}), Vector3(size * 1.2f)));
    const bool isSparse = CurrentTier(kind.Stain.Shown->GetScene()) == RenderQuality::Low;
    // Here left is above 0, so at least one sprout remains. With a quarter of the crystal left
    // there are 2 of 4, or 1 of 2 at low quality.
    for (std::uint32_t sprout = 0; sprout < (isSparse ? Sprouts / 2 : Sprouts) * left; ++sprout) {
        // In radians: 1.7 is about 97 degrees, so four sprouts go once around without meeting,
        // from a start that differs by cell.
        const float angle = static_cast<float>(sprout) * 1.7f + 3 * chance(5);
        const float out = scale * (3.1f + 1.1f * chance(20 + sprout));
        put(middle + Vector3(std::cos(angle), 0, std::sin(angle)) * out, size * (0.42f + 0.18f * chance(30 + sprout)),
            40 + 10 * sprout);
    }
    const Matrix4 stain = Pose({middle.x, GroundLevels::Apron - 0.04f, middle.z}, Rotation({0, 180 * chance(6), 0}),
                               Vector3(scale * StainRadius * (0.6f + 0.4f * left)));
    kind.Stain.Add(stain);
    kind.Light.Add(stain);
}

}  // namespace Ordovan::Presentation
