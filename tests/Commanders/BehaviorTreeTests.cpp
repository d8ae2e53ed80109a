/*
 * Checks how sequences, selectors and conditions pass on their children's answers. The context
 * handed through the tree is a plain int that leaf actions count up, so a test sees both the final
 * answer and how many children were asked.
 */
#include <algorithm>
#include <gtest/gtest.h>

#include "Commanders/Mind/BehaviorTree.h"

namespace Ordovan::Commanders {
namespace {

using enum BTStatus;

/// Counts the actions that had their turn.
using Tree = BehaviorTree<int>;

Tree::Node Answer(BTStatus status) {
    return [status](int& turns) {
        ++turns;
        return status;
    };
}

TEST(BehaviorTreeTests, AChainEndsWithTheAnswerThatDecidesIt) {
    struct Case {
        Tree::Node (*Make)(std::vector<Tree::Node>);
        std::vector<BTStatus> Answers;
        BTStatus Expected;
        int Turns;
    };
    const Case cases[]{{Tree::Sequence, {}, Success, 0},
                       {Tree::Sequence, {Success, Success}, Success, 2},
                       {Tree::Sequence, {Success, Failure, Success}, Failure, 2},
                       {Tree::Sequence, {Running, Success}, Running, 1},
                       {Tree::Selector, {}, Failure, 0},
                       {Tree::Selector, {Failure, Failure}, Failure, 2},
                       {Tree::Selector, {Failure, Running, Success}, Running, 2},
                       {Tree::Selector, {Success, Failure}, Success, 1}};
    for (const Case& each : cases) {
        std::vector<Tree::Node> children;
        std::ranges::transform(each.Answers, std::back_inserter(children), Answer);
        const Tree::Node tree = each.Make(children);
        // The second tick must match the first: a tree starts again at its first child rather than
        // resuming at the one that was Running.
        for (int tick = 1; tick <= 2; ++tick) {
            int turns = 0;
            EXPECT_EQ(tree(turns), each.Expected) << &each - cases;
            EXPECT_EQ(turns, each.Turns) << &each - cases;
        }
    }
}

TEST(BehaviorTreeTests, AConditionGuardsWhatComesAfterIt) {
    const Tree::Node tree =
        Tree::Sequence({Tree::Condition([](int turns) { return turns == 0; }), Answer(Success), Answer(Running)});
    // The condition sees 0 and lets both actions run, which leaves 2. On the second tick it sees
    // that 2 and fails, so the count stays.
    int turns = 0;
    EXPECT_EQ(tree(turns), Running);
    EXPECT_EQ(tree(turns), Failure);
    EXPECT_EQ(turns, 2);
}

}  // namespace
}  // namespace Ordovan::Commanders
