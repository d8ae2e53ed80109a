/*
 * Checks the two steps that a command passes before a handler sees it. TryNormalize looks at the
 * request itself, that is whether the payload fits the kind and its values lie in range, and
 * returns a cleaned copy or nothing. CheckOwnership then compares the request with the entities of
 * the match, answers with a status and fills the list of units that will obey. The fixture's
 * Policy supplies what both need from outside: known definitions and visible targets.
 */
#include <gtest/gtest.h>
#include <limits>

#include "Base/Enums.h"
#include "Base/Errors.h"
#include "Rules/Commands/CommandChecks.h"
#include "Rules/MatchFixture.h"

namespace Ordovan::Rules {
namespace {

class CommandChecksTests : public ::testing::Test, protected MatchFixture {
protected:
    // Exactly one name is known for each sort, so a PowerPlant ordered as a unit or a HeavyTank
    // placed as a building must be refused.
    CommandChecksTests() {
        Policy.KnowsDefinition = [](EntityKind kind, std::string_view id) {
            return id == (kind == EntityKind::Building ? "PowerPlant" : "HeavyTank");
        };
    }
    // Kind and payload are passed on even when they do not belong together, because the table
    // below needs such mismatches.
    std::optional<CommandRequest> Normalize(CommandKind kind, const CommandPayload& payload) {
        return TryNormalize(Request(kind, payload), Authority.State(), Policy);
    }
    // No entity is added for this key. Normalising looks at its match and kind, and leaves the
    // question whether it exists to CheckOwnership.
    EntityKey Key(EntityKind kind) const { return {Authority.State().MatchUid(), kind, 1}; }
};

TEST_F(CommandChecksTests, TellsWellMadeCommandsFromOthers) {
    const EntityKey unit = Key(EntityKind::Unit);
    const EntityKey building = Key(EntityKind::Building);
    const WorldPosition spot{10, 0, 10};
    // NaN fails ordinary comparisons, so clamping to the map cannot be relied on to catch it. The
    // request has to be refused.
    const double nan = std::numeric_limits<double>::quiet_NaN();
    // The count of an enum is one past its last value, which makes this the smallest stance that
    // does not exist.
    const auto strange = Payload::UnitsStance{{1}, static_cast<UnitStance>(CountOf<UnitStance>)};

    // Most rows come in pairs around a border. Placement takes column 95 but not 96, cancelling
    // takes 64 but neither 0 nor 65, and a snapshot takes 0 but not -1. Names are case-sensitive,
    // so Reclaim passes and reclaim does not, while an ability left empty is fine. Repeated unit
    // ids pass here too; CheckOwnership drops them later.
    const struct {
        // The rows have no names, so a failure reports the source line of its row instead.
        int Line;
        bool Good;
        CommandKind Kind;
        CommandPayload Content;
    } cases[] = {
        {__LINE__, true, CommandKind::Move, Payload::UnitsAt{{1, 1}, spot}},
        {__LINE__, false, CommandKind::Move, Payload::Units{{1}}},
        {__LINE__, false, CommandKind::Move, Payload::UnitsAt{{}, spot}},
        {__LINE__, false, CommandKind::Move, Payload::UnitsAt{{0}, spot}},
        {__LINE__, false, CommandKind::Move, Payload::UnitsAt{{MaxExactInteger + 1}, spot}},
        {__LINE__, false, CommandKind::Move, Payload::UnitsAt{{1}, {nan, 0, 0}}},
        {__LINE__, true, CommandKind::SetStance, Payload::UnitsStance{{1}, UnitStance::Standground}},
        {__LINE__, false, CommandKind::SetStance, strange},
        {__LINE__, true, CommandKind::AttackTarget, Payload::UnitsTarget{{1}, building}},
        {__LINE__, true, CommandKind::AttackTarget, Payload::UnitsTarget{{1}, unit}},
        {__LINE__, false, CommandKind::AttackTarget, Payload::UnitsTarget{{1}, Key(EntityKind::Resource)}},
        {__LINE__, false, CommandKind::AttackTarget, Payload::UnitsTarget{{1}, {FreshUid(), EntityKind::Unit, 1}}},
        {__LINE__, false, CommandKind::LoadTransport, Payload::UnitsTarget{{1}, building}},
        {__LINE__, false, CommandKind::SellBuilding, Payload::Entity{unit}},
        {__LINE__, true, CommandKind::SellBuilding, Payload::Entity{building}},
        {__LINE__, false, CommandKind::SetRallyPoint, Payload::BuildingAt{unit, spot}},
        {__LINE__, true, CommandKind::UseUnitAbility, Payload::UnitsAbility{{1}, ""}},
        {__LINE__, true, CommandKind::UseUnitAbility, Payload::UnitsAbility{{1}, "Reclaim"}},
        {__LINE__, false, CommandKind::UseUnitAbility, Payload::UnitsAbility{{1}, "reclaim"}},
        {__LINE__, true, CommandKind::IonStrike, Payload::At{spot, "nuke"}},
        {__LINE__, false, CommandKind::IonStrike, Payload::At{spot, "Nuke"}},
        {__LINE__, true, CommandKind::Airdrop, Payload::At{spot}},
        {__LINE__, false, CommandKind::Airdrop, Payload::At{spot, "ion"}},
        {__LINE__, true, CommandKind::ProduceUnit, Payload::Production{building, "HeavyTank"}},
        {__LINE__, false, CommandKind::ProduceUnit, Payload::Production{building, "PowerPlant"}},
        {__LINE__, false, CommandKind::ProduceUnit, Payload::Production{building, ""}},
        {__LINE__, true, CommandKind::CancelProduction, Payload::Cancellation{building}},
        {__LINE__, true, CommandKind::CancelProduction, Payload::Cancellation{building, 64, "HeavyTank"}},
        {__LINE__, false, CommandKind::CancelProduction, Payload::Cancellation{building, 65}},
        {__LINE__, false, CommandKind::CancelProduction, Payload::Cancellation{building, 0}},
        {__LINE__, false, CommandKind::CancelProduction, Payload::Cancellation{building, 1, "Nobody"}},
        {__LINE__, true, CommandKind::PlaceBuilding, Payload::Placement{"PowerPlant", 95, 0}},
        {__LINE__, false, CommandKind::PlaceBuilding, Payload::Placement{"PowerPlant", 96, 0}},
        {__LINE__, false, CommandKind::PlaceBuilding, Payload::Placement{"PowerPlant", 0, -1}},
        {__LINE__, false, CommandKind::PlaceBuilding, Payload::Placement{"HeavyTank", 0, 0}},
        {__LINE__, true, CommandKind::RequestFullSnapshot, Payload::Snapshot{}},
        {__LINE__, true, CommandKind::RequestFullSnapshot, Payload::Snapshot{0}},
        {__LINE__, false, CommandKind::RequestFullSnapshot, Payload::Snapshot{-1}},
    };
    for (const auto& c : cases) {
        EXPECT_EQ(Normalize(c.Kind, c.Content).has_value(), c.Good) << "line " << c.Line;
    }
}

TEST_F(CommandChecksTests, BringsPositionsOntoTheGroundOfTheMap) {
    // The map is 96 cells of 8 wide, so its far edge is 768. Positions outside are moved to the
    // nearest edge, here from -5 to 0 and from 100000 to 768, and the height becomes 0.
    const auto moved = Normalize(CommandKind::Move, Payload::UnitsAt{{1}, {-5, 3, 100000}});
    EXPECT_EQ(std::get<Payload::UnitsAt>(moved->Payload).Position, (WorldPosition{0, 0, 768}));
    // A strike sent without a name gets ion filled in, so later steps need not know about the
    // default.
    const auto strike = Normalize(CommandKind::IonStrike, Payload::At{{1, 1, 1}});
    EXPECT_EQ(strike->Payload, CommandPayload(Payload::At{{1, 0, 1}, "ion"}));
    // Normalising a second time must change nothing, otherwise the result would depend on how
    // often a request was checked.
    EXPECT_EQ(TryNormalize(*strike, Authority.State(), Policy), strike);
}

TEST_F(CommandChecksTests, APayloadTakesThirtyUnits) {
    // All ids are the same, which shows that the limit counts entries and not different units.
    const auto stop = [&](std::size_t units) {
        return Normalize(CommandKind::Stop, Payload::Units{std::vector<std::int64_t>(units, 1)}).has_value();
    };
    EXPECT_TRUE(stop(30));
    EXPECT_FALSE(stop(31));
}

TEST_F(CommandChecksTests, OnlyOwnLivingUnitsObey) {
    const EntityKey own = AddUnit(PlayerOwner, 1, 1);
    const EntityKey dead = AddUnit(PlayerOwner, 1, 1, "HeavyTank");
    // The dead tank is still in the match with no hit points, unlike id 99 below, which was never
    // there. Both must drop out.
    SetHitPoints(dead, 0);
    const EntityKey foreign = AddUnit(AllyOwner, 1, 1);
    const EntityKey second = AddUnit(PlayerOwner, 1, 1);

    // Both checks write to the same list, so the second one also shows that keys left from an
    // earlier call are cleared.
    std::vector<EntityKey> selection;
    const auto check = [&](std::vector<std::int64_t> ids) {
        return CheckOwnership(Authority.State(), *Player, Request(CommandKind::Stop, Payload::Units{ids}), Policy,
                              selection);
    };
    // One fit unit is enough for the command to be accepted. The others are dropped silently, the
    // order of the request is kept, and second, though named twice, appears once at its first
    // place.
    EXPECT_EQ(check({second.Id, dead.Id, own.Id, foreign.Id, second.Id, 99}), CommandStatus::Accepted);
    EXPECT_EQ(selection, (std::vector{second, own}));
    // When nobody is left the answer is NoOp, even though one of the units belongs to somebody
    // else.
    EXPECT_EQ(check({dead.Id, foreign.Id, 99}), CommandStatus::NoOp);
    EXPECT_TRUE(selection.empty());
}

TEST_F(CommandChecksTests, TargetsAreAttackedOrServedByTheRightSide) {
    const EntityKey tank = AddUnit(PlayerOwner, 1, 1);
    const EntityKey own = AddBuilding(PlayerOwner, 1, 1);
    const EntityKey allied = AddBuilding(AllyOwner, 1, 1);
    const EntityKey hostile = AddBuilding(EnemyOwner, 1, 1);
    const EntityKey neutral = AddBuilding(0, 1, 1);
    const auto check = [&](CommandKind kind, const EntityKey& target) {
        std::vector<EntityKey> selection;
        // One branch has to name CommandPayload, because the two payload types have no common type
        // for the conditional.
        const CommandPayload payload = kind == CommandKind::AttackTarget
                                           ? CommandPayload(Payload::UnitsTarget{{tank.Id}, target})
                                           : Payload::Entity{target};
        return CheckOwnership(Authority.State(), *Player, Request(kind, payload), Policy, selection);
    };
    // A hidden hostile building gets the same NoOp as id 99, which does not exist, so the answer
    // does not give away that something stands there. Own buildings are judged alike whether
    // visible or not. Neutral ones may be attacked but not sold.
    const struct {
        EntityKey Target;
        bool Visible;
        CommandStatus Attack;
        CommandStatus Sell;
    } cases[] = {
        {own, true, CommandStatus::Unauthorized, CommandStatus::Accepted},
        {own, false, CommandStatus::Unauthorized, CommandStatus::Accepted},
        {allied, true, CommandStatus::Unauthorized, CommandStatus::Unauthorized},
        {hostile, true, CommandStatus::Accepted, CommandStatus::Unauthorized},
        {hostile, false, CommandStatus::NoOp, CommandStatus::NoOp},
        {neutral, true, CommandStatus::Accepted, CommandStatus::Unauthorized},
        {{own.MatchUid, EntityKind::Building, 99}, true, CommandStatus::NoOp, CommandStatus::NoOp},
    };
    for (const auto& c : cases) {
        // The switch holds for all targets at once, so it must be set before both checks of the
        // row.
        Policy.TargetsVisible = c.Visible;
        EXPECT_EQ(check(CommandKind::AttackTarget, c.Target), c.Attack) << c.Target.Id;
        EXPECT_EQ(check(CommandKind::SellBuilding, c.Target), c.Sell) << c.Target.Id;
    }
}

}  // namespace
}  // namespace Ordovan::Rules
