#include "UI/Battle/Modes/BlitzClock.h"

#include <algorithm>
#include <utility>

#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr double LastMinute = 60;

}  // namespace

BlitzClock::BlitzClock(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Blitz", Layer::Notices)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())),
      text_(desk.Look.AddLabel(panel_, Type::SmallFigure)),
      isBlitz_(desk.Match.Picture()->Kind == Match::MatchKind::Blitz) {
    TextStyle style = StyleOf(Type::SmallFigure);
    style.Wrap = true;
    style.Align = Anchor::Center;
    text_.SetStyle(style);
    if (desk.Look.Touch) {
        panel_.SetLayout(StackLayout{.Padding = {8, 8, 10, 10}, .ExpandWidth = true});
    }
    panel_.SetFit(false, true);
    panel_.SetHint("clockHint");
    panel_.SetActive(false);
    canvas_->KeepPlaced([this] { Place(); });
}

void BlitzClock::Place() {
    const HudLayout layout = desk_.LayoutOn(*canvas_);
    // Matches with others have a limit, too.
    isBrief_ = layout.IsPhone() || !isBlitz_;
    // In one line, where the credits leave room for it.
    panel_.SetPlacement(layout.Mode(isBrief_ ? 170 : layout.Size.x < 1200 ? 246 : 340, weapons_));
}

std::string BlitzClock::TextFor(const Match::PlayerPicture& picture) const {
    const std::string left = MinutesText(*picture.RemainingSeconds);
    const std::string warning = *picture.RemainingSeconds <= LastMinute ? Text("blitz_warning", {left}) : "";
    if (isBrief_) {
        return !warning.empty() ? warning : isBlitz_ ? Text("blitz_clock", {left}) : left;
    }
    return Text("blitz_timer", {left}) + (warning.empty() ? "" : "\n" + warning);
}

void BlitzClock::Present(const Match::PlayerPicture& picture) {
    panel_.SetActive(picture.RemainingSeconds && picture.Phase == Match::MatchPhase::Running);
    const auto weapons =
        static_cast<int>(std::ranges::count_if(*picture.View->OwnAbilities, &Match::AbilitySnapshot::Unlocked));
    if (std::exchange(weapons_, weapons) != weapons) {
        Place();
    }
    if (picture.RemainingSeconds) {
        text_.SetText(TextFor(picture));
        text_.SetColor(*picture.RemainingSeconds <= LastMinute ? Palette::Warning : Palette::Bright);
    }
}

}  // namespace Ordovan::UI
