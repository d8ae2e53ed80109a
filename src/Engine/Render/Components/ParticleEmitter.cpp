/*
 * Launches, moves and draws particles that live in one vector of the emitter. Advance first ages
 * and moves what flies, dropping what has outlived its lifetime, then launches what the rate has
 * earned; Emit launches at once. Launch rolls every random value of a particle at its birth, so
 * later steps need only its fields and the shared settings. Position and velocity are world values
 * when InWorldSpace is set and the node's own otherwise, so launching, gravity, bounds and drawing
 * each tell the two apart.
 */
#include "Engine/Render/Components/ParticleEmitter.h"

#include <array>

#include "Base/RandomStream.h"
#include "Engine/Geometry.h"
#include "Engine/Render/Components/Billboard.h"
#include "Engine/Render/RenderWorld.h"

namespace Ordovan::Engine {

namespace {

constexpr float EarthGravity = 9.81f;

/// Smoke thins out toward the eye, which would see nothing else: it is gone within the first, and whole from the second
/// on. In half sizes of a billow.
constexpr float GoneWithin = 0.8f;
constexpr float WholeFrom = 2.6f;

float Chance() {
    static RandomStream stream(0x9E3779B9);
    return static_cast<float>(stream.Fraction());
}

float Any(const Between<float>& range) {
    return glm::mix(range.Min, range.Max, Chance());
}

// Drawn in three statements because the order in which arguments are evaluated is not fixed, and
// x, y and z could otherwise swap their numbers.
Vector3 Any(const Between<Vector3>& range) {
    const float x = Chance();
    const float y = Chance();
    const float z = Chance();
    return glm::mix(range.Min, range.Max, Vector3(x, y, z));
}

Vector3 AnyDirection() {
    const float z = Chance() * 2 - 1;
    const float angle = Chance() * FullTurn;
    const float flat = std::sqrt(1 - z * z);
    return {flat * std::cos(angle), flat * std::sin(angle), z};
}

/// Slow eddies without a direction of their own.
Vector3 Eddy(const Vector3& p) {
    // No component depends on its own coordinate, so the flow has no divergence: it swirls
    // particles about without herding them together or thinning them out.
    return {std::sin(p.y * 1.7f + p.z) * std::cos(p.z * 1.3f), std::sin(p.z * 1.9f + p.x) * std::cos(p.x * 1.1f),
            std::sin(p.x * 1.5f + p.y) * std::cos(p.y * 1.2f)};
}

/// Where a particle starts and which way it flies, both as the node sees it.
struct Origin {
    Vector3 Position{0};
    Vector3 Direction{0, 0, 1};
};

Origin AnyOrigin(const ParticleSettings& settings) {
    const float angle = Chance() * FullTurn;
    const Vector3 rim(std::cos(angle), std::sin(angle), 0);
    switch (settings.Shape) {
        case EmitterShape::Point:
            return {};
        case EmitterShape::Box:
            return {Any(Between<Vector3>(settings.ShapeSize * -0.5f, settings.ShapeSize * 0.5f))};
        case EmitterShape::Sphere: {
            const Vector3 direction = AnyDirection();
            // The cube root spreads them evenly through the volume: a draw of 0.125 lands at half
            // the radius, within which lies an eighth of the sphere.
            return {direction * settings.ShapeRadius * std::cbrt(Chance()), direction};
        }
        case EmitterShape::Cone: {
            // The square root spreads them evenly over the disc. The same share tilts the flight,
            // so the middle goes straight ahead and the rim opens by the full angle; the cap at 89
            // degrees keeps the tangent finite.
            const float share = std::sqrt(Chance());
            const float lean = std::tan(glm::radians(std::min(settings.ShapeAngle, 89.0f))) * share;
            return {rim * settings.ShapeRadius * share, glm::normalize(rim * lean + Vector3(0, 0, 1))};
        }
        case EmitterShape::Circle:
            return {rim * settings.ShapeRadius, rim};
    }
    return {};
}

/// One colour multiplied over the other, as vertices hold it.
std::uint32_t Tinted(const Color& tint, const Color& over) {
    const auto byte = [](float value) {
        return static_cast<std::uint32_t>(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f);
    };
    return byte(tint.R * over.R) | byte(tint.G * over.G) << 8 | byte(tint.B * over.B) << 16 |
           byte(tint.A * over.A) << 24;
}

}  // namespace

ParticleEmitter::ParticleEmitter(Node& node, ParticleSettings settings)
    : LooseDrawable(node), ParticleSettings(std::move(settings)) {
    Shadows = ShadowCasting::Off;
}

// Does nothing unless it is running, and a refused call is not remembered. While it emits, played_
// keeps counting, so a second call does not prolong the round.
void ParticleEmitter::Play() {
    if (!IsRunning() || emitting_) {
        return;
    }
    emitting_ = true;
    played_ = 0;
    List();
}

void ParticleEmitter::Stop() {
    emitting_ = false;
}

void ParticleEmitter::Emit(int count) {
    if (!IsRunning()) {
        return;
    }
    for (int i = 0; i < count && LiveCount() < MaxCount; ++i) {
        particles_.push_back(Launch());
    }
    List();
}

ParticleEmitter::Particle ParticleEmitter::Launch() const {
    const Origin origin = AnyOrigin(*this);
    const Matrix4& world = GetNode().WorldMatrix();
    const glm::mat3 turn = glm::mat3_cast(GetNode().Rotation());
    Particle particle{.Position = origin.Position,
                      .Velocity = origin.Direction * Any(Speed),
                      .Tint = Mix(Tint.Min, Tint.Max, Chance()),
                      .Size = Any(Size),
                      .Turn = Vector2(0),
                      .Age = 0,
                      .Lifetime = std::max(Any(Lifetime), 0.001f),
                      .Heat = Any(Heat),
                      .Picture = 0};
    const float spin = glm::radians(Any(Spin));
    particle.Turn = {std::cos(spin), std::sin(spin)};
    if (Sheet > 1) {
        // The factor keeps the number below Sheet * Sheet even for a draw of 1: on a sheet of 4
        // the highest is 15.
        particle.Picture = static_cast<std::uint8_t>(Chance() * 0.999f * static_cast<float>(Sheet * Sheet));
    }
    const Vector3 drift = Any(Velocity);
    if (InWorldSpace) {
        const float scale = glm::length(Vector3(world[0]));
        particle.Position = world * Vector4(origin.Position, 1);
        particle.Velocity = turn * particle.Velocity * scale + (VelocityInWorld ? drift : turn * drift);
        particle.Size *= scale;
    } else {
        // A vector on the left of a rotation is multiplied by its transpose, which is its inverse:
        // this takes a world drift into the node's directions, since drawing turns it back.
        particle.Velocity += VelocityInWorld ? drift * turn : drift;
    }
    return particle;
}

void ParticleEmitter::Move(float seconds) {
    const Vector3 fall(0, -EarthGravity * Gravity * seconds, 0);
    const Vector3 localFall = InWorldSpace || Gravity == 0 ? fall : glm::inverse(GetNode().Rotation()) * fall;
    // The exponential makes the loss independent of the frame rate: two half steps keep as much as
    // one whole. With Drag 3, about 5% of the speed is left after a second.
    const float kept = std::exp(-Drag * seconds);
    const float roll = glm::radians(Roll) * seconds;
    const Vector2 rolled(std::cos(roll), std::sin(roll));
    std::size_t left = 0;
    for (Particle& particle : particles_) {
        particle.Age += seconds;
        // Skipping it leaves `left` where it is, so a later survivor takes its slot. What remains
        // has a life below 1, on which the table lookup in AppendTriangles relies.
        if (particle.Age >= particle.Lifetime) {
            continue;
        }
        particle.Velocity = particle.Velocity * kept + localFall;
        particle.Position += particle.Velocity * seconds;
        if (Roll != 0) {
            const float side = particle.Picture % 2 == 0 ? rolled.y : -rolled.y;
            particle.Turn = particle.Turn * rolled.x + Vector2(-particle.Turn.y, particle.Turn.x) * side;
        }
        if (NoiseStrength > 0) {
            particle.Position += Eddy(particle.Position * NoiseFrequency + particle.Age) * NoiseStrength * seconds;
        }
        // Those behind a gap close it.
        Particle& place = particles_[left++];
        if (&place != &particle) {
            place = particle;
        }
    }
    particles_.resize(left);
}

bool ParticleEmitter::Advance(float seconds) {
    Move(seconds);
    if (emitting_) {
        played_ += seconds;
        owed_ += Rate * seconds;
        // A quarter of a second at Rate 10 owes 2.5: two are launched and the half is carried
        // over. The bound comes before the cast, which a huge sum would overflow; whole particles
        // that find no room are forfeited.
        const int due = static_cast<int>(std::min(owed_, static_cast<float>(MaxCount)));
        owed_ -= std::floor(owed_);
        for (int i = 0; i < due && LiveCount() < MaxCount; ++i) {
            particles_.push_back(Launch());
        }
        emitting_ = Looping || played_ < Duration;
    }
    return IsPlaying();
}

float ParticleEmitter::HalfSizeOf(const Particle& particle, float scale) const {
    const float life = particle.Age / particle.Lifetime;
    // Changes fast at first and then slows down: at half its life it has gone three quarters of
    // the way to EndSize.
    return particle.Size * scale * glm::mix(1.0f, EndSize, life * (2 - life)) * 0.5f;
}

float ParticleEmitter::ThicknessAt(const Vector3& place) const {
    float sum = 0;
    for (const Particle& particle : particles_) {
        const float reach = WholeFrom * HalfSizeOf(particle, 1);
        // Falls evenly from 1 at the centre to 0 at the reach, so a billow at half that distance
        // adds half its alpha.
        const float near = 1 - glm::distance(particle.Position, place) / reach;
        if (near > 0) {
            sum += near * particle.Tint.A * OverLife.At(particle.Age / particle.Lifetime).A;
        }
    }
    return sum;
}

Bounds ParticleEmitter::WorldBounds() const {
    Bounds bounds;
    float widest = 0;
    for (const Particle& particle : particles_) {
        bounds.Grow(particle.Position);
        widest = std::max(widest, particle.Size * std::max(1.0f, EndSize));
    }
    if (bounds.IsEmpty()) {
        bounds.Grow(GetNode().Position());
        return bounds;
    }
    // A square turned about its middle reaches out by half its diagonal, 0.707 of its side. Local
    // bounds are padded before they are transformed, so the node's scale widens the padding too.
    bounds.Min -= widest * 0.71f;
    bounds.Max += widest * 0.71f;
    return InWorldSpace ? bounds : bounds.Transformed(GetNode().WorldMatrix());
}

void ParticleEmitter::AppendTriangles(RenderFrame& frame) const {
    // A battle has thousands of particles: nothing here is reckoned more often than it must be.
    constexpr int Steps = 32;
    std::array<Color, Steps + 1> over;
    for (int step = 0; step <= Steps; ++step) {
        over[static_cast<std::size_t>(step)] = OverLife.At(static_cast<float>(step) / Steps);
    }
    const Matrix4& node = GetNode().WorldMatrix();
    const float scale = InWorldSpace ? 1 : glm::length(Vector3(node[0]));
    const glm::mat3 view(frame.View.View);
    const Vector3 right(view[0][0], view[1][0], view[2][0]);
    const Vector3 up(view[0][1], view[1][1], view[2][1]);
    const bool isSmoke = Surface.Get() && Surface->Role == MaterialRole::Smoke;
    const float cell = 1 / static_cast<float>(Sheet);
    auto first = static_cast<std::uint32_t>(frame.LooseVertices.size());
    std::size_t firstIndex = frame.LooseIndices.size();
    // Makes room for all at once; both positions move on only past what is written, and the tail
    // that skipped particles leave is cut off at the end.
    frame.LooseVertices.resize(first + particles_.size() * 4);
    frame.LooseIndices.resize(firstIndex + particles_.size() * 6);
    for (const Particle& particle : particles_) {
        const float life = particle.Age / particle.Lifetime;
        const float half = HalfSizeOf(particle, scale);
        const Vector3 center = InWorldSpace ? particle.Position : Vector3(node * Vector4(particle.Position, 1));
        Color tint = particle.Tint;
        if (isSmoke) {
            // Counted in half sizes: 1.7 of them away leaves half the alpha.
            const float away = glm::distance(center, frame.View.Position) / half;
            tint.A *= std::clamp((away - GoneWithin) / (WholeFrom - GoneWithin), 0.0f, 1.0f);
        }
        const std::uint32_t color = Tinted(tint, over[static_cast<std::size_t>(life * Steps + 0.5f)]);
        if (color >> 24 == 0) {
            continue;
        }
        // Its unit axes, and how long it is along the first.
        Vector3 x = right * particle.Turn.x + up * particle.Turn.y;
        Vector3 y = up * particle.Turn.x - right * particle.Turn.y;
        float length = half;
        if (Streak > 0) {
            const Vector3 way = InWorldSpace ? particle.Velocity : glm::mat3(node) * particle.Velocity;
            const float speed = glm::length(way);
            x = way / std::max(speed, 1e-4f);
            y = glm::cross(x, frame.View.Position - center);
            y /= std::max(glm::length(y), 1e-4f);
            // Half at each end: at 20 units a second, a Streak of 0.05 makes it one unit longer in
            // all.
            length += speed * Streak * 0.5f;
        }
        // Remainder and whole quotient give column and row: picture 6 on a sheet of 4 starts at
        // (0.5, 0.25).
        Vector2 picture = Vector2(particle.Picture % Sheet, particle.Picture / Sheet) * cell;
        if (isSmoke) {
            // With Cooling 0.5, a quarter of the life leaves three quarters of the heat, and half
            // of it none.
            const float cold = std::min(life / Cooling, 1.0f);
            picture += StateOfSmoke(particle.Heat * (1 - cold * cold), life * life);
        }
        WriteBillboard(&frame.LooseVertices[first], &frame.LooseIndices[firstIndex], first,
                       {center, x, y, length, half, picture, cell, color});
        first += 4;
        firstIndex += 6;
    }
    frame.LooseVertices.resize(first);
    frame.LooseIndices.resize(firstIndex);
}

void ParticleEmitter::Enabled() {
    if (PlayOnStart) {
        Play();
    }
}

void ParticleEmitter::Disabled() {
    emitting_ = false;
    particles_.clear();
    LooseDrawable::Disabled();
}

void ParticleEmitter::CloneTo(Node& copy, const CloneMap&) const {
    // The emitter is passed on as its ParticleSettings, so the copy starts without particles and
    // without progress.
    copy.Add<ParticleEmitter>(*this);
}

}  // namespace Ordovan::Engine
