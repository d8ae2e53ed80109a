/*
 * Lays a two-colored frame around the control that is being walked to, and hides it when there is
 * none. Update places it anew on each call, so it follows a control that moves.
 */
#include "UI/Look/Pieces/FocusRing.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

/// Around the control.
constexpr float Distance = 3;
constexpr float Width = 3;

}  // namespace

FocusRing::FocusRing(const Look& look)
    : canvas_(look.AddCanvas("Focus", Layer::Hints)),
      edge_(canvas_->Add<Image>("Edge", Placement::Fill(), Color{0, 0, 0, 0})),
      ring_(edge_.Add<Image>("Ring", Placement::Fill(1), Color{0, 0, 0, 0})) {
    // Otherwise the frame would take clicks meant for the control beneath.
    edge_.SetPointerTarget(false);
    ring_.SetPointerTarget(false);
    edge_.SetShape({.Radius = 7, .Line = Palette::Dark, .LineWidth = Width + 2});
    ring_.SetShape({.Radius = 6, .Line = Palette::Bright, .LineWidth = Width});
    canvas_->SetActive(false);
}

void FocusRing::Update() {
    const Selectable* control = canvas_->Ui().Walked();
    canvas_->SetActive(control != nullptr);
    if (control) {
        const Rectangle place = control->ScreenBounds();
        // From pixels to canvas units: at scale 2, a control 100 wide at x = 40 gives a corner at
        // 17 and a width of 56.
        const Vector2 corner = Vector2(place.X, place.Y) / canvas_->Scale() - Distance;
        const Vector2 size = Vector2(place.Width, place.Height) / canvas_->Scale() + 2 * Distance;
        edge_.SetPlacement(Placement::At(Anchor::BottomLeft, corner, size));
    }
}

}  // namespace Ordovan::UI
