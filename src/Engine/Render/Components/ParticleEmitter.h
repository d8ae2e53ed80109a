#pragma once

#include <cstdint>
#include <vector>

#include "Engine/Render/Components/LooseDrawable.h"
#include "Engine/Render/Resources/Gradient.h"

namespace Ordovan::Engine {

enum class EmitterShape : std::uint8_t {
    Point,
    /// Within ShapeSize; flies along the node's forward.
    Box,
    /// Within ShapeRadius; flies outward.
    Sphere,
    /// From a disc of ShapeRadius, opening by ShapeAngle degrees around the node's forward.
    Cone,
    /// From the rim of ShapeRadius in the node's x and y; flies outward.
    Circle
};

/// What an emitter sends out, and what becomes of it.
struct ParticleSettings {
    /// Seconds of one round of emission; a looping emitter starts again.
    float Duration = 5;
    bool Looping = true;
    bool PlayOnStart = false;
    /// Particles a second.
    float Rate = 10;
    int MaxCount = 1000;
    /// Particles stay behind when the node moves.
    bool InWorldSpace = false;

    EmitterShape Shape = EmitterShape::Cone;
    Vector3 ShapeSize{1};
    float ShapeRadius = 1;
    float ShapeAngle = 25;

    /// Each particle draws its own from these.
    Between<float> Lifetime{5};
    Between<float> Speed{5};
    Between<float> Size{1};
    /// Degrees about the view.
    Between<float> Spin{0};
    /// Degrees a second that it turns on, half of them one way and half the other.
    float Roll = 0;
    Between<Color> Tint{Color{}};

    /// Share of the earth's gravity.
    float Gravity = 0;
    /// Share of its speed that air takes within a second, about: 3 stops what bursts out of an explosion.
    float Drag = 0;
    /// Added to each particle's own speed; in world directions when VelocityInWorld is set.
    Between<Vector3> Velocity{Vector3(0)};
    bool VelocityInWorld = true;
    /// How far eddies push, and how small they are.
    float NoiseStrength = 0;
    float NoiseFrequency = 0.5f;
    /// Multiplied over the tint along each life.
    Gradient OverLife{};
    /// Size at the end of the life, as a share of that at birth.
    float EndSize = 1;
    /// It is drawn as long as it flies in so many seconds: sparks, tracers, rain. 0 keeps it round.
    float Streak = 0;
    /// The surface's picture has so many pictures in each row and column, and each particle shows one of them.
    int Sheet = 1;

    /// Only where the surface is smoke: how hot it is at first, with 1 for white, and the share of its life after which
    /// it has cooled down.
    Between<float> Heat{0};
    float Cooling = 1;

    Handle<Material> Surface = Material::Default(MaterialRole::Particle);
    /// Drawn as if it were this much nearer to the camera.
    float SortingBias = 0;
};

/// Smoke, dust, sparks, rain. An emitter that isn't playing and has no particles left costs nothing.
///
///     auto& smoke = node.Add<ParticleEmitter>(ParticleSettings{.Rate = 20, .Lifetime = {1, 2}});
///     smoke.Play();
class ParticleEmitter : public LooseDrawable, public ParticleSettings {
public:
    explicit ParticleEmitter(Node& node, ParticleSettings settings = {});

    /// Emits from now on; goes on where it was when it already plays.
    void Play();
    /// Emits no more; what flies lives out its life.
    void Stop();
    /// So many at once, playing or not.
    void Emit(int count);

    bool IsEmitting() const { return emitting_; }
    /// Emitting, or with particles in flight.
    bool IsPlaying() const { return emitting_ || !particles_.empty(); }
    int LiveCount() const { return static_cast<int>(particles_.size()); }

    /// How much of its smoke there is around a place: 0 is clear air, and from 1 on one is in the thick of it.
    float ThicknessAt(const Vector3& place) const;

    Bounds WorldBounds() const override;
    bool Advance(float seconds) override;
    void AppendTriangles(RenderFrame& frame) const override;
    const Material* Paint() const override { return Surface.Get(); }
    float Nearer() const override { return SortingBias; }
    void Enabled() override;
    void Disabled() override;
    void CloneTo(Node& copy, const CloneMap& nodes) const override;

private:
    struct Particle {
        Vector3 Position;
        Vector3 Velocity;
        Color Tint;
        float Size;
        /// Cosine and sine of how it is turned.
        Vector2 Turn;
        float Age;
        float Lifetime;
        float Heat;
        /// Place of its picture on the sheet.
        std::uint8_t Picture;
    };

    Particle Launch() const;
    /// In the world, as wide as it has grown.
    float HalfSizeOf(const Particle& particle, float scale) const;
    void Move(float seconds);

    std::vector<Particle> particles_;
    float played_ = 0;
    float owed_ = 0;
    bool emitting_ = false;
};

}  // namespace Ordovan::Engine
