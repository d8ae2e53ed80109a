/*
 * Checks that a picture drawn on the server's side of a battle reaches the client unchanged after
 * it was written, sent in frames and built again. A WatchedBattle draws the pictures and a
 * Carriage takes them across, keeping its state from one Carry to the next. PartsOf takes a
 * picture apart, ExpectSameParts compares both sides, and ExpectAllFilled makes sure that
 * hand-made samples would show a lost member. Further tests cover the reuse of unchanged lists,
 * crystal out of sight, values to be refused and records to be dropped.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <limits>
#include <set>

#include "Base/Errors.h"
#include "Networking/Carriage.h"
#include "Networking/Members.h"
#include "Networking/WatchedBattle.h"

namespace Ordovan::Networking {

using namespace Match;
using namespace Commanders;
namespace {

// Pictures are taken apart into all that they consist of: what is new stops the build here, and is tried like the rest.

auto PartsOf(const PlayerPicture& picture) {
    // The binding must name each member in its declared order, so a member added to PlayerPicture
    // breaks the build until it is listed here and in the tie.
    const auto& [player, players, missing, kind, phase, view, economy, buildings, queues, harvesters, stances, crystal,
                 isTechUnlocked, steered, score, elapsed, remaining, verdict] = picture;
    return std::tie(player, players, missing, kind, phase, view, economy, buildings, queues, harvesters, stances,
                    crystal, isTechUnlocked, steered, score, elapsed, remaining, verdict);
}

// The tuple refers to the members of the view itself and copies nothing, so it must not outlive
// the view. Part numbers in failure messages count from 0 in this order: 6 is the entities, 7 the
// fog.
auto PartsOf(const ViewProjection& view) {
    const auto& [stamp, content, rules, revision, time, team, entities, fog, readouts, strikes, storm, crates, wrecks,
                 toxicZones, garrisons, controlPoints, bridges, supplyTrucks, support, captures, transports,
                 unitAbilities, abilities, orders, reclaimers] = view;
    return std::tie(stamp, content, rules, revision, time, team, entities, fog, readouts, strikes, storm, crates,
                    wrecks, toxicZones, garrisons, controlPoints, bridges, supplyTrucks, support, captures, transports,
                    unitAbilities, abilities, orders, reclaimers);
}

// Serves the parts that no other overload takes and compares them with their own ==.
template <typename Part>
void ExpectSame(const Part& drawn, const Part& arrived) {
    EXPECT_EQ(arrived, drawn);
}
// Compares what the lists hold, because each side has list objects of its own.
template <typename Item>
void ExpectSame(const SharedList<Item>& drawn, const SharedList<Item>& arrived) {
    EXPECT_EQ(*arrived, *drawn);
}
// The lists hold pointers, so the entities behind them are compared. The drawn one goes through
// InSteps first, because an entity is expected to arrive in that form and not with the exact
// numbers it was drawn with.
void ExpectSame(const SharedList<std::shared_ptr<const ViewEntity>>& drawn,
                const SharedList<std::shared_ptr<const ViewEntity>>& arrived) {
    EXPECT_TRUE(std::ranges::equal(*arrived, *drawn, [](const auto& a, const auto& b) { return *a == InSteps(*b); }));
}
/// A player can't know all of it.
void ExpectSame(const SharedList<ResourceCellSnapshot>&, const SharedList<ResourceCellSnapshot>&) {}
// The order of the cells doesn't matter, so both lists are compared as sets: {3, 1} equals {1, 3}.
void ExpectSame(const ViewFog& drawn, const ViewFog& arrived) {
    const auto setOf = [](const SharedList<int>& cells) { return std::set(cells->begin(), cells->end()); };
    EXPECT_EQ(arrived.Revision, drawn.Revision);
    EXPECT_EQ(setOf(arrived.VisibleCells), setOf(drawn.VisibleCells));
    EXPECT_EQ(setOf(arrived.ExploredCells), setOf(drawn.ExploredCells));
}

// Has to stand above ExpectSameParts, because ordinary lookup in a template finds only what is
// declared before it. Without this line the generic overload would take the view and compare two
// pointers, which differ.
void ExpectSame(const std::shared_ptr<const ViewProjection>& drawn,
                const std::shared_ptr<const ViewProjection>& arrived);

// Goes through the tuple by index and lets the overloads of ExpectSame choose the comparison. The
// view is itself part 5 of a picture and leads back here through its overload, so a difference in
// the fog is traced as part 7 within part 5.
template <typename Record>
void ExpectSameParts(const Record& drawn, const Record& arrived) {
    const auto all = [&]<std::size_t... I>(std::index_sequence<I...>) {
        const auto one = [](std::size_t number, const auto& before, const auto& after) {
            SCOPED_TRACE("part " + std::to_string(number));
            ExpectSame(before, after);
        };
        (one(I, std::get<I>(PartsOf(drawn)), std::get<I>(PartsOf(arrived))), ...);
    };
    all(std::make_index_sequence<std::tuple_size_v<decltype(PartsOf(drawn))>>());
}
void ExpectSame(const std::shared_ptr<const ViewProjection>& drawn,
                const std::shared_ptr<const ViewProjection>& arrived) {
    ExpectSameParts(*drawn, *arrived);
}

/// What has its default would arrive as well if nobody sent it.
template <typename Record>
void ExpectOwnValues(const std::vector<Record>& samples, std::size_t part) {
    // An empty list proves nothing about its records, so it counts as a missing sample.
    EXPECT_FALSE(samples.empty()) << "part " << part << " needs a sample";
    // Only aggregates are taken apart by MembersOf; for other items it is enough that the list
    // holds one.
    if constexpr (std::is_aggregate_v<Record>) {
        // The index travels as a type, since the value of a function parameter can't be a template
        // argument of std::get.
        const auto expect = [&]<std::size_t Member>(std::integral_constant<std::size_t, Member>) {
            const Record standard{};
            const auto differs = [&](const Record& sample) {
                return std::get<Member>(MembersOf(sample)) != std::get<Member>(MembersOf(standard));
            };
            // One sample that differs from the default is enough for a member, and different
            // samples may serve different members. In RareThingsArriveToo the Hit readout sets
            // Damage and the Shot readout sets Attacker.
            EXPECT_TRUE(std::ranges::any_of(samples, differs))
                << "member " << Member << " of part " << part << " needs a sample";
        };
        [&]<std::size_t... Member>(std::index_sequence<Member...>) {
            (expect(std::integral_constant<std::size_t, Member>()), ...);
        }
        (std::make_index_sequence<MemberCount<Record>::Value()>());
    }
}

// The overloads of SamplesOf turn lists and optional values into a plain vector. A part that none
// of them takes, such as a number, is passed over by ExpectAllFilled.
template <typename Item>
std::vector<Item> SamplesOf(const SharedList<Item>& list) {
    return *list;
}
/// Names are told before the match.
std::vector<PlayerSeat> SamplesOf(const SharedList<MatchPlayer>& players) {
    std::vector<PlayerSeat> seats;
    std::ranges::transform(*players, std::back_inserter(seats), &MatchPlayer::Seat);
    return seats;
}
// Copies the entities out of their pointers; a pointer is no aggregate, so the members behind it
// would go unchecked.
std::vector<ViewEntity> SamplesOf(const SharedList<std::shared_ptr<const ViewEntity>>& list) {
    std::vector<ViewEntity> entities;
    std::ranges::transform(*list, std::back_inserter(entities), [](const auto& entity) { return *entity; });
    return entities;
}
// A value that is not set gives no sample and so fails like an empty list.
template <typename Value>
std::vector<Value> SamplesOf(const std::optional<Value>& value) {
    return value ? std::vector{*value} : std::vector<Value>();
}

template <typename Record>
void ExpectAllFilled(const Record& record) {
    std::size_t number = 0;
    const auto one = [&number]<typename Part>(const Part& part) {
        if constexpr (requires { SamplesOf(part); }) {
            ExpectOwnValues(SamplesOf(part), number);
        }
        // Counts the parts passed over as well, so that the number matches the position in
        // PartsOf.
        ++number;
    };
    std::apply([&](const auto&... parts) { (one(parts), ...); }, PartsOf(record));
}

// One Carriage serves the whole battle, so each picture meets the state that the earlier ones left
// at both ends.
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
            ExpectSameParts(*drawn, *arrived);
            // Stops at the first picture that differs, since later ones could repeat the same
            // failures many times.
            ASSERT_FALSE(HasFailure()) << biome << " after " << drawn->ElapsedSeconds << " seconds";
            // Without a single readout their comparison would have passed on empty lists alone.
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
    // The new tank has to be in the picture before it can be changed there, so the battle plays on
    // a little and is drawn again.
    battle.Play(0.2);
    drawn = *battle.Draw();
    ViewProjection view = *drawn.View;
    const auto unit = view.Find(*tank);
    ASSERT_TRUE(unit);
    // A third has no exact binary form, so a coordinate shortened on the way would no longer be
    // equal.
    const WorldPosition place{1.0 / 3, 0, -2.5};
    std::vector<std::shared_ptr<const ViewEntity>> entities = *view.Entities;
    ViewEntity busy = *unit;
    busy.TargetKey = *tank;
    busy.AimPosition = place;
    busy.AimYaw = 1.25;
    busy.Rank = 2;
    busy.IsReversing = true;
    busy.IsGarrisoned = true;
    busy.Faction = Faction::Syndicate;
    busy.IsRemembered = true;
    busy.Heading = 0.5;
    // Put into steps here, so that the heading given to Steered below is the one that the entity
    // arrives with.
    busy = InSteps(busy);
    *std::ranges::find(entities, unit) = std::make_shared<const ViewEntity>(busy);
    const auto building =
        std::ranges::find(entities, EntityKind::Building, [](const auto& each) { return each->Key.Kind; });
    ViewEntity begun = **building;
    begun.IsBuilt = false;
    begun.BuildProgress = 0.5;
    *building = std::make_shared<const ViewEntity>(InSteps(begun));
    view.Entities = Share(std::move(entities));
    view.Storm = IonStormSnapshot{true, 100.5, 160};
    // A list in a picture is not altered in place: it is copied, changed and shared anew. The
    // calls of front() need a battle with at least one garrison, control point and ability.
    std::vector<GarrisonStructureSnapshot> garrisons = *view.Garrisons;
    garrisons.front().State = StructureState::Intact;
    garrisons.front().HitPoints = 50;
    garrisons.front().OccupantOwner = WatchedBattle::Player;
    garrisons.front().OccupantTeam = 1;
    garrisons.front().Occupants = {*tank};
    view.Garrisons = Share(std::move(garrisons));
    std::vector<ControlPointSnapshot> points = *view.ControlPoints;
    points.front().OwnerTeam = 1;
    points.front().Owner = WatchedBattle::Player;
    points.front().CapturingTeam = 2;
    points.front().Contested = true;
    view.ControlPoints = Share(std::move(points));
    std::vector<AbilitySnapshot> abilities = *view.OwnAbilities;
    abilities.front().Available = true;
    abilities.front().Unlocked = true;
    view.OwnAbilities = Share(std::move(abilities));
    view.Readouts = Share<ProjectedReadout>({{.Kind = CombatReadoutKind::Hit,
                                              .Target = *tank,
                                              .Position = place,
                                              .Cause = DamageCause::Toxin,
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
    view.Wrecks = Share<WreckSnapshot>({{3, "APC", Faction::Syndicate, place, 1.5, 10, 90, 0.25, true}});
    view.Bridges = Share<BridgeSnapshot>({{2, place, 24, 8, 300, 400, true, {place}}});
    view.ToxicZones = Share<ToxicZoneSnapshot>({{place, 64, 175}});
    view.OwnSupport = Share<SupportSnapshot>({{*tank, WatchedBattle::Player, *tank, true, 12.5}});
    view.OwnCaptures = Share<NeutralCaptureSnapshot>({{*tank, *tank, 0.5, WatchedBattle::Player}});
    view.OwnTransports = Share<TransportSnapshot>({{*tank, WatchedBattle::Player, 4, {{"Sniper", 3, 10, *tank}}}});
    view.OwnUnitAbilities = Share<UnitAbilitySnapshot>({{*tank, "TurboEscape", 5, 9, 1.5}});
    view.OwnReclaimArmed = Share<EntityKey>({*tank});
    view.OwnOrders = Share<OwnOrderSnapshot>({{*tank, OrderMarkerKind::Capture, place, *tank, place, {place}}});
    view.SupplyTrucks = Share<SupplyTruckSnapshot>({{*tank, -1, SupplyDeployState::Deploying, 7, 900, 2, 130.5, 24}});
    drawn.View = std::make_shared<const ViewProjection>(view);
    drawn.Steered = SteeredUnit{.Unit = *tank,
                                .Position = unit->Position,
                                .HeadingRadians = busy.Heading,
                                .Speed = 12.5,
                                .LastInput = 7,
                                .InputSeconds = 0.25,
                                .Turret = SteeredUnit::Gun{1.25, -0.5},
                                .Special = SteeredUnit::Ability{"Sprint", 1.5, 20}};
    std::vector<ProductionQueueSnapshot> queues = *drawn.Queues;
    queues.front().Items = {{"HeavyTank", 5, 20, 0.75, true}};
    queues.front().RallyPoint = place;
    drawn.Queues = Share(std::move(queues));
    drawn.Harvesters = Share<HarvesterSnapshot>(
        {{*tank, WatchedBattle::Player, HarvesterState::Harvesting, 40, 700, CellCoordinate{3, 4}, *tank}});
    drawn.Stances = Share<GivenStance>({{*tank, UnitStance::Standground}});
    drawn.Verdict = MatchVerdict{MatchOutcome::Defeat, "timeout"};
    drawn.Phase = MatchPhase::Ended;
    ExpectAllFilled(drawn);
    // The view needs a call of its own, since no SamplesOf takes the pointer to it and the call
    // above passes over it.
    ExpectAllFilled(view);

    Carriage carriage(battle.Bootstrap());
    const PlayerNews news{{50, 75.5}, PossessionRefusal::Cooldown, 3};
    const auto arrived = carriage.Carry(drawn, news);
    ASSERT_TRUE(arrived);
    ExpectSameParts(drawn, *arrived);
    EXPECT_EQ(carriage.Builder.News(), news);
}

// The battle stands still between the draws, so their contents are equal. The lists are compared
// without a star, as objects and not by content: the builder has to hand on the old list when
// nothing in it changed. The second Carriage has received nothing yet but is given the former
// picture, and must still reuse its lists.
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
    // Sends a picture in which only these cells are visible and this crystal exists, and returns
    // what the client then believes. The changes stay in drawn, and the one Carriage keeps the
    // client's memory between calls.
    const auto see = [&](std::vector<int> cells, std::vector<ResourceCellSnapshot> crystal) {
        ViewProjection view = *drawn.View;
        view.Fog.VisibleCells = Share(std::move(cells));
        drawn.View = std::make_shared<const ViewProjection>(view);
        drawn.Crystal = Share(std::move(crystal));
        return *carriage.Carry(drawn)->Crystal;
    };
    const std::vector<ResourceCellSnapshot> start = *drawn.Crystal;
    // Two fields are needed: the first comes into sight, the second stays hidden throughout.
    ASSERT_GE(start.size(), 2u);
    // Cells are numbered row by row: with a width of 100, X 3 and Z 2 give 203.
    const auto cellOf = [&](std::size_t i) { return start[i].Cell.X + start[i].Cell.Z * width; };
    std::vector<ResourceCellSnapshot> now = start;
    now[0].Amount /= 2;
    now[1].Amount /= 2;
    std::vector<ResourceCellSnapshot> known = start;
    EXPECT_EQ(see({}, now), known) << "as the map has it";
    known[0] = now[0];
    // Only the first field is seen, so only its amount is corrected. If both had begun at 100, the
    // client now believes in 50 and 100, though the server has 50 in each.
    EXPECT_EQ(see({cellOf(0)}, now), known);
    now.erase(now.begin());
    EXPECT_EQ(see({}, now), known) << "nobody saw it go";
    known.erase(known.begin());
    // A visible cell without crystal takes the field off the client's list.
    EXPECT_EQ(see({cellOf(0)}, now), known);
}

TEST(PictureBuilderTests, WhatNoMatchHasIsRefused) {
    WatchedBattle battle;
    battle.Play(10);
    const auto drawn = battle.Draw();
    // Spoils a copy of the view or of its last entity and sends it through a new Carriage, so that
    // a refused picture can't affect the next case.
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
    // The same way has to work with nothing spoiled; otherwise the exceptions below would prove
    // nothing about the values.
    EXPECT_NO_THROW(carry([](auto&, auto&) {}));
    using Spoil = void (*)(ViewProjection&, ViewEntity&);
    // Lambdas without captures turn into plain function pointers, which lets them stand in one
    // table. Each changes a single value to a finite number, so it has to be refused for its size
    // and not for its form.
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
    // The strange unit is in the picture, so its transport can't be missing merely because the
    // unit is.
    ASSERT_TRUE(drawn.View->Find(*strange));
    const SharedList<BuildingSnapshot> buildings = drawn.Buildings;
    std::vector<BuildingSnapshot> twice = *buildings;
    twice.insert(twice.end(), buildings->begin(), buildings->end());
    drawn.Buildings = Share(std::move(twice));
    ViewProjection view = *drawn.View;
    const TransportSnapshot transport{*own, WatchedBattle::Player, 4, {}};
    // The third record names the player as owner too, but its unit belongs to -1. Of the three
    // only one may arrive: the repeated record and the one about the strange unit are dropped.
    view.OwnTransports = Share<TransportSnapshot>({transport, transport, {*strange, WatchedBattle::Player, 4, {}}});
    drawn.View = std::make_shared<const ViewProjection>(view);

    const auto arrived = Carriage(battle.Bootstrap()).Carry(drawn);
    EXPECT_EQ(*arrived->View->OwnTransports, std::vector{transport});
    // Each building was listed twice; one of each has to arrive, in the order of the first copies.
    EXPECT_EQ(*arrived->Buildings, *buildings);
}

}  // namespace
}  // namespace Ordovan::Networking
