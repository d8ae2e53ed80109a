#pragma once

#include "UI/Battle/BattlePanel.h"
#include "UI/Battle/FirstPerson/FpsSights.h"

namespace Ordovan::UI {

/// What a player sees of the unit that they steer, and the keys into it and out: I takes over the selected unit, I or
/// Escape steps out. The upper button of a gamepad does the same.
class FpsHud final : public BattlePanel {
public:
    explicit FpsHud(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;
    void Update() override;

private:
    bool Hear(Engine::Key key);
    void Place();
    void Toggle();
    /// Says why the player couldn't step into a unit, or isn't there any more.
    void Explain(std::string_view reason);
    std::string Hint(const Match::SteeredUnit& steered) const;

    const BattleDesk& desk_;
    FpsSights sights_;
    OwnedCanvas canvas_;
    /// The unit that is selected again afterwards.
    Match::EntityKey steered_;
    Engine::Image& panel_;
    Engine::Label& name_;
    Meter& health_;
    Engine::Label& hint_;
    Engine::Image& note_;
    Engine::Label& reason_;
    double noteUntil_ = 0;
    Subscription refused_;
    Subscription dismissed_;
};

}  // namespace Ordovan::UI
