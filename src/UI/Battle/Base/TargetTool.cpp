#include "UI/Battle/Base/TargetTool.h"

namespace Ordovan::UI {

using Engine::Vector2;

void MoveToFirstPlace(const BattleDesk& desk, Engine::Canvas& canvas) {
    const Engine::Rectangle safe = desk.Look.Ui.SafeArea();
    desk.Controls.MovePointer(Vector2(safe.X, safe.Y) + desk.LayoutOn(canvas).FirstPlace() * canvas.Scale());
}

void TargetTool::Arm(std::string purpose, double radius, Choice chosen, std::string_view confirm) {
    desk_.Controls.Take(*this);
    desk_.Look.Ui.ReleaseGamepad();
    purpose_ = std::move(purpose);
    radius_ = radius;
    chosen_ = std::move(chosen);
    confirm_ = desk_.Look.Touch ? confirm : std::string_view();
    if (WaitsForConsent()) {
        MoveToFirstPlace(desk_, note_.Canvas());
    }
}

void TargetTool::Hover(const std::optional<Vector2>& pointer) {
    place_ = pointer ? desk_.Scene.Camera.TryScreenToGround(*pointer) : std::nullopt;
    if (place_) {
        desk_.Scene.Cursor.ShowCircle(*place_, radius_);
    } else {
        desk_.Scene.Cursor.Hide();
    }
}

bool TargetTool::IsHeldAt(const Vector2& pixel) const {
    const auto point = desk_.Scene.Camera.TryScreenToGround(pixel);
    return place_ && point && Match::GroundDistance(*place_, *point) <= radius_;
}

bool TargetTool::Use(const Vector2& pointer, bool) {
    const auto point = desk_.Scene.Camera.TryScreenToGround(pointer);
    if (point) {
        chosen_(*point);
    }
    return !point;
}

void TargetTool::Drop() {
    purpose_.clear();
    place_.reset();
    desk_.Scene.Cursor.Hide();
}

}  // namespace Ordovan::UI
