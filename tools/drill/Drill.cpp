#include "Drill.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <numbers>
#include <sstream>

#include "Base/CommandLine.h"
#include "Definitions/BiomeDefinitions.h"
#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Match/Map/BlueCrystal.h"
#include "Match/Map/DayNightCycle.h"
#include "Match/Map/MapFeatureLayout.h"
#include "Rules/Maps/MapGenerator.h"

namespace Ordovan::Practice {

using namespace Match;
using namespace Rules;

namespace {

constexpr Uid Match{1, 2};

SharedList<ResourceCellSnapshot> CrystalOf(const MapBlueprint& map) {
    std::vector<ResourceCellSnapshot> cells;
    for (const ResourceFieldCell& cell : map.ResourceFields()) {
        cells.push_back({{cell.CellX, cell.CellZ}, cell.Amount, cell.MaxAmount});
    }
    return Share(std::move(cells));
}

WorldPosition PlaceOn(const MapBlueprint& map, const std::string& name) {
    const WorldPosition& base = map.BaseSites().front().Position;
    if (name == "blue") {
        const CellCoordinate cell = SelectBlueCrystal(map).front();
        return {(cell.X + 0.5) * map.GridSize(), 0, (cell.Z + 0.5) * map.GridSize()};
    }
    if (name == "crystal") {
        const double size = map.GridSize();
        const auto away = [&](const ResourceFieldCell& cell) {
            return std::hypot((cell.CellX + 0.5) * size - base.X, (cell.CellZ + 0.5) * size - base.Z);
        };
        const auto nearest = std::ranges::min_element(map.ResourceFields(), {}, away);
        return {(nearest->CellX + 0.5) * size, 0, (nearest->CellZ + 0.5) * size};
    }
    if (name == "ruins" || name == "airfield") {
        for (const ObstacleGeometry& obstacle : map.Obstacles()) {
            const auto landmark = MapFeatureLayout::TryParseLandmark(obstacle.Name);
            if (landmark && (name == "ruins" || landmark->Archetype == LandmarkArchetype::AirfieldRadar)) {
                return {obstacle.CenterX, 0, obstacle.CenterZ};
            }
        }
    }
    if (name == "bridge") {
        for (const ObstacleGeometry& obstacle : map.Obstacles()) {
            if (obstacle.Kind == ObstacleKind::Bridge) {
                return {obstacle.CenterX, 0, obstacle.CenterZ};
            }
        }
    }
    if (const std::size_t comma = name.find(','); comma != std::string::npos) {
        return {std::strtod(name.c_str(), nullptr), 0, std::strtod(name.c_str() + comma + 1, nullptr)};
    }
    return name == "edge" ? WorldPosition{base.X, 0, map.MapHeight() - 20} : base;
}

}  // namespace

bool DrillOrder::Read(std::string_view word) {
    constexpr std::array<std::string_view, 4> Qualities{"auto", "low", "medium", "high"};
    constexpr std::array<std::string_view, 16> Scenes{"fight", "siege", "march",   "base",   "start", "hazard",
                                                      "town",  "works", "squad",   "muster", "crowd", "calm",
                                                      "ion",   "nuke",  "airdrop", "crash"};
    const std::size_t sign = std::min(word.find('='), word.size() - 1);
    const std::string_view name = word.substr(0, sign + 1);
    const std::string_view value = word.substr(sign + 1);
    if (const auto quality = std::ranges::find(Qualities, word); quality != Qualities.end()) {
        Quality = static_cast<Presentation::GraphicsQuality>(quality - Qualities.begin());
    } else if (BiomeDefinitions::TryGet(word)) {
        Biome = word;
    } else if (word == "syndicate") {
        IsSyndicate = true;
    } else if (word == "fog") {
        HasFog = true;
    } else if (name == "place=") {
        Place = value;
    } else if (name == "weather=") {
        constexpr std::array<std::string_view, 5> Kinds{"clear", "light", "storm", "mist", "ion"};
        const auto kind = std::ranges::find(Kinds, value);
        HasMist = value == "mist";
        HasIonStorm = value == "ion";
        Weather = static_cast<Presentation::WeatherKind>(HasMist || HasIonStorm ? 0 : kind - Kinds.begin());
        return kind != Kinds.end();
    } else if (name == "seat=") {
        Seat = value;
    } else if (name == "out=") {
        Out = value;
    } else if (name == "at=") {
        Moments.clear();
        std::istringstream list{std::string(value)};
        for (std::string moment; std::getline(list, moment, ',');) {
            ReadNumber(moment, "", Moments.emplace_back());
        }
    } else if (std::ranges::count(Scenes, word) > 0) {
        Scene = word;
    } else {
        return ReadNumber(word, "hour=", Hour) || ReadNumber(word, "zoom=", Zoom) || ReadNumber(word, "yaw=", Yaw) ||
               ReadNumber(word, "down=", Down) || ReadNumber(word, "right=", Right) ||
               ReadNumber(word, "beyond=", Beyond) || ReadNumber(word, "frames=", Frames);
    }
    return true;
}

Drill::Drill(Engine::Node& node, const Bootstrap::Stage& stage, const DrillOrder& order)
    : Component(node),
      map_(std::make_shared<const MapBlueprint>(MapGenerator::Generate(order.Biome, 7))),
      battle_(node.AddChild("Battle"), stage.Graphics, map_, {.Owner = 1, .Team = 1}),
      crystal_(CrystalOf(*map_)),
      players_(Share<MatchPlayer>(
          {{.Seat = {.Owner = 1, .Team = 1}, .Name = {}}, {.Seat = {.Owner = 2, .Team = 2}, .Name = {}}})),
      picture_{.Stamp = {Match, 1, 1}, .ViewerTeam = 1},
      look_(order.Yaw, -order.Down),
      isSyndicate_(order.IsSyndicate),
      start_(std::fmod(order.Hour - DayNightCycle::StartHour + 24, 24) / 24 * DayNightCycle::CycleSeconds) {
    node.AddChild("Quality").Add<Presentation::RenderQualityController>(stage.Graphics).SetTier(order.Quality, false);
    battle_.Build().Finish();
    battle_.Fog.SetVisible(order.HasFog);
    battle_.Environment.Hold(order.Weather, order.HasMist);
    const WorldPosition base = PlaceOn(*map_, order.Place);
    stage_ = {base.X, base.Z};
    picture_.Storm = IonStormSnapshot{.Active = order.HasIonStorm};
    Explore();
    battle_.Camera.ApplyRotation(order.Yaw);
    battle_.Camera.SetZoom(order.Zoom);
    battle_.Camera.SetTarget(base);
    if (order.Scene == "march") {
        March();
    } else if (order.Scene == "fight") {
        Fight();
    } else if (order.Scene == "siege") {
        Siege();
        battle_.Camera.SetTarget({base.X, 0, base.Z - 34});
    } else if (order.Scene == "start") {
        Build("ConstructionYard", 0, 0);
        for (int i = 0; i < 4; ++i) {
            Add("Minigunner", -12 + 5.0 * i, -26);
        }
        Add("Harvester", 12, -26);
        Add("Harvester", 23, -26);
    } else if (order.Scene == "hazard") {
        Hazard();
    } else if (order.Scene == "town") {
        Town();
    } else if (order.Scene == "works") {
        Works();
    } else if (order.Scene == "squad") {
        Squad();
    } else if (order.Scene == "muster") {
        Muster();
    } else if (order.Scene == "crowd") {
        Crowd();
    } else if (order.Scene == "crash") {
        Crash();
    } else if (order.Scene != "calm") {
        Base();
        if (order.Scene != "base") {
            battle_.Camera.SetTarget({base.X, 0, base.Z - 36});
        }
        const auto strike = [this](StrikeEvent launch, StrikeEvent landing, double seconds) {
            At(1, [=, this] { Strike(launch, seconds, 0, -44); });
            At(1 + seconds, [=, this] { Strike(landing, 0, 0, -44); });
        };
        if (order.Scene == "ion") {
            strike(StrikeEvent::IonBeacon, StrikeEvent::IonStrike, 1.5);
            Perish(2.5);
        } else if (order.Scene == "nuke") {
            strike(StrikeEvent::NukeLaunch, StrikeEvent::Nuke, 3);
            Perish(4);
        } else if (order.Scene == "airdrop") {
            strike(StrikeEvent::AirdropDrop, StrikeEvent::AirdropLanded, 1.8);
        }
    }
    if (order.Right != 0 || order.Beyond != 0) {
        battle_.Camera.SetTarget({base.X + order.Right, 0, base.Z + order.Beyond});
    }
    if (!order.Seat.empty()) {
        seated_ = Add(Name(order.Seat), 0, -60).Now.Key;
    }
}

void Drill::LateUpdate() {
    const Engine::Node* body = seated_ ? battle_.Entities.VisualRoot(*seated_) : nullptr;
    if (!body) {
        return;
    }
    const auto seconds = static_cast<float>(GetScene().Time().Delta);
    Engine::Camera& eye = battle_.Camera.Eye();
    if (!seat_) {
        const ViewEntity& unit = *battle_.Entities.LastSeen(*seated_);
        battle_.Camera.SetEnabled(false);
        battle_.Hills.SetShare(0.5f);
        battle_.Fog.SeeFromWithin(1);
        eye.Near = 0.08f;
        seat_.emplace(battle_, *map_,
                      SteeredUnit{.Unit = unit.Key, .Position = unit.Position, .HeadingRadians = unit.Heading},
                      UnitDefinitions::Get(unit.DefinitionId));
        seat_->Steer({.Look = look_}, 0);
    }
    if (seconds > 0) {
        seat_->Steer({}, seconds);
    }
    seat_->Follow(seconds);
    const Presentation::ViewPose pose = seat_->Pose();
    eye.GetNode().SetPose(pose.Position, pose.Rotation);
    battle_.Map.KeepClear(Presentation::MapDecor::Sight{pose.Position, seat_->Place() + Engine::Vector3(0, 1.7f, 0)});
    seat_->Show(GetScene().Time());
}

void Drill::Explore() {
    constexpr double Sight = 45;
    std::vector<int> seen;
    std::vector<int> known;
    for (int cell = 0; cell < map_->GridWidth() * map_->GridHeight(); ++cell) {
        const double x = (cell % map_->GridWidth() + 0.5) * map_->GridSize() - stage_.x;
        const double z = (cell / map_->GridWidth() + 0.5) * map_->GridSize() - stage_.y;
        const double away = std::hypot(x, z);
        if (away < 1.6 * Sight) {
            (away < Sight ? seen : known).push_back(cell);
        }
    }
    picture_.Fog.VisibleCells = Share(std::move(seen));
    picture_.Fog.ExploredCells = Share(std::move(known));
}

Drill::Actor& Drill::Add(Name definition, double x, double z, int team) {
    const auto id = static_cast<std::int64_t>(actors_.size()) + 1;
    auto actor = std::make_unique<Actor>();
    actor->Now = {.Key = {Match, EntityKind::Unit, id},
                  .Owner = team,
                  .Team = team,
                  .DefinitionId = definition,
                  .Position = {stage_.x + x, 0, stage_.y + z},
                  // The two sides face each other.
                  .Heading = team == 1 ? std::numbers::pi : 0,
                  .SelectionRadius = 2,
                  .IsAlive = true,
                  .HealthFraction = 1,
                  .Faction = (team == 2) == isSyndicate_ ? Faction::Vanguard : Faction::Syndicate};
    return *actors_.emplace_back(std::move(actor));
}

Drill::Actor& Drill::Build(Name definition, double x, double z, double health, int team) {
    Actor& building = Add(definition, x, z, team);
    building.Now.Key.Kind = EntityKind::Building;
    building.Now.Heading = 0;
    building.Now.SelectionRadius = 10;
    building.Now.HealthFraction = health;
    return building;
}

void Drill::Shoot(const EntityKey& attacker, const EntityKey& target, DamageCause weapon) {
    readouts_.push_back({.Kind = CombatReadoutKind::Shot, .Attacker = attacker, .Target = target, .Cause = weapon});
}

void Drill::Destroy(const EntityKey& victim) {
    const auto found = std::ranges::find(actors_, victim, [](const auto& actor) { return actor->Now.Key; });
    if (found != actors_.end()) {
        const ViewEntity& lost = (*found)->Now;
        readouts_.push_back({.Kind = CombatReadoutKind::Destroyed,
                             .Target = victim,
                             .Position = lost.Position,
                             .Cause = DamageCause::Cannon,
                             .Damage = 50});
        const UnitDefinition* unit = UnitDefinitions::TryGet(lost.DefinitionId);
        if (unit && unit->IsGroundVehicle()) {
            std::vector<WreckSnapshot> wrecks = *picture_.Wrecks;
            wrecks.push_back({.Id = victim.Id,
                              .DefinitionId = lost.DefinitionId,
                              .Faction = lost.Faction,
                              .Position = lost.Position,
                              .Heading = 1,
                              .CreatedAt = start_ + time_,
                              .ExpiresAt = start_ + time_ + 60});
            picture_.Wrecks = Share(std::move(wrecks));
        }
        actors_.erase(found);
    }
}

void Drill::Strike(StrikeEvent event, double seconds, double x, double z) {
    strikes_.push_back({.Kind = CommandKind::IonStrike,
                        .Position = {stage_.x + x, 0, stage_.y + z},
                        .StartedAt = start_ + time_,
                        .ImpactAt = start_ + time_ + seconds,
                        .Event = event,
                        .LaunchOrigin = WorldPosition{stage_.x - 40.0, 0, stage_.y + 16.0}});
}

/// Two lines of tanks, soldiers and guns; some of them fall.
void Drill::Fight() {
    constexpr const char* Army[] = {"MediumTank", "Humvee", "HeavyTank", "RocketSoldier", "Artillery", "Minigunner"};
    for (int i = 0; i < 24; ++i) {
        const int side = i % 2;
        Actor& unit = Add(Army[i / 2 % 6], (i / 2 - 6) * 7.0, side ? 16 + i % 5 : -16.0 - i % 3, side + 1);
        unit.Now.HealthFraction = 0.15 + 0.07 * (i * 5 % 13);
    }
    for (int i = 0; i < 24; ++i) {
        actors_[i]->Now.TargetKey = actors_[i ^ 1]->Now.Key;
    }
    OpenFire();
    for (int i = 0; i < 5; ++i) {
        At(2 + 1.1 * i, [this, key = actors_[(i * 9 + 5) % 24]->Now.Key] { Destroy(key); });
    }
}

void Drill::OpenFire() {
    for (std::size_t i = 0; i < actors_.size(); ++i) {
        const ViewEntity& self = actors_[i]->Now;
        const UnitDefinition* unit = UnitDefinitions::TryGet(self.DefinitionId);
        if (!unit || !self.TargetKey || unit->AttackRate <= 0) {
            continue;
        }
        const DamageCause weapon = CauseOf(unit->WeaponType);
        for (double time = 0.3 + 0.13 * static_cast<double>(i % 17); time < 12; time += unit->AttackRate) {
            At(time, [=, this, key = self.Key, target = *self.TargetKey] { Shoot(key, target, weapon); });
        }
    }
}

/// An army storms the base.
void Drill::Siege() {
    Base();
    const std::size_t defenders = actors_.size();
    constexpr const char* Army[] = {"HeavyTank", "RocketSoldier", "MediumTank", "Minigunner", "Artillery", "Humvee"};
    for (int i = 0; i < 30; ++i) {
        Actor& unit = Add(Army[i % 6], -50 + 7.5 * (i % 15) + i % 4, i < 15 ? -66 - i % 3 : -80.0 - i % 4, 2);
        unit.Now.Heading = std::numbers::pi;
        unit.Now.HealthFraction = 0.2 + 0.08 * (i * 7 % 11);
        unit.Now.TargetKey = actors_[static_cast<std::size_t>(i * 5) % defenders]->Now.Key;
        if (i < 15) {
            unit.Act = [](ViewEntity& self, double time) { self.Position.Z += time < 3 ? 0.2 : 0; };
        }
    }
    for (int i = 0; i < 3; ++i) {
        Actor& gunship = Add("Gunship", -30 + 30.0 * i, -50, 2);
        gunship.Now.TargetKey = actors_[static_cast<std::size_t>(i)]->Now.Key;
    }
    for (std::size_t i = 7; i < defenders; ++i) {
        actors_[i]->Now.TargetKey = actors_[defenders + i]->Now.Key;
    }
    OpenFire();
    At(3.2, [this, key = actors_[8]->Now.Key] { Destroy(key); });
    At(3.9, [this, key = actors_[defenders + 2]->Now.Key] { Destroy(key); });
    At(2.4, [this, key = actors_[defenders + 6]->Now.Key] { Destroy(key); });
}

/// Columns on the move, and aircraft above them.
void Drill::March() {
    constexpr double Pace = 9;
    constexpr const char* Army[] = {"HeavyTank", "MediumTank", "Humvee", "APC", "Harvester", "AntiAir"};
    for (int i = 0; i < 18; ++i) {
        const int column = i / 6;
        Actor& unit = Add(Army[i % 6], 0, 0, column == 0 ? 2 : 1);
        const double radius = 14 + 8.0 * column;
        unit.Act = [=, this](ViewEntity& self, double time) {
            // They drive in rings, and stop for a while now and then.
            const double driven = Pace * (time - std::max(std::fmod(time, 7) - 5.5, 0.0));
            const double angle = i * std::numbers::pi / 3 + driven / radius;
            self.Position = {stage_.x + std::cos(angle) * radius * 1.5, 0, stage_.y + std::sin(angle) * radius};
        };
    }
    constexpr const char* Wing[] = {"Fighter", "Gunship", "Bomber", "Fighter"};
    for (int i = 0; i < 4; ++i) {
        Actor& plane = Add(Wing[i], 0, 0, 1);
        plane.Now.HealthFraction = i == 3 ? 0.3 : 1;
        const double speed = UnitDefinitions::Get(plane.Now.DefinitionId).Speed;
        plane.Act = [=, this](ViewEntity& self, double time) {
            const double angle = i * 1.6 + speed * time / 36;
            self.Position = {stage_.x + std::cos(angle) * 36, 0, stage_.y + std::sin(angle) * 26};
        };
    }
    At(4, [this, key = actors_.back()->Now.Key] { Destroy(key); });
}

void Drill::Crash() {
    double x = -45;
    for (const Name kind : UnitDefinitions::ProducedAt("Airfield")) {
        Actor& plane = Add(kind, x, 0, x > 0 ? 2 : 1);
        const double speed = UnitDefinitions::Get(kind).Speed;
        plane.Act = [=, this](ViewEntity& self, double time) {
            self.Position = {stage_.x + x, 0, stage_.y + speed * (time - 1)};
        };
        At(1, [this, key = plane.Now.Key] { Destroy(key); });
        x += 18;
    }
}

/// All who stand in front of the base die.
void Drill::Perish(double time) {
    for (const auto& actor : actors_) {
        if (actor->Now.Key.Kind == EntityKind::Unit) {
            At(time, [this, key = actor->Now.Key] { Destroy(key); });
        }
    }
}

/// A base in all states: whole, hit, burning, and one that falls.
void Drill::Base() {
    Build("ConstructionYard", -2, 20, 0.9);
    Build("PowerPlant", 36, 18, 0.45);
    Build("NuclearSilo", -40, 16, 1);
    Build("Barracks", 34, -14, 0.2);
    const EntityKey lost = Build("WarFactory", 0, -16, 0.1).Now.Key;
    Build("GuardTower", 18, 2, 0.3);
    Actor& rising = Build("Refinery", -38, -18);
    rising.Now.IsBuilt = false;
    rising.Act = [](ViewEntity& self, double time) { self.BuildProgress = std::min(0.3 + time / 20, 1.0); };
    for (int i = 0; i < 8; ++i) {
        Add(i % 2 ? "Minigunner" : "MediumTank", -14 + 5.0 * i, -44, 1).Now.Rank = i / 3;
    }
    Actor& truck = Add("SupplyTruck", 24, -36, 1);
    truck.Now.Rank = 1;
    picture_.SupplyTrucks =
        Share<SupplyTruckSnapshot>({{.Truck = truck.Now.Key, .State = SupplyDeployState::Deployed, .Radius = 40}});
    At(1.5, [=, this] { Destroy(lost); });
}

void Drill::Hazard() {
    for (int i = 0; i < 6; ++i) {
        const ViewEntity& soldier = Add("Minigunner", -9 + 4.0 * i, 3.0 * (i % 2)).Now;
        for (double time = 0.3; time < 6; time += 0.5) {
            At(time, [this, key = soldier.Key, at = soldier.Position] {
                readouts_.push_back({.Kind = CombatReadoutKind::Hit,
                                     .Target = key,
                                     .Position = at,
                                     .Cause = DamageCause::Toxin,
                                     .Damage = 1});
            });
        }
    }
    picture_.ToxicZones = Share<ToxicZoneSnapshot>({{{stage_.x, 0, stage_.y - 60}, 40, 1e9}});
    for (int i = 0; i < 3; ++i) {
        At(2 + 0.25 * i, [this, i] {
            readouts_.push_back({.Kind = CombatReadoutKind::Hit,
                                 .Position = WorldPosition{stage_.x + 8.0 * i, 0, stage_.y},
                                 .Cause = DamageCause::BlueBlast});
        });
    }
}

void Drill::Squad() {
    constexpr const char* Trades[] = {"Minigunner", "RocketSoldier", "Grenadier", "Flamethrower",
                                      "Sniper",     "Medic",         "Engineer",  "AttackDog"};
    for (int i = 0; i < 32; ++i) {
        const double x = 4.5 * (i % 8) - 16;
        Actor& soldier = Add(Trades[i % 8], x, 6.0 - 5 * (i / 8), 1 + i / 16);
        if (i / 8 % 2 == 0) {
            soldier.Act = [=, z = soldier.Now.Position.Z, this](ViewEntity& self, double time) {
                self.Position = {stage_.x + x, 0, z - 5 + 12 * std::fmod(time, 1.2)};
            };
        } else if (i % 8 < 5) {
            soldier.Now.AimPosition = WorldPosition{stage_.x + x, 0, stage_.y - 40.0};
        }
    }
    At(2.2, [this] {
        for (int i = 8; i < 12; ++i) {
            Destroy({Match, EntityKind::Unit, i + 1});
        }
    });
}

/// Around whoever has the seat.
void Drill::Crowd() {
    constexpr const char* Trades[] = {"RocketSoldier", "Minigunner", "Medic"};
    for (int i = 0; i < 25; ++i) {
        if (i != 12) {
            Add(Trades[i % 3], 3.75 * (i % 5 - 2), -60 + 3.75 * (i / 5 - 2));
        }
    }
}

void Drill::Town() {
    constexpr const char* Buildings[] = {"ConstructionYard", "PowerPlant",          "Refinery", "Barracks",
                                         "WarFactory",       "ServiceDepot",        "Airfield", "VadezeziSilo",
                                         "GuardTower",       "CommunicationsCenter"};
    for (int i = 0; i < 10; ++i) {
        Build(Buildings[i], -57 + 38.0 * (i % 4), 32 - 32.0 * (i / 4));
    }
    for (int i = 0; i < 6; ++i) {
        Add(i % 2 ? "Minigunner" : "MediumTank", -20 + 6.0 * i, -52);
    }
}

void Drill::Works() {
    constexpr const char* Buildings[] = {"PowerPlant", "Barracks", "Refinery", "WarFactory"};
    for (int i = 0; i < 12; ++i) {
        Actor& rising = Build(Buildings[i % 4], -48 + 32.0 * (i % 4), -30 + 30.0 * (i / 4));
        rising.Now.IsBuilt = false;
        rising.Now.BuildProgress = 0.2 + 0.3 * (i / 4);
    }
}

void Drill::Muster() {
    for (int side = 0; side < 2; ++side) {
        const int front = side == 0 ? -1 : 1;
        int place = 0;
        for (const UnitDefinition& unit : UnitDefinitions::All()) {
            Add(unit.Id, -52 + 9.0 * (place % 13), front * (10 + 9.0 * (place / 13)), side + 1);
            ++place;
        }
        // As near to each other as players can build them.
        constexpr double RowLength = 170;
        constexpr double Gap = 8;
        double row = 56;
        double x = 0;
        double health = 0.5;
        for (const BuildingDefinition& building : BuildingDefinitions::All()) {
            const double width = building.FootprintX * map_->GridSize();
            if (x + width > RowLength) {
                row += 4 * map_->GridSize() + Gap;
                x = 0;
            }
            Build(building.Id, x + (width - RowLength) / 2, front * row, std::min(health, 1.0), side + 1);
            x += width + Gap;
            health += 0.05;
        }
    }
    for (std::size_t i = 0; i < actors_.size() / 2; ++i) {
        actors_[i]->Now.TargetKey = actors_[i + actors_.size() / 2]->Now.Key;
    }
    OpenFire();
}

void Drill::Update() {
    time_ += GetScene().Time().Delta;
    for (const Event& event : events_) {
        if (event.At <= time_) {
            event.Happens();
        }
    }
    std::erase_if(events_, [this](const Event& event) { return event.At <= time_; });
    std::vector<std::shared_ptr<const ViewEntity>> entities;
    for (const auto& actor : actors_) {
        if (actor->Act) {
            actor->Act(actor->Now, time_);
        }
        entities.push_back(std::make_shared<const ViewEntity>(actor->Now));
    }
    std::ranges::sort(entities, {}, [](const auto& entity) { return std::pair(entity->Key.Kind, entity->Key.Id); });
    picture_.Entities = Share(std::move(entities));
    picture_.Readouts = Share(std::exchange(readouts_, {}));
    picture_.AbilityReadouts = Share(std::exchange(strikes_, {}));
    picture_.ServerTime = start_ + time_;
    ++picture_.Revision;
    PlayerPicture shown;
    shown.View = std::make_shared<const ViewProjection>(picture_);
    shown.Crystal = crystal_;
    shown.Player = {.Owner = 1, .Team = 1};
    shown.Players = players_;
    battle_.Present(shown);
}

}  // namespace Ordovan::Practice
