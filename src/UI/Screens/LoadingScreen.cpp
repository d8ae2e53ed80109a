#include "UI/Screens/LoadingScreen.h"

namespace Ordovan::UI {

using namespace Engine;

LoadingScreen::LoadingScreen(const Look& look) : canvas_(look.AddCanvas("Loading", Layer::Screens)) {
    canvas_->SetModal(true);
    canvas_->Add<Image>("Background", Placement::Fill(), Palette::Solid.WithAlpha(1));
    Element& column = look.AddColumn(canvas_->SafeArea(), Placement::At(Anchor::Center, {0, 0}, {360, 60}));
    look.AddPhrase(column, Type::Heading, "loading").SetAlign(Anchor::Center);
    meter_ = &look.AddMeter(column);
    meter_->SetShare(0);
}

}  // namespace Ordovan::UI
