/*
 * Draws small scenes through a real Renderer into a RecordingBackend and examines the recorded
 * frame instead of a picture. The tests place cubes and lamps, change settings or nodes, call Draw
 * and then read the batches, lamps, sun facts and instance list of that frame. A batch does not
 * hold its own poses: it names a range in the instance list that the frame's batches share, or
 * points to a fixed set. The camera stands at the origin and looks along z unless a test moves it,
 * so the z of a cube is also its depth.
 */
#include <gmock/gmock.h>

#include "Engine/Render/Components/InstancedRenderer.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Render/RenderWorld.h"
#include "Engine/Render/Renderer.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {
namespace {

using testing::ElementsAre;

/// A camera at the origin that looks along z, and the sun.
class RendererTests : public testing::Test {
protected:
    // Runs after the member initializers, so the sun is already in the scene here. A pitch of 45
    // degrees makes its light fall forward and down, one unit of z for each unit of height.
    RendererTests() {
        scene.Root().AddChild("Eye").Add<Camera>();
        sun.GetNode().SetLocalRotation(Rotation({45, 0, 0}));
    }

    // Hands back the renderer, so that a test can change its tint, shadows or node in the same
    // statement.
    MeshRenderer& Show(const Vector3& at, Material& material) {
        Node& node = scene.Root().AddChild("Box");
        node.SetLocalPosition(at);
        return node.Add<MeshRenderer>(Mesh::Cube(), material);
    }
    const RenderFrame& Draw() {
        renderer.Draw(scene, settings, 800, 600);
        return *backend.Frame;
    }
    /// Where the copies of a call stand.
    std::vector<float> DistancesOf(const DrawBatch& call) const {
        std::vector<float> distances;
        for (std::uint32_t i = 0; i < call.InstanceCount; ++i) {
            // The last column of the pose holds the translation, and its third row is z. The index
            // has to begin at FirstInstance, as other batches use the same list.
            distances.push_back(backend.Frame->Instances[call.FirstInstance + i].Pose.Rows[2].w);
        }
        return distances;
    }
    static Material Blending(int queue) {
        // The surface is built by a lambda that is called on the spot, because it must be complete
        // when the material is constructed.
        return Material("Blending", [&] {
            Surface surface(MaterialRole::Unlit);
            surface.SetBlend(BlendMode::Alpha);
            surface.Queue = queue;
            return surface;
        }());
    }

