#pragma once

#include "Engine/Math.h"

namespace Ordovan::Engine {
class StoredSettings;
}

namespace Ordovan::UI {

/// Keeps the panels away from the sides of a screen with a notch or round corners. Not every system tells of them, so
/// the player can. Both sides keep the same room: a phone may be held either way.
///
///     edges.StepBy(+1);                               // from the settings: one percent of the width more
///     ui.SetSafeArea(edges.Within(window.SafeArea()));
class ScreenEdges {
public:
    static constexpr int MostPercent = 10;

    explicit ScreenEdges(Engine::StoredSettings& stored);

    /// Of the screen's width, on each side.
    int Percent() const { return percent_; }
    /// Also stores it.
    void StepBy(int steps);
    Engine::Rectangle Within(const Engine::Rectangle& screen) const;

private:
    Engine::StoredSettings& stored_;
    int percent_;
};

}  // namespace Ordovan::UI
