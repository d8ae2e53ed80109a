#include "UI/Look/Pieces/Question.h"

#include <algorithm>

namespace Ordovan::UI {

using namespace Engine;

Question::Question(const Look& look, std::string_view key, std::vector<Answer> answers)
    : answers_(std::move(answers)), canvas_(look.AddCanvas("Question", Layer::Dialogs)) {
    Image& panel = look.AddSheet(look.AddScrim(*canvas_), Placement::At(Anchor::Center, {0, 0}, {380, 0}));
    Phrase& words = look.AddPhrase(panel, Type::Body, key);
    words.SetAlign(Anchor::Center);
    Element& row = look.AddRow(panel);
    for (std::size_t i = 0; i < answers_.size(); ++i) {
        look.AddButton(
                row, answers_[i].Key, [this, i] { Choose(i); }, i == 0 ? ButtonKind::Primary : ButtonKind::Plain)
            .Share();
    }
    canvas_->OnKey = [this](Key pressed) { return Hear(pressed); };
}

bool Question::Hear(Key key) {
    if (key == Key::Enter || key == Key::PadEnter) {
        Choose(0);
    } else if (key == Key::Escape) {
        const auto harmless = std::ranges::find_if(answers_, [](const Answer& answer) { return !answer.Chosen; });
        if (harmless != answers_.end()) {
            Choose(static_cast<std::size_t>(harmless - answers_.begin()));
        }
    }
    return true;
}

void Question::Choose(std::size_t answer) {
    canvas_->SetActive(false);
    // A copy: it may take this question down.
    if (const auto chosen = answers_[answer].Chosen) {
        chosen();
    }
}

}  // namespace Ordovan::UI
