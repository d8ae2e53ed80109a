#include "UI/Screens/MatchResult.h"

#include "Base/Enums.h"
#include "Base/Text.h"

namespace Ordovan::UI {

using namespace Engine;
using Match::MatchOutcome;

std::string_view MatchResultPresenter::GetOutcomeTitle(MatchOutcome outcome) {
    constexpr EnumTable<MatchOutcome, std::string_view> titles{{"victory", "defeat", "draw"}};
    return titles[outcome];
}

Color MatchResultPresenter::GetOutcomeColor(MatchOutcome outcome) {
    constexpr EnumTable<MatchOutcome, Color> colors{{Palette::Good, Palette::Bad, Palette::Warning}};
    return colors[outcome];
}

std::string_view MatchResultPresenter::GetRestartButtonText(bool isHost) {
    return isHost ? "playAgain" : "waitingForHost";
}

MatchResult::MatchResult(const Look& look, std::function<void()> onRestart)
    : canvas_(look.AddCanvas("MatchResultPanel", Layer::Screens)),
      modal_(look.AddSheet(canvas_->SafeArea(), Placement::At(Anchor::Center, {0, 0}, {360, 0}))),
      title_(modal_.Add<Phrase>("Title", {}, "", StyleOf(Type::Title))),
      info_(modal_.Add<Phrase>("Info", {}, "", StyleOf(Type::Body))),
      restart_(look.AddButton(modal_, "playAgain", std::move(onRestart), ButtonKind::Primary)) {
    title_.SetAlign(Anchor::Center);
    info_.SetAlign(Anchor::Center);
    info_.SetColor(Palette::Soft);
    canvas_->SetActive(false);
}

void MatchResult::SetOutcome(const View& view) {
    if (view == shown_) {
        return;
    }
    shown_ = view;
    canvas_->SetActive(view.Outcome.has_value());
    if (!view.Outcome) {
        return;
    }
    title_.SetKey(MatchResultPresenter::GetOutcomeTitle(*view.Outcome));
    title_.SetColor(MatchResultPresenter::GetOutcomeColor(*view.Outcome));
    if (view.Reason.empty()) {
        info_.SetText(Text("winner", {ToText(view.WinnerTeam)}));
    } else {
        info_.SetKey(view.Reason);
    }
    info_.SetActive(!view.Reason.empty() || view.WinnerTeam > 0);
    restart_.SetKey(MatchResultPresenter::GetRestartButtonText(view.IsHost));
    restart_.SetInteractable(view.CanRestart && view.IsHost);
}

}  // namespace Ordovan::UI
