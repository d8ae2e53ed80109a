#pragma once

#include "UI/Battle/BattlePanel.h"
#include "UI/Look/Pieces/Question.h"
#include "UI/Screens/HelpWindow.h"

namespace Ordovan::UI {

/// Escape opens and closes a small menu with the ways out; a match that can pause stands still meanwhile. It keeps to
/// the side, so that the player can look around and give orders.
class PauseMenu final : public BattlePanel {
public:
    explicit PauseMenu(const BattleDesk& desk);

    void Update() override;

private:
    void Place(Engine::Element& buttons);
    bool Hear(Engine::Key key);
    void AskToRestart();
    void AskToLeave();

    const BattleDesk& desk_;
    OwnedCanvas canvas_;
    /// Takes the taps beside the menu while a finger has something to place: that waits, and its buttons with it.
    Engine::Element& ground_;
    Engine::Image& panel_;
    Phrase& title_;
    PushButton* resume_ = nullptr;
    PushButton* restart_ = nullptr;
    bool hadGamepad_ = false;
    std::optional<HelpWindow> help_;
    std::optional<Question> question_;
};

}  // namespace Ordovan::UI
