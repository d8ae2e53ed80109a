#include "UI/Screens/LoadingScreen.h"

namespace Ordovan::UI {

using namespace Engine;

LoadingScreen::LoadingScreen(const Look& look, const std::function<void()>& cancel)
    : canvas_(look.AddCanvas("Loading", Layer::Screens)) {
    canvas_->SetModal(true);
    canvas_->Add<Image>("Background", Placement::Fill(), Palette::Solid.WithAlpha(1));
    Element& column = look.AddColumn(canvas_->SafeArea(), Placement::At(Anchor::Center, {0, 0}, {360, 110}));
    look.AddPhrase(column, Type::Heading, cancel ? "hub_connection_started" : "loading").SetAlign(Anchor::Center);
    meter_ = &look.AddMeter(column);
    meter_->SetShare(0);
    if (cancel) {
        look.AddButton(column, "hub_cancel", cancel, ButtonKind::Quiet);
    }
}

}  // namespace Ordovan::UI
