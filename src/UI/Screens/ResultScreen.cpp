#include "UI/Screens/ResultScreen.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

std::string_view TitleOf(Core::MatchOutcome outcome) {
    constexpr std::string_view titles[] = {"victory", "defeat", "draw"};
    return titles[static_cast<std::size_t>(outcome)];
}

}  // namespace

ResultScreen::ResultScreen(const Look& look, const std::optional<Core::MatchVerdict>& verdict,
                           std::function<void()> playAgain)
    : canvas_(look.AddCanvas("Result", Layer::Screens)), playAgain_(std::move(playAgain)) {
    Image& panel = look.AddPanel(look.AddScrim(*canvas_), Placement::At(Anchor::Center, {0, 60}, {380, 0}));
    if (verdict) {
        look.AddPhrase(panel, Type::Title, TitleOf(verdict->Outcome)).SetAlign(Anchor::Center);
    }
    look.AddButton(panel, "playAgain", playAgain_, ButtonKind::Primary);
    canvas_->OnKey = [this](Key key) {
        const bool isMeant = key == Key::Enter || key == Key::PadEnter;
        if (isMeant) {
            playAgain_();
        }
        return isMeant;
    };
}

}  // namespace Ordovan::UI
