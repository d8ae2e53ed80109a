#include "Presentation/Units/BuildingLamps.h"

#include <algorithm>

#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr Color Warm = Color::Hex(0xFFD09A);
constexpr Color WindowGlow = Color::Hex(0xFFC060);
/// Wide yards need stronger lamps.
constexpr float Brightness = 2.1f;

constexpr Color Ready = Color::Hex(0x96FFB4);
constexpr double GreetSeconds = 0.7;

/// With less of its health left, its wires are bare.
constexpr double Broken = 0.25;

/// Dark for some moments, in no order that anybody sees.
bool IsOut(double now, double seed) {
    const double moment = std::floor(now * 12);
    return std::fmod(std::abs(std::sin(moment * 12.9898 + seed) * 43758.5453), 1) < 0.3;
}

}  // namespace

BuildingLamps::BuildingLamps(Node& building, const Bounds& size)
    : lamp_(building.AddChild("Flood light").Add<Light>(LightKind::Point)),
      windows_(*building.FindBelow<MeshRenderer>()) {
    const float width = std::max(size.Size().x, size.Size().z);
    // Above the front, which looks along -z: it lights the walls, the roof and the yard.
    lamp_.GetNode().SetLocalPosition({0, 0.7f * size.Max.y + 3, size.Min.z - 1.5f});
    lamp_.Tint = Warm;
    lamp_.Range = 14 + 1.2f * width;
    lamp_.SetEnabled(false);
}

void BuildingLamps::Shine(float darkness, double health, double now) {
    float share = Nightfall::Lamplight(darkness);
    if (share > 0 && health < Broken && IsOut(now, lamp_.Range)) {
        share = 0;
    }
    const double greeting = 1 - (now - finishedAt_) / GreetSeconds;
    const bool greets = greeting > 0 && greeting <= 1;
    if (share == share_ && !greets && !greets_) {
        return;
    }
    greets_ = greets;
    share_ = share;
    lamp_.Tint = greets ? Ready : Warm;
    lamp_.Intensity = Brightness * lamp_.Range * (greets ? static_cast<float>(greeting) : share * share);
    lamp_.SetEnabled(greets || share > 0);
    windows_.SetGlow(Mix({0, 0, 0}, WindowGlow, share));
}

}  // namespace Ordovan::Presentation
