#pragma once

#include <functional>
#include <string>

#include "UI/Battle/Base/PointerNote.h"
#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// A finger points nowhere before it comes down: what it places or aims begins at the same spot of every picture.
void MoveToFirstPlace(const BattleDesk& desk, Engine::Canvas& canvas);

/// Lets the player choose a point of the ground for something.
///
///     target.Arm("nuke", radius, [this](const Match::WorldPosition& place) { Launch(place); }, "strikeConfirm");
class TargetTool final : public Input::GroundTool {
public:
    using Choice = std::function<void(const Match::WorldPosition&)>;

    TargetTool(const BattleDesk& desk, PointerNote& note) : desk_(desk), note_(note) {}
    /// Nothing of it stays on the ground.
    ~TargetTool() override { desk_.Scene.Cursor.Hide(); }

    /// The mouse shows a circle of that radius. What can't be taken back, a finger first takes to its place, and then
    /// confirms with a button of this key.
    void Arm(std::string purpose, double radius, Choice chosen, std::string_view confirm = {});
    /// Empty while no target is wanted.
    const std::string& Purpose() const { return purpose_; }

    void Hover(const std::optional<Engine::Vector2>& pointer) override;
    bool Use(const Engine::Vector2& pointer, bool again) override;
    void Drop() override;
    bool WaitsForConsent() const override { return !confirm_.empty(); }
    bool IsFinal() const override { return WaitsForConsent(); }
    bool IsHeldAt(const Engine::Vector2& pixel) const override;

    /// Empty where a tap is enough.
    std::string_view ConfirmKey() const { return confirm_; }

private:
    const BattleDesk& desk_;
    PointerNote& note_;
    std::string purpose_;
    double radius_ = 0;
    Choice chosen_;
    std::string_view confirm_;
    /// Where the circle is.
    std::optional<Match::WorldPosition> place_;
};

}  // namespace Ordovan::UI
