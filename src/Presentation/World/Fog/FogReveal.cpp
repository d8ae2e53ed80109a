/*
 * Hides the bridges and landmarks that stand on cells the fog still calls unexplored, and shows
 * them once a cell below is known. The constructor notes each structure's renderers and the cells
 * under its bounds. Follow gathers known cells in revealed_, and Apply then carries them to the
 * props, the decor and the crystal. While the fog is shown, Follow does this work only when its
 * change count differs or after a spell of showing everything.
 */
#include "Presentation/World/Fog/FogReveal.h"

#include "Presentation/World/MapWorld.h"

namespace Ordovan::Presentation {

using namespace Engine;

FogReveal::FogReveal(MapWorld& world)
    : world_(world),
      width_(world.Terrain().Blueprint().GridWidth()),
      height_(world.Terrain().Blueprint().GridHeight()) {
    for (const Structures* structures : {&world.Bridges(), &world.Landmarks()}) {
        for (const auto& [obstacle, structure] : *structures) {
            AddProp(*structure.Root);
        }
    }
}

void FogReveal::AddProp(const Node& node) {
    Prop prop{};
    for (MeshRenderer* renderer : node.FindAll<MeshRenderer>()) {
        prop.Renderers.emplace_back(renderer);
    }
    // The world stands hidden while it is built.
    const Bounds box = BoundsOf(node, Among::All);
    const auto cell = static_cast<float>(world_.Terrain().Blueprint().GridSize());
    // Clamped, so what reaches beyond the map counts for the cells along its edge: with cells of 8
    // units, a box from -3 to 10 covers cells 0 to 1.
    const auto toCell = [&](float place, int count) {
        return std::clamp(static_cast<int>(std::floor(place / cell)), 0, count - 1);
    };
    prop.Left = toCell(box.Min.x, width_);
    prop.Right = toCell(box.Max.x, width_);
    prop.Near = toCell(box.Min.z, height_);
    prop.Far = toCell(box.Max.z, height_);
    prop.Shown = true;
    props_.push_back(std::move(prop));
}

void FogReveal::Show(Prop& prop, bool shown) {
    if (prop.Shown != shown) {
        prop.Shown = shown;
        for (const auto& renderer : prop.Renderers) {
            if (renderer) {
                renderer->SetEnabled(shown);
            }
        }
    }
}

void FogReveal::ShowEverything() {
    if (!revealed_.empty()) {
        revealed_.clear();
        changeCount_ = -1;
        Apply();
    }
}

void FogReveal::Follow(const FogView* fog) {
    if (!fog || !fog->IsShown()) {
        ShowEverything();
        return;
    }
    const bool restarts = revealed_.empty();
    if (!restarts && fog->ChangeCount() == changeCount_) {
        return;
    }
    if (restarts) {
        revealed_.assign(static_cast<std::size_t>(width_) * height_, false);
    }
    changeCount_ = fog->ChangeCount();
    // A restart applies even when no cell is known yet, or the props would stay shown over
    // unexplored ground.
    bool changed = restarts;
    for (int z = 0; z < height_; ++z) {
        for (int x = 0; x < width_; ++x) {
            // Cells are only added here: one that the fog forgets stays revealed until
            // ShowEverything clears them all.
            if (!IsRevealed(x, z) && fog->StateAt(x, z) != FogCellState::Unexplored) {
                revealed_[static_cast<std::size_t>(z) * width_ + x] = true;
                changed = true;
            }
        }
    }
    if (changed) {
        Apply();
    }
}

void FogReveal::Apply() {
    const auto isSeen = [&](const Prop& prop) {
        for (int z = prop.Near; z <= prop.Far; ++z) {
            for (int x = prop.Left; x <= prop.Right; ++x) {
                if (IsRevealed(x, z)) {
                    return true;
                }
            }
        }
        return false;
    };
    for (Prop& prop : props_) {
        // The test for empty comes first, since isSeen would read cells that an empty revealed_
        // doesn't have.
        Show(prop, revealed_.empty() || isSeen(prop));
    }
    world_.Decor().SetRevealed(revealed_, width_, static_cast<float>(world_.Terrain().Blueprint().GridSize()));
    world_.Crystal().Reveal(
        [this](Match::CellCoordinate cell) { return revealed_.empty() || IsRevealed(cell.X, cell.Z); });
}

}  // namespace Ordovan::Presentation
