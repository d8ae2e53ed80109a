/*
 * Builds a button for each key and marks the one chosen; the row keeps plain pointers to them for
 * later changes.
 */
#include "UI/Look/Pieces/ChoiceRow.h"

namespace Ordovan::UI {

ChoiceRow::ChoiceRow(const Look& look, const std::vector<std::string_view>& keys, Choose choose) {
    SetLayout(Engine::StackLayout{.Direction = Engine::Axis::Horizontal, .Spacing = 4});
    for (const std::string_view key : keys) {
        const int choice = static_cast<int>(buttons_.size());
        buttons_.push_back(&look.AddButton(*this, key, [this, choice, choose] {
            // Marked before the caller hears of it, so that `choose` may still call SetChosen and
            // have the last word.
            SetChosen(choice);
            choose(choice);
        }));
        buttons_.back()->Share();
    }
}

void ChoiceRow::SetChosen(int choice) {
    for (std::size_t i = 0; i < buttons_.size(); ++i) {
        buttons_[i]->SetChosen(static_cast<int>(i) == choice);
    }
}

}  // namespace Ordovan::UI