    // The order of these members matters: the sun is added to the scene, and the renderer takes
    // the backend, so both must be constructed after what they use.
    Scene scene;
    Light& sun = scene.Root().AddChild("Sun").Add<Light>(LightKind::Sun);
    RenderSettings settings;
    RecordingBackend backend;
    Renderer renderer{backend};
    Material steel{"Steel", MaterialRole::Lit};
    Material stone{"Stone", MaterialRole::Lit};
};

TEST_F(RendererTests, EqualMeshesAreOneCallWhateverTheirTint) {
    Show({0, 0, 10}, steel).SetTint(Color::Hex(0xFF0000));
    Show({1, 0, 10}, steel);
    Show({2, 0, 10}, stone);
    const RenderFrame& frame = Draw();
    ASSERT_EQ(frame.Opaque.size(), 2u);
    // The order of the two opaque batches is not part of the contract, so the steel one is looked
    // up by its material.
    const DrawBatch& call = frame.Opaque[frame.Opaque[0].Surface == &steel ? 0 : 1];
    ASSERT_EQ(call.InstanceCount, 2u);
    EXPECT_NE(frame.Instances[call.FirstInstance].Tint, MeshInstance::FromMaterial);
    // The tint travels with the instance, which is why a red cube and an untinted one can share a
    // call. The untinted one carries a marker instead of a color.
    EXPECT_EQ(frame.Instances[call.FirstInstance + 1].Tint, MeshInstance::FromMaterial);
}

TEST_F(RendererTests, WhatIsOutOfSightIsLeftOutButMayCastAShadowIntoIt) {
    Show({0, 0, 30}, steel);
    Show({0, 0, -200}, steel);
    // Toward the sun from what the camera sees, and above the picture.
    Show({0, 40, 20}, steel);
    const RenderFrame& frame = Draw();
    ASSERT_EQ(frame.Opaque.size(), 1u);
    EXPECT_THAT(DistancesOf(frame.Opaque[0]), ElementsAre(30));
    ASSERT_EQ(frame.ShadowCasters.size(), 1u);
    // The cube at -200 is missing here too: being out of sight is not enough to become a caster.
    EXPECT_THAT(DistancesOf(frame.ShadowCasters[0]), ElementsAre(30, 20));
}

TEST_F(RendererTests, ShadowModesDecideWhoIsSeenAndWhoCasts) {
    Show({0, 0, 10}, steel).Shadows = ShadowCasting::Off;
    Show({0, 0, 20}, steel).Shadows = ShadowCasting::On;
    Show({0, 0, 30}, steel).Shadows = ShadowCasting::Only;
    const RenderFrame& frame = Draw();
    EXPECT_THAT(DistancesOf(frame.Opaque[0]), ElementsAre(10, 20));
    EXPECT_THAT(DistancesOf(frame.ShadowCasters[0]), ElementsAre(20, 30));
}

TEST_F(RendererTests, BlendingOnesComeByQueueAndThenFromFarToNear) {
    Material early = Blending(2990);
    // The lower queue is drawn first. The cube at 5 therefore precedes the others although it is
    // the nearest, and distance only decides within one queue.
    Material late = Blending(3010);
    Show({0, 0, 10}, late);
    Show({0, 0, 30}, late);
    Show({0, 0, 20}, late);
    Show({0, 0, 5}, early);
    const RenderFrame& frame = Draw();
    ASSERT_EQ(frame.Transparent.size(), 2u);
    EXPECT_THAT(DistancesOf(frame.Transparent[0]), ElementsAre(5));
    // The cubes were added as 10, 30, 20, so this order can come only from sorting.
    EXPECT_THAT(DistancesOf(frame.Transparent[1]), ElementsAre(30, 20, 10));
}

TEST_F(RendererTests, HiddenOrDestroyedThingsAreNotDrawn) {
    Show({0, 0, 10}, steel).GetNode().SetActive(false);
    Show({0, 0, 11}, steel).SetEnabled(false);
    Show({0, 0, 12}, steel).GetNode().Destroy();
    MeshRenderer& withoutMaterial = Show({0, 0, 13}, steel);
    {
        // This material lives only until the end of the block. Inside it the fourth cube is the
        // single one drawn, and afterwards its renderer refers to a material that is gone and must
        // be passed over.
        Material brief("Brief", MaterialRole::Lit);
        withoutMaterial.Surface = brief;
        EXPECT_EQ(Draw().Opaque.size(), 1u);
    }
    EXPECT_TRUE(Draw().Opaque.empty());
}

TEST_F(RendererTests, FixedInstancesAreOneCallAndStayWithTheCard) {
    auto& trees = scene.Root().AddChild("Trees").Add<InstancedRenderer>(Mesh::Cube(), steel);
    // The box is given along with the poses and encloses the place where they stand, here one unit
    // around z = 20.
    trees.SetPoses(std::vector<Matrix4>(5000, Pose({0, 0, 20})), {{-1, -1, 19}, {1, 1, 21}});
    const RenderFrame& frame = Draw();
    ASSERT_EQ(frame.Opaque.size(), 1u);
    EXPECT_EQ(frame.Opaque[0].InstanceCount, 5000u);
    // The poses are reached through Fixed, so 5000 copies add nothing to the list that belongs to
    // the frame.
    EXPECT_TRUE(frame.Instances.empty());
    const std::uint32_t revision = frame.Opaque[0].Fixed->Revision();
    // An equal revision means that the poses have not changed since the last frame. It was copied
    // to a local value before this second Draw.
    EXPECT_EQ(Draw().Opaque[0].Fixed->Revision(), revision);
    // The new box lies behind the camera, so the whole call disappears.
    trees.SetPoses({Pose({0, 0, -20})}, {{-1, -1, -21}, {1, 1, -19}});
    EXPECT_TRUE(Draw().Opaque.empty());
}

TEST_F(RendererTests, ShadowMapCoversTheGroundInSight) {
    Node& eye = Camera::Main(scene)->GetNode();
    for (const float pitch : {20.0f, 50.0f, 85.0f}) {
        eye.SetLocalPose({5, 60, -40}, Rotation({pitch, 30, 0}));
        const SunFacts& lit = Draw().Sun;
        ASSERT_GT(lit.ShadowStrength, 0) << pitch;
        for (const Vector2& pixel : {Vector2(1, 1), {799, 1}, {400, 300}, {1, 300}, {799, 300}}) {
            const Ray ray = Camera::Main(scene)->ScreenRay(pixel);
            // Follows the ray to the height y = 0. From a height of 60 with a direction whose y is
            // -0.5 the quotient is -120, so the point lies 120 units along the ray.
            const Vector3 ground = ray.Origin - ray.Direction * (ray.Origin.y / ray.Direction.y);
            // Beyond the shadow distance the map need not reach, so such points prove nothing.
            if (glm::distance(ground, ray.Origin) > settings.ShadowDistance) {
                continue;
            }
            // The third axis is the depth in the map, and it has to stay between 0 and 1 just like
            // the two across.
            const Vector4 place = lit.ToShadowMap * Vector4(ground, 1);
            for (int axis = 0; axis < 3; ++axis) {
                EXPECT_GE(place[axis], 0) << pitch;
                EXPECT_LE(place[axis], 1) << pitch;
            }
        }
    }
}

TEST_F(RendererTests, ShadowsStandStillWhenTheCameraMoves) {
    Node& eye = Camera::Main(scene)->GetNode();
    sun.GetNode().SetLocalRotation(Rotation({42, 58, 0}));
    // Where in its texel a place on the ground lies.
    const auto part = [&](float moved) {
        eye.SetLocalPose({moved, 80, 0.6f * moved}, Rotation({50, 0, 0}));
        const SunFacts& lit = Draw().Sun;
        // Multiplying by the texel count turns map coordinates into texels, so that whole steps
        // can be told from fractions.
        return Vector2(lit.ToShadowMap * Vector4(10, 0, 90, 1)) * static_cast<float>(lit.ShadowTexels);
    };
    const Vector2 before = part(0);
    for (const float moved : {0.013f, 0.4f, 3.7f, 21.0f}) {
        const Vector2 by = part(moved) - before;
        // The map may follow the camera only in whole texels, or shadow edges would flicker as it
        // moves. A shift of (3.02, -7.01) leaves (0.02, -0.01), a length of about 0.022, and
        // passes; half a texel would not.
        EXPECT_LT(glm::length(by - glm::round(by)), 0.05f) << moved;
    }
}

TEST_F(RendererTests, OfTooManyLampsTheNearestBurn) {
    for (int i = 0; i < 400; ++i) {
        Node& node = scene.Root().AddChild("Lamp");
        // The lamps are created from far to near, from z = 400 down to 1. Keeping simply the first
        // 255 would leave those from 400 to 146 and fail below.
        node.SetLocalPosition({0, 0, 400.0f - static_cast<float>(i)});
        node.Add<Light>(LightKind::Point).Range = 5;
    }
    const RenderFrame& frame = Draw();
    ASSERT_EQ(frame.Lamps.size(), 255u);
    // The 255 nearest stand at z = 1 to 255.
    EXPECT_TRUE(std::ranges::all_of(frame.Lamps, [](const LampFacts& lamp) { return lamp.Position.z < 257; }));
}

TEST_F(RendererTests, OnLowQualityLampsArePoolsAndOnlyBeamsTakeTimeForEachPixel) {
    for (const LightKind kind : {LightKind::Point, LightKind::Spot}) {
        Node& node = scene.Root().AddChild("Lamp");
        node.SetLocalPosition({0, 0, 20});
        node.Add<Light>(kind);
    }
    EXPECT_EQ(Draw().Lamps.size(), 2u);
    settings.Quality = RenderQuality::Low;
    const RenderFrame& frame = Draw();
    ASSERT_EQ(frame.Lamps.size(), 1u);
    // The lamp that is left has a cone, so it is the spot. The light on the ground goes into the
    // pools instead.
    EXPECT_GT(frame.Lamps.front().OuterCosine, 0);
    EXPECT_FALSE(frame.Pools.empty());
}

TEST_F(RendererTests, WithoutACameraOnlyTheInterfaceIsDrawn) {
    Show({0, 0, 10}, steel);
    Camera::Main(scene)->SetEnabled(false);
    const RenderFrame& frame = Draw();
    EXPECT_FALSE(frame.HasView);
    EXPECT_TRUE(frame.Opaque.empty());
}

TEST_F(RendererTests, LooksOfHigherPriorityWinWhereTheySaySomething) {
    settings.Looks[10] = {.Bloom = 0.9f, .Vignette = 0.4f};
    // A bloom of 0 is a value that was set, not one left out, so it beats the 0.9 below it. The
    // vignette is not mentioned here and comes from priority 10.
    settings.Looks[20] = {.Bloom = 0.0f};
    const Look look = settings.ResolvedLook();
    EXPECT_EQ(look.Bloom, 0);
    EXPECT_EQ(look.Vignette, 0.4f);
}

}  // namespace
}  // namespace Ordovan::Engine
