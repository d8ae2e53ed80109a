/*
 * Tests the tree of nodes: how poses combine from parent to child, how nodes and components are
 * found, and what a clone takes along. The fixture builds a parent with one child below the root
 * of a scene, and the tests change these two. Two small components serve the clone test, one that
 * knows how to copy itself and one that does not.
 */
#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Engine/Scene/Node.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {
namespace {

// Compares by distance, since rotations leave small rounding errors that an exact comparison would
// reject.
MATCHER_P3(IsNear, x, y, z, "") {
    return glm::distance(Vector3(arg), Vector3(x, y, z)) < 1e-4f;
}

class NodeTests : public testing::Test {
protected:
    Scene scene;
    Node& parent = scene.Root().AddChild("Parent");
    Node& child = parent.AddChild("Child");
};

TEST_F(NodeTests, AChildFollowsItsParent) {
    child.SetLocalPosition({0, 0, 2});
    EXPECT_THAT(child.Position(), IsNear(0, 0, 2));
    parent.SetLocalPose({10, 0, 0}, Rotation({0, 90, 0}));
    parent.SetLocalScale({3, 1, 3});
    // The local 2 along z is scaled by 3 to 6, turned by 90 degrees onto x and moved by 10, which
    // gives 16.
    EXPECT_THAT(child.Position(), IsNear(16, 0, 0));
    EXPECT_THAT(child.Forward(), IsNear(1, 0, 0));
    EXPECT_THAT(child.Scale(), IsNear(3, 1, 3));
    EXPECT_THAT(child.ToLocal(child.ToWorld({1, 2, 3})), IsNear(1, 2, 3));
}

TEST_F(NodeTests, AWorldPoseIsReachedUnderAnyParent) {
    parent.SetLocalPose({10, 5, 0}, Rotation({0, 90, 0}));
    parent.SetLocalScale({2, 2, 2});
    // SetPose has to undo the parent. Here the local yaw becomes 45 - 90 = -45 degrees and the
    // local position (-1.5, -1.5, -4.5).
    child.SetPose({1, 2, 3}, Rotation({0, 45, 0}));
    EXPECT_THAT(child.Position(), IsNear(1, 2, 3));
    EXPECT_THAT(child.Forward(), IsNear(std::sqrt(0.5f), 0, std::sqrt(0.5f)));
}

TEST_F(NodeTests, ChildrenAreFoundByPath) {
    Node& hull = child.AddChild("Hull");
    EXPECT_EQ(scene.Root().FindChild("Parent/Child/Hull"), &hull);
    // A path begins at the direct children, so a grandchild is not found by its bare name.
    EXPECT_EQ(parent.FindChild("Hull"), nullptr);
    EXPECT_EQ(parent.FindChild("Child/Nothing"), nullptr);
}

/// A part of a model: knows another node, and is copied with it.
class Gun : public Component {
public:
    using Component::Component;
    // Records whether the muzzle was already linked, and to a child of this very node, at the
    // moment of enabling.
    void Enabled() override { WasReady = Muzzle && Muzzle->Parent() == &GetNode(); }
    // The map leads from an original node to its copy. Assigning Muzzle directly would leave the
    // copied gun pointing into the original model.
    void CloneTo(Node& copy, const CloneMap& nodes) const override { copy.Add<Gun>().Muzzle = nodes.Of(Muzzle); }

    Handle<Node> Muzzle;
    bool WasReady = false;
};

// Does not override CloneTo, and so stays behind when its node is cloned.
class Logic : public Component {
public:
    using Component::Component;
};

TEST_F(NodeTests, ACloneHasTheModelButNotTheLogic) {
    parent.SetActive(false);
    child.SetLocalPosition({1, 2, 3});
    child.Add<Logic>();
    child.Add<Gun>().Muzzle = child.AddChild("Muzzle");

    Node& copy = parent.Clone(scene.Root());
    const Node& copiedChild = *copy.FindChild("Child");
    EXPECT_THAT(copiedChild.Position(), IsNear(1, 2, 3));
    EXPECT_EQ(copiedChild.Find<Logic>(), nullptr);
    const Gun& gun = *copiedChild.Find<Gun>();
    EXPECT_EQ(gun.Muzzle.Get(), copiedChild.FindChild("Muzzle"));
    // The link is set only after Add returns, so this holds only if a clone is enabled once its
    // parts are complete. The copy runs although the original is inactive.
    EXPECT_TRUE(gun.WasReady);

    // With false as the second argument the copy stays asleep.
    EXPECT_FALSE(parent.Clone(scene.Root(), false).FindBelow<Gun>()->IsRunning());
}

TEST_F(NodeTests, SearchesGoFromParentsToChildren) {
    auto& low = child.Add<Gun>();
    auto& high = parent.Add<Gun>();
    // The gun on the child was added first, so the result follows the tree and not the order of
    // creation.
    EXPECT_EQ(scene.Root().FindBelow<Gun>(), &high);
    EXPECT_THAT(scene.Root().FindAll<Gun>(), testing::ElementsAre(&high, &low));
    child.SetActive(false);
    EXPECT_THAT(scene.Root().FindAll<Gun>(Among::Active), testing::ElementsAre(&high));
}

}  // namespace
}  // namespace Ordovan::Engine
