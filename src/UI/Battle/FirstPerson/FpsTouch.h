#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// What fingers steer a unit with: a stick at the lower left, the trigger and the sight at the lower right. Any other
/// place on the left half takes the stick too, and on the right half turns the view.
class FpsTouch final : public BattlePanel {
public:
    explicit FpsTouch(const BattleDesk& desk);

    void Present(const Match::PlayerPicture& picture) override;
    void Update() override;

    /// Where a stick drawn aside by that many of its radii wants to go: nowhere around its middle.
    static Engine::Vector2 MoveOf(const Engine::Vector2& drawn);

private:
    void AddHalves();
    void AddStick();
    void AddButtons();
    void Steer(const Engine::PointerEvent& event);
    void Turn(const Engine::PointerEvent& event);
    void LetGo();

    const BattleDesk& desk_;
    Presentation::FpsInput& hands_;
    OwnedCanvas canvas_;
    Engine::Image* stick_ = nullptr;
    Engine::Image* knob_ = nullptr;
    /// The finger that has the stick; others change nothing.
    std::optional<std::int64_t> thumb_{};
    PushButton* trigger_ = nullptr;
    PushButton* sight_ = nullptr;
    PushButton* ability_ = nullptr;
};

}  // namespace Ordovan::UI
