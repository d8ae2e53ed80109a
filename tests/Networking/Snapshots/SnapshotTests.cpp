/*
 * Lets a snapshot sender and a snapshot receiver talk to each other in one process, with the tests
 * carrying the frames between them. A test puts entities into the shared view, the sender cuts
 * that view into frames, and the receiver gives back a snapshot once it has what it needs. The
 * acknowledgement inside that snapshot goes back to the sender and decides which revision the next
 * frames build on. Times are plain numbers handed to each call, so a test can jump ahead without
 * waiting.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <random>

#include "Base/Errors.h"
#include "ExpectFaults.h"
#include "Networking/Snapshots/SnapshotReceiver.h"
#include "Networking/Snapshots/SnapshotSender.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

const MatchStamp Stamp{{7, 9}, 1, 1};

// Two tanks differ only in id and X, so tests can tell them apart by X alone and compare whole
// entities with a fresh Tank.
std::shared_ptr<const ViewEntity> Tank(std::int64_t id, double x) {
    return std::make_shared<const ViewEntity>(ViewEntity{.Key = {Stamp.MatchUid, EntityKind::Unit, id},
                                                         .Owner = 1,
                                                         .Team = 1,
                                                         .DefinitionId = "HeavyTank",
                                                         .Position = {x, 0, 0},
                                                         .SelectionRadius = 1.5,
                                                         .IsAlive = true,
                                                         .HealthFraction = 1});
}

class SnapshotTests : public testing::Test {
protected:
    using Frames = std::vector<std::vector<std::uint8_t>>;

    // The view has the same stamp as Binding, because Send throws an ArgumentError for a view of
    // another generation.
    SnapshotTests() {
        View.Stamp = Stamp;
        View.ViewerTeam = 1;
        View.Fog = {.Revision = 1, .ViewerTeam = 1, .GridWidth = 5, .GridHeight = 1};
    }

    void Show(std::vector<std::shared_ptr<const ViewEntity>> entities) { View.Entities = Share(std::move(entities)); }
    std::vector<double> Places(const TeamSnapshot& snapshot) const {
        std::vector<double> places;
        for (const auto& entity : *snapshot.Entities) {
            places.push_back(entity->Position.X);
        }
        return places;
    }
    // Goes through ReadFrame, so the bytes the receiver wrote must be readable under the same
    // binding.
    void Acknowledge(const TeamSnapshot& snapshot) {
        Sender.Receive(ReadFrame<SnapshotAcknowledgement>(Binding, snapshot.Acknowledgement));
    }
    // Hands over all frames in order and keeps the last snapshot that was completed. The result is
    // empty if none was, as with a damaged frame.
    std::optional<TeamSnapshot> Deliver(const Frames& frames, double now = 0) {
        std::optional<TeamSnapshot> snapshot;
        for (const auto& frame : frames) {
            if (auto complete = Receiver.Receive(frame, now)) {
                snapshot = std::move(complete);
            }
        }
        return snapshot;
    }
    // Needs at least one frame, since front() of an empty vector is undefined.
    SnapshotChunk FirstChunk(const Frames& frames) const { return ReadFrame<SnapshotChunk>(Binding, frames.front()); }

    // Stands before Sender and Receiver because members are built in the order of their
    // declaration and both take it.
    RecipientBinding Binding{Stamp, "3", "1.1.0", 1, "session", 1};
    SnapshotSender Sender{Binding};
    SnapshotReceiver Receiver{Binding, 0};
    ViewProjection View;
};

TEST_F(SnapshotTests, OnlyWhatChangedIsSentOnceItIsKnown) {
    Show({Tank(1, 10), Tank(2, 20), Tank(3, 30)});
    const auto whole = Deliver(Sender.Send(View, 0));
    // An unanswered snapshot holds the sender back at 9.9; the next test finds it ready at 10. An
    // acknowledgement releases it at once, even at time 0.
    EXPECT_FALSE(Sender.IsReady(9.9));
    Acknowledge(*whole);
    EXPECT_TRUE(Sender.IsReady(0));

    // Tank 1 stays the same object, 2 is gone, 3 moves from 30 to 31 and 4 is new. Only 2 and 4
    // count as records.
    Show({View.Entities->front(), Tank(3, 31), Tank(4, 40)});
    const Frames frames = Sender.Send(View, 1);
    EXPECT_EQ(FirstChunk(frames).BaseRevision, 1);
    EXPECT_EQ(FirstChunk(frames).Records, 2) << "one gone, one new; who has only moved takes less";
    const auto change = Deliver(frames);
    EXPECT_EQ(Places(*change), (std::vector<double>{10, 31, 40}));
    // The elements are shared pointers, so this compares addresses: the receiver reuses the object
    // of an entity that did not change.
    EXPECT_EQ(change->Entities->front(), whole->Entities->front());
    Acknowledge(*change);
    EXPECT_EQ(Deliver(Sender.Send(View, 2))->Entities, change->Entities);
}

TEST_F(SnapshotTests, ALostSnapshotOrAnswerIsMadeUpFor) {
    Show({Tank(1, 10)});
    const auto first = Deliver(Sender.Send(View, 0));
    EXPECT_TRUE(Sender.IsReady(10)) << "its answer got lost";
    Show({Tank(1, 11)});
    const Frames second = Sender.Send(View, 10);
    // Nothing has been acknowledged yet, so the second snapshot cannot build on the first and has
    // base 0.
    EXPECT_EQ(FirstChunk(second).BaseRevision, 0);
    // This answers revision 1 after revision 2 has gone out, so it does not release the sender.
    // Only the answer to revision 2 does, and the third snapshot then builds on 2.
    Acknowledge(*first);
    EXPECT_FALSE(Sender.IsReady(10)) << "too late";
    Acknowledge(*Deliver(second, 10));
    EXPECT_EQ(FirstChunk(Sender.Send(View, 11)).BaseRevision, 2);
}

TEST_F(SnapshotTests, WhoHasLostTheThreadAsksForAWholeOne) {
    ExpectFaults(1);
    // The receiver was created at time 0. It keeps quiet at 9.9, asks at 10 and does not ask again
    // at 19.9.
    EXPECT_FALSE(Receiver.Poll(9.9));
    const auto request = Receiver.Poll(10);
    ASSERT_TRUE(request) << "nothing ever came";
    EXPECT_FALSE(Receiver.Poll(19.9));

    Show({Tank(1, 10)});
    Acknowledge(*Deliver(Sender.Send(View, 10), 10));
    // Once a snapshot has arrived, 20 seconds of silence are no reason to ask.
    EXPECT_FALSE(Receiver.Poll(30));
    Frames damaged = Sender.Send(View, 30);
    // Changes the last byte of the first frame. Deliver then yields nothing, and the receiver asks
    // in the same moment instead of waiting.
    ++damaged.front().back();
    EXPECT_FALSE(Deliver(damaged, 30));
    const auto again = Receiver.Poll(30);
    ASSERT_TRUE(again);
    // The same request comes three times at time 30. The first two make the sender ready at once,
    // the third does not.
    for (int i = 0; i < 3; ++i) {
        Sender.Receive(ReadFrame<SnapshotRequest>(Binding, *again), 30);
        EXPECT_EQ(Sender.IsReady(30), i < 2) << "nobody may ask without end";
        const Frames frames = Sender.Send(View, 30);
        EXPECT_EQ(FirstChunk(frames).BaseRevision, 0);
    }
}

TEST_F(SnapshotTests, OneOddEntityDoesNotStopThePicture) {
    ExpectFaults(1);
    // Entity 99 is not in the view. The entity is expected to arrive equal to a plain Tank(2, 20),
    // so target, aim position and yaw are dropped together. The tank with the NaN position is left
    // out altogether.
    ViewEntity aiming = *Tank(2, 20);
    aiming.TargetKey = EntityKey{Stamp.MatchUid, EntityKind::Unit, 99};
    aiming.AimPosition = WorldPosition{};
    aiming.AimYaw = 1;
    Show({Tank(1, std::numeric_limits<double>::quiet_NaN()), std::make_shared<const ViewEntity>(aiming)});
    const auto snapshot = Deliver(Sender.Send(View, 0));
    ASSERT_TRUE(snapshot);
    EXPECT_EQ(*snapshot->Entities->front(), *Tank(2, 20)) << "it aims at something that isn't told";
    EXPECT_EQ(snapshot->Entities->size(), 1u);
    View.Stamp.Generation = 2;
    EXPECT_THROW(Sender.Send(View, 10), ArgumentError);
}

TEST_F(SnapshotTests, CutsBetweenRecordsAndPacksFourCellsIntoAByte) {
    std::vector<std::shared_ptr<const ViewEntity>> army;
    for (int id = 1; id <= 1000; ++id) {
        army.push_back(Tank(id, id));
    }
    Show(army);
    // A million cells at four to a byte take 250'000 bytes. The last cell, 999'999, tests the far
    // end of the grid.
    View.Fog = {.Revision = 1, .ViewerTeam = 1, .GridWidth = 1000, .GridHeight = 1000};
    View.Fog.ExploredCells = Share<int>({0, 1, 3, 999'999});
    View.Fog.VisibleCells = Share<int>({0, 3});
    const Frames frames = Sender.Send(View, 0);
    EXPECT_GT(frames.size(), 7u);
    const SnapshotChunk first = FirstChunk(frames);
    EXPECT_EQ(first.Records, MaxChunkRecords);
    const auto snapshot = Deliver(frames);
    ASSERT_TRUE(snapshot);
    EXPECT_EQ(snapshot->Entities->size(), 1000u);
    EXPECT_EQ(*snapshot->Fog.ExploredCells, *View.Fog.ExploredCells);
    EXPECT_EQ(*snapshot->Fog.VisibleCells, *View.Fog.VisibleCells);
    // The fog lies at the end, so its first byte is 250'000 from the back. It holds cells 0 to 3
    // from the lowest bits up, with 2 for visible, 1 for explored and 0 for neither: 2 + (1 << 2)
    // + (0 << 4) + (2 << 6) = 134 = 0x86.
    const PackedSnapshot packed = Pack({.Revision = 1, .Fog = View.Fog});
    EXPECT_EQ(packed.Bytes[packed.Bytes.size() - 250'000], 0x86);
}

/// Frames and answers get lost, come twice and in any order; chunks are small, so that snapshots have several.
TEST_F(SnapshotTests, HoweverRoughTheRoadThePictureIsRightOrNone) {
    // A fixed seed, so that a failure can be repeated.
    std::minstd_rand random(5);
    const auto chance = [&](unsigned percent) { return random() % 100 < percent; };
    std::vector<std::shared_ptr<const ViewEntity>> army;
    for (int id = 1; id <= 600; ++id) {
        army.push_back(Tank(id, 0));
    }
    std::map<std::int64_t, std::vector<double>> sent;
    Frames road;
    int arrived = 0;
    for (double now = 0; now < 3000; now += 0.5) {
        if (Sender.IsReady(now)) {
            for (auto& tank : army) {
                tank = chance(30) ? Tank(tank->Key.Id, now) : tank;
            }
            auto seen = army;
            // About a tenth of the army is missing from each view, so entities vanish and come
            // back between revisions.
            std::erase_if(seen, [&](const auto&) { return chance(10); });
            Show(seen);
            // Must come before Send, while NextRevision still names the snapshot about to be sent.
            sent[Sender.NextRevision()] = Places({.Entities = View.Entities});
            for (const auto& frame : Sender.Send(View, now)) {
                // Inserts the frame zero, one or two times: 2% are lost and about 10% come twice.
                road.insert(road.end(), chance(2) ? 0 : chance(10) ? 2 : 1, frame);
            }
        }
        std::ranges::shuffle(road, random);
        // Delivers half of the shuffled frames, rounded up, so 5 leave 2 behind. Those mix with
        // frames of later snapshots.
        for (std::size_t left = road.size() / 2; road.size() > left;) {
            const auto snapshot = Receiver.Receive(road.back(), now);
            road.pop_back();
            if (snapshot) {
                ++arrived;
                // A snapshot may fail to arrive, but one that does must match what was shown under
                // its revision, order included.
                ASSERT_EQ(Places(*snapshot), sent[snapshot->Revision]);
                if (chance(95)) {
                    Acknowledge(*snapshot);
                }
            }
        }
        if (const auto request = Receiver.Poll(now); request && chance(80)) {
            Sender.Receive(ReadFrame<SnapshotRequest>(Binding, *request), now);
        }
    }
    // Without this the test would also pass if hardly a snapshot were ever completed.
    EXPECT_GT(arrived, 300);
}

}  // namespace
}  // namespace Ordovan::Networking
