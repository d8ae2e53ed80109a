/*
 * Turns what a team knows of each cell into two textures: a sharp picture with one texel a cell,
 * and a softened cover that the renderer lays over the ground. Present writes the cell states and
 * calls Paint, which fills the picture at once but sets only a goal, wanted_, for the cover.
 * LateUpdate then moves seen_, the cover's present content, toward that goal frame by frame.
 * ApplyShroud hands the cover to the render settings, or an empty shroud while the fog isn't
 * shown.
 */
#include "Presentation/World/Fog/FogView.h"

#include "Base/Enums.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/World/Ground/ScalarField.h"

namespace Ordovan::Presentation {

using namespace Match;
using namespace Engine;

namespace {

/// Texels of the cover along each side of a cell; large maps have one.
constexpr int Fineness = 2;
constexpr int LargeGrid = 256;
/// As Engine::GroundShroud has it.
constexpr EnumTable<Match::FogCellState, float> Darkness{{1, 0.5f, 0}};
constexpr EnumTable<Match::FogCellState, std::uint8_t> Opacity{{255, 128, 0}};
constexpr float FadeSeconds = 0.45f;

}  // namespace

FogView::FogView(Node& node, RenderSettings& settings, const MapBlueprint& map)
    : Component(node),
      settings_(settings),
      mapSize_(map.MapWidth(), map.MapHeight()),
      gridWidth_(map.GridWidth()),
      gridHeight_(map.GridHeight()),
      states_(static_cast<std::size_t>(gridWidth_) * gridHeight_, FogCellState::Unexplored),
      picture_("Fog of war", {.Width = gridWidth_, .Height = gridHeight_}),
      fineness_(std::max(gridWidth_, gridHeight_) > LargeGrid ? 1 : Fineness),
      cover_("Shroud", {.Width = gridWidth_ * fineness_,
                        .Height = gridHeight_ * fineness_,
                        .Format = TextureFormat::R8,
                        .Srgb = false}),
      seen_(static_cast<std::size_t>(cover_.Width()) * cover_.Height(), 255) {
    cover_.Upload(seen_);
    Paint();
}

bool FogView::Hides(const Match::WorldPosition& place) const {
    // Places beyond the map count as its nearest edge cell. On a map 768 wide with 96 cells, 100
    // gives 12.5 and so cell 12.
    const auto cell = [](double at, float size, int count) {
        return std::clamp(static_cast<int>(at / size * count), 0, count - 1);
    };
    return IsShown() && StateAt(cell(place.X, mapSize_.x, gridWidth_), cell(place.Z, mapSize_.y, gridHeight_)) ==
                            FogCellState::Unexplored;
}

void FogView::SetVisible(bool visible) {
    visible_ = visible;
    ApplyShroud();
}

void FogView::SeeFromWithin(float share) {
    if (paleness_ != share) {
        paleness_ = share;
        ApplyShroud();
    }
}

void FogView::ApplyShroud() {
    settings_.Shroud = IsShown() ? GroundShroud{cover_, mapSize_, paleness_} : GroundShroud{};
}

void FogView::Present(const ViewProjection& view) {
    if (shown_ == view.Fog) {
        return;
    }
    const bool isFirst = !shown_;
    shown_ = view.Fog;
    std::ranges::fill(states_, view.Fog.RevealAll ? FogCellState::Visible : FogCellState::Unexplored);
    if (!view.Fog.RevealAll) {
        const auto mark = [&](const std::vector<int>& cells, FogCellState state) {
            for (const int cell : cells) {
                states_[static_cast<std::size_t>(cell)] = state;
            }
        };
        // Explored goes first, so that a cell in both lists ends as visible. The numbers index
        // states_ row by row and aren't checked: each must lie on the grid.
        mark(*view.Fog.ExploredCells, FogCellState::Explored);
        mark(*view.Fog.VisibleCells, FogCellState::Visible);
    }
    Paint();
    if (isFirst) {
        // A battle doesn't begin in the dark.
        seen_ = wanted_;
        cover_.Upload(seen_);
    }
}

void FogView::LateUpdate() {
    if (fading_) {
        Fade(static_cast<float>(GetScene().Time().UnscaledDelta));
    }
}

void FogView::Paint() {
    ++changeCount_;
    std::vector<std::uint8_t> pixels;
    pixels.reserve(states_.size() * 4);
    for (const FogCellState state : states_) {
        pixels.insert(pixels.end(), {0, 0, 0, Opacity[state]});
    }
    picture_.Upload(pixels);

    ScalarField dark(Vector2(0), 1, cover_.Width(), cover_.Height());
    for (int row = 0; row < dark.Height(); ++row) {
        for (int column = 0; column < dark.Width(); ++column) {
            // Whole division gives all texels of a cell its state: with a fineness of 2, the texel
            // at column 5, row 3 belongs to the cell at column 2, row 1.
            const std::size_t cell = static_cast<std::size_t>(row / fineness_) * gridWidth_ + column / fineness_;
            dark(column, row) = Darkness[states_[cell]];
        }
    }
    // Cells have corners; what an eye sees has none.
    for (int pass = 0; pass < 3; ++pass) {
        dark.Blur(1);
    }
    wanted_.resize(seen_.size());
    for (std::size_t i = 0; i < wanted_.size(); ++i) {
        // The added half rounds to the nearest step: a darkness of 0.5 becomes 128, not 127.
        wanted_[i] = static_cast<std::uint8_t>(
            dark(static_cast<int>(i) % dark.Width(), static_cast<int>(i) / dark.Width()) * 255 + 0.5f);
    }
    fading_ = true;
}

void FogView::Fade(float seconds) {
    // A full change takes about FadeSeconds: a frame of 1/60 second moves each texel by up to 9 of
    // 255. Frames under about 1.8 milliseconds would round to 0 and never get anywhere, hence at
    // least 1.
    const int step = std::max(1, static_cast<int>(255 * seconds / FadeSeconds));
    // Set again below by any texel that still had a way to go, so the fade ends with one pass that
    // changes and uploads nothing.
    fading_ = false;
    for (std::size_t i = 0; i < seen_.size(); ++i) {
        const int way = wanted_[i] - seen_[i];
        if (way != 0) {
            seen_[i] = static_cast<std::uint8_t>(seen_[i] + std::clamp(way, -step, step));
            fading_ = true;
        }
    }
    if (fading_) {
        cover_.Upload(seen_);
    }
}

}  // namespace Ordovan::Presentation
