#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Base/Event.h"

namespace Ordovan {
namespace {

using testing::ElementsAre;

struct EventTest : testing::Test {
    auto Note(std::string name) {
        return [this, name] { Calls.push_back(name); };
    }

    std::vector<std::string> Calls;
    std::optional<Event<>> Happened{std::in_place};
    Subscription First, Second, Third;
};

TEST_F(EventTest, CallsInOrderUntilTheSubscriptionGoes) {
    First = Happened->Subscribe(Note("first"));
    {
        const Subscription brief = Happened->Subscribe(Note("brief"));
        Second = Happened->Subscribe(Note("second"));
        Happened->Raise();
    }
    Third = std::move(First);
    First.End();  // empty by now
    Happened->Raise();
    Third = Happened->Subscribe(Note("third"));  // ends what it held
    Happened->Raise();
    EXPECT_THAT(Calls, ElementsAre("first", "brief", "second", "first", "second", "second", "third"));
}

TEST_F(EventTest, ListenersChangeWhileItIsRaised) {
    First = Happened->Subscribe([&] {
        Calls.push_back("first");
        First.End();
        Second.End();
        Third = Happened->Subscribe(Note("late"));
    });
    Second = Happened->Subscribe(Note("second"));
    Happened->Raise();
    EXPECT_THAT(Calls, ElementsAre("first"));
    Happened->Raise();
    EXPECT_THAT(Calls, ElementsAre("first", "late"));
}

TEST_F(EventTest, MayBeDestroyedWhileItIsRaised) {
    First = Happened->Subscribe([&, alive = std::make_shared<std::string>("first")] {
        Happened.reset();
        First.End();
        Second.End();
        Calls.push_back(*alive);
    });
    Second = Happened->Subscribe(Note("ended after the event"));
    Third = Happened->Subscribe(Note("third"));
    Happened->Raise();
    EXPECT_THAT(Calls, ElementsAre("first", "third"));
}

}  // namespace
}  // namespace Ordovan
