#pragma once

// Vectors, colours and boxes of the engine. The world is left-handed: x right, y up, z forward. Front faces are
// clockwise, a model looks along its -z, and angles are degrees, applied about z, then x, then y.

#include <cmath>

#define GLM_FORCE_LEFT_HANDED
#include <glm/glm.hpp>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/quaternion.hpp>

namespace Ordovan::Engine {

using Vector2 = glm::vec2;
using Vector3 = glm::vec3;
using Vector4 = glm::vec4;
using Matrix4 = glm::mat4;
using Quaternion = glm::quat;

/// Turns by `degrees` about z, then x, then y: Rotation({0, 90, 0}) turns +z toward +x.
inline Quaternion Rotation(const Vector3& degrees) {
    const Vector3 radians = glm::radians(degrees);
    return glm::angleAxis(radians.y, Vector3(0, 1, 0)) * glm::angleAxis(radians.x, Vector3(1, 0, 0)) *
           glm::angleAxis(radians.z, Vector3(0, 0, 1));
}

/// As people pick them (sRGB), 0 to 1; above 1 glows.
struct Color {
    float R = 1;
    float G = 1;
    float B = 1;
    float A = 1;

    /// 0xRRGGBB.
    static constexpr Color Hex(unsigned rgb, float alpha = 1) {
        return {static_cast<float>((rgb >> 16) & 255) / 255, static_cast<float>((rgb >> 8) & 255) / 255,
                static_cast<float>(rgb & 255) / 255, alpha};
    }
    constexpr Color WithAlpha(float alpha) const { return {R, G, B, alpha}; }
    bool operator==(const Color&) const = default;
};

inline Color Mix(const Color& a, const Color& b, float t) {
    return {glm::mix(a.R, b.R, t), glm::mix(a.G, b.G, t), glm::mix(a.B, b.B, t), glm::mix(a.A, b.A, t)};
}

/// An axis-aligned box; the default one is empty and takes the shape of the first point it grows by.
struct Bounds {
    Vector3 Min{INFINITY};
    Vector3 Max{-INFINITY};

    bool IsEmpty() const { return Min.x > Max.x; }
    Vector3 Center() const { return (Min + Max) * 0.5f; }
    Vector3 Size() const { return IsEmpty() ? Vector3(0) : Max - Min; }
    void Grow(const Vector3& point) {
        Min = glm::min(Min, point);
        Max = glm::max(Max, point);
    }
    void Grow(const Bounds& other) {
        Min = glm::min(Min, other.Min);
        Max = glm::max(Max, other.Max);
    }
};

/// A rectangle in pixels or units; what is up depends on who uses it.
struct Rectangle {
    float X = 0;
    float Y = 0;
    float Width = 0;
    float Height = 0;

    bool Contains(const Vector2& point) const {
        return point.x >= X && point.y >= Y && point.x < X + Width && point.y < Y + Height;
    }
    bool operator==(const Rectangle&) const = default;
};

}  // namespace Ordovan::Engine
