/*
 * Checks the frames a client sends: orders, steering, and answers to snapshots. Each is written,
 * measured and read back, mostly through ReadClientFrame, which takes all three kinds and returns
 * a variant. Exact sizes are checked too, so a field that grows or shrinks is noticed even if
 * reader and writer still agree.
 */
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Networking/Wire/ClientFrame.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

const MatchStamp Stamp{{0x0123456789abcdef, 7}, 3, 1};
const RecipientBinding Binding{Stamp, "3", "1.1.0", 1, "session", 1};
const EntityKey Building{Stamp.MatchUid, EntityKind::Building, 12};

// Uses the match and epoch of Stamp and the fixed sequence number 5, so the cases differ only in
// kind and payload.
CommandRequest Order(CommandKind kind, CommandPayload payload) {
    return {Stamp.MatchUid, Stamp.Epoch, 5, kind, std::move(payload)};
}

// Repeats the largest allowed id, so that the ids themselves are no reason for a refusal and only
// their count matters.
std::vector<std::int64_t> Selection(std::size_t count) {
    return std::vector<std::int64_t>(count, MaxExactInteger);
}

TEST(ClientFrameTests, EachShapeOfOrderArrives) {
    // The sizes are 55 bytes common to all orders plus the payload. Two unit ids take 1 + 2 * 8 =
    // 17, and a position adds 24. A name takes 2 bytes plus its letters, so "Sprint" after one
    // unit gives 9 + 8 = 17. Thirty units and a target make 55 + 241 + 41 = 337.
    const std::tuple<CommandRequest, std::size_t> cases[] = {
        {Order(CommandKind::Stop, Payload::Units{{1, 2}}), 55 + 17},
        {Order(CommandKind::Move, Payload::UnitsAt{{1}, {1.5, 0, -2}}), 55 + 33},
        {Order(CommandKind::AttackTarget, Payload::UnitsTarget{Selection(30), Building}), 337},
        {Order(CommandKind::SetStance, Payload::UnitsStance{{1}, UnitStance::Standground}), 55 + 10},
        {Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{1}, "Sprint"}), 55 + 17},
        {Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{1}, ""}), 55 + 11},
        {Order(CommandKind::SellBuilding, Payload::Entity{Building}), 55 + 41},
        {Order(CommandKind::SetRallyPoint, Payload::BuildingAt{Building, {1, 2, 3}}), 55 + 65},
        {Order(CommandKind::ProduceUnit, Payload::Production{Building, "HeavyTank"}), 55 + 52},
        {Order(CommandKind::CancelProduction, Payload::Cancellation{Building, 3, "HeavyTank"}), 55 + 57},
        {Order(CommandKind::CancelProduction, Payload::Cancellation{Building, {}, ""}), 55 + 44},
        {Order(CommandKind::PlaceBuilding, Payload::Placement{"Barracks", 2047, 0}), 55 + 18},
        {Order(CommandKind::IonStrike, Payload::At{{1, 2, 3}, "nuke"}), 55 + 30},
        {Order(CommandKind::RequestFullSnapshot, Payload::Snapshot{0}), 55 + 9},
    };
    for (const auto& [order, size] : cases) {
        const auto frame = WriteCommand(order);
        EXPECT_EQ(frame.size(), size);
        EXPECT_EQ(std::string(frame.begin(), frame.begin() + 4), "OVCM");
        EXPECT_EQ(std::get<CommandRequest>(ReadClientFrame(Binding, frame)), order);
    }
}

TEST(ClientFrameTests, OrdersThatCannotBeAreNotEvenSent) {
    const double nowhere = std::numeric_limits<double>::quiet_NaN();
    // Several cases lie just past a limit that the test above still meets: 31 units after 30, and
    // cell 2048 after 2047. With 257 units, a count cut to one byte would read as 1. Stop with an
    // entity has a payload that does not belong to its kind, and the last order has sequence
    // number 0.
    for (const CommandRequest& order : {
             Order(CommandKind::Stop, Payload::Units{}),
             Order(CommandKind::Stop, Payload::Units{Selection(31)}),
             Order(CommandKind::Stop, Payload::Units{Selection(257)}),
             Order(CommandKind::Stop, Payload::Units{{0}}),
             Order(CommandKind::Stop, Payload::Entity{Building}),
             Order(CommandKind::Move, Payload::UnitsAt{{1}, {nowhere, 0, 0}}),
             Order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{1}, std::string(33, 'a')}),
             Order(CommandKind::PlaceBuilding, Payload::Placement{"Barracks", 2048, 0}),
             Order(CommandKind::SellBuilding, Payload::Entity{}),
             CommandRequest{Stamp.MatchUid, Stamp.Epoch, 0, CommandKind::Stop, Payload::Units{{1}}},
         }) {
        EXPECT_THROW(WriteCommand(order), FormatError);
    }
}

TEST(ClientFrameTests, SteeringArrives) {
    const auto begin = WritePossession(Stamp, BeginSteering{42});
    const auto end = WritePossession(Stamp, EndSteering{});
    // These numbers are exact in binary even at low precision, so they can be compared with
    // EXPECT_EQ after the round trip.
    const auto input = WritePossession(Stamp, PossessionInput{{}, 9, 0.5, -1, 1.25, -0.5, true, false});
    EXPECT_EQ(begin.size(), 54u);
    EXPECT_EQ(end.size(), 46u);
    EXPECT_EQ(input.size(), 71u);
    EXPECT_EQ(std::get<BeginSteering>(ReadPossession(Stamp, begin)).UnitId, 42);
    EXPECT_TRUE(std::holds_alternative<EndSteering>(ReadPossession(Stamp, end)));
    const auto read = std::get<PossessionInput>(std::get<PossessionMessage>(ReadClientFrame(Binding, input)));
    EXPECT_EQ(read.Seq, 9);
    EXPECT_EQ(read.MoveX, 0.5);
    EXPECT_EQ(read.MoveZ, -1);
    EXPECT_EQ(read.YawRadians, 1.25);
    EXPECT_EQ(read.PitchRadians, -0.5);
    EXPECT_TRUE(read.Fire);
    EXPECT_FALSE(read.SemiAuto);
    // 1e300 is a finite double and still refused, so the check is not just for NaN and infinity.
    EXPECT_THROW(WritePossession(Stamp, PossessionInput{.Seq = 1, .MoveX = 1e300}), FormatError);
    EXPECT_THROW(ReadPossession({Stamp.MatchUid, 4, 1}, begin), FormatError) << "another match";
}

TEST(ClientFrameTests, AnswersOfAnotherConnectionAreRefused) {
    const SnapshotAcknowledgement answer{17, {1, 2, 3}};
    const auto frame = WriteFrame(Binding, answer);
    // Answers begin with other bytes than orders, which start with OVCM.
    EXPECT_EQ(std::string(frame.begin(), frame.begin() + 4), "PTVO");
    EXPECT_EQ(std::get<SnapshotAcknowledgement>(ReadClientFrame(Binding, frame)), answer);
    EXPECT_EQ(
        std::get<SnapshotRequest>(ReadClientFrame(Binding, WriteFrame(Binding, SnapshotRequest{3}))).KnownRevision, 3);
    // Only the session generation differs, and that is enough for the same bytes to be refused.
    RecipientBinding next = Binding;
    ++next.SessionGeneration;
    EXPECT_THROW(ReadClientFrame(next, frame), FormatError);
}

}  // namespace
}  // namespace Ordovan::Networking
