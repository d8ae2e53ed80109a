#pragma once

#include <cstdint>

#include "Engine/Math.h"
#include "Engine/Render/Resources/Texture.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Engine {

enum class LightKind : std::uint8_t {
    /// Shines along its node's forward everywhere, with shadows. The first one that runs lights the scene.
    Sun,
    /// Shines to all sides, as far as its range.
    Point,
    /// Along its node's forward, as far as its range.
    Spot
};

struct LightSettings {
    Color Tint{};
    float Intensity = 1;
    float Range = 10;
    /// Full cone angles of a spot, in degrees: bright within the inner one, nothing beyond the outer one.
    float InnerAngle = 35;
    float OuterAngle = 55;

    // Only the sun has these.
    /// How much of its light a shadow takes away.
    float ShadowStrength = 0.82f;
    /// Dims the light where it is dark (red): the shadows of clouds, repeated every CookieSize units.
    Handle<Texture> Cookie{};
    Vector2 CookieSize{420};
    Vector2 CookieOffset{0};
};

/// Lights the scene. Lamps are cheap: the nearest few hundred are drawn, without shadows.
///
///     auto& flood = node.Add<Light>(LightKind::Point);
///     flood.Range = 24;
///     flood.Intensity = 8;
class Light : public Component, public LightSettings {
public:
    Light(Node& node, LightKind kind) : Component(node), Kind(kind) {}

    const LightKind Kind;

    void Enabled() override;
    void Disabled() override;
    void CloneTo(Node& copy, const CloneMap& nodes) const override;
};

}  // namespace Ordovan::Engine
