/*
 * Pins down the life of components in a scene: when they are enabled, started, updated, destroyed
 * and freed, and in which order. Recorder components write each call into a journal that the
 * fixture owns, and tests run frames and compare the journal with the expected sequence. Enabling
 * and destroying are reported at once, while starting, updating and freeing wait for RunFrame.
 * Other components disturb a frame on purpose, by destroying nodes or by throwing.
 */
#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "Engine/Scene/Scene.h"
#include "ExpectFaults.h"

namespace Ordovan::Engine {
namespace {

using testing::ElementsAre;

using Journal = std::vector<std::string>;

/// Writes down every call that it gets.
template <int OrderNumber>
class Recorder : public Component {
public:
    // The order is a constant of the type, so recorders with different orders have to be different
    // types, hence the template.
    static constexpr int Order = OrderNumber;
    Recorder(Node& node, Journal& journal) : Component(node), journal_(journal) {}
    // Note asks the node for its name, so the node must still exist when its component is freed.
    ~Recorder() override { Note("freed"); }

    void Enabled() override { Note("enabled"); }
    void Disabled() override { Note("disabled"); }
    void Start() override { Note("start"); }
    void Update() override { Note("update"); }
    void LateUpdate() override { Note("late"); }
    void Destroyed() override { Note("destroyed"); }

private:
    void Note(const std::string& what) { journal_.push_back(GetNode().Name() + " " + what); }
    Journal& journal_;
};

class SceneTests : public testing::Test {
protected:
    // Empties the journal as well, so the next comparison sees only what was written since.
    Journal TakeJournal() { return std::exchange(journal, {}); }

