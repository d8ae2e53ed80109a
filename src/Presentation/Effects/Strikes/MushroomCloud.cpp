#include "Presentation/Effects/Strikes/MushroomCloud.h"

#include "Engine/Geometry.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/BillowPainter.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr float Seconds = 17;
/// From then on it wears away.
constexpr float WholeSeconds = 8;
constexpr float Height = 62;
constexpr std::size_t MostClouds = 8;
/// It leans away from the eye by this share of its height: straight from above, the cap would hide its stem.
constexpr float Lean = 0.42f;

constexpr Color Ash = Color::Hex(0xC4B4A2);
constexpr Color Soot = Color::Hex(0x85766A);

/// How far something has come that slows down on its way, with a third of it left after 1 / `pace` seconds.
float Eased(float seconds, float pace) {
    return 1 - std::exp(-pace * seconds);
}

/// One ball of smoke, as it is at a moment.
struct Ball {
    Vector3 Place{0};
    float Size = 1;
    Color Tint{};
    float Heat = 0;
    /// Which way the cloud faces there.
    Vector3 Facing{0, 1, 0};
};

/// All balls of one cloud at one moment. Each has a number, from which it takes what makes it different.
class Shape {
public:
    explicit Shape(float age)
        : age_(age),
          rise_(Eased(age, 0.5f)),
          height_(9 + (Height - 9) * rise_),
          ring_(3 + 10 * rise_ + 0.45f * age),
          tube_(5.5f + 5 * rise_),
          heat_(1.5f * std::exp(-0.36f * age)) {}

    /// Balls roll around the ring that the cap is: up in its middle, and down at its rim.
    Ball Cap(int number) const {
        const float depth = 0.6f + 0.4f * Share(number, 1);
        const float turn = FullTurn * Share(number, 2) - 5 * Eased(age_, 0.25f);
        const float outward = std::cos(turn);
        const float upward = std::sin(turn);
        // The sky reaches its top; its belly and its middle keep the glow.
        const float open = std::clamp(0.45f + 0.4f * upward + 0.25f * outward, 0.0f, 1.0f);
        return {.Place = Out(Angle(number), ring_ + tube_ * depth * outward, height_ + 0.75f * tube_ * depth * upward),
                .Size = tube_ * (0.9f + 1.1f * Share(number, 3)) * Eased(age_ + 0.1f, 5),
                .Tint = Mix(Soot, Ash, open * open),
                .Heat = heat_ * (1.1f - 0.75f * open),
                .Facing = Out(Angle(number), outward, upward)};
    }

    /// What fills the cap's middle: the hottest place of it.
    Ball Crown(int number) const {
        const float out = std::sqrt(Share(number, 1));
        return {.Place = Out(Angle(number), ring_ * out, height_ + tube_ * (0.35f + 0.2f * out)),
                .Size = tube_ * (1.2f + 0.8f * Share(number, 2)) * Eased(age_ + 0.1f, 5),
                .Tint = Mix(Soot, Ash, 0.5f * out),
                .Heat = heat_ * (1.15f - 0.5f * out)};
    }

    /// They climb from the ground into the cap, one after the other.
    Ball Stem(int number) const {
        // Evenly, so that it never tears.
        const float climbed = std::fmod(0.7548777f * static_cast<float>(number) + 0.16f * age_, 1.0f);
        const float foot = 1 - climbed;
        const float width = 2.5f + 12 * foot * foot * foot * foot + 2.5f * climbed * climbed;
        const float shown = Smooth(0, 0.1f, climbed) * Smooth(0, 0.12f, foot) * Smooth(0.2f, 0.9f, age_);
        return {
            .Place = Out(Angle(number) + 0.4f * age_, width * std::sqrt(Share(number, 2)), 2 + (height_ - 2) * climbed),
            .Size = 6 + 5 * foot * foot + 3 * Share(number, 3),
            .Tint = Mix(Soot, Ash, 0.35f + 0.4f * foot).WithAlpha(shown),
            .Heat = heat_ * (0.3f + 0.6f * climbed),
            .Facing = Out(Angle(number) + 0.4f * age_, 1, 0)};
    }

