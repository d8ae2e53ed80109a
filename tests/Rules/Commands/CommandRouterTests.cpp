/*
 * Follows commands through the router. Submit checks a request, answers at once and queues what it
 * admits; Drain checks the queued commands again, lets the handler validate and commit them, and
 * returns their final results. Requests get rising sequence numbers when they are made, so a test
 * produces an old one by making it early and sending it late. The clock is set by hand and governs
 * both the rate limits and how long answers are remembered.
 */
#include <gtest/gtest.h>

#include "Base/Enums.h"
#include "Base/Errors.h"
#include "ExpectFaults.h"
#include "Rules/MatchFixture.h"

namespace Ordovan::Rules {
namespace {

// Accepts and records commands unless a test sets a hook. An empty hook is skipped, since calling
// an empty std::function throws.
class TestHandler final : public ICommandHandler {
public:
    SafeRefusal Validate(const CommandExecution& execution) override {
        return OnValidate ? OnValidate(execution) : SafeRefusal::None;
    }
    void Commit(const CommandExecution& execution) override {
        // Recorded before the hook runs, so a request whose commit throws is in the list as well.
        Committed.push_back(execution.Request);
        if (OnCommit) {
            OnCommit();
        }
    }

    std::function<SafeRefusal(const CommandExecution&)> OnValidate;
    std::function<void()> OnCommit;
    std::vector<CommandRequest> Committed;
};

// Kept apart from the test class so that a test can also build matches of its own, with their
// members open to its lambdas.
struct RouterMatch : MatchFixture {
    RouterMatch() {
        // Scatter is left out on purpose of this list, as one test needs a kind without a handler.
        for (const auto kind : {CommandKind::Stop, CommandKind::Move, CommandKind::IonStrike, CommandKind::ReverseMove,
                                CommandKind::UnloadTransport, CommandKind::RequestFullSnapshot}) {
            Router.RegisterHandler(kind, Handler);
        }
    }
    CommandRequest Stop() { return Request(CommandKind::Stop, Payload::Units{{Tank.Id}}); }
    // The payload must fit the kind, or the request would be Malformed before any rate limit is
    // reached. Kinds not named here get a unit list with a position, which suits Move and
    // ReverseMove.
    CommandStatus Send(CommandKind kind) {
        CommandPayload payload = Payload::UnitsAt{{Tank.Id}, {5, 0, 5}};
        if (kind == CommandKind::IonStrike) {
            payload = Payload::At{{}};
        } else if (kind == CommandKind::UnloadTransport) {
            payload = Payload::Entity{Tank};
        }
        return Submit(Player, kind, payload).Status;
    }

