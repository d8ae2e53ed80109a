#include "UI/Look/ScreenEdges.h"

#include <algorithm>

#include "Engine/System/StoredSettings.h"

namespace Ordovan::UI {

namespace {

constexpr std::string_view StoredName = "ov.screenEdges";

}  // namespace

ScreenEdges::ScreenEdges(Engine::StoredSettings& stored)
    : stored_(stored), percent_(std::clamp(stored.GetInt(StoredName, 0), 0, MostPercent)) {}

void ScreenEdges::StepBy(int steps) {
    percent_ = std::clamp(percent_ + steps, 0, MostPercent);
    stored_.SetInt(StoredName, percent_);
}

Engine::Rectangle ScreenEdges::Within(const Engine::Rectangle& screen) const {
    const float room = screen.Width * static_cast<float>(percent_) / 100;
    return {screen.X + room, screen.Y, screen.Width - 2 * room, screen.Height};
}

}  // namespace Ordovan::UI
