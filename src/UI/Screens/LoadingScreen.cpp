#include "UI/Screens/LoadingScreen.h"

#include "UI/Language/Players.h"
#include "UI/Look/Pictures/MapPicture.h"

namespace Ordovan::UI {

using namespace Engine;

LoadingScreen::LoadingScreen(const Look& look, std::string_view biome, const std::function<void()>& cancel)
    : canvas_(look.AddCanvas("Loading", Layer::Screens)) {
    canvas_->SetModal(true);
    canvas_->Add<Image>("Background", Placement::Fill(), Palette::Solid.WithAlpha(1));
    Element& column = look.AddColumn(canvas_->SafeArea(), Placement::At(Anchor::Center, {0, 0}, {360, 0}));
    column.SetFit(false, true);
    column.Add<Image>("Picture", Placement(), MapPictureOf(biome), Color{}, ImageMode::KeepAspect)
        .SetSizeHint({.PreferredHeight = 110});
    look.AddPhrase(column, Type::Heading, cancel ? "hub_connection_started" : "loading").SetAlign(Anchor::Center);
    meter_ = &look.AddMeter(column);
    meter_->SetShare(0);
    missing_ = &look.AddLabel(column, Type::Body);
    missing_->SetAlign(Anchor::Center);
    missing_->SetActive(false);
    if (cancel) {
        look.AddButton(column, "hub_cancel", cancel, ButtonKind::Quiet);
    }
}

void LoadingScreen::ShowMissing(const Match::PlayerPicture& lobby) {
    std::string text;
    for (const std::string& line : AbsenceTexts(lobby)) {
        text += (text.empty() ? "" : "\n") + line;
    }
    missing_->SetText(text);
    missing_->SetActive(!text.empty());
}

}  // namespace Ordovan::UI
