#include <functional>
#include <gtest/gtest.h>
#include <map>
#include <set>

#include "Engine/Audio/AudioMixer.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/System/Folders.h"
#include "Match/TestGrid.h"
#include "Presentation/Battlefield.h"
#include "Presentation/Effects/Crashes.h"
#include "Presentation/Sound/Battle/BattleSound.h"

namespace Ordovan::Presentation {
namespace {

using namespace Match;
using Engine::AudioSource;
using Engine::Vector3;

constexpr std::int64_t Me = 1001;
constexpr std::int64_t Ally = 1002;
constexpr std::int64_t Enemy = 2001;
/// Where things happen: within everybody's hearing, in the middle of cell (3, 4).
constexpr WorldPosition Here{28, 0, 36};

/// A battle that is only heard. The camera looks down at the origin.
class BattleSoundTests : public testing::Test {
protected:
    BattleSoundTests() {
        eye.SetPose({0, 50, -50}, Engine::Rotation({45, 0, 0}));
        eye.Add<Engine::Camera>();
        Begin(Faction::Vanguard, "temperate");
    }

    /// Another match.
    void Begin(Faction faction, std::string biome) {
        if (sound) {
            sound->GetNode().Destroy();
        }
        MapBlueprintParts map = TestGrid::Open(40, 40);
        map.Biome = std::move(biome);
        picture = {};
        picture.Player = {Me, 1, faction};
        sound = &field.Scene.Root().AddChild("Battle").Add<BattleSound>(audio, MapBlueprint(std::move(map)),
                                                                        picture.Player);
    }

    /// The player sees how things are now, and what has just happened.
    void Look(double seconds = 0.02) {
        picture.View = field.Picture();
        sound->Present(picture);
        field.Now.Readouts = EmptyList<ProjectedReadout>();
        field.Now.AbilityReadouts = EmptyList<AbilityReadout>();
        Frame(seconds);
    }
    void Frame(double seconds = 0.02) {
        field.Scene.RunFrame(seconds);
        for (AudioSource* source : field.Scene.Root().FindAll<AudioSource>()) {
            if (source->IsPlaying() && source->Clip) {
                playing[CueOf(source->Clip->Name())] = source;
            }
        }
    }
    /// Long enough for every cue to be heard again.
    void PassTime() {
        Frame(20);
        Frame(20);
        playing.clear();
    }

    /// "syndicate/LowPower_1" belongs to "LowPower".
    static std::string CueOf(const std::string& clip) {
        const std::size_t start = clip.find('/') + 1;
        return clip.substr(start, clip.rfind('_') - start);
    }

    void Happen(ProjectedReadout event) { field.Now.Readouts = Share(std::vector{std::move(event)}); }
    void Fire(DamageCause weapon) {
        Happen({.Kind = CombatReadoutKind::Shot, .Origin = Here, .Position = Here, .Cause = weapon});
    }
    void Strike(StrikeEvent event, CommandKind kind = CommandKind::IonStrike) {
        field.Now.AbilityReadouts =
            Share(std::vector{AbilityReadout{.Kind = kind, .Owner = Me, .Position = Here, .Event = event}});
    }
    void Order(CommandKind kind, Name unit = {}) {
        CommandAnswer answer;
        answer.Kind = kind;
        answer.Result.Status = CommandStatus::Accepted;
        if (!unit.Empty()) {
            answer.Payload = Payload::Units{{Own(unit).Key.Id}};
            Look();
        }
        sound->Report(answer);
    }
    void Refuse(SafeRefusal reason) {
        CommandAnswer answer;
        answer.Kind = CommandKind::PlaceBuilding;
        answer.Result.Status = CommandStatus::Refused;
        answer.Result.Reason = reason;
        sound->Report(answer);
    }
    void Select(Name unit) {
        const EntityKey key = Own(unit).Key;
        Look();
        sound->Select({.Owner = Me, .Team = 1, .Units = {key}});
    }
    /// The player's first one of this kind, which comes into being if need be.
    ViewEntity& Own(Name type, EntityKind kind = EntityKind::Unit) {
        for (const auto& entity : field.Known) {
            if (entity->DefinitionId == type && entity->Owner == Me) {
                return *entity;
            }
        }
        return field.Add(type, Here, kind);
    }
    /// It comes from somewhere else.
    void FlyHere(Name type) {
        Own(type).Position = {Here.X + 5, 0, Here.Z};
        Look(0.2);
        Own(type).Position = Here;
    }
    ViewEntity& Building(Name type, std::int64_t owner = Me) {
        ViewEntity& building = field.Add(type, Here, EntityKind::Building);
        building.Owner = owner;
        building.Team = owner == Enemy ? 2 : 1;
        return building;
    }
    void Hit(const ViewEntity& victim, CombatReadoutKind kind = CombatReadoutKind::Hit) {
        Look();
        Happen({.Kind = kind, .Target = victim.Key, .Position = Here, .Damage = 5});
    }

