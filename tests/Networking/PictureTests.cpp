/*
 * Plays a whole battle and compares each picture drawn on the server's side with the one that the
 * client builds from the frames. Connection holds both ends: it writes the picture as private text
 * and snapshot frames, reads them back and returns the acknowledgement to the sender. The same
 * Connection is used until the battle has a result, so each picture meets the state left by the
 * earlier ones.
 */
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Networking/Match/PictureBuilder.h"
#include "Networking/Snapshots/SnapshotSender.h"
#include "Networking/WatchedBattle.h"

namespace Ordovan::Networking {

using namespace Core;
namespace {

// Makes the comparison of fog cells independent of their order.
std::set<int> SetOf(const SharedList<int>& cells) {
    return {cells->begin(), cells->end()};
}

/// All but what a player can't know of crystal.
void ExpectSame(const PlayerPicture& seat, const PlayerPicture& client) {
    // The members are named one by one, so a new one is compared only when it gets a line here.
    // Lists are dereferenced to compare their content, as the client builds objects of its own.
    EXPECT_EQ(client.Player, seat.Player);
    EXPECT_EQ(*client.Players, *seat.Players);
    EXPECT_EQ(client.Kind, seat.Kind);
    EXPECT_EQ(client.Phase, seat.Phase);
    EXPECT_EQ(client.Economy, seat.Economy);
    EXPECT_EQ(*client.Buildings, *seat.Buildings);
    EXPECT_EQ(*client.Queues, *seat.Queues);
    EXPECT_EQ(*client.Harvesters, *seat.Harvesters);
    EXPECT_EQ(client.IsTechUnlocked, seat.IsTechUnlocked);
    EXPECT_EQ(client.Steered, seat.Steered);
    EXPECT_EQ(client.Score, seat.Score);
    EXPECT_EQ(client.ElapsedSeconds, seat.ElapsedSeconds);
    EXPECT_EQ(client.RemainingSeconds, seat.RemainingSeconds);
    EXPECT_EQ(client.Verdict, seat.Verdict);

    const ViewProjection& view = *client.View;
    const ViewProjection& drawn = *seat.View;
    EXPECT_EQ(view.Stamp, drawn.Stamp);
    EXPECT_EQ(view.ContentIdentity, drawn.ContentIdentity);
    EXPECT_EQ(view.RulesVersion, drawn.RulesVersion);
    EXPECT_EQ(view.Revision, drawn.Revision);
    EXPECT_EQ(view.ServerTime, drawn.ServerTime);
    EXPECT_EQ(view.ViewerTeam, drawn.ViewerTeam);
    EXPECT_TRUE(
        std::ranges::equal(*view.Entities, *drawn.Entities, [](const auto& a, const auto& b) { return *a == *b; }));
    EXPECT_EQ(view.Fog.Revision, drawn.Fog.Revision);
    EXPECT_EQ(SetOf(view.Fog.VisibleCells), SetOf(drawn.Fog.VisibleCells));
    EXPECT_EQ(SetOf(view.Fog.ExploredCells), SetOf(drawn.Fog.ExploredCells));
    EXPECT_EQ(*view.Readouts, *drawn.Readouts);
    EXPECT_EQ(*view.AbilityReadouts, *drawn.AbilityReadouts);
    EXPECT_EQ(view.Storm, drawn.Storm);
    EXPECT_EQ(*view.Crates, *drawn.Crates);
    EXPECT_EQ(*view.Wrecks, *drawn.Wrecks);
    EXPECT_EQ(*view.Garrisons, *drawn.Garrisons);
    EXPECT_EQ(*view.ControlPoints, *drawn.ControlPoints);
    EXPECT_EQ(*view.Bridges, *drawn.Bridges);
    EXPECT_EQ(*view.SupplyTrucks, *drawn.SupplyTrucks);
    EXPECT_EQ(*view.OwnSupport, *drawn.OwnSupport);
    EXPECT_EQ(*view.OwnCaptures, *drawn.OwnCaptures);
    EXPECT_EQ(*view.OwnTransports, *drawn.OwnTransports);
    EXPECT_EQ(*view.OwnUnitAbilities, *drawn.OwnUnitAbilities);
    EXPECT_EQ(*view.OwnAbilities, *drawn.OwnAbilities);
    EXPECT_EQ(*view.OwnOrders, *drawn.OwnOrders);
    EXPECT_EQ(*view.OwnReclaimArmed, *drawn.OwnReclaimArmed);
}

/// Both ends of a connection that loses nothing.
struct Connection {
    // The bootstrap is written and read back, so the builder starts from what survives the text
    // and not from the server's object.
    explicit Connection(const Bootstrap& bootstrap, std::shared_ptr<const PlayerPicture> former = nullptr)
        : Binding(bootstrap.Binding),
          Sender(Binding),
          Receiver(Binding, 0),
          Builder(ReadBootstrap(WriteBootstrap(bootstrap), bootstrap.Match, bootstrap.Owner), std::move(former)) {}

    std::shared_ptr<const PlayerPicture> Carry(const PlayerPicture& picture, const PlayerNews& news = {}) {
        // The private text is written with the sender's next revision, so this comes before Send,
        // and it is staged before Build needs it.
        Builder.Stage(Json::Read(WritePrivateText(Binding, Sender.NextRevision(), picture, news), MaxServerTextSize));
        std::shared_ptr<const PlayerPicture> built;
        for (const auto& frame : Sender.Send(*picture.View, 0)) {
            // Receive may give nothing for a frame, and built stays null if no frame yields a
            // snapshot.
            if (const auto snapshot = Receiver.Receive(frame, 0)) {
                built = Builder.Build(*snapshot);
                // Goes back at once, so that the sender knows what has arrived before the next
                // picture is sent.
                Sender.Receive(ReadFrame<SnapshotAcknowledgement>(Binding, snapshot->Acknowledgement));
            }
        }
        return built;
    }

    // Declared first, because Sender and Receiver are constructed from it and members are
    // initialised in the order of declaration.
    RecipientBinding Binding;
    SnapshotSender Sender;
    SnapshotReceiver Receiver;
    PictureBuilder Builder;
};

TEST(PictureTests, AWholeBattleArrivesAsItIsDrawn) {
    WatchedBattle battle;
    Connection connection(battle.Bootstrap());
    while (!battle.Match.Referee().Result()) {
        battle.Play(3.1);
        const auto drawn = battle.Draw();
        const auto arrived = connection.Carry(*drawn);
        ASSERT_TRUE(arrived);
        ExpectSame(*drawn, *arrived);
        // EXPECT lets a test go on, so this ends it at the first picture that differs and tells
        // the time in the battle.
        if (testing::Test::HasFailure()) {
            FAIL() << "after " << drawn->ElapsedSeconds << " seconds";
        }
    }
}

}  // namespace
}  // namespace Ordovan::Networking
