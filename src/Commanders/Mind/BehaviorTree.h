#pragma once

// Decisions made of smaller ones. A tree keeps nothing in mind: each tick begins at its root.
//
//     using Tree = BehaviorTree<Kitchen>;
//     const Tree::Node lunch = Tree::Selector({Tree::Sequence({Tree::Condition(HasBread), Eat}), GoShopping});
//     lunch(kitchen);

#include <functional>
#include <utility>
#include <vector>

namespace Ordovan::Commanders {

enum class BTStatus {
    Success,
    Failure,
    /// It isn't done yet, and others have to wait for it.
    Running
};

/// `Board` is what the decisions are about.
template <typename Board>
struct BehaviorTree {
    /// An action is any function that does something and answers. The other three kinds are made here.
    using Node = std::function<BTStatus(Board&)>;

    /// One after the other, as long as they succeed.
    static Node Sequence(std::vector<Node> children) { return Chain(BTStatus::Success, std::move(children)); }
    /// One after the other, as long as they fail.
    static Node Selector(std::vector<Node> children) { return Chain(BTStatus::Failure, std::move(children)); }
    static Node Condition(std::function<bool(const Board&)> predicate) {
        return [predicate = std::move(predicate)](const Board& board) {
            return predicate(board) ? BTStatus::Success : BTStatus::Failure;
        };
    }

private:
    /// The first answer other than `passed` is that of the whole chain.
    static Node Chain(BTStatus passed, std::vector<Node> children) {
        return [passed, children = std::move(children)](Board& board) {
            for (const Node& child : children) {
                if (const BTStatus status = child(board); status != passed) {
                    return status;
                }
            }
            return passed;
        };
    }
};

}  // namespace Ordovan::Commanders
