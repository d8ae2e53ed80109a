#include "Input/CameraSteering.h"

#include <algorithm>
#include <cmath>

#include "Engine/System/Host.h"

namespace Ordovan::Input {

using Engine::Vector2;

namespace {

constexpr float EdgePixels = 3;
constexpr float TurnDegreesPerSecond = 90;
/// Of the wheel, for a trigger that is pulled all the way.
constexpr float NotchesPerSecond = 3;
/// A worn trigger doesn't come back all the way.
constexpr float TriggerSlack = 0.1f;
/// Some wheels tell notches, others 120 for each.
constexpr float WheelDeltaPerNotch = 120;
constexpr float LargestNotchCount = 60;
constexpr float MaxNotchesPerFrame = 1.2f;
/// Frames take longer in a browser, so that more of the wheel is lost in each.
constexpr float StepsPerNotchInBrowser = 2.2f;

void Pan(IRtsCamera& camera, const Vector2& direction, float seconds) {
    if (glm::length(direction) > 0.03f) {
        camera.ApplyPan(direction / std::max(glm::length(direction), 1.0f), seconds);
    }
}

}  // namespace

void SteerCamera(IRtsCamera& camera, const InputFrame& frame, float seconds) {
    Pan(camera, frame.Pan, seconds);
    if (frame.Turn != 0) {
        camera.ApplyRotation(frame.Turn * TurnDegreesPerSecond * seconds);
    }
    if (std::fabs(frame.Approach) > TriggerSlack) {
        camera.ApplyZoom(frame.Approach * NotchesPerSecond * seconds);
    }
}

void ZoomCamera(IRtsCamera& camera, float wheel) {
    const float notches = std::fabs(wheel) < LargestNotchCount ? wheel : wheel / WheelDeltaPerNotch;
    if (std::isfinite(notches) && std::fabs(notches) > 0.001f) {
        const bool isBrowser = Engine::Host::Kind() == Engine::PlatformKind::Browser;
        camera.ApplyZoom(std::clamp(notches, -MaxNotchesPerFrame, MaxNotchesPerFrame) *
                         (isBrowser ? StepsPerNotchInBrowser : 1));
    }
}

void PushCamera(IRtsCamera& camera, const Vector2& pointer, const Vector2& screen, float seconds) {
    const auto push = [](float position, float size) {
        return position >= size - EdgePixels ? 1.0f : position <= EdgePixels ? -1.0f : 0.0f;
    };
    Pan(camera, {push(pointer.x, screen.x), push(pointer.y, screen.y)}, seconds);
}

}  // namespace Ordovan::Input
