#include "UI/Battle/Base/TargetTool.h"

namespace Ordovan::UI {

using Engine::Vector2;

void TargetTool::Arm(std::string purpose, double radius, Choice chosen) {
    desk_.Controls.Take(*this);
    desk_.Look.Ui.ReleaseGamepad();
    purpose_ = std::move(purpose);
    radius_ = radius;
    chosen_ = std::move(chosen);
    note_.Keep(Text("selectTarget"));
}

void TargetTool::Hover(const std::optional<Vector2>& pointer) {
    const auto point = pointer ? desk_.Scene.Camera.TryScreenToGround(*pointer) : std::nullopt;
    if (point) {
        desk_.Scene.Cursor.ShowCircle(*point, radius_);
    } else {
        desk_.Scene.Cursor.Hide();
    }
}

bool TargetTool::Use(const Vector2& pointer, bool) {
    const auto point = desk_.Scene.Camera.TryScreenToGround(pointer);
    if (point) {
        chosen_(*point);
    }
    return !point;
}

bool TargetTool::UseAt(const Match::WorldPosition& place) {
    chosen_(place);
    return true;
}

void TargetTool::Drop() {
    purpose_.clear();
    desk_.Scene.Cursor.Hide();
    note_.Keep({});
}

}  // namespace Ordovan::UI