    /// A wall of dust that runs outward until it has lost its force.
    Ball Surge(int number, const Color& earth) const {
        const float front = 8 + 72 * Eased(age_, 0.85f);
        const float back = Share(number, 1);
        const float size = (5 + 12 * Eased(age_, 0.8f)) * (0.7f + 0.6f * Share(number, 2)) * (1 - 0.3f * back);
        return {.Place = Out(Angle(number), front * (1 - 0.45f * back * back), 0.3f * size),
                .Size = size,
                .Tint = Mix(earth, Ash, 0.2f + 0.3f * Share(number, 3))
                            .WithAlpha((0.85f - 0.35f * back) * (1 - Smooth(2, 6.5f, age_))),
                .Heat = std::max(1.1f - 3 * age_, 0.0f)};
    }

private:
    /// Evenly around the middle.
    static float Angle(int number) { return 2.399963f * static_cast<float>(number); }
    /// Any number from 0 to 1, always the same one for the same ball and purpose.
    static float Share(int number, int purpose) {
        const auto mixed = (static_cast<std::uint32_t>(number) * 4 + static_cast<std::uint32_t>(purpose)) * 2654435761u;
        return static_cast<float>((mixed ^ mixed >> 15) * 2246822519u >> 8) / 16777216;
    }
    static Vector3 Out(float angle, float radius, float height) {
        return {radius * std::cos(angle), height, radius * std::sin(angle)};
    }

    float age_;
    float rise_;
    float height_;
    float ring_;
    float tube_;
    float heat_;
};

/// Leans a cloud away from the eye, and lights its balls.
class Painter {
public:
    explicit Painter(RenderFrame& frame)
        : billows_(frame, {.Gone = 32, .Whole = 80}),
          toGround_(frame.Sun.Direction),
          lean_(glm::cross(billows_.Right(), Vector3(0, Lean, 0))) {}

    void Add(const Ball& ball, const Vector3& foot, int number, float worn) {
        // Each ball is lit by itself; this is the shade that they throw on each other.
        const float lit = 0.72f - 0.28f * glm::dot(ball.Facing, toGround_);
        billows_.Add({.Number = number,
                      .Center = foot + ball.Place + lean_ * ball.Place.y,
                      .Size = ball.Size,
                      .Tint = Mix({0, 0, 0}, ball.Tint, lit).WithAlpha(ball.Tint.A),
                      .Heat = ball.Heat,
                      .Worn = worn});
    }

private:
    BillowPainter billows_;
    Vector3 toGround_;
    Vector3 lean_;
};

}  // namespace

void MushroomCloud::Rise(const Vector3& at, const Color& earth) {
    if (IsRunning()) {
        if (clouds_.size() == MostClouds) {
            clouds_.erase(clouds_.begin());
        }
        clouds_.push_back({at, earth});
        List();
    }
}

bool MushroomCloud::Advance(float seconds) {
    for (Cloud& cloud : clouds_) {
        cloud.Age += seconds;
        // The wind takes it along.
        cloud.Foot += Vector3(0.9f, 0, 0.35f) * (seconds * Smooth(2, 9, cloud.Age));
    }
    std::erase_if(clouds_, [](const Cloud& cloud) { return cloud.Age >= Seconds; });
    return !clouds_.empty();
}

Bounds MushroomCloud::WorldBounds() const {
    Bounds bounds;
    for (const Cloud& cloud : clouds_) {
        bounds.Grow(cloud.Foot - Vector3(95, 0, 95));
        bounds.Grow(cloud.Foot + Vector3(95, Height + 25, 95));
    }
    return bounds;
}

void MushroomCloud::AppendTriangles(RenderFrame& frame) const {
    const int step = CurrentTier(GetScene()) == RenderQuality::Low ? 2 : 1;
    Painter painter(frame);
    for (const Cloud& cloud : clouds_) {
        const Shape shape(cloud.Age);
        const float worn = Smooth(WholeSeconds, Seconds, cloud.Age);
        for (int i = 0; i < 130; i += step) {
            painter.Add(shape.Cap(i), cloud.Foot, i, worn);
        }
        for (int i = 0; i < 24; ++i) {
            painter.Add(shape.Crown(i), cloud.Foot, i, worn);
        }
        for (int i = 0; i < 70; i += step) {
            painter.Add(shape.Stem(i), cloud.Foot, i, worn);
        }
        for (int i = 0; i < 150; i += step) {
            painter.Add(shape.Surge(i, cloud.Earth), cloud.Foot, i, 0);
        }
    }
}

}  // namespace Ordovan::Presentation
