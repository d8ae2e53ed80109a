#include "Presentation/World/Fog/FogView.h"

#include "Definitions/GameDefinition.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/World/Ground/ScalarField.h"

namespace Ordovan::Presentation {

using namespace Core;
using namespace Engine;

namespace {

constexpr int DefaultGrid = 96;
constexpr int MaxGrid = 2048;
/// Texels of the cover along each side of a cell; large maps have one.
constexpr int Fineness = 2;
constexpr int LargeGrid = 256;
/// How much of the light each state takes away.
constexpr float Darkness[] = {1, 0.62f, 0};
constexpr std::uint8_t Opacity[] = {255, 128, 0};
constexpr float FadeSeconds = 0.45f;

bool IsMeantForItsViewer(const ViewProjection& view) {
    const ViewFogDto& fog = view.Fog;
    const auto fits = [](int side) { return side >= 1 && side <= MaxGrid; };
    return view.ViewerTeam > 0 && view.ViewerTeam == fog.ViewerTeam && fits(fog.GridWidth) && fits(fog.GridHeight);
}

}  // namespace

FogView::FogView(Node& node, RenderSettings& settings)
    : Component(node),
      settings_(settings),
      mapSize_(GameDefinition::Default.MapWidth, GameDefinition::Default.MapHeight) {
    SetGrid(DefaultGrid, DefaultGrid);
    HideAll();
}

void FogView::Bind(ViewSource source) {
    source_ = std::move(source);
    last_ = nullptr;
    dirty_ = true;
}

void FogView::SetMapSize(double width, double height) {
    const auto isSize = [](double size) { return size > 0 && size <= MapLimits::MaxWorldDimension; };
    if (isSize(width) && isSize(height)) {
        mapSize_ = {width, height};
        ApplyShroud();
    }
}

void FogView::SetVisible(bool visible) {
    visible_ = visible;
    ApplyShroud();
}

void FogView::Enabled() {
    ApplyShroud();
}

void FogView::Disabled() {
    ApplyShroud();
}

void FogView::ApplyShroud() {
    settings_.Shroud = IsShown() ? GroundShroud{*cover_, mapSize_} : GroundShroud{};
}

void FogView::ResetMatchLifecycle() {
    last_ = nullptr;
    dirty_ = true;
    Forget();
}

void FogView::Forget() {
    shown_ = {};
    HideAll();
    // A new match starts in the dark, without a last look at the old one.
    seen_ = wanted_;
    cover_->Upload(seen_);
}

std::optional<FogCellState> FogView::TryGetCellState(int cellX, int cellZ) const {
    if (!hasFog_ || cellX < 0 || cellZ < 0 || cellX >= gridWidth_ || cellZ >= gridHeight_) {
        return std::nullopt;
    }
    return states_[static_cast<std::size_t>(cellZ) * gridWidth_ + cellX];
}

void FogView::LateUpdate() {
    std::shared_ptr<const ViewProjection> view;
    if (source_ && faults_.Guard("view", [&] { view = source_(); }) && (dirty_ || view != last_)) {
        last_ = view;
        dirty_ = false;
        Show(view.get());
    }
    if (fading_) {
        Fade(static_cast<float>(GetScene().Time().UnscaledDelta));
    }
}

void FogView::Show(const ViewProjection* view) {
    if (!view || !IsMeantForItsViewer(*view)) {
        HideAll();
        return;
    }
    if (view->Stamp != shown_.Stamp) {
        Forget();
    }
    const Key key{view->Stamp, view->Fog};
    if (hasFog_ && key == shown_) {
        return;
    }
    shown_ = key;
    hasFog_ = true;
    SetGrid(key.Fog.GridWidth, key.Fog.GridHeight);
    std::ranges::fill(states_, key.Fog.RevealAll ? FogCellState::Visible : FogCellState::Unexplored);
    if (!key.Fog.RevealAll) {
        const auto mark = [&](const std::vector<int>& cells, FogCellState state) {
            for (const int cell : cells) {
                if (cell >= 0 && cell < std::ssize(states_)) {
                    states_[cell] = state;
                }
            }
        };
        mark(*key.Fog.ExploredCells, FogCellState::Explored);
        mark(*key.Fog.VisibleCells, FogCellState::Visible);
    }
    Paint();
}

void FogView::HideAll() {
    const bool isHidden = !hasFog_ && changeCount_ > 0;
    hasFog_ = false;
    if (!isHidden) {
        std::ranges::fill(states_, FogCellState::Unexplored);
        Paint();
    }
}

void FogView::SetGrid(int width, int height) {
    if (width == gridWidth_ && height == gridHeight_) {
        return;
    }
    gridWidth_ = width;
    gridHeight_ = height;
    states_.assign(static_cast<std::size_t>(width) * height, FogCellState::Unexplored);
    picture_ = std::make_unique<Texture>("Fog of war", TextureDescription{.Width = width, .Height = height});
    const int fineness = std::max(width, height) > LargeGrid ? 1 : Fineness;
    cover_ = std::make_unique<Texture>(
        "Shroud",
        TextureDescription{
            .Width = width * fineness, .Height = height * fineness, .Format = TextureFormat::R8, .Srgb = false});
    seen_.assign(static_cast<std::size_t>(cover_->Width()) * cover_->Height(), 255);
    cover_->Upload(seen_);
    ApplyShroud();
}

void FogView::Paint() {
    ++changeCount_;
    std::vector<std::uint8_t> pixels;
    pixels.reserve(states_.size() * 4);
    for (const FogCellState state : states_) {
        pixels.insert(pixels.end(), {0, 0, 0, Opacity[static_cast<std::size_t>(state)]});
    }
    picture_->Upload(pixels);

    ScalarField dark(Vector2(0), 1, cover_->Width(), cover_->Height());
    const int fineness = cover_->Width() / gridWidth_;
    for (int row = 0; row < dark.Height(); ++row) {
        for (int column = 0; column < dark.Width(); ++column) {
            const std::size_t cell = static_cast<std::size_t>(row / fineness) * gridWidth_ + column / fineness;
            dark(column, row) = Darkness[static_cast<std::size_t>(states_[cell])];
        }
    }
    dark.Blur(1);
    dark.Blur(1);
    wanted_.resize(seen_.size());
    for (std::size_t i = 0; i < wanted_.size(); ++i) {
        wanted_[i] = static_cast<std::uint8_t>(
            dark(static_cast<int>(i) % dark.Width(), static_cast<int>(i) / dark.Width()) * 255 + 0.5f);
    }
    fading_ = true;
}

void FogView::Fade(float seconds) {
    const int step = std::max(1, static_cast<int>(255 * seconds / FadeSeconds));
    fading_ = false;
    for (std::size_t i = 0; i < seen_.size(); ++i) {
        const int way = wanted_[i] - seen_[i];
        if (way != 0) {
            seen_[i] = static_cast<std::uint8_t>(seen_[i] + std::clamp(way, -step, step));
            fading_ = true;
        }
    }
    if (fading_) {
        cover_->Upload(seen_);
    }
}

}  // namespace Ordovan::Presentation
