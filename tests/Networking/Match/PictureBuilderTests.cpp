#include <algorithm>
#include <gtest/gtest.h>
#include <limits>
#include <set>

#include "Base/Errors.h"
#include "Networking/Carriage.h"
#include "Networking/WatchedBattle.h"

namespace Ordovan::Networking {

using namespace Match;
using namespace Commanders;
namespace {

std::set<int> SetOf(const SharedList<int>& cells) {
    return {cells->begin(), cells->end()};
}

/// All but what a player can't know of crystal.
void ExpectSame(const PlayerPicture& seat, const PlayerPicture& client) {
    EXPECT_EQ(client.Player, seat.Player);
    EXPECT_EQ(*client.Players, *seat.Players);
    EXPECT_EQ(client.Kind, seat.Kind);
    EXPECT_EQ(client.Phase, seat.Phase);
    EXPECT_EQ(client.Economy, seat.Economy);
    EXPECT_EQ(*client.Buildings, *seat.Buildings);
    EXPECT_EQ(*client.Queues, *seat.Queues);
    EXPECT_EQ(*client.Harvesters, *seat.Harvesters);
    EXPECT_EQ(*client.Stances, *seat.Stances);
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
    EXPECT_TRUE(std::ranges::equal(*view.Entities, *drawn.Entities,
                                   [](const auto& a, const auto& b) { return *a == InSteps(*b); }));
    EXPECT_EQ(view.Fog.Revision, drawn.Fog.Revision);
    EXPECT_EQ(SetOf(view.Fog.VisibleCells), SetOf(drawn.Fog.VisibleCells));
    EXPECT_EQ(SetOf(view.Fog.ExploredCells), SetOf(drawn.Fog.ExploredCells));
    EXPECT_EQ(*view.Readouts, *drawn.Readouts);
    EXPECT_EQ(*view.AbilityReadouts, *drawn.AbilityReadouts);
    EXPECT_EQ(view.Storm, drawn.Storm);
    EXPECT_EQ(*view.Crates, *drawn.Crates);
    EXPECT_EQ(*view.Wrecks, *drawn.Wrecks);
    EXPECT_EQ(*view.ToxicZones, *drawn.ToxicZones);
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

TEST(PictureBuilderTests, AWholeBattleArrivesAsItIsDrawn) {
    for (const char* biome : {"temperate", "river"}) {
        WatchedBattle battle(biome);
        Carriage carriage(battle.Bootstrap());
        std::size_t shots = 0;
        while (!battle.Match.Referee().Result()) {
            battle.Play(3.1);
            const auto drawn = battle.Draw();
            const auto arrived = carriage.Carry(*drawn);
            ASSERT_TRUE(arrived);
            ExpectSame(*drawn, *arrived);
            ASSERT_FALSE(HasFailure()) << biome << " after " << drawn->ElapsedSeconds << " seconds";
            shots += arrived->View->Readouts->size();
        }
        EXPECT_GT(shots, 0u) << "there was no battle";
    }
}

/// What hardly ever happens in a battle between computers.
TEST(PictureBuilderTests, RareThingsArriveToo) {
    WatchedBattle battle;
    battle.Play(120);
    PlayerPicture drawn = *battle.Draw();
    const auto tank = battle.Match.Rules().Authority.TryAddEntity(EntityKind::Unit, "HeavyTank", WatchedBattle::Player,
                                                                  {100, 0, 100}, 50, 100);
    battle.Play(0.2);
    drawn = *battle.Draw();
    ViewProjection view = *drawn.View;
    const auto unit = view.Find(*tank);
    ASSERT_TRUE(unit);
    const WorldPosition place{1.0 / 3, 0, -2.5};
    view.Readouts = Share<ProjectedReadout>({{.Kind = CombatReadoutKind::Hit,
                                              .Target = *tank,
                                              .Position = place,
                                              .Weapon = "Toxin",
                                              .Damage = 2.5,
                                              .ImpactAt = 130},
                                             {.Kind = CombatReadoutKind::Shot, .Attacker = *tank, .Origin = place}});
    view.AbilityReadouts = Share<AbilityReadout>({{.Kind = CommandKind::Airdrop,
                                                   .Owner = WatchedBattle::Player,
                                                   .Position = place,
                                                   .StartedAt = 1,
                                                   .ImpactAt = 2,
                                                   .Event = StrikeEvent::AirdropDrop,
                                                   .LaunchOrigin = place,
                                                   .Faction = Faction::Syndicate}});
    view.ToxicZones = Share<ToxicZoneSnapshot>({{place, 64, 175}});
    view.OwnSupport = Share<SupportSnapshot>({{*tank, WatchedBattle::Player, *tank, true, 12.5}});
    view.OwnCaptures = Share<NeutralCaptureSnapshot>({{*tank, *tank, 0.5, WatchedBattle::Player}});
    view.OwnTransports = Share<TransportSnapshot>({{*tank, WatchedBattle::Player, 4, {{"Sniper", 3, 10}}}});
    view.OwnUnitAbilities = Share<UnitAbilitySnapshot>({{*tank, "TurboEscape", 5, 9, 1.5}});
    view.OwnReclaimArmed = Share<EntityKey>({*tank});
    view.OwnOrders = Share<OwnOrderSnapshot>({{*tank, OrderMarkerKind::Capture, place, *tank, place, {place, place}}});
    view.SupplyTrucks = Share<SupplyTruckSnapshot>({{*tank, -1, SupplyDeployState::Deploying, 7, 900, 2, 130.5, 24}});
    drawn.View = std::make_shared<const ViewProjection>(view);
    drawn.Steered = SteeredUnit{.Unit = *tank,
                                .Position = unit->Position,
                                .HeadingRadians = unit->Heading,
                                .Speed = 12.5,
                                .LastInput = 7,
                                .InputSeconds = 0.25,
                                .Turret = SteeredUnit::Gun{1.25, -0.5},
                                .Special = SteeredUnit::Ability{"Sprint", 1.5, 20}};
    drawn.Stances = Share<GivenStance>({{*tank, UnitStance::Standground}});
    drawn.Verdict = MatchVerdict{MatchOutcome::Defeat, "timeout"};
    drawn.Phase = MatchPhase::Ended;

    Carriage carriage(battle.Bootstrap());
    const PlayerNews news{{50, 75.5}, PossessionRefusal::Cooldown, 3};
    const auto arrived = carriage.Carry(drawn, news);
    ASSERT_TRUE(arrived);
    ExpectSame(drawn, *arrived);
    EXPECT_EQ(carriage.Builder.News(), news);
}

TEST(PictureBuilderTests, WhatDidNotChangeIsTheSameObject) {
    WatchedBattle battle;
    battle.Play(200);
    Carriage first(battle.Bootstrap());
    const auto before = first.Carry(*battle.Draw());
    const auto again = first.Carry(*battle.Draw());
    // Everything is sent anew.
    Carriage second(battle.Bootstrap(), again);
    for (const auto& after : {again, second.Carry(*battle.Draw())}) {
        EXPECT_EQ(after->View->Entities, before->View->Entities);
        EXPECT_EQ(after->View->Fog, before->View->Fog);
        EXPECT_EQ(after->View->Garrisons, before->View->Garrisons);
        EXPECT_EQ(after->Buildings, before->Buildings);
        EXPECT_EQ(after->Queues, before->Queues);
        EXPECT_EQ(after->Crystal, before->Crystal);
        EXPECT_EQ(after->Players, before->Players);
    }
}

TEST(PictureBuilderTests, CrystalOutOfSightStaysAsItWasSeen) {
    WatchedBattle battle;
    Carriage carriage(battle.Bootstrap());
    PlayerPicture drawn = *battle.Draw();
    const int width = drawn.View->Fog.GridWidth;
    const auto see = [&](std::vector<int> cells, std::vector<ResourceCellSnapshot> crystal) {
        ViewProjection view = *drawn.View;
        view.Fog.VisibleCells = Share(std::move(cells));
        drawn.View = std::make_shared<const ViewProjection>(view);
        drawn.Crystal = Share(std::move(crystal));
        return *carriage.Carry(drawn)->Crystal;
    };
    const std::vector<ResourceCellSnapshot> start = *drawn.Crystal;
    ASSERT_GE(start.size(), 2u);
    const auto cellOf = [&](std::size_t i) { return start[i].Cell.X + start[i].Cell.Z * width; };
    std::vector<ResourceCellSnapshot> now = start;
    now[0].Amount /= 2;
    now[1].Amount /= 2;
    std::vector<ResourceCellSnapshot> known = start;
    EXPECT_EQ(see({}, now), known) << "as the map has it";
    known[0] = now[0];
    EXPECT_EQ(see({cellOf(0)}, now), known);
    now.erase(now.begin());
    EXPECT_EQ(see({}, now), known) << "nobody saw it go";
    known.erase(known.begin());
    EXPECT_EQ(see({cellOf(0)}, now), known);
}

TEST(PictureBuilderTests, WhatNoMatchHasIsRefused) {
    WatchedBattle battle;
    battle.Play(10);
    const auto drawn = battle.Draw();
    const auto carry = [&](const auto& spoil) {
        ViewProjection view = *drawn->View;
        std::vector<std::shared_ptr<const ViewEntity>> entities = *view.Entities;
        ViewEntity entity = *entities.back();
        spoil(view, entity);
        entities.back() = std::make_shared<const ViewEntity>(entity);
        view.Entities = Share(std::move(entities));
        PlayerPicture picture = *drawn;
        picture.View = std::make_shared<const ViewProjection>(std::move(view));
        Carriage(battle.Bootstrap()).Carry(picture);
    };
    EXPECT_NO_THROW(carry([](auto&, auto&) {}));
    using Spoil = void (*)(ViewProjection&, ViewEntity&);
    const std::pair<std::string_view, Spoil> cases[] = {
        {"east of the map", [](auto&, auto& entity) { entity.Position.X = 769; }},
        {"west of the map", [](auto&, auto& entity) { entity.Position.X = -1; }},
        {"in the next galaxy", [](auto&, auto& entity) { entity.Position.Z = 1e18; }},
        {"in the sky", [](auto&, auto& entity) { entity.Position.Y = 1e18; }},
        {"giddy", [](auto&, auto& entity) { entity.Heading = 1e18; }},
        {"as large as the world", [](auto&, auto& entity) { entity.SelectionRadius = 1e18; }},
        {"a hero of all wars", [](auto&, auto& entity) { entity.Rank = std::numeric_limits<int>::max(); }},
        {"at the end of time", [](auto& view, auto&) { view.ServerTime = 1e18; }},
    };
    for (const auto& [what, spoil] : cases) {
        EXPECT_THROW(carry(spoil), FormatError) << what;
    }
}

TEST(PictureBuilderTests, APlayersOwnAffairsAreToldOnceAndAboutNobodyElse) {
    WatchedBattle battle;
    battle.Play(10);
    auto& authority = battle.Match.Rules().Authority;
    const auto own = authority.TryAddEntity(EntityKind::Unit, "APC", WatchedBattle::Player, {100, 0, 100}, 50, 100);
    const auto strange = authority.TryAddEntity(EntityKind::Unit, "APC", -1, {104, 0, 100}, 50, 100);
    battle.Play(0.2);
    PlayerPicture drawn = *battle.Draw();
    ASSERT_TRUE(drawn.View->Find(*strange));
    const SharedList<BuildingSnapshot> buildings = drawn.Buildings;
    std::vector<BuildingSnapshot> twice = *buildings;
    twice.insert(twice.end(), buildings->begin(), buildings->end());
    drawn.Buildings = Share(std::move(twice));
    ViewProjection view = *drawn.View;
    const TransportSnapshot transport{*own, WatchedBattle::Player, 4, {}};
    view.OwnTransports = Share<TransportSnapshot>({transport, transport, {*strange, WatchedBattle::Player, 4, {}}});
    drawn.View = std::make_shared<const ViewProjection>(view);

    const auto arrived = Carriage(battle.Bootstrap()).Carry(drawn);
    EXPECT_EQ(*arrived->View->OwnTransports, std::vector{transport});
    EXPECT_EQ(*arrived->Buildings, *buildings);
}

}  // namespace
}  // namespace Ordovan::Networking
