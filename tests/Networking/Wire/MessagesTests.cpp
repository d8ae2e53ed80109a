/*
 * Writes one sample or more of each kind of message between a game and its server, and compares a
 * short digest per kind with the ones noted in the test. The samples are filled in by hand instead
 * of coming from a played match, so a digest does not move when the rules of play do. The Add
 * functions pass the written messages to a Transcript, which joins them by kind and hashes them at
 * the end. A digest that differs points to a changed format, table or sample.
 */
#include <gtest/gtest.h>
#include <map>

#include "Base/Enums.h"
#include "Base/Sha256.h"
#include "Definitions/ContentRevision.h"
#include "Match/Commands/CommandTable.h"
#include "Networking/Snapshots/SnapshotSender.h"
#include "Networking/Wire/AccountText.h"
#include "Networking/Wire/BootstrapText.h"
#include "Networking/Wire/ClientFrame.h"
#include "Networking/Wire/PrivateText.h"
#include "Networking/Wire/ProgressText.h"
#include "Networking/Wire/ReceiptText.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

const MatchStamp Stamp{{1, 2}, 1, 1};
const RecipientBinding Binding{Stamp, "3", "1.1.0", 1, "session", 1};
const EntityKey Tank{Stamp.MatchUid, EntityKind::Unit, 7};
const EntityKey Yard{Stamp.MatchUid, EntityKind::Building, 8};
const WorldPosition Place{1.5, 0, 2.5};

/// Something of everything that players are told, which no rule has any part in.
PlayerPicture SamplePicture() {
    // The values need not make sense together. They are mostly set to something other than the
    // default, so that a field left out or swapped shows in the text.
    const ViewEntity tank{.Key = Tank,
                          .Owner = 5,
                          .Team = 1,
                          .DefinitionId = "HeavyTank",
                          .Position = Place,
                          .HealthFraction = 0.5,
                          .TargetKey = Yard,
                          .AimPosition = Place,
                          .AimYaw = 0.5,
                          .Rank = 2};
    // The yard is a copy of the tank under its own key. With it in the view, the tank's target is
    // an entity that is told; an aim at one that is missing would be dropped from the snapshot.
    ViewEntity yard = tank;
    yard.Key = Yard;
    ViewProjection view{.Stamp = Stamp,
                        .ServerTime = 9.5,
                        .ViewerTeam = 1,
                        .Entities = Share(std::vector{std::make_shared<const ViewEntity>(tank),
                                                      std::make_shared<const ViewEntity>(yard)}),
                        .Fog = {1, 1, 4, 4, Share<int>({1, 2}), Share<int>({1, 2, 3})},
                        .Storm = IonStormSnapshot{true, 1, 2}};
    // The second readout is left empty, so the text also shows how default values are written.
    view.Readouts =
        Share<ProjectedReadout>({{CombatReadoutKind::Hit, Tank, Yard, Place, Place, DamageCause::Toxin, 2.5, 130}, {}});
    view.AbilityReadouts =
        Share<AbilityReadout>({{CommandKind::Airdrop, 5, Place, 1, 2, StrikeEvent::AirdropDrop, Place, {}}});
    view.Crates = Share<CrateSnapshot>({{3, CrateKind::Repair, Place}});
    view.Wrecks = Share<WreckSnapshot>({{3, "APC", Faction::Syndicate, Place, 1.5, 10, 90, 0.25, true}});
    view.ToxicZones = Share<ToxicZoneSnapshot>({{Place, 64, 175}});
    view.Garrisons =
        Share<GarrisonStructureSnapshot>({{1, {}, Place, 9, 8, 7, StructureState::Intact, 50, 60, 5, 1, {Tank}, 4}});
    view.ControlPoints = Share<ControlPointSnapshot>({{1, ControlPointKind::FuelDepot, Place, 1, 5, 0.5, 2, 2, true}});
    view.Bridges = Share<BridgeSnapshot>({{2, Place, 24, 8, 300, 400, true, {Place}}});
    view.SupplyTrucks = Share<SupplyTruckSnapshot>({{Tank, 5, SupplyDeployState::Deploying, 7, 900, 2, 130.5, 24}});
    view.OwnSupport = Share<SupportSnapshot>({{Tank, 5, Tank, true, 12.5}});
    view.OwnCaptures = Share<NeutralCaptureSnapshot>({{Tank, Yard, 0.5, 5}});
    view.OwnTransports = Share<TransportSnapshot>({{Tank, 5, 4, {{"Sniper", 3, 10, Tank}}}});
    view.OwnUnitAbilities = Share<UnitAbilitySnapshot>({{Tank, "TurboEscape", 5, 9, 1.5}});
    view.OwnAbilities =
        Share<AbilitySnapshot>({{5, CommandKind::IonStrike, "nuke", 9, true, SafeRefusal::LowPower, true, true}});
    view.OwnOrders = Share<OwnOrderSnapshot>({{Tank, OrderMarkerKind::Capture, Place, Yard, Place, {Place}}});
    view.OwnReclaimArmed = Share<EntityKey>({Tank});

    // One missing player has a number and no reason, the other a reason and no number, so both
    // forms are written.
    PlayerPicture picture{.Player = {5, 1, Faction::Syndicate},
                          .Missing = Share<MissingPlayer>({{6, 42}, {7, {}, "abandon", true}}),
                          .Phase = MatchPhase::Ended,
                          .View = std::make_shared<const ViewProjection>(view),
                          .Economy = {5, 1, 100, 200, 30, 20, 400}};
    picture.Buildings = Share<BuildingSnapshot>({{Yard, "ConstructionYard", 5, 1, {1, 2, 3, 4}, true, 1}});
    picture.Queues = Share<ProductionQueueSnapshot>({{Yard, {{"HeavyTank", 1, 4, 0.75, true}}, Place}});
    picture.Harvesters = Share<HarvesterSnapshot>({{Tank, 5, HarvesterState::Harvesting, 1, 2, {{1, 0}}, Yard}});
    picture.Stances = Share<GivenStance>({{Tank, UnitStance::Standground}});
    picture.Crystal = Share<ResourceCellSnapshot>({{{1, 0}, 50, 100}});
    // Steered unit, remaining time and verdict are set as well, so a change in how they are
    // written shows in the digest.
    picture.Steered = SteeredUnit{
        Tank, Place, 0.5, 12.5, 7, 0.25, SteeredUnit::Gun{1.25, -0.5}, SteeredUnit::Ability{"Sprint", 1, 2}};
    picture.RemainingSeconds = 60;
    picture.Verdict = MatchVerdict{MatchOutcome::Draw, "timeout"};
    return picture;
}

