#pragma once

#include <optional>

#include "Engine/Ui/Controls/Button.h"
#include "Engine/Ui/Label.h"
#include "UI/Look/Pieces/Meter.h"

namespace Ordovan::UI {

/// Something that can be built or trained: its picture, its name, what it costs and, once ordered, how far it is.
///
///     card.SetName(NameOf(faction, id));
///     card.SetDetail(CreditsText(cost));
///     card.SetState(ItemCard::State::TooDear);
///     card.SetProgress(0.4f);
///     card.SetCount(3);
///
/// A right click on it may take one back.
class ItemCard : public Engine::Button {
public:
    enum class State {
        Available,
        /// The price can't be paid now.
        TooDear,
        /// Something has to be built first.
        Locked
    };

    ItemCard(const Engine::Sprite& icon, Engine::Color accent, bool touch);

    void SetName(std::string_view name) { name_.SetText(name); }
    /// In place of a missing picture.
    void SetLetters(std::string_view letters) { letters_.SetText(letters); }
    /// The price, or what a locked one requires.
    void SetDetail(std::string_view text);
    /// It is a sentence, not a price: then the name stands out.
    void SetDetailIsSentence();
    /// Small facts at the lower right, such as the time. Locked ones don't show them.
    void SetNote(std::string_view text);
    void SetState(State state);
    /// Being placed, or chosen otherwise.
    void SetChosen(bool chosen);
    bool IsChosen() const override { return chosen_; }
    /// From 0 to 1; none when nothing is made. Stuck is what can't go on.
    void SetProgress(std::optional<float> share, bool isStuck = false);
    /// How many are ordered; 0 shows nothing.
    void SetCount(int count);
    std::function<void()> OnTakeBack;

protected:
    void OnArranged() override;
    void HearPointer(Engine::PointerPhase phase, const Engine::PointerEvent& event) override;

private:
    /// On a narrow card, all that is required takes the whole width, below a smaller picture.
    void ArrangeLocked(const Engine::Rectangle& card);
    void ShowNote();
    void Restyle();

    Engine::Color accent_;
    float height_;
    State state_ = State::Available;
    bool chosen_ = false;
    int count_ = 0;
    Engine::Image& picture_;
    Engine::Image& icon_;
    Engine::Label& letters_;
    Engine::Label& name_;
    Engine::Label& detail_;
    Engine::Label& note_;
    Engine::Image& badge_;
    Engine::Label& number_;
    Meter& meter_;
};

}  // namespace Ordovan::UI
