/*
 * Tests particles, trails and lines without a graphics device, by running scene frames and
 * counting what is alive, listed or drawn. Components enter the RenderWorld's list of loose items,
 * and the Renderer gathers their triangles into one frame, which a RecordingBackend keeps for the
 * tests to read. Some tests skip the renderer and ask a component for its triangles directly.
 */
#include <gmock/gmock.h>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/LineRenderer.h"
#include "Engine/Render/Components/ParticleEmitter.h"
#include "Engine/Render/Components/TrailRenderer.h"
#include "Engine/Render/RenderWorld.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {
namespace {

class EffectsTests : public testing::Test {
protected:
    EffectsTests() { scene.Root().AddChild("Eye").Add<Camera>(); }

    void Run(double seconds) {
        // Fifty frames make a second. Adding 0.5 rounds to the nearest count, so 1.2 seconds are
        // 60 frames even if the product falls a hair short.
        for (int frame = 0; frame < static_cast<int>(seconds * 50 + 0.5); ++frame) {
            scene.RunFrame(0.02);
        }
    }
    // An effect with nothing to draw should not be in this list, so 0 means that it costs the
    // renderer nothing.
    std::size_t ListedCount() { return scene.Shared<RenderWorld>().Loose.Items().size(); }

    Scene scene;
    Node& node = scene.Root().AddChild("Effect");
};

TEST_F(EffectsTests, EmitterKeepsItsRateAndCostsNothingOnceItIsIdle) {
    auto& smoke = node.Add<ParticleEmitter>(ParticleSettings{.Rate = 10, .Lifetime = 2});
    Run(1);
    EXPECT_EQ(ListedCount(), 0u);
    smoke.Play();
    Run(5);
    // Ten particles a second that live two seconds each settle at about 20.
    EXPECT_NEAR(smoke.LiveCount(), 20, 1);
    // Stop ends only the supply. The last particles live on for up to two seconds, so some are
    // left after one second and none after 2.2.
    smoke.Stop();
    Run(1);
    EXPECT_GT(smoke.LiveCount(), 0);
    Run(1.2);
    EXPECT_FALSE(smoke.IsPlaying());
    EXPECT_EQ(ListedCount(), 0u);
}

TEST_F(EffectsTests, RoundEndsUnlessItLoops) {
    auto& puff = node.Add<ParticleEmitter>(
        ParticleSettings{.Duration = 1, .Looping = false, .PlayOnStart = true, .Rate = 10, .Lifetime = 5});
    Run(3);
    EXPECT_FALSE(puff.IsEmitting());
    // One second at 10 a second gives 10 particles, and their life of 5 seconds outlasts the 3
    // seconds run here.
    EXPECT_NEAR(puff.LiveCount(), 10, 1);
}

TEST_F(EffectsTests, BurstStopsAtTheLimitAndPauseHoldsIt) {
    auto& sparks = node.Add<ParticleEmitter>(ParticleSettings{.MaxCount = 30, .Lifetime = 0.5f});
    sparks.Emit(50);
    // With time standing still, two seconds of frames are four lifetimes in which nothing may age.
    scene.Time().Scale = 0;
    Run(2);
    EXPECT_EQ(sparks.LiveCount(), 30);
    scene.Time().Scale = 1;
    Run(1);
    EXPECT_EQ(sparks.LiveCount(), 0);
}

TEST_F(EffectsTests, ParticlesStayBehindOnlyInWorldSpace) {
    // Without speed and size, the bounds shrink to the particle's own place, so their centre shows
    // where it is.
    const ParticleSettings still{.Shape = EmitterShape::Point, .Lifetime = 9, .Speed = 0, .Size = 0};
    ParticleSettings left = still;
    left.InWorldSpace = true;
    auto& carried = node.Add<ParticleEmitter>(still);
    auto& behind = node.Add<ParticleEmitter>(left);
    // Both particles are emitted before the node moves; only the one in the node's space goes
    // along.
    carried.Emit(1);
    behind.Emit(1);
    node.SetLocalPosition({50, 0, 0});
    EXPECT_FLOAT_EQ(carried.WorldBounds().Center().x, 50);
    EXPECT_FLOAT_EQ(behind.WorldBounds().Center().x, 0);
}

TEST_F(EffectsTests, ConeOpensAroundForwardAndWindBlowsInTheWorld) {
    // This turn points the node's forward straight up, so in one second a speed of 2 gives y = 2,
    // and the velocity of 1 along x gives x = 1.
    node.SetLocalRotation(Rotation({-90, 0, 0}));
    auto& jet = node.Add<ParticleEmitter>(ParticleSettings{.InWorldSpace = false,
                                                           .ShapeRadius = 0,
                                                           .ShapeAngle = 0,
                                                           .Lifetime = 9,
                                                           .Speed = 2,
                                                           .Size = 0,
                                                           .Velocity = {{1, 0, 0}, {1, 0, 0}}});
    jet.Emit(5);
    Run(1);
    EXPECT_LT(glm::distance(jet.WorldBounds().Center(), Vector3(1, 2, 0)), 0.01f);
}

TEST_F(EffectsTests, TrailFollowsItsNodeAndFades) {
    auto& trail = node.Add<TrailRenderer>(TrailSettings{.Time = 1, .Width = 0, .MinDistance = 0.5f});
    // The node moves 0.1 in each 0.02 seconds, that is 5 a second, so a trail that lasts one
    // second is about 5 long. The tolerance leaves room for the 0.5 between its points.
    for (int step = 0; step < 100; ++step) {
        node.SetLocalPosition({static_cast<float>(step) * 0.1f, 0, 0});
        scene.RunFrame(0.02);
    }
    EXPECT_NEAR(trail.WorldBounds().Size().x, 5, 0.6f);
    trail.Emitting = false;
    Run(1.1);
    EXPECT_EQ(trail.WorldBounds().Size().x, 0);
}

TEST_F(EffectsTests, ClosedLineHasNoGap) {
    auto& square = node.Add<LineRenderer>(
        LineSettings{.Points = {{0, 0, 10}, {1, 0, 10}, {1, 1, 10}, {0, 1, 10}}, .Closed = true});
    RenderFrame frame;
    square.AppendTriangles(frame);
    // Four points make four sides when closed, each a quad of two triangles.
    EXPECT_EQ(frame.LooseIndices.size(), 4u * 6);
    // Each point has two vertices, so the ninth belongs to the first point again, which ends the
    // line exactly where it began.
    EXPECT_EQ(frame.LooseVertices.front().Position, frame.LooseVertices[8].Position);
}

TEST_F(EffectsTests, EmittersOfOneMaterialAreOneCall) {
    for (int i = 0; i < 5; ++i) {
        Node& place = scene.Root().AddChild("Dust");
        place.SetLocalPosition({0, 0, 10.0f + static_cast<float>(i)});
        place.Add<ParticleEmitter>(ParticleSettings{}).Emit(3);
    }
    RecordingBackend backend;
    Renderer renderer(backend);
    renderer.Draw(scene, {}, 800, 600);
    ASSERT_EQ(backend.Frame->Transparent.size(), 1u);
    // Five emitters with three particles each, at six indices a particle, all in a single call.
    EXPECT_EQ(backend.Frame->Transparent[0].Loose.IndexCount, 5u * 3 * 6);
}

TEST_F(EffectsTests, AnEyeInTheMidstOfSmokeSeesWhatIsBehindIt) {
    auto& smoke = node.Add<ParticleEmitter>(ParticleSettings{.InWorldSpace = true,
                                                             .Shape = EmitterShape::Point,
                                                             .Speed = 0,
                                                             .Size = 4,
                                                             .Surface = Material::Default(MaterialRole::Smoke)});
    // One puff of size 4 surrounds the eye at the origin, one is close to it and one is far off.
    for (const float away : {1.0f, 3.0f, 20.0f}) {
        node.SetLocalPosition({0, 0, away});
        smoke.Emit(1);
    }
    RenderFrame frame;
    smoke.AppendTriangles(frame);
    // Only two of the three puffs are drawn, as the one around the eye is left out. The top byte
    // of a colour is its opacity: the close puff is faint, the far one full.
    ASSERT_EQ(frame.LooseVertices.size(), 2u * 4);
    EXPECT_LT(frame.LooseVertices[0].Color >> 24, 128u);
    EXPECT_EQ(frame.LooseVertices[4].Color >> 24, 255u);
    // The puff that is not drawn still counts as thickness where the eye is.
    EXPECT_GT(smoke.ThicknessAt({0, 0, 0}), 0.5f);
    EXPECT_EQ(smoke.ThicknessAt({0, 0, 40}), 0);
}

TEST_F(EffectsTests, SmokeIsSortedAcrossItsEmitters) {
    // Two columns that stand in each other, each with its nearest puff first.
    const ParticleSettings puff{.InWorldSpace = true,
                                .Shape = EmitterShape::Point,
                                .Speed = 0,
                                .Surface = Material::Default(MaterialRole::Smoke)};
    for (const float nearest : {10.0f, 11.0f}) {
        auto& smoke = scene.Root().AddChild("Smoke").Add<ParticleEmitter>(puff);
        for (int i = 0; i < 8; ++i) {
            // The emitter moves on after each puff, and world space leaves the puff where it was.
            // The columns stand at 10, 12 up to 24 and at 11, 13 up to 25, so sorting whole
            // emitters could not put them in order.
            smoke.GetNode().SetLocalPosition({0, 0, nearest + 2 * static_cast<float>(i)});
            smoke.Emit(1);
        }
    }
    RecordingBackend backend;
    Renderer renderer(backend);
    renderer.Draw(scene, {}, 800, 600);
    const RenderFrame& frame = *backend.Frame;
    ASSERT_EQ(frame.LooseIndices.size(), 16u * 6);
    // Each puff has six indices, so comparing the first of each with the one before shows that z
    // falls from puff to puff, the farthest drawn first.
    for (std::size_t i = 6; i < frame.LooseIndices.size(); i += 6) {
        EXPECT_LT(frame.LooseVertices[frame.LooseIndices[i]].Position.z,
                  frame.LooseVertices[frame.LooseIndices[i - 6]].Position.z);
    }
}

}  // namespace
}  // namespace Ordovan::Engine
