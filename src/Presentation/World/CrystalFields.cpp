#include "Presentation/World/CrystalFields.h"

#include <algorithm>

#include "Content/Landscape/Crystal.h"
#include "Core/Battlefield/Hazards/BlueCrystal.h"

namespace Ordovan::Presentation {

using namespace Core;
using namespace Engine;

namespace {

/// Cells of this size or more show full-grown clusters.
constexpr float FullCellSize = 8;
/// So that a field is seen from afar.
constexpr float FullSize = 1.35f;

Surface SpireSurface(const Color& color, const Color& glow) {
    Surface surface(MaterialRole::Lit);
    surface.BaseColor = color;
    surface.Emission = glow;
    surface.Smoothness = 0.8f;
    return surface;
}

InstancedRenderer& AddPart(Node& root, AssetSet& assets, const char* name, MeshData shape, const Surface& surface) {
    return root.AddChild(name).Add<InstancedRenderer>(assets.Keep(name, std::move(shape)), 0,
                                                      assets.Keep(name, surface));
}

/// Copies, and the box around them.
struct Clusters {
    std::vector<Matrix4> Poses;
    Bounds Box;

    void Add(const Matrix4& pose) {
        const Vector3 at(pose[3]);
        Poses.push_back(pose);
        Box.Grow(Bounds{at - 5.0f, at + Vector3(5, 7, 5)});
    }
};

}  // namespace

CrystalFields::CrystalFields(Node& root, AssetSet& assets, const MapBlueprint& blueprint)
    : blueprint_(blueprint),
      blueCells_(SelectBlueCrystal(blueprint)),
      green_(AddPart(root, assets, "Crystal", Content::CrystalSpires(),
                     SpireSurface({0.2f, 0.9f, 0.42f}, {0.02f, 0.3f, 0.1f}))),
      blue_(AddPart(root, assets, "Blue crystal", Content::CrystalSpires(),
                    SpireSurface({0.24f, 0.58f, 1}, {0.04f, 0.16f, 0.5f}))),
      bed_(AddPart(root, assets, "Crystal bed", Content::CrystalBed(), Surface(MaterialRole::Lit))) {
    std::vector<ResourceCellSnapshot> cells;
    for (const ResourceFieldCell& cell : blueprint.ResourceFields()) {
        cells.push_back({{cell.CellX, cell.CellZ}, cell.Amount, cell.MaxAmount});
    }
    Update(Share(std::move(cells)));
}

void CrystalFields::Update(const SharedList<ResourceCellSnapshot>& cells) {
    if (cells != cells_) {
        cells_ = cells;
        Place();
    }
}

void CrystalFields::Reveal(const std::function<bool(CellCoordinate)>& test) {
    isRevealed_ = test;
    Place();
}

void CrystalFields::Place() {
    const auto cellSize = static_cast<float>(blueprint_.GridSize());
    Clusters green;
    Clusters blue;
    Clusters all;
    for (const ResourceCellSnapshot& cell : *cells_) {
        const bool isOnMap = cell.Cell.X >= 0 && cell.Cell.Z >= 0 && cell.Cell.X < blueprint_.GridWidth() &&
                             cell.Cell.Z < blueprint_.GridHeight();
        if (!isOnMap || !(cell.Amount > 0) || !(cell.MaxAmount > 0) || !isRevealed_(cell.Cell)) {
            continue;
        }
        const auto left = static_cast<float>(std::sqrt(std::min(cell.Amount / cell.MaxAmount, 1.0)));
        const float size = FullSize * (0.35f + 0.65f * left) * std::min(cellSize / FullCellSize, 1.0f);
        const float yaw = static_cast<float>((73 * cell.Cell.X + 151 * cell.Cell.Z) % 360);
        const Vector3 at((static_cast<float>(cell.Cell.X) + 0.5f) * cellSize, 0,
                         (static_cast<float>(cell.Cell.Z) + 0.5f) * cellSize);
        const Matrix4 pose = Pose(at, Rotation({0, yaw, 0}), Vector3(size));
        (std::ranges::find(blueCells_, cell.Cell) != blueCells_.end() ? blue : green).Add(pose);
        all.Add(pose);
    }
    green_.SetPoses(green.Poses, green.Box);
    blue_.SetPoses(blue.Poses, blue.Box);
    bed_.SetPoses(all.Poses, all.Box);
}

}  // namespace Ordovan::Presentation