    /// Turning the group down, and only that, silences it.
    void ExpectGroup(const AudioSource& source, AudioGroup group) {
        for (const AudioGroup other : {AudioGroup::Voice, AudioGroup::Sfx, AudioGroup::Ambient, AudioGroup::Ui}) {
            audio.Volumes.SetMuted(other, true);
            Frame(0);
            EXPECT_EQ(source.Volume == 0, other == group) << static_cast<int>(other);
            audio.Volumes.SetMuted(other, false);
        }
    }

    Battlefield field;
    AudioManager& audio = field.Scene.Root().AddChild("Sound").Add<AudioManager>(Engine::AssetFolder());
    Engine::Node& eye = field.Scene.Root().AddChild("Camera");
    BattleSound* sound = nullptr;
    PlayerPicture picture;
    /// Since time last passed, by cue.
    std::map<std::string, AudioSource*, std::less<>> playing;
};

TEST_F(BattleSoundTests, TheGroundBurstsAMomentAfterTheThunder) {
    Look();
    playing.clear();
    Happen({.Kind = CombatReadoutKind::Hit, .Position = Here, .Cause = DamageCause::Lightning});
    Look();
    EXPECT_TRUE(playing.contains("Thunder"));
    EXPECT_FALSE(playing.contains("Bullets"));
    Frame(0.2);
    EXPECT_TRUE(playing.contains("Bullets"));
}

/// Why a cue is heard, and whether that has a place.
struct Reason {
    std::string_view Cue;
    bool IsPlaced;
    std::function<void()> Happens;
};

TEST_F(BattleSoundTests, EveryCueIsHeardWhenAndWhereItsReasonIs) {
    using enum CommandKind;
    const std::vector<Reason> reasons{
        {"GameStart", false, [&] {}},
        // Fighting
        {"Bullets", true, [&] { Fire(DamageCause::Bullets); }},
        {"Cannon", true, [&] { Fire(DamageCause::Cannon); }},
        {"Rockets", true, [&] { Fire(DamageCause::Rockets); }},
        {"AARockets", true, [&] { Fire(DamageCause::AARockets); }},
        {"Grenade", true, [&] { Fire(DamageCause::Grenade); }},
        {"Flame", true, [&] { Fire(DamageCause::Flame); }},
        {"Bite", true, [&] { Fire(DamageCause::Claws); }},
        {"BombRelease", true, [&] { Fire(DamageCause::Bomb); }},
        {"Bomb", true, [&] { Fire(DamageCause::Bomb); }},
        {"Explosion", true, [&] { Fire(DamageCause::Cannon); }},
        {"OrbitalLance", true, [&] { Strike(StrikeEvent::IonStrike); }},
        {"KlaxonAlarm", true, [&] { Strike(StrikeEvent::IonBeacon); }},
        {"Thunder", true,
         [&] { Happen({.Kind = CombatReadoutKind::Hit, .Position = Here, .Cause = DamageCause::Lightning}); }},
        {"Promotion", true,
         [&] {
             Own("Minigunner");
             Look();
             ++Own("Minigunner").Rank;
         }},
        {"CratePickup", true,
         [&] {
             Own("Minigunner");
             field.Now.Crates = Share(std::vector{CrateSnapshot{.Id = 1, .Position = Here}});
             Look();
             field.Now.Crates = EmptyList<CrateSnapshot>();
         }},
        // The land
        {"Crystals", true,
         [&] {
             picture.Crystal = Share(std::vector{ResourceCellSnapshot{{3, 4}, 100, 100}});
         }},
        // Engines
        {"Tank", true, [&] { Own("HeavyTank"); }},
        {"Helicopter", true, [&] { FlyHere("Gunship"); }},
        {"Jet", true, [&] { FlyHere("Bomber"); }},
        {"HarvesterDrill", true,
         [&] {
             picture.Harvesters = Share(std::vector{
                 HarvesterSnapshot{.Key = Own("Harvester").Key, .Owner = Me, .State = HarvesterState::Harvesting}});
         }},
        // What headquarters has to tell
        {"BuildStart", false, [&] { Building("Barracks").IsBuilt = false; }},
        {"BuildDone", false, [&] { Own("Barracks").IsBuilt = true; }},
        {"NewOptions", false,
         [&] {
             Building("Refinery").IsBuilt = false;
             Look();
             Own("Refinery").IsBuilt = true;
         }},
        {"UnitReady", false, [&] { field.Add("Minigunner", Here); }},
        {"RankUp", false, [&] { ++Own("Minigunner").Rank; }},
        {"UnitLost", false, [&] { Hit(Own("Minigunner"), CombatReadoutKind::Destroyed); }},
        {"BaseAttacked", false, [&] { Hit(Own("Barracks")); }},
        {"HarvesterAttacked", false, [&] { Hit(Own("Harvester")); }},
        {"AllyAttacked", false, [&] { Hit(Building("PowerPlant", Ally)); }},
        {"BuildingCaptured", false,
         [&] {
             ViewEntity& prize = Building("TechCenter", Enemy);
             Look();
             prize.Owner = Me;
         }},
        {"LowPower", false, [&] { picture.Economy.EnergyConsumed = 1; }},
        {"OrbitalReady", false,
         [&] {
             field.Now.OwnAbilities =
                 Share(std::vector{AbilitySnapshot{.Kind = IonStrike, .Ability = "nuke", .Available = true}});
         }},
        {"NuclearWarning", false, [&] { Strike(StrikeEvent::NukeLaunch); }},
        {"AirdropInbound", false, [&] { Strike(StrikeEvent::AirdropDrop, Airdrop); }},
        {"Reinforcements", false, [&] { Strike(StrikeEvent::AirdropLanded, Airdrop); }},
        // Answers
        {"SelectInfantry", false, [&] { Select("Minigunner"); }},
        {"SelectVehicle", false, [&] { Select("HeavyTank"); }},
        {"SelectDog", false, [&] { Select("AttackDog"); }},
        {"SelectEngineer", false, [&] { Select("Engineer"); }},
        {"SelectMedic", false, [&] { Select("Medic"); }},
        {"OrderInfantry", false, [&] { Order(Move, "Minigunner"); }},
        {"OrderVehicle", false, [&] { Order(Move, "HeavyTank"); }},
        {"OrderDog", false, [&] { Order(Move, "AttackDog"); }},
        {"OrderEngineer", false, [&] { Order(Move, "Engineer"); }},
        {"OrderMedic", false, [&] { Order(Move, "Medic"); }},
        {"AttackInfantry", false, [&] { Order(AttackTarget, "Minigunner"); }},
        {"AttackVehicle", false, [&] { Order(AttackTarget, "HeavyTank"); }},
        {"AttackDog", false, [&] { Order(AttackTarget, "AttackDog"); }},
        {"ActionEngineer", false, [&] { Order(AttackTarget, "Engineer"); }},
        {"ActionMedic", false, [&] { Order(AttackTarget, "Medic"); }},
        {"UiPlace", false, [&] { Order(PlaceBuilding); }},
        {"UiClick", false, [&] { Order(SetRallyPoint); }},
        {"RepairBuilding", false, [&] { Order(RepairBuilding); }},
        {"StructureSold", false, [&] { Order(SellBuilding); }},
        {"CashRegister", false, [&] { sound->ReportSalvage(); }},
        {"UiDenied", false, [&] { Refuse(SafeRefusal::InvalidPlacement); }},
        {"Denied", false, [&] { Refuse(SafeRefusal::InvalidPlacement); }},
        {"LowFunds", false, [&] { Refuse(SafeRefusal::InsufficientCredits); }},
        // Other weather
        {"Rain", false, [&] { field.Scene.Shared<Weather>().Kind = WeatherKind::Light; }},
        {"Night", false, [&] { field.Scene.Shared<Weather>().Kind = WeatherKind::Clear; }},
        {"YouWin", false,
         [&] {
             picture.Verdict = MatchVerdict{MatchOutcome::Victory, "bases"};
         }},
        {"Snow", false,
         [&] {
             Begin(Faction::Vanguard, "arctic");
             field.Scene.Shared<Weather>().Kind = WeatherKind::Storm;
         }},
        {"Wind", false, [&] { Begin(Faction::Vanguard, "desert"); }},
        {"GameOver", false,
         [&] {
             picture.Verdict = MatchVerdict{MatchOutcome::Defeat, "bases"};
         }},
    };

    std::set<std::string_view> heard;
    for (const Reason& reason : reasons) {
        SCOPED_TRACE(reason.Cue);
        reason.Happens();
        Look();
        // Some have to wait until another line is said.
        for (int i = 0; i < 200; ++i) {
            Frame();
        }
        const auto found = playing.find(reason.Cue);
        ASSERT_NE(found, playing.end());
        const AudioSource& source = *found->second;
        EXPECT_EQ(source.Placed, reason.IsPlaced);
        if (reason.IsPlaced) {
            EXPECT_EQ(source.GetNode().Position(), Vector3(Here.X, 0, Here.Z));
        }
        ExpectGroup(source, AudioDefinitions::TryGet(reason.Cue)->Group);
        heard.insert(reason.Cue);
        PassTime();
    }
    for (const AudioCueDefinition& cue : AudioDefinitions::All()) {
        EXPECT_TRUE(cue.Section == AudioCueSection::Music || heard.contains(cue.Id)) << cue.Id;
    }
}

TEST_F(BattleSoundTests, TheWindOfTheLandIsHeardUntilTheWeatherTurns) {
    for (const auto& [biome, wind, downfall] : {std::tuple("temperate", "Wind", "Rain"), {"arctic", "Snow", "Snow"}}) {
        SCOPED_TRACE(biome);
        const auto hear = [&](WeatherKind weather) {
            field.Scene.Shared<Weather>().Kind = weather;
            Look();
            // What was heard before has faded away.
            Frame(3);
            playing.clear();
            Frame();
        };
        Begin(Faction::Vanguard, biome);
        hear(WeatherKind::Clear);
        EXPECT_TRUE(playing.contains(wind));
        hear(WeatherKind::Storm);
        EXPECT_TRUE(playing.contains(downfall));
        hear(WeatherKind::Clear);
        EXPECT_FALSE(playing.contains(wind)) << "a clear day is quiet";
        EXPECT_FALSE(playing.contains(downfall));
    }
}

TEST_F(BattleSoundTests, EachNewUnitIsAnnouncedButForThoseThatComeTogether) {
    Look();
    PassTime();
    int announced = 0;
    for (int i = 0; i < 6; ++i) {
        // Two at once, each two seconds.
        field.Add("Minigunner", Here);
        field.Add("Minigunner", Here);
        Look();
        announced += static_cast<int>(playing.erase("UnitReady"));
        Frame(1);
        Frame(1);
        playing.clear();
    }
    EXPECT_EQ(announced, 6);
}

TEST_F(BattleSoundTests, OthersAreHeardToo) {
    Look();
    PassTime();
    field.Now.AbilityReadouts = Share(std::vector{
        AbilityReadout{.Kind = CommandKind::Airdrop, .Owner = 0, .Position = Here, .Event = StrikeEvent::AirdropDrop}});
    Look();
    EXPECT_TRUE(playing.contains("AirdropInbound"));

    ViewEntity& enemy = field.Add("Minigunner", Here);
    enemy.Owner = Enemy;
    enemy.Team = 2;
    Look();
    ++enemy.Rank;
    PassTime();
    Look();
    EXPECT_TRUE(playing.contains("Promotion"));
    EXPECT_FALSE(playing.contains("RankUp")) << "headquarters speaks of its own";
}

TEST_F(BattleSoundTests, WhoDrivesIsLouderHoweverOftenThePlayerLooks) {
    ViewEntity& tank = Own("HeavyTank");
    for (const int rate : {4, 10, 11, 60, 240}) {
        SCOPED_TRACE(rate);
        // The least and the most that is heard of it, once it has been at it for a second.
        const auto drive = [&](double speed) {
            std::set<float> volumes;
            for (int i = 0; i < 3 * rate; ++i) {
                // Units move ten times a second.
                tank.Position.X = Here.X + speed * (10 * i / rate) / 10;
                Look(1.0 / rate);
                if (i > rate) {
                    volumes.insert(playing.at("Tank")->Volume);
                }
            }
            return std::pair(*volumes.begin(), *volumes.rbegin());
        };
        const auto standing = drive(0);
        EXPECT_GT(standing.first, 0);
        EXPECT_GT(drive(4).first, 4 * standing.second);
    }
}

TEST_F(BattleSoundTests, EnginesRestWhileTheMatchStandsStill) {
    Own("HeavyTank");
    Look();
    Frame(1);
    const AudioSource& engine = *playing.at("Tank");
    const float before = engine.Volume;
    field.Scene.Time().Scale = 0;
    // The player gives orders meanwhile.
    Look();
    Frame(1);
    Look();
    EXPECT_EQ(engine.Volume, 0);
    EXPECT_GT(playing.at("Wind")->Volume, 0);
    field.Scene.Time().Scale = 1;
    Frame();
    EXPECT_GT(engine.Volume, 0);
    EXPECT_LT(engine.Volume, before / 2) << "it doesn't begin with a crack";
    Frame(1);
    EXPECT_EQ(engine.Volume, before);
    picture.Phase = MatchPhase::Ended;
    sound->Present(picture);
    PassTime();
    Frame();
    EXPECT_FALSE(playing.contains("Tank")) << "nor is it heard behind the result";
}

TEST_F(BattleSoundTests, AircraftThatWaitAreSilent) {
    FlyHere("Gunship");
    Look();
    Frame(1);
    EXPECT_GT(playing.at("Helicopter")->Volume, 0);
    Look();
    Frame(1);
    EXPECT_EQ(playing.at("Helicopter")->Volume, 0);
    picture.Steered = SteeredUnit{.Unit = Own("Gunship").Key};
    Look();
    Frame(1);
    EXPECT_GT(playing.at("Helicopter")->Volume, 0) << "but for whoever sits in them";
}

TEST_F(BattleSoundTests, SomeOrdersAreCarriedOutWithoutAWord) {
    using enum CommandKind;
    Own("Minigunner");
    Look();
    PassTime();
    for (const CommandKind kind : {ReverseMove, EnterStructure, ExitStructure, Move}) {
        Order(kind, "Minigunner");
        Frame();
        EXPECT_EQ(playing.contains("OrderInfantry"), kind == Move);
        EXPECT_FALSE(playing.contains("AttackInfantry"));
    }
}

TEST_F(BattleSoundTests, TroopsAnswerToAnAttackOnABuildingButNotOnABridge) {
    field.Now.Bridges = Share<BridgeSnapshot>({{.Center = Here, .SizeX = 10, .SizeZ = 10}});
    const std::int64_t soldier = Own("Minigunner").Key.Id;
    Look();
    PassTime();
    for (const bool isBridge : {true, false}) {
        CommandAnswer answer;
        answer.Kind = CommandKind::AttackStructure;
        answer.Payload = Payload::UnitsAt{{soldier}, isBridge ? Here : WorldPosition{Here.X + 50, 0, Here.Z}};
        answer.Result.Status = CommandStatus::Accepted;
        sound->Report(answer);
        Frame();
        EXPECT_EQ(playing.contains("AttackInfantry"), !isBridge);
    }
}

TEST_F(BattleSoundTests, HeadquartersSaysOneThingAtATime) {
    PassTime();
    Look();
    PassTime();
    Building("Barracks").IsBuilt = false;
    picture.Economy.EnergyConsumed = 1;
    Look();
    EXPECT_TRUE(playing.contains("BuildStart"));
    EXPECT_FALSE(playing.contains("LowPower"));
    Frame(1.5);
    EXPECT_TRUE(playing.contains("LowPower"));
}

TEST_F(BattleSoundTests, AlarmsThatWereJustHeardKeepNoNewsFromBeingTold) {
    ViewEntity& base = Building("Barracks");
    Look();
    PassTime();
    const auto attack = [&] {
        Hit(base);
        Hit(Own("Harvester"));
        Look();
    };
    attack();
    Frame(3);
    Frame(3);
    // While it is told, what follows has to wait.
    Building("PowerPlant").IsBuilt = false;
    Look();
    field.Now.OwnAbilities =
        Share(std::vector{AbilitySnapshot{.Kind = CommandKind::IonStrike, .Ability = "ion", .Available = true}});
    Look();
    attack();
    Frame(3);
    EXPECT_TRUE(playing.contains("OrbitalReady"));
}

TEST_F(BattleSoundTests, HeadquartersTellsTheEndWhateverElseHappens) {
    ViewEntity& base = Building("Barracks");
    for (const auto& [outcome, cue] : {std::pair(MatchOutcome::Victory, "YouWin"),
                                       {MatchOutcome::Defeat, "GameOver"},
                                       {MatchOutcome::Draw, "GameOver"}}) {
        SCOPED_TRACE(cue);
        Begin(Faction::Vanguard, "temperate");
        Look();
        PassTime();
        // One line is being said, and others wait.
        Hit(Own("Harvester"));
        Look();
        Hit(base);
        picture.Economy.EnergyConsumed = 1;
        Look();
        picture.Verdict = MatchVerdict{outcome, "bases"};
        Hit(Building("PowerPlant", Ally));
        Look();
        Frame(3);
        EXPECT_TRUE(playing.contains(cue));
        EXPECT_FALSE(playing.contains("AllyAttacked")) << "it doesn't matter any more";
        PassTime();
        Look();
        Frame(3);
        EXPECT_FALSE(playing.contains(cue)) << "once is enough";
    }
}

TEST_F(BattleSoundTests, WhoLeavesATransportIsNoNewUnit) {
    const EntityKey transport = Own("APC").Key;
    const auto carry = [&](std::size_t passengers) {
        field.Now.OwnTransports = Share(std::vector{TransportSnapshot{
            .Transport = transport, .Owner = Me, .Passengers = std::vector<PassengerSnapshot>(passengers)}});
    };
    carry(1);
    Look();
    PassTime();
    carry(0);
    field.Add("Minigunner", Here);
    Look();
    Frame();
    EXPECT_FALSE(playing.contains("UnitReady"));
}

TEST_F(BattleSoundTests, TheEarsTurnWithTheCamera) {
    auto& mixer = field.Scene.Shared<Engine::AudioMixer>();
    ASSERT_TRUE(mixer.OpenOffline(44'100));
    audio.Volumes.SetMuted(AudioGroup::Ambient, true);
    audio.Volumes.SetMuted(AudioGroup::Voice, true);
    audio.Volumes.SetMuted(AudioGroup::Music, true);
    // How much louder the right ear hears a shot to the east.
    const auto listen = [&] {
        Happen({.Kind = CombatReadoutKind::Shot, .Origin = WorldPosition{60, 0, 0}, .Cause = DamageCause::Cannon});
        Look();
        mixer.Update();
        Engine::Vector2 power(0);
        const std::vector<float> samples = mixer.Render(10'000);
        for (std::size_t i = 0; i < samples.size(); i += 2) {
            power += Engine::Vector2(samples[i] * samples[i], samples[i + 1] * samples[i + 1]);
        }
        return power.y / power.x;
    };
    Look();
    EXPECT_GT(listen(), 2);
    eye.SetPose({0, 50, 50}, Engine::Rotation({45, 180, 0}));
    PassTime();
    EXPECT_LT(listen(), 0.5);
}

TEST_F(BattleSoundTests, AnAircraftIsHeardAgainWhenItHitsTheGround) {
    Hit(Own("Fighter"), CombatReadoutKind::Destroyed);
    Look();
    Frame(0.5 * Crashes::FallSeconds);
    EXPECT_FALSE(playing.contains("Bomb"));
    Frame(0.6 * Crashes::FallSeconds);
    EXPECT_TRUE(playing.contains("Bomb"));
}

TEST_F(BattleSoundTests, ABombIsHeardWhenItLandsOrAfterTenSeconds) {
    Look();
    for (const auto& [falls, heardAfter] : {std::pair(3.0, 3.0), {30.0, 10.0}}) {
        SCOPED_TRACE(falls);
        Happen({.Kind = CombatReadoutKind::Shot,
                .Position = Here,
                .Cause = DamageCause::Bomb,
                .ImpactAt = field.Scene.Time().UnscaledNow + falls});
        Look();
        Frame(heardAfter - 0.1);
        EXPECT_FALSE(playing.contains("Bomb"));
        Frame(0.2);
        EXPECT_TRUE(playing.contains("Bomb"));
        PassTime();
    }
}

}  // namespace
}  // namespace Ordovan::Presentation