Room SampleRoom() {
    Room room{.Id = {3, 4}, .Host = 5, .Now = Room::Phase::Running, .Players = {{5, "anna", true}, {6, "ben"}}};
    // Set after the room exists, because RosterOf reads the players from it.
    room.Match = {.ProcessId = {5, 6},
                  .Stamp = Stamp,
                  .BlueprintHash = std::string(64, 'a'),
                  .Roster = RosterOf(room, Faction::Vanguard)};
    room.TurnedAway = {"cleo"};
    return room;
}

std::shared_ptr<const MapBlueprint> SampleMap() {
    // Built from fixed parts and not by the map generator, so a change in how maps are generated
    // does not touch the digest.
    return std::make_shared<const MapBlueprint>(
        MapBlueprintParts{.MapName = "map",
                          .Biome = "temperate",
                          .ContentRevision = "3",
                          .RulesRevision = "1",
                          .MapWidth = 64,
                          .MapHeight = 64,
                          .GridSize = 4,
                          .AirCruiseHeight = 20,
                          .BaseSites = {{1, {16, 0, 16}, 8}, {2, {48, 0, 48}, 8}},
                          .Obstacles = {{ObstacleKind::Rock, "rock", 32, 32, 4, 4, 3, 1, true}},
                          .ResourceFields = {{3, 3, 50, 100}},
                          .Provenance = {"algorithm", "1", "tape", 1}});
}

