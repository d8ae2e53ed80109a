#pragma once

// Vectors, colours and boxes of the engine. The world is left-handed: x right, y up, z forward. Front faces are
// clockwise, a model looks along its -z, and angles are degrees, applied about z, then x, then y.

#include <algorithm>
#include <cmath>
#include <cstdint>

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
    /// 0xAABBGGRR, as vertices hold it.
    std::uint32_t Packed() const {
        const auto byte = [](float value) {
            return static_cast<std::uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
        };
        return byte(R) | byte(G) << 8 | byte(B) << 16 | byte(A) << 24;
    }
    bool operator==(const Color&) const = default;
};

/// The colour as light: what shading and blending reckon with. Above 1 it counts as light already.
inline Vector3 ToLinear(const Color& color) {
    const auto linear = [](float value) {
        if (value >= 1) {
            return value;
        }
        return value <= 0.04045f ? value / 12.92f : std::pow((value + 0.055f) / 1.055f, 2.4f);
    };
    return {linear(color.R), linear(color.G), linear(color.B)};
}

/// Moves a point, turns it and scales it.
inline Matrix4 Pose(const Vector3& position, const Quaternion& rotation = Quaternion(1, 0, 0, 0),
                    const Vector3& scale = Vector3(1)) {
    Matrix4 pose = glm::mat4_cast(rotation);
    pose[0] *= scale.x;
    pose[1] *= scale.y;
    pose[2] *= scale.z;
    pose[3] = Vector4(position, 1);
    return pose;
}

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
    /// The box around this one after a move.
    Bounds Transformed(const Matrix4& pose) const {
        if (IsEmpty()) {
            return {};
        }
        const Vector3 half = Size() * 0.5f;
        const Vector3 center = Vector3(pose * Vector4(Center(), 1));
        const Vector3 reach = glm::abs(Vector3(pose[0])) * half.x + glm::abs(Vector3(pose[1])) * half.y +
                              glm::abs(Vector3(pose[2])) * half.z;
        return {center - reach, center + reach};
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
