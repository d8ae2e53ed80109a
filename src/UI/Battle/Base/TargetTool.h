#pragma once

#include <functional>
#include <string>

#include "UI/Battle/Base/PointerNote.h"
#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Lets the player choose a point of the ground for something.
///
///     target.Arm("nuke", radius, [this](const Match::WorldPosition& place) { Launch(place); });
class TargetTool final : public Input::GroundTool {
public:
    using Choice = std::function<void(const Match::WorldPosition&)>;

    TargetTool(const BattleDesk& desk, PointerNote& note) : desk_(desk), note_(note) {}

    /// The mouse shows a circle of that radius.
    void Arm(std::string purpose, double radius, Choice chosen);
    /// Empty while no target is wanted.
    const std::string& Purpose() const { return purpose_; }

    void Hover(const std::optional<Engine::Vector2>& pointer) override;
    bool Use(const Engine::Vector2& pointer, bool again) override;
    bool UseAt(const Match::WorldPosition& place) override;
    void Drop() override;

private:
    const BattleDesk& desk_;
    PointerNote& note_;
    std::string purpose_;
    double radius_ = 0;
    Choice chosen_;
};

}  // namespace Ordovan::UI
