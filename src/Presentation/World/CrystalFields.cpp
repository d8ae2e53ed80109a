#include "Presentation/World/CrystalFields.h"

#include "Content/Landscape/Crystal.h"

namespace Ordovan::Presentation {

using namespace Core;
using namespace Engine;

namespace {

/// Cells of this size or more show full-grown clusters.
constexpr float FullCellSize = 8;
/// So that a field is seen from afar.
constexpr float FullSize = 1.35f;

Surface SpireSurface() {
    Surface surface(MaterialRole::Lit);
    surface.BaseColor = {0.2f, 0.9f, 0.42f};
    surface.Emission = {0.02f, 0.3f, 0.1f};
    surface.Smoothness = 0.8f;
    return surface;
}

}  // namespace

CrystalFields::CrystalFields(Node& root, MapAssets& assets, const MapBlueprint& blueprint) : blueprint_(blueprint) {
    Node& node = root.AddChild("Crystal");
    const auto add = [&](const char* name, MeshData shape, const Surface& surface) {
        parts_.push_back(
            &node.Add<InstancedRenderer>(assets.Keep(name, std::move(shape)), 0, assets.Keep(name, surface)));
    };
    add("Crystal spires", Content::CrystalSpires(), SpireSurface());
    add("Crystal bed", Content::CrystalBed(), Surface(MaterialRole::Lit));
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
    std::vector<Matrix4> poses;
    Bounds box;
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
        poses.push_back(Pose(at, Rotation({0, yaw, 0}), Vector3(size)));
        box.Grow(Bounds{at - 4.0f, at + Vector3(4, 5, 4)});
    }
    shown_ = static_cast<int>(poses.size());
    for (InstancedRenderer* part : parts_) {
        part->SetPoses(poses, box);
    }
}

}  // namespace Ordovan::Presentation