/// What is said, by whom it is read. Tables have a revision of their own.
class Transcript {
public:
    void Add(const std::string& kind, std::string_view text) {
        // Appends to what was said before under this kind and then cleans the whole text, not just
        // the new part.
        std::string& said = said_[kind] += text;
        // These revisions are taken out so that a new version number alone does not change a
        // digest. RulesVersion is matched with its quotes, so the same characters inside a longer
        // string or number stay.
        for (const std::string& revision : {GameVersion(), ContentRevision(), '"' + std::string(RulesVersion) + '"'}) {
            // Searches from the start after each removal, until the revision no longer occurs.
            // This ends only because each pass removes something, so a revision must not be empty.
            for (std::size_t at; (at = said.find(revision)) != std::string::npos;) {
                said.erase(at, revision.size());
            }
        }
    }
    void Add(const std::string& kind, const SecretText& text) { Add(kind, text.View()); }
    // Takes the bytes as characters without converting them, zeros included, since the view is
    // given its length.
    void Add(const std::string& kind, const std::vector<std::uint8_t>& frame) {
        Add(kind, std::string_view(reinterpret_cast<const char*>(frame.data()), frame.size()));
    }

    std::map<std::string, std::string> Digests() const {
        std::map<std::string, std::string> digests;
        for (const auto& [kind, text] : said_) {
            // Keeps the first 8 hex digits, which is enough to notice a change and short enough to
            // write down.
            digests[kind] = HashOf(text).substr(0, 8);
        }
        return digests;
    }

private:
    static std::string HashOf(std::string_view text) {
        return Sha256({reinterpret_cast<const std::uint8_t*>(text.data()), text.size()});
    }

    // The text of each kind, in the order it was added. Reordering calls within one kind changes
    // its digest; reordering calls of different kinds does not.
    std::map<std::string, std::string> said_;
};

void AddOrders(Transcript& transcript) {
    // The order must be that of the alternatives in CommandPayload, because Shape is used as an
    // index into this array. The assertion below checks only that the number fits.
    const CommandPayload payloads[] = {Payload::Units{{7}},
                                       Payload::UnitsAt{{7}, Place},
                                       Payload::UnitsTarget{{7}, Yard},
                                       Payload::UnitsStance{{7}, UnitStance::Hold},
                                       Payload::UnitsAbility{{7}, "Sprint"},
                                       Payload::Entity{Yard},
                                       Payload::BuildingAt{Yard, Place},
                                       Payload::Production{Yard, "HeavyTank"},
                                       Payload::Cancellation{Yard, 3, "HeavyTank"},
                                       Payload::Placement{"Barracks", 3, 4},
                                       Payload::At{Place, "nuke"},
                                       Payload::Snapshot{4}};
    static_assert(std::size(payloads) == std::variant_size_v<CommandPayload>);
    // Runs through all kinds, so a new command changes the digest of the orders even if nobody
    // adds a sample for it.
    for (const CommandKind kind : AllOf<CommandKind>()) {
        transcript.Add("orders", WriteCommand({Stamp.MatchUid, 1, 5, kind, payloads[RowOf(kind).Shape]}));
    }
    // Each reason is written with a refusal, and below each status without a reason. The last
    // receipt has sequence number 0 and names a command kind, a form the loops do not cover.
    for (const SafeRefusal reason : AllOf<SafeRefusal>()) {
        transcript.Add("answers", WriteReceipt({3, CommandStatus::Refused, reason}));
    }
    for (const CommandStatus status : AllOf<CommandStatus>()) {
        transcript.Add("answers", WriteReceipt({3, status}));
    }
    transcript.Add("answers", WriteReceipt({0, CommandStatus::Refused, {}, CommandKind::AttackMove}));
}