    // Must stay above the scene. Members are destroyed in reverse order, and recorders still write
    // "freed" while the scene goes down.
    Journal journal;
    Scene scene;
};

TEST_F(SceneTests, ComponentsRunInTheirOrderNotInThatOfCreation) {
    scene.Root().AddChild("last").Add<Recorder<5>>(journal);
    scene.Root().AddChild("first").Add<Recorder<-5>>(journal);
    EXPECT_THAT(TakeJournal(), ElementsAre("last enabled", "first enabled"));
    scene.RunFrame(0.1);
    // Each phase passes through all components before the next phase begins, and within a phase -5
    // comes before 5.
    EXPECT_THAT(TakeJournal(),
                ElementsAre("first start", "last start", "first update", "last update", "first late", "last late"));
    scene.Root().AddChild("middle").Add<Recorder<0>>(journal);
    scene.RunFrame(0.1);
    // A component added between frames is started at the beginning of the next one, before the
    // first update. Those already started are not started again.
    EXPECT_THAT(TakeJournal(), ElementsAre("middle enabled", "middle start", "first update", "middle update",
                                           "last update", "first late", "middle late", "last late"));
}

TEST_F(SceneTests, OnlyEnabledComponentsOnActiveNodesRun) {
    Node& parent = scene.Root().AddChild("parent");
    parent.SetActive(false);
    auto& unit = parent.AddChild("unit").Add<Recorder<0>>(journal);
    scene.RunFrame(0.1);
    // Below an inactive parent not even "enabled" is reported.
    EXPECT_THAT(TakeJournal(), ElementsAre());

    parent.SetActive(true);
    unit.SetEnabled(false);
    unit.SetEnabled(true);
    // These calls come directly from the setters, without a frame, and switching off and on before
    // the first frame causes just one start later.
    EXPECT_THAT(TakeJournal(), ElementsAre("unit enabled", "unit disabled", "unit enabled"));
    scene.RunFrame(0.1);
    EXPECT_THAT(TakeJournal(), ElementsAre("unit start", "unit update", "unit late"));

    unit.SetEnabled(false);
    scene.RunFrame(0.1);
    unit.SetEnabled(true);
    scene.RunFrame(0.1);
    // There is no second "unit start": it comes once in a life, however often the component is
    // enabled again.
    EXPECT_THAT(TakeJournal(), ElementsAre("unit disabled", "unit enabled", "unit update", "unit late"));
}

TEST_F(SceneTests, DestroyedReadsAsNoneAtOnceAndIsFreedAtTheEndOfTheFrame) {
    Node& parent = scene.Root().AddChild("parent");
    auto& unit = parent.AddChild("unit").Add<Recorder<0>>(journal);
    const Handle<Node> node = unit.GetNode();
    const Handle<Component> component = unit;
    // Drops the "unit enabled" that Add has written.
    TakeJournal();

    parent.Destroy();
    EXPECT_FALSE(node);
    EXPECT_FALSE(component);
    EXPECT_EQ(scene.Root().FindChild("parent"), nullptr);
    EXPECT_THAT(TakeJournal(), ElementsAre("unit disabled", "unit destroyed"));
    // The reference is still valid, as memory is released only at the end of a frame. The second
    // call adds nothing to the journal. After RunFrame neither parent nor unit may be touched.
    parent.Destroy();
    scene.RunFrame(0.1);
    EXPECT_THAT(TakeJournal(), ElementsAre("unit freed"));
}

TEST_F(SceneTests, OneComponentGoesWithoutItsNode) {
    Node& node = scene.Root().AddChild("unit");
    auto& unit = node.Add<Recorder<0>>(journal);
    scene.RunFrame(0.1);
    TakeJournal();
    unit.Destroy();
    EXPECT_EQ(node.Find<Component>(), nullptr);
    scene.RunFrame(0.1);
    EXPECT_THAT(TakeJournal(), ElementsAre("unit disabled", "unit destroyed", "unit freed"));
}

/// Destroys `Victim`, and itself, in the middle of a frame.
class Destroyer : public Component {
public:
    // Comes before the recorder of order 0, so the victim is gone before its own update in the
    // same frame.
    static constexpr int Order = -1;
    using Component::Component;
    void Update() override {
        if (Victim) {
            Victim->Destroy();
        }
        // A component may destroy its own node from within Update, since the object lives on until
        // the frame ends.
        GetNode().Destroy();
    }
    Handle<Node> Victim;
};

TEST_F(SceneTests, WhatIsDestroyedInAFrameGetsNoMoreCallsInIt) {
    Node& victim = scene.Root().AddChild("victim");
    victim.Add<Recorder<0>>(journal);
    scene.Root().AddChild("destroyer").Add<Destroyer>().Victim = victim;
    scene.RunFrame(0.1);
    // Start had already run for the whole scene when the destroyer got its update. "victim update"
    // and "victim late" are missing because the rest of the frame skips it.
    EXPECT_THAT(TakeJournal(),
                ElementsAre("victim enabled", "victim start", "victim disabled", "victim destroyed", "victim freed"));
    EXPECT_TRUE(scene.Root().Children().empty());
}

class Thrower : public Component {
public:
    // Throws before the recorder's turn, so the recorder gets its calls only if the scene catches
    // the error and goes on.
    static constexpr int Order = -1;
    using Component::Component;
    void Update() override { throw InvalidOperationError("broken"); }
};

TEST_F(SceneTests, AnErrorInOneComponentLeavesTheOthersRunning) {
    ExpectFaults(2);
    std::vector<std::string> lines;
    // Redirect returns the sink that was in place. It is put back below, because this one refers
    // to a local list.
    const auto sink = Log::Redirect([&](LogLevel, std::string_view line) { lines.emplace_back(line); });
    scene.Root().Add<Thrower>();
    scene.Root().AddChild("unit").Add<Recorder<0>>(journal);
    scene.RunFrame(0.1);
    scene.RunFrame(0.1);
    Log::Redirect(sink);
    EXPECT_EQ(scene.FaultCount(), 2);
    // The fault is counted in both frames but logged only the first time, so a component that
    // fails in every frame does not flood the log.
    EXPECT_EQ(lines.size(), 1u);
    EXPECT_THAT(journal, testing::Contains("unit late").Times(2));
}

TEST_F(SceneTests, GameTimeFollowsTheTimeScale) {
    scene.RunFrame(0.5);
    scene.Time().Scale = 0;
    scene.RunFrame(0.25);
    EXPECT_EQ(scene.Time().Frame, 2);
    // Only the first frame counts for game time: 0.5 * 1 + 0.25 * 0. The unscaled clock reaches
    // 0.75. These fractions are exact in binary, so plain equality is enough.
    EXPECT_EQ(scene.Time().Now, 0.5);
    EXPECT_EQ(scene.Time().Delta, 0);
    EXPECT_EQ(scene.Time().UnscaledNow, 0.75);
    EXPECT_EQ(scene.Time().UnscaledDelta, 0.25);
}

}  // namespace
}  // namespace Ordovan::Engine
