/*
 * Builds a page of particle effects, trails and lines in one go, then animates it frame by frame.
 * The constructor makes the shared glow material and the ground first, and then calls one builder
 * for each effect. The builders keep pointers to whatever must change later, and Update drives
 * those from the clock: the flicker of the fire, the timed blasts with their flash, the circling
 * planes and the swaying beam. The fire, smoke, sparks and snow start by themselves and need
 * nothing from Update.
 */
#include "Effects.h"

#include <numbers>

#include "Base/PerlinNoise.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Render/Components/TrailRenderer.h"
#include "Terrain.h"

namespace Ordovan::Gallery {

using namespace Engine;

namespace {

// Turns the forward axis, along which emitters send their particles, to point up.
const Quaternion Upward = Rotation({-90, 0, 0});

/// In softly, and out again.
Gradient Breath(float full) {
    // The colour is clear at birth, full at the given share of the lifetime and clear again at the
    // end. With 0.2 and a life of 5 seconds, a particle is fully there after 1 second. The share
    // has to lie between 0 and 1 to keep the keys in order.
    return {{{0, {1, 1, 1, 0}}, {full, {}}, {1, {1, 1, 1, 0}}}};
}

}  // namespace

Effects::Effects(Scene& scene) : Page(scene, "Effects") {
    // GalleryView takes this as the camera's distance whenever the page opens.
    Distance = 40;
    Surface additive(MaterialRole::Particle);
    additive.SetBlend(BlendMode::Additive);
    additive.Queue = RenderQueue::Transparent + 50;
    // Beyond white, so that it blooms.
    additive.BaseColor = {1.5f, 1.5f, 1.5f};
    // LightFire and PrepareExplosion both dereference this pointer, so it is set before either
    // runs.
    glow_ = &Assets.Keep("Glow", additive);

    Surface earth(MaterialRole::Lit);
    earth.Highlights = false;
    MeshData meadow = Terrain(500, 160);
    for (MeshVertex& vertex : meadow.Vertices) {
        const float worn = PerlinNoise(vertex.Position.x / 13, vertex.Position.z / 13);
        // Stretches the middle of the noise over the whole blend: 0.4 gives plain green, 0.6 an
        // even mix and 0.8 the full sandy tone.
        vertex.Color = Mix(Color::Hex(0x6F8542), Color::Hex(0xB89C6C), (worn - 0.4f) * 2.5f).Packed();
    }
    // The mesh is moved away here, so the vertices must have their colours by now.
    Root.AddChild("Ground").Add<MeshRenderer>(Assets.Keep("Ground", std::move(meadow)), Assets.Keep("Earth", earth));
    LightFire();
    PrepareExplosion();
    LetItSnow();
    SendPlanes();
    DrawLines();
}

// Hangs a new node under the parent, turned upward, and puts the emitter on it. The fire drops the
// returned reference, while the explosion stores it to trigger bursts later.
ParticleEmitter& Effects::Emit(Node& parent, const Vector3& at, const ParticleSettings& settings) {
    Node& node = parent.AddChild("Emitter");
    node.SetLocalPose(at, Upward);
    return node.Add<ParticleEmitter>(settings);
}

void Effects::LightFire() {
    Node& fire = Root.AddChild("Fire");
    fire.SetLocalPosition({-12, 0, 0});
    Surface wood(MaterialRole::Lit);
    wood.BaseColor = Color::Hex(0x4A3526);
    Material& bark = Assets.Keep("Wood", wood);
    for (int log = 0; log < 5; ++log) {
        Node& node = fire.AddChild("Log");
        // Five logs at steps of 72 degrees close the circle, and the tilt of 62 leans them into a
        // pile.
        node.SetLocalPose({0, 0.35f, 0}, Rotation({0, 72.0f * static_cast<float>(log), 62}));
        node.SetLocalScale({0.4f, 1.2f, 0.4f});
        node.Add<MeshRenderer>(Mesh::Cylinder(), bark);
    }
    Emit(fire, {0, 0.4f, 0},
         {.PlayOnStart = true,
          .Rate = 42,
          .Shape = EmitterShape::Cone,
          .ShapeRadius = 0.7f,
          .ShapeAngle = 8,
          .Lifetime = {0.5f, 1.1f},
          .Speed = {1.6f, 3.4f},
          .Size = {0.9f, 1.7f},
          .Spin = {0, 360},
          .OverLife = {{{0, Color::Hex(0xFFD071, 0)},
                        {0.15f, Color::Hex(0xFFB347, 0.5f)},
                        {0.6f, Color::Hex(0xE04A18, 0.3f)},
                        {1, Color::Hex(0x701808, 0)}}},
          .EndSize = 0.5f,
          .Surface = *glow_});
    // Smoke starts 2 units above the flames. It lives in world space, so particles already
    // released don't follow the node, and it swells towards its end size where the flames shrink.
    Emit(fire, {0, 2.4f, 0},
         {.PlayOnStart = true,
          .Rate = 9,
          .InWorldSpace = true,
          .ShapeRadius = 0.5f,
          .ShapeAngle = 6,
          .Lifetime = {4, 6},
          .Speed = {1.8f, 2.6f},
          .Size = {1.4f, 2.4f},
          .Spin = {0, 360},
          .Tint = {Color::Hex(0x4B4640, 0.42f), Color::Hex(0x6B655C, 0.34f)},
          .Velocity = {{0.5f, 0, 0.1f}, {1.1f, 0.3f, 0.5f}},
          .NoiseStrength = 0.7f,
          .OverLife = Breath(0.2f),
          .EndSize = 3.2f});
    Emit(fire, {0, 0.8f, 0},
         {.PlayOnStart = true,
          .Rate = 12,
          .InWorldSpace = true,
          .ShapeRadius = 0.6f,
          .Lifetime = {1, 2.4f},
          .Speed = {2, 4},
          .Size = {0.06f, 0.13f},
          .Tint = Color::Hex(0xFFB04D),
          .NoiseStrength = 2.5f,
          .NoiseFrequency = 0.9f,
          .OverLife = Breath(0.1f),
          .Surface = *glow_});
    Node& lamp = fire.AddChild("Light");
    lamp.SetLocalPosition({0, 2.2f, 0});
    // No intensity is given here, because Update writes it on each call.
    fireLight_ = &lamp.Add<Light>(LightKind::Point);
    fireLight_->Tint = Color::Hex(0xFF9A4A);
    fireLight_->Range = 20;
}

void Effects::PrepareExplosion() {
    Node& center = Root.AddChild("Explosion");
    center.SetLocalPosition({2, 0.3f, 3});
    // Fills both lists together, so that an emitter and its particle count share an index; Update
    // relies on that. These emitters don't play on start and wait for their bursts.
    const auto add = [&](int count, const ParticleSettings& settings) {
        explosion_.push_back(&Emit(center, {0, 0, 0}, settings));
        shares_.push_back(count);
    };
    add(26,
        {.Shape = EmitterShape::Sphere,
         .ShapeRadius = 0.6f,
         .Lifetime = {0.25f, 0.6f},
         .Speed = {2, 8},
         .Size = {1.5f, 3.2f},
         .Spin = {0, 360},
         .OverLife = {{{0, Color::Hex(0xFFF0C0)}, {0.4f, Color::Hex(0xFF8A2A, 0.7f)}, {1, Color::Hex(0x801804, 0)}}},
         .EndSize = 1.6f,
         .Surface = *glow_});
    // Slightly negative gravity lets the smoke drift up, while the sparks below get 1.3 and fall
    // in an arc.
    add(30, {.Shape = EmitterShape::Sphere,
             .ShapeRadius = 1,
             .Lifetime = {1.4f, 3.2f},
             .Speed = {1, 4},
             .Size = {1.6f, 3},
             .Spin = {0, 360},
             .Tint = {Color::Hex(0x3A3631, 0.6f), Color::Hex(0x7A6B55, 0.5f)},
             .Gravity = -0.06f,
             .OverLife = Breath(0.12f),
             .EndSize = 2.2f});
    add(36, {.Shape = EmitterShape::Cone,
             .ShapeRadius = 0.4f,
             .ShapeAngle = 50,
             .Lifetime = {0.7f, 1.6f},
             .Speed = {7, 17},
             .Size = {0.09f, 0.2f},
             .Tint = Color::Hex(0xFFC060),
             .Gravity = 1.3f,
             .Surface = *glow_});
    Node& lamp = center.AddChild("Flash");
    lamp.SetLocalPosition({0, 2.5f, 0});
    flash_ = &lamp.Add<Light>(LightKind::Point);
    flash_->Tint = Color::Hex(0xFFB066);
    flash_->Range = 28;
}

void Effects::LetItSnow() {
    Node& cloud = Root.AddChild("Snow");
    // The opposite turn to Upward, so the flakes leave downward from a height of 15. At 2.2 to 3.4
    // units a second for 4 to 5 seconds they cover roughly 9 to 17 units.
    cloud.SetLocalPose({16, 15, 0}, Rotation({90, 0, 0}));
    cloud.Add<ParticleEmitter>(ParticleSettings{.PlayOnStart = true,
                                                .Rate = 90,
                                                .Shape = EmitterShape::Box,
                                                .ShapeSize = {13, 13, 1},
                                                .Lifetime = {4, 5},
                                                .Speed = {2.2f, 3.4f},
                                                .Size = {0.14f, 0.3f},
                                                .Tint = Color::Hex(0xF4F9FF, 0.9f),
                                                .NoiseStrength = 1.6f,
                                                .OverLife = Breath(0.15f)});
}

void Effects::SendPlanes() {
    Surface paint(MaterialRole::Lit);
    paint.BaseColor = Color::Hex(0xC9CED4);
    paint.Smoothness = 0.6f;
    MeshData plane;
    plane.Append(MeshData::Cylinder(8, 0.35f), Pose({0, 0, 0}, Rotation({-90, 0, 0}), {0.8f, 1.7f, 0.8f}));
    plane.Append(MeshData::BeveledCube({4.6f, 0.1f, 1.1f}, 0.04f), Pose({0, 0, 0.3f}));
    plane.Append(MeshData::BeveledCube({0.1f, 0.9f, 0.7f}, 0.04f), Pose({0, 0.5f, 1.5f}));
    // Runs after the last Append, so that body, wings and fin are all faceted.
    plane.Facet();
    Mesh& shape = Assets.Keep("Plane", std::move(plane));
    Material& metal = Assets.Keep("Paint", paint);
    for (int i = 0; i < 3; ++i) {
        Node& node = Root.AddChild("Plane");
        node.Add<MeshRenderer>(shape, metal);
        // Half of the wing's span of 4.6 on either side, which puts the trails at the wing tips.
        for (const float side : {-2.3f, 2.3f}) {
            Node& tip = node.AddChild("Tip");
            tip.SetLocalPosition({side, 0, 0.5f});
            tip.Add<TrailRenderer>(TrailSettings{
                .Time = 1.6f, .Width = 0.22f, .EndWidth = 2.5f, .Tint = {{{0, {1, 1, 1, 0.7f}}, {1, {1, 1, 1, 0}}}}});
        }
        planes_.push_back(&node);
    }
}

void Effects::DrawLines() {
    Node& lines = Root.AddChild("Lines");
    Surface bright(MaterialRole::Sprite);
    bright.SetBlend(BlendMode::Additive);
    beam_ = &lines.Add<LineRenderer>(LineSettings{.Points = {{0, 0, 0}, {0, 0, 1}},
                                                  .StartWidth = 0.3f,
                                                  .EndWidth = 0.12f,
                                                  .RoundEnds = true,
                                                  .Tint = Color::Hex(0x66E8FF),
                                                  .Surface = Assets.Keep("Beam", bright)});
    beam_->Surface->BaseColor = {1.5f, 3, 3.5f};
    LineSettings ring{.Closed = true, .StartWidth = 0.3f, .EndWidth = 0.3f, .Tint = Color::Hex(0xFFD15C, 0.8f)};
    for (int corner = 0; corner < 36; ++corner) {
        // Each corner is 10 degrees further, so corner 9 stands at 90. The last one, at 350, is
        // joined to the first by Closed. The ring's centre shares x 2 and z 3 with the explosion.
        const float angle = static_cast<float>(corner) / 18 * std::numbers::pi_v<float>;
        ring.Points.push_back({2 + std::cos(angle) * 6, 0.1f, 3 + std::sin(angle) * 6});
    }
    ring.Facing = RibbonFacing::Node;
    // The ring has its own node, since its facing comes from the node and the turn must not reach
    // the beam on the parent.
    Node& flat = lines.AddChild("Ring");
    flat.SetLocalRotation(Upward);
    flat.Add<LineRenderer>(ring);
}

void Effects::Update(double now, float night) {
    const auto time = static_cast<float>(now);
    // The two waves swing the base of 10 between 6.5 and 13.5 at most. Their rates of 13 and 31
    // share no factor, so the flicker repeats only after about 6.3 seconds. By day a quarter of it
    // remains.
    fireLight_->Intensity = (10 + 2 * std::sin(time * 13) + 1.5f * std::sin(time * 31)) * (0.25f + 0.75f * night);
    if (now >= nextExplosion_) {
        // Counted from now and not from the planned moment, so a page that was hidden for a minute
        // fires one blast on its return instead of catching up.
        nextExplosion_ = now + 3.5;
        exploded_ = now;
        for (std::size_t i = 0; i < explosion_.size(); ++i) {
            explosion_[i]->Emit(shares_[i]);
        }
    }
    // Fades in a straight line to zero within about 0.29 seconds; after 0.1 seconds 45.5 is left.
    // Coming after the check above, it shows full strength in the very frame of the blast.
    flash_->Intensity = 70 * std::max(0.0f, 1 - static_cast<float>(now - exploded_) * 3.5f);
    for (std::size_t i = 0; i < planes_.size(); ++i) {
        // Each plane trails the one before by 0.42 radians, about 24 degrees, and a round takes
        // about 7 seconds.
        const float angle = time * 0.9f - static_cast<float>(i) * 0.42f;
        const Vector3 at(std::cos(angle) * 17, 8 + static_cast<float>(i % 2) * 1.2f, std::sin(angle) * 12);
        // The derivative of the ellipse by its angle, which is the direction of flight. Its length
        // doesn't matter, as only the heading is taken from it.
        const Vector3 way(-std::sin(angle) * 17, 0, std::cos(angle) * 12);
        // The model's nose points along negative z, with the fin at positive z, hence the negated
        // components. The last angle banks the plane into its turn.
        planes_[i]->SetLocalPose(at, Rotation({0, glm::degrees(std::atan2(-way.x, -way.z)), -28}));
    }
    beam_->Points = {{-4, 1, -9}, {8 + std::sin(time) * 3, 1 + std::cos(time * 1.7f), -7}};
}

}  // namespace Ordovan::Gallery