    TestHandler Handler;
    EntityKey Tank = AddUnit(PlayerOwner, 1, 1);
};

class CommandRouterTests : public ::testing::Test, protected RouterMatch {};

TEST_F(CommandRouterTests, RunsCommandsInTheOrderOfAdmission) {
    const CommandRequest first = Stop();
    const CommandRequest second = Stop();
    const CommandResult queued = Router.Submit(Player, first);
    EXPECT_EQ(queued, (CommandResult{CommandStatus::Queued, SafeRefusal::None, first.Sequence, first.MatchUid, 1, 1}));
    Router.Submit(Player, second);
    const auto results = Router.Drain();
    ASSERT_EQ(results.size(), 2u);
    EXPECT_EQ(results[1].Status, CommandStatus::Accepted);
    EXPECT_EQ(results[1].ReceiveOrdinal, 2);
    EXPECT_EQ(Handler.Committed, (std::vector{first, second}));
    // Results are handed out once; a second Drain does not repeat them.
    EXPECT_TRUE(Router.Drain().empty());
}

TEST_F(CommandRouterTests, ARequestSentAgainGetsItsAnswerAgain) {
    const CommandRequest stop = Stop();
    const CommandResult queued = Router.Submit(Player, stop);
    // While the command waits, sending it again returns the first answer and does not queue it
    // twice, as the single result below shows.
    EXPECT_EQ(Router.Submit(Player, stop), queued);
    const auto results = Router.Drain();
    ASSERT_EQ(results.size(), 1u);
    const CommandResult done = results.front();
    EXPECT_EQ(Router.Submit(Player, stop), done);

    // Naming the tank twice would select the same tank, but the router compares payloads, not
    // effects. A used sequence with other content is a conflict.
    CommandRequest other = stop;
    other.Payload = Payload::Units{{Tank.Id, Tank.Id}};
    EXPECT_EQ(Router.Submit(Player, other).Status, CommandStatus::SequenceConflict);

    // The answer is kept for about 60: at 59 it is still returned, at 61 it is gone and only the
    // age of the sequence is left to judge by.
    Clock.Now = 59;
    EXPECT_EQ(Router.Submit(Player, stop), done);
    Clock.Now = 61;
    EXPECT_EQ(Router.Submit(Player, stop).Status, CommandStatus::OldSequence);
}

TEST_F(CommandRouterTests, LimitsHowFastCommandsCome) {
    const auto admitted = [&](CommandKind kind, int tries) {
        int count = 0;
        for (int attempt = 0; attempt < tries; ++attempt) {
            const CommandStatus status = Send(kind);
            // Any other status fails here, so a full queue cannot pass for a rate limit.
            EXPECT_TRUE(status == CommandStatus::Queued || status == CommandStatus::RateLimited);
            count += status == CommandStatus::Queued ? 1 : 0;
        }
        return count;
    };
    EXPECT_EQ(admitted(CommandKind::Move, 20), 12);
    // ReverseMove still has its full 12 after Move has used up its own, so the kinds are counted
    // separately.
    EXPECT_EQ(admitted(CommandKind::ReverseMove, 20), 12);
    EXPECT_EQ(admitted(CommandKind::IonStrike, 5), 2);
    EXPECT_EQ(admitted(CommandKind::UnloadTransport, 40), CoreLimits::MaxSelection) << "one for each that is selected";
    // Half a second brings back 4 moves, a rate of 8 a second. Strikes return at 1 a second, so
    // none is ready yet, and the refused try costs nothing: at 1 there is one.
    Clock.Now = 0.5;
    EXPECT_EQ(admitted(CommandKind::Move, 20), 4);
    EXPECT_EQ(admitted(CommandKind::IonStrike, 1), 0);
    Clock.Now = 1;
    EXPECT_EQ(admitted(CommandKind::IonStrike, 5), 1);
}

TEST_F(CommandRouterTests, TheFirstObstacleDecides) {
    const auto altered = [&](auto change) {
        CommandRequest request = Stop();
        change(request);
        return Router.Submit(Player, request).Status;
    };
    EXPECT_EQ(altered([](CommandRequest& r) { r.ProtocolVersion = 2; }), CommandStatus::Malformed);
    EXPECT_EQ(altered([](CommandRequest& r) { r.Sequence = 0; }), CommandStatus::Malformed);
    EXPECT_EQ(altered([](CommandRequest& r) { r.Kind = static_cast<CommandKind>(CountOf<CommandKind>); }),
              CommandStatus::Malformed);
    EXPECT_EQ(altered([](CommandRequest& r) { r.MatchUid = {}; }), CommandStatus::Malformed);
    // Two things are wrong at once, and StaleMatch shows that the epoch is judged before the
    // payload. The next line has only the payload wrong.
    EXPECT_EQ(altered([](CommandRequest& r) {
                  r.Epoch = 9;
                  r.Payload = {};
              }),
              CommandStatus::StaleMatch);
    EXPECT_EQ(altered([](CommandRequest& r) { r.Payload = {}; }), CommandStatus::Malformed);
    EXPECT_EQ(altered([](CommandRequest& r) { r.Payload = Payload::Units{{99}}; }), CommandStatus::NoOp);
    EXPECT_EQ(Router.Submit(nullptr, Stop()).Status, CommandStatus::Unauthorized);
    EXPECT_EQ(Submit(Player, CommandKind::Scatter, Payload::Units{{Tank.Id}}).Status, CommandStatus::Unregistered);
    EXPECT_TRUE(Router.Drain().empty());

    // Made first but sent second, so its sequence is behind the latest one although the router has
    // never seen it.
    CommandRequest old = Stop();
    EXPECT_EQ(Router.Submit(Player, Stop()).Status, CommandStatus::Queued);
    EXPECT_EQ(Router.Submit(Player, old).Status, CommandStatus::OldSequence);

    // Time moves on first, so that the rate limit, drawn on by the requests above, is not what
    // refuses the next one.
    Clock.Now = 10;
    Authority.End();
    EXPECT_EQ(Router.Submit(Player, Stop()).Status, CommandStatus::WrongPhase);
    EXPECT_EQ(Submit(Player, CommandKind::RequestFullSnapshot, Payload::Snapshot{}).Status, CommandStatus::Queued);
}

TEST_F(CommandRouterTests, ChecksAgainWhenTheCommandRuns) {
    const struct {
        const char* What;
        std::function<void(RouterMatch&)> Happens;
        CommandStatus Expected;
    } cases[] = {
        {"the player leaves", [](auto& t) { t.Authority.RevokeActor(t.Player); }, CommandStatus::Unauthorized},
        {"the tank dies", [](auto& t) { t.Authority.RemoveEntity(t.Tank); }, CommandStatus::NoOp},
        {"the match ends", [](auto& t) { t.Authority.End(); }, CommandStatus::WrongPhase},
    };
    for (const auto& c : cases) {
        // These events cannot be undone, so each case gets a fresh match. All of them happen
        // between admission and Drain.
        RouterMatch match;
        match.Router.Submit(match.Player, match.Stop());
        c.Happens(match);
        EXPECT_EQ(match.Router.Drain().at(0).Status, c.Expected) << c.What;
        EXPECT_TRUE(match.Handler.Committed.empty()) << c.What;
    }
}

TEST_F(CommandRouterTests, HandlersMayRefuseOrFail) {
    // Stands for the two commits that throw further down; refusals are ordinary answers and do not
    // count.
    ExpectFaults(2);
    const auto run = [&] { return Command(Player, CommandKind::Stop, Stop().Payload); };
    Handler.OnValidate = [](const CommandExecution&) { return SafeRefusal::LowPower; };
    EXPECT_EQ(run().Status, CommandStatus::Refused);
    EXPECT_EQ(run().Reason, SafeRefusal::LowPower);
    EXPECT_TRUE(Handler.Committed.empty());

    Handler.OnValidate = nullptr;
    Handler.OnCommit = [] { throw InvalidOperationError("Broken."); };
    // The second command shows that Drain carries on after the first has thrown.
    Router.Submit(Player, Stop());
    Router.Submit(Player, Stop());
    const auto results = Router.Drain();
    ASSERT_EQ(results.size(), 2u);
    EXPECT_EQ(results[1].Status, CommandStatus::HandlerFailure);
}

TEST_F(CommandRouterTests, WhatComesMeanwhileWaits) {
    CommandStatus inner{};
    // Each commit sends another command. If Drain also ran what arrives meanwhile, it would never
    // come to an end.
    Handler.OnCommit = [&] { inner = Router.Submit(Player, Stop()).Status; };
    Router.Submit(Player, Stop());
    EXPECT_EQ(Router.Drain().size(), 1u);
    EXPECT_EQ(inner, CommandStatus::Queued);
    EXPECT_EQ(Router.Drain().size(), 1u);
}

TEST_F(CommandRouterTests, QueueAndMemoryAreBounded) {
    int admitted = 0;
    CommandStatus status = CommandStatus::Queued;
    // The counter also rises after the refused try, hence the subtraction below. The clock moves
    // on each time to keep the rate limit out of the way.
    for (; status == CommandStatus::Queued; ++admitted) {
        Clock.Now += 1;
        status = Send(CommandKind::Move);
    }
    EXPECT_EQ(admitted - 1, CoreLimits::MaxPendingCommands);
    EXPECT_EQ(status, CommandStatus::QueueFull);
    // Nothing has been committed yet, so this is the sequence of the last admitted command.
    const std::int64_t last = Handler.Committed.size() + CoreLimits::MaxPendingCommands;

    Router.Drain();
    // The latest 128 answers are kept, older ones forgotten.
    const auto resend = [&](std::int64_t sequence) {
        Clock.Now += 0.2;
        // The payload must equal the one from Send, or the answer would be SequenceConflict.
        CommandRequest request = Request(CommandKind::Move, Payload::UnitsAt{{Tank.Id}, {5, 0, 5}});
        request.Sequence = sequence;
        return Router.Submit(Player, request).Status;
    };
    // This command was admitted more than 60 ago and is still remembered, so the age of an answer
    // counts from Drain and not from admission.
    EXPECT_EQ(resend(last - 127), CommandStatus::Accepted);
    EXPECT_EQ(resend(last - 128), CommandStatus::OldSequence);
}

}  // namespace
}  // namespace Ordovan::Rules