void AddPictures(Transcript& transcript) {
    const PlayerPicture picture = SamplePicture();
    transcript.Add("pictures", WritePrivateText(Binding, 1, picture, {{50}, PossessionRefusal::Dead, 1}));
    // One sender for all three views, so that later snapshots can build on earlier ones.
    SnapshotSender sender(Binding);
    // The first snapshot is whole, as nothing is known yet. Then the tank moves by 1 and by 397.5,
    // so the digest covers a short and a long move.
    for (const double x : {1.5, 2.5, 400.0}) {
        ViewProjection view = *picture.View;
        ViewEntity tank = *view.Entities->front();
        tank.Position.X = x;
        // The tank is a new object each time, while the yard is the same one and thus unchanged
        // from view to view.
        view.Entities = Share(std::vector{std::make_shared<const ViewEntity>(tank), view.Entities->back()});
        for (const auto& frame : sender.Send(view, 0)) {
            transcript.Add("snapshots", frame);
            const SnapshotChunk chunk = ReadFrame<SnapshotChunk>(Binding, frame);
            // Answers with the revision and digest named in the chunk, so no receiver is needed.
            // Without this the later snapshots would not build on the earlier ones.
            sender.Receive(SnapshotAcknowledgement{chunk.Revision, chunk.Digest});
        }
    }
    transcript.Add("snapshots", WriteFrame(Binding, SnapshotAcknowledgement{3, {1, 2}}));
    transcript.Add("snapshots", WriteFrame(Binding, SnapshotRequest{3}));
}

void AddServices(Transcript& transcript) {
    // Each token gets a letter of its own, so two tokens written in each other's place change the
    // digest.
    const auto token = [](char letter) { return SecretText(std::string(43, letter)); };
    NewAccount account;
    account.Session.Who = {"1", 5, "anna", 1};
    account.Session.Access = token('a');
    account.Session.Refresh = token('b');
    account.Session.AccessExpiresAt = 900;
    account.Session.RefreshExpiresAt = 90'000;
    account.RecoveryCodes.push_back(token('c'));
    transcript.Add("accounts", WriteIdentity(account.Session.Who));
    transcript.Add("accounts", WriteNewAccount(account));
    transcript.Add("progress",
                   WriteProfile({.TotalXp = 40, .Pvp = {1, 1, 0}, .Latest = OnlineAward{Stamp, {}, 40, 1}}));
    transcript.Add("progress", WriteLeaderboard({.Total = 1, .Rows = {{"anna", 40}}}));

    // SampleRoom sets Match, which the ticket and the bootstrap below take out without asking
    // whether it is there.
    const Room room = SampleRoom();
    transcript.Add("rooms", WriteVersion());
    transcript.Add("rooms", WriteRoom(room, token('d')));
    transcript.Add("rooms", WriteNewRoom({room, token('d')}));
    transcript.Add("rooms", WriteTicket({token('e'), 900, *room.Match}));
    transcript.Add("beginning", WriteBootstrap({Binding, *room.Match, 5, SampleMap(), 7}));
}

TEST(MessagesTests, OtherMessagesHaveAnotherVersion) {
    Transcript transcript;
    AddOrders(transcript);
    AddPictures(transcript);
    AddServices(transcript);
    // Steering is added here, one message of each form, with the same input values that
    // ClientFrameTests reads back.
    for (const PossessionMessage& message :
         {PossessionMessage(BeginSteering{7}), PossessionMessage(EndSteering()),
          PossessionMessage(PossessionInput{{}, 9, 0.5, -1, 1.25, -0.5, true, false})}) {
        transcript.Add("steering", WritePossession(Stamp, message));
    }
    // Whole maps are compared, so a kind that is new or missing fails as well as a digest that
    // differs. Keeping the kinds apart shows which messages have changed.
    const std::map<std::string, std::string> known{
        {"accounts", "5ad497d3"}, {"answers", "ef427f1c"},   {"beginning", "c867f1ea"},
        {"orders", "6747ab08"},   {"pictures", "ab22ca6d"},  {"progress", "adca6b65"},
        {"rooms", "c01d0dcf"},    {"snapshots", "508cee21"}, {"steering", "c4dff33c"},
    };
    EXPECT_EQ(transcript.Digests(), known)
        << "A game and its server say something else to each other than before. If players have " << RulesVersion
        << " already, raise RulesVersion, or their matches begin and break off. Then write down here the digests that "
           "have changed.";
}

}  // namespace
}  // namespace Ordovan::Networking
