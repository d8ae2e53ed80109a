#include "UI/Battle/Modes/ClearView.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::UI {

using Engine::Vector2;
using Match::WorldPosition;

bool ClearView::Bring(const std::vector<WorldPosition>& places, bool mayRecede) const {
    const auto middle = Middle();
    if (!middle || !desk_.Scene.Camera.IsRunning()) {
        return false;
    }
    const auto showsAll = [&](double around) {
        return std::ranges::all_of(places, [&](const auto& place) { return Shows(place, around); });
    };
    constexpr double Around = 12;
    constexpr double InSight = 4;
    if (places.size() > 1 && showsAll(InSight)) {
        // Soldiers need less room than a building, and hands may be on their way to them.
        return true;
    }
    WorldPosition between;
    for (const WorldPosition& place : places) {
        between.X += place.X / static_cast<double>(places.size());
        between.Z += place.Z / static_cast<double>(places.size());
    }
    Presentation::RtsCamera& camera = desk_.Scene.Camera;
    const float zoom = camera.Zoom();
    const int steps = mayRecede ? 8 : 1;
    constexpr float Farther = 0.9f;
    for (int step = 0; step < steps && !showsAll(Around); ++step) {
        camera.Approach(step == 0 ? 1 : Farther);
        camera.HoldBelow(between, *middle);
    }
    // On small phones, there may be room for nothing around them.
    if (!showsAll(mayRecede ? 0 : InSight)) {
        camera.SetZoom(zoom);
        camera.HoldBelow(places.front(), *middle);
    }
    return true;
}

bool ClearView::Shows(const WorldPosition& place, double around) const {
    for (const double x : {-around, around}) {
        for (const double z : {-around, around}) {
            const auto pixel = desk_.Scene.Camera.TryWorldToScreen({place.X + x, 0, place.Z + z});
            if (!pixel || !IsClear(*pixel)) {
                return false;
            }
        }
    }
    return true;
}

bool ClearView::IsClear(const Vector2& pixel) const {
    const Engine::UserInterface& ui = desk_.Look.Ui;
    return ui.SafeArea().Contains(pixel) && !ui.IsOverInterface(pixel) &&
           !commands_.Contains(screen_.FromScreen(pixel));
}

std::optional<Vector2> ClearView::Middle() const {
    // The first and last of a row or column lie beyond the edge.
    constexpr int Samples = 20;
    const Engine::Rectangle area = desk_.Look.Ui.SafeArea();
    std::vector<Vector2> clear;
    std::vector<Vector2> covered;
    for (int i = 0; i < Samples * Samples; ++i) {
        const Vector2 share = (Vector2(i % Samples, i / Samples) - 0.5f) / (Samples - 2.0f);
        const Vector2 pixel = Vector2(area.X, area.Y) + share * Vector2(area.Width, area.Height);
        (IsClear(pixel) ? clear : covered).push_back(pixel);
    }
    const auto room = [&](const Vector2& pixel) {
        float nearest = INFINITY;
        for (const Vector2& other : covered) {
            nearest = std::min(nearest, glm::distance(pixel, other));
        }
        return nearest;
    };
    const auto middle = std::ranges::max_element(clear, {}, room);
    return middle == clear.end() ? std::nullopt : std::optional(*middle);
}

}  // namespace Ordovan::UI
