#include <gtest/gtest.h>

#include "ExpectFaults.h"
#include "Server/Matches/Ear.h"
#include "Server/Rooms/RoomRegistry.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;

TEST(RoomRegistryTests, WhoHasLeftForAnOlderRoomStaysThereWhenTheirMatchCantBeMade) {
    ExpectFaults(1);
    Loop loop;
    Worker worker(loop);
    RoomRegistry rooms(worker, {}, [](auto&&...) {});
    const Identity eve{"", 1, "eve"};
    const Identity bob{"", 2, "bob"};
    // No match takes her: only computers have such numbers.
    const Identity ana{"", MatchDescriptor::ComputerOwner, "ana"};
    const NewRoom older = rooms.Open(eve, RoomMode::Pvp);
    const NewRoom former = rooms.Open(ana, RoomMode::Pvp);
    rooms.Join(bob, former.Invitation.View());
    for (const Identity& player : {ana, bob}) {
        rooms.SetReady(player.Owner, true, Faction::Vanguard);
    }
    rooms.Start(ana.Owner, [&](const MatchDescriptor* match) {
        EXPECT_EQ(match, nullptr);
        loop.Stop();
    });
    rooms.Leave(bob.Owner);
    rooms.Join(bob, older.Invitation.View());
    loop.Run();
    EXPECT_TRUE(rooms.Of(eve.Owner).Find(bob.Owner));
    EXPECT_FALSE(rooms.Of(ana.Owner).Find(bob.Owner));
}

TEST(RoomRegistryTests, WhoSaysGoodbyeLeavesTheLobbyUnlessTheyAreHeardFromAnotherDevice) {
    Loop loop;
    Worker worker(loop);
    RoomRegistry rooms(worker, {}, [](auto&&...) {});
    const Identity eve{"", 1, "eve"};
    const Identity bob{"", 2, "bob"};
    const NewRoom room = rooms.Open(eve, RoomMode::Pvp);
    rooms.Join(bob, room.Invitation.View());
    rooms.SetReady(bob.Owner, true, Faction::Vanguard);
    rooms.SayGoodbye(bob.Owner);
    EXPECT_FALSE(rooms.Of(eve.Owner).Find(bob.Owner)->IsReady);
    rooms.Advance(2);
    rooms.Of(bob.Owner);
    rooms.Advance(10);
    EXPECT_TRUE(rooms.Of(eve.Owner).Find(bob.Owner));

    rooms.SayGoodbye(bob.Owner);
    rooms.Advance(10);
    EXPECT_FALSE(rooms.Of(eve.Owner).Find(bob.Owner));
    rooms.SayGoodbye(eve.Owner);
    rooms.Advance(10);
    EXPECT_THROW(rooms.Join(bob, room.Invitation.View()), Refusal) << "nobody would come";
}

TEST(RoomRegistryTests, WhoIsOutOfAMatchIsNotInvitedToIt) {
    Loop loop;
    Worker worker(loop);
    RoomRegistry rooms(worker, {.Start = 1}, [](auto&&...) {});
    const Identity eve{"", 1, "eve"};
    const Identity bob{"", 2, "bob"};
    rooms.Join(bob, rooms.Open(eve, RoomMode::Coop).Invitation.View());
    for (const Identity& player : {eve, bob}) {
        rooms.SetReady(player.Owner, true, Faction::Vanguard);
    }
    rooms.Start(eve.Owner, [&](const MatchDescriptor*) { loop.Stop(); });
    loop.Run();
    EXPECT_EQ(rooms.Of(bob.Owner).Now, Room::Phase::Running);
    rooms.Admit(rooms.GiveTicket(eve.Owner).Secret.View(), std::make_shared<Ear>(), "");
    rooms.Advance(2);
    rooms.Advance(1);
    EXPECT_EQ(rooms.Of(eve.Owner).Now, Room::Phase::Running);
    EXPECT_EQ(rooms.Of(bob.Owner).Now, Room::Phase::Ended);
}

}  // namespace
}  // namespace Ordovan::Server
