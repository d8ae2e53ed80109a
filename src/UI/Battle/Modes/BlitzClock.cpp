#include "UI/Battle/Modes/BlitzClock.h"

#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr double LastMinute = 60;

float WidthFor(const Look& look) {
    return look.Touch ? 100.0f : 250.0f;
}

}  // namespace

BlitzClock::BlitzClock(const BattleDesk& desk)
    : canvas_(desk.Look.AddCanvas("Blitz", Layer::Notices)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())),
      text_(desk.Look.AddLabel(panel_, Type::SmallFigure)) {
    text_.SetAlign(Anchor::Center);
    panel_.SetFit(false, true);
    panel_.SetHint("clockHint");
    panel_.SetActive(false);
    canvas_->KeepPlaced(
        [this, &look = desk.Look] { panel_.SetPlacement(HudLayout::For(look, *canvas_).Mode(WidthFor(look), true)); });
}

void BlitzClock::Present(const Match::PlayerPicture& picture) {
    panel_.SetActive(picture.RemainingSeconds && picture.Phase == Match::MatchPhase::Running);
    if (picture.RemainingSeconds) {
        const bool isLast = *picture.RemainingSeconds <= LastMinute;
        const std::string left = MinutesText(*picture.RemainingSeconds);
        // Matches with others have a limit, too.
        const bool isBlitz = picture.Kind == Match::MatchKind::Blitz;
        text_.SetText(isLast ? Text("blitz_warning", {left}) : isBlitz ? Text("blitz_clock", {left}) : left);
        text_.SetColor(isLast ? Palette::Warning : Palette::Bright);
    }
}

}  // namespace Ordovan::UI
