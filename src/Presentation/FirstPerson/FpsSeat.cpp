#include "Presentation/FirstPerson/FpsSeat.h"

#include <algorithm>
#include <utility>

#include "Base/Angles.h"
#include "Definitions/BuildingDefinitions.h"
#include "Engine/Scene/Scene.h"
#include "Match/Economy/Takeover.h"
#include "Match/Entities/CombatTraits.h"
#include "Match/Steering/PossessionVehicleConfig.h"
#include "Presentation/Units/Angles.h"
#include "Presentation/Units/EntityVisual.h"
#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {

using namespace Engine;
namespace Handling = Match::PossessionVehicleConfig;

namespace {

/// How far up and down a neck turns.
constexpr float SteepestLook = 80;
/// At first, so that the player sees what a helicopter aims at.
constexpr float HelicopterPitch = 15;
/// Where the player aims when there is nothing.
constexpr float FarAway = 90;
constexpr float RecoilPace = 5;
constexpr float Darkness = 0.05f;
/// Until it is as dark as this, the sun lights the walls: a torch would bleach them.
constexpr float Sunset = 0.4f;
/// From the map's edge: aircraft that fly outwards are turned back there.
constexpr float TurnBackMargin = 40;
constexpr float TurnBackPace = 4;

/// From the eye to whatever of a comrade is nearest: a launcher reaches far beyond its shoulder.
constexpr float ElbowRoom = 3.5f;
/// So much farther away they are seen again: nobody flickers.
constexpr float Reluctance = 0.4f;

/// Between the yaw of a view and the heading of a body.
constexpr float Behind = 180;

/// Over the ground, in the direction of the view.
Vector2 WorldMove(float yaw, const Vector2& move) {
    const Vector3 way = Rotation({0, yaw, 0}) * Vector3(move.x, 0, move.y);
    return Vector2(way.x, way.z) / std::max(glm::length(move), 1.0f);
}

}  // namespace

FpsSeat::FpsSeat(BattleScene& scene, const Match::MapBlueprint& map, const Match::SteeredUnit& steered,
                 const UnitDefinition& unit)
    : scene_(scene),
      map_(map),
      key_(steered.Unit),
      unit_(unit),
      profile_(ProfileOf(unit)),
      hands_(scene.Camera.Eye().GetNode().AddChild("Hands")) {
    const bool isVehicle = unit.Category == UnitCategory::Vehicle;
    if (isVehicle) {
        rig_ = std::make_unique<FpsVehicleRig>(scene.Entities.GetNode(), unit);
    }
    const bool isArmed = unit.WeaponType != WeaponType::None;
    if (!IsDog() && !unit.IsAir && (isArmed || !isVehicle)) {
        weapon_ = std::make_unique<FpsViewmodel>(*hands_, unit, scene.Entities.LastSeen(key_)->Faction);
    }
    if (IsDog()) {
        auto& eyes = scene.Camera.Eye().GetNode().AddChild("Night eyes").Add<Light>(LightKind::Spot);
        eyes.Range = 80;
        eyes.Intensity = 110;
        eyes.OuterAngle = 90;
        eyes.Tint = {0.8f, 0.95f, 1};
        nightEyes_ = eyes;
    }
    const Node& body = *scene.Entities.VisualRoot(key_);
    heading_ = reportedHeading_ = static_cast<float>(glm::degrees(steered.HeadingRadians));
    if (!rig_ || unit.Hovers) {
        // Whoever turns on the spot faces their enemies, whichever way they came.
        heading_ = HeadingAlong(-body.Forward().x, -body.Forward().z);
    }
    // Wherever its gun points: the player drives off the way they look.
    yaw_ = heading_ + Behind;
    pitch_ = unit.Hovers ? HelicopterPitch : 0;
    place_ = formerPlace_ = body.Position();
    height_ = (scene.Entities.TryGetAnchor(key_, Anchor::Top)->y - place_.y) / body.LocalScale().y;
    HideBody(!isVehicle && !IsDog());
}

FpsSeat::~FpsSeat() {
    scene_.Entities.Hold(std::nullopt);
    weapon_.reset();
    if (hands_) {
        hands_->Destroy();
    }
    if (nightEyes_) {
        nightEyes_->GetNode().Destroy();
    }
}

void FpsSeat::HideBody(bool hidden) {
    if (!hidden) {
        hiddenBody_.reset();
    } else if (const Node* body = scene_.Entities.VisualRoot(key_); body && !hiddenBody_) {
        hiddenBody_.emplace(*body);
    }
}

void FpsSeat::HideComrades() {
    const Vector3 eye = scene_.Camera.Eye().GetNode().Position();
    const auto roomTo = [&](const EntityVisual& comrade) {
        const Vector3 at = comrade.Root().ToLocal(eye);
        const Vector3 nearest = glm::clamp(at, comrade.Size().Min, comrade.Size().Max);
        return glm::distance(comrade.Root().ToWorld(nearest), eye);
    };
    std::erase_if(hiddenComrades_, [&](const auto& comrade) {
        const EntityVisual* visual = scene_.Entities.Find(comrade.first);
        return !visual || roomTo(*visual) > ElbowRoom + Reluctance;
    });
    scene_.Entities.Visit([&](const Match::ViewEntity& entity, const EntityVisual& visual) {
        // An eye above or behind a vehicle is as high as the launchers of others. Who stands beside one sees it.
        const bool isInTheWay = visual.Unit() && (rig_ || visual.Unit()->Category == UnitCategory::Infantry);
        const bool isComrade = isInTheWay && entity.Team == scene_.Entities.ViewerTeam() && entity.Key != key_;
        if (isComrade && roomTo(visual) < ElbowRoom) {
            hiddenComrades_.try_emplace(entity.Key, visual.Root());
        }
    });
}

void FpsSeat::Look(const FpsInput& input, float seconds) {
    yaw_ = std::remainder(yaw_ + input.Look.x, 360.0f);
    const float settled = recoil_ * (1 - std::exp(-RecoilPace * seconds));
    recoil_ -= settled;
    pitch_ = std::clamp(pitch_ - input.Look.y + settled, -SteepestLook, SteepestLook);
    isScoped_ = input.Zooms && profile_.IsScoped();
    wantsGunner_ ^= input.ChangesView;
    isGunner_ = unit_.IsGroundVehicle() && (wantsGunner_ || input.Zooms);
    torchIsOn_ ^= input.SwitchesTorch;
    Turn(seconds);
}

void FpsSeat::Turn(float seconds) {
    if (!rig_ || unit_.Hovers) {
        heading_ = yaw_ + Behind;
        return;
    }
    const float turn = TurnBetween(heading_, reportedHeading_);
    heading_ = reportedHeading_;
    if (unit_.IsAir && input_.Move.x != 0) {
        // It turns to where the player looks: without this, it would turn back as soon as the key is released.
        yaw_ += turn;
    }
    if (unit_.IsAir && LeavesMap()) {
        // The match turns it back, and the eyes go along.
        yaw_ += TurnBetween(yaw_, heading_ + Behind) * (1 - std::exp(-TurnBackPace * seconds));
    }
}

bool FpsSeat::LeavesMap() const {
    const Vector2 size(map_.MapWidth(), map_.MapHeight());
    const Vector2 place(place_.x, place_.z);
    const Vector2 toEdge = glm::min(place, size - place);
    const Vector3 ahead = Rotation({0, yaw_, 0}) * Vector3(0, 0, 1);
    return std::min(toEdge.x, toEdge.y) < TurnBackMargin &&
           glm::dot(Vector2(ahead.x, ahead.z), size / 2.0f - place) < 0;
}

Match::PossessionInput FpsSeat::Steer(const FpsInput& input, float seconds) {
    input_ = input;
    Look(input, seconds);
    const ViewPose view = Pose();
    // Teeth don't get through walls, and airplanes don't shoot at houses.
    const bool reachesIntoHouses = unit_.WeaponType != WeaponType::None && !IsDog() && (!unit_.IsAir || unit_.Hovers);
    aim_ = FpsAim::Along({view.Position, view.Rotation * Vector3(0, 0, 1)}, scene_.Entities, map_, scene_.Hills.Land(),
                         reachesIntoHouses ? std::optional(place_) : std::nullopt);
    Match::PossessionInput report = Drive(input);
    report.Unit = key_;
    report.Fire = input.Fires;
    report.SemiAuto = profile_.FireMode == FireMode::Semi;
    return report;
}

Match::PossessionInput FpsSeat::Drive(const FpsInput& input) const {
    const bool walks = !rig_ || unit_.Hovers;
    const Vector2 move = walks ? WorldMove(yaw_, input.Move) : input.Move;
    Match::PossessionInput report{
        .MoveX = move.x, .MoveZ = move.y, .YawRadians = glm::radians(yaw_), .PitchRadians = -glm::radians(pitch_)};
    const bool isAirplane = rig_ && unit_.IsAir && !walks;
    if (isAirplane && !aim_.Target) {
        return report;
    }
    // The eye is elsewhere than the gun.
    const ViewPose view = PoseOnPlain();
    const Vector3 point = aim_.Point.value_or(view.Position + view.Rotation * Vector3(0, 0, FarAway));
    if (rig_) {
        const auto [yaw, pitch] = rig_->AimAt(place_, point);
        report.YawRadians = yaw;
        report.PitchRadians = pitch;
    } else {
        const Vector3 way = point - place_;
        if (!IsDog()) {
            // Whoever is in a house isn't just where the player looks.
            report.YawRadians = std::atan2(way.x, way.z);
        }
        report.PitchRadians = std::atan2(way.y - Handling::ShotHeight(unit_), glm::length(Vector2(way.x, way.z)));
    }
    return report;
}

void FpsSeat::Present(const Match::SteeredUnit& steered, const FpsShotFeedback& shots) {
    reportedHeading_ = static_cast<float>(glm::degrees(steered.HeadingRadians));
    reportedPlace_ = {steered.Position.X, steered.Position.Z};
    gun_ = steered.Turret;
    isRushing_ = steered.Special && steered.Special->ActiveSeconds > 0;
    HoldUnit();
    if (shots.Shots == 0) {
        return;
    }
    if (weapon_) {
        weapon_->Fire(profile_);
    }
    if (!rig_) {
        recoil_ += profile_.RecoilPitch;
        pitch_ = std::clamp(pitch_ - profile_.RecoilPitch, -SteepestLook, SteepestLook);
    }
}

/// The unit that everybody sees does what the player does.
void FpsSeat::HoldUnit() {
    HeldUnit held{.Key = key_, .Place = reportedPlace_, .Heading = heading_, .Muzzle = muzzle_};
    if (gun_) {
        held.Aim = place_ + Vector3(0, Handling::MuzzleHeight, 0) +
                   Rotation({-static_cast<float>(glm::degrees(gun_->PitchRadians)),
                             static_cast<float>(glm::degrees(gun_->YawRadians)), 0}) *
                       Vector3(0, 0, FarAway);
    }
    scene_.Entities.Hold(held);
}

bool FpsSeat::CanHarm(Name target) const {
    const BuildingDefinition* building = BuildingDefinitions::TryGet(target);
    const Match::CombatTraits traits =
        building ? Match::TraitsOf(*building, map_.GridSize()) : Match::TraitsOf(UnitDefinitions::Get(target));
    return !unit_.IsDecoy && Match::WorksAgainst(Match::TraitsOf(unit_).Weapon, traits) &&
           (traits.IsAir || !Handling::FiresOnlyAtAircraft(unit_));
}

FpsSeat::Reach FpsSeat::ReachOfAim() const {
    const auto target = aim_.Target ? scene_.Entities.LastSeen(*aim_.Target) : nullptr;
    const BuildingDefinition* building = target ? BuildingDefinitions::TryGet(target->DefinitionId) : nullptr;
    // Teeth don't get through walls.
    const bool isOutOfBite = IsDog() && target && target->IsGarrisoned;
    const bool isForUnit = unit_.IsEngineer ? building && Match::IsForTaking(*building)
                                            : target && CanHarm(target->DefinitionId) && !isOutOfBite;
    if (!isForUnit) {
        return Reach::Nothing;
    }
    if (gun_ && !Handling::HasTurret(unit_)) {
        // It hits only what is before it.
        const Vector3 muzzle = rig_->ImpactOf(place_, *gun_, 0);
        const Vector3 way = rig_->ImpactOf(place_, *gun_, 1) - muzzle;
        if (FpsAim::Along({muzzle, way}, scene_.Entities, map_, {}).Target != aim_.Target) {
            return Reach::Nothing;
        }
    }
    const double edge = building ? building->HalfLength(map_.GridSize()) : 0;
    const double range = unit_.IsEngineer ? Match::TakeoverReach : unit_.Range * Handling::RangeBonus(unit_);
    const double distance = glm::length(Vector2(target->Position.X - place_.x, target->Position.Z - place_.z));
    return distance < unit_.MinRange ? Reach::TooClose : distance > edge + range ? Reach::TooFar : Reach::Good;
}

bool FpsSeat::IsOverTarget() const {
    return std::ranges::any_of(scene_.Entities.GetVisibleEntities(), [this](const Input::VisibleEntity& entity) {
        const BuildingDefinition* building = BuildingDefinitions::TryGet(entity.DefinitionId);
        const double edge = building ? building->HalfLength(map_.GridSize()) : 0;
        const Vector2 way(entity.Position.X - place_.x, entity.Position.Z - place_.z);
        return entity.IsAlive && !entity.IsGarrisoned && entity.Team != 0 &&
               entity.Team != scene_.Entities.ViewerTeam() && CanHarm(entity.DefinitionId) &&
               glm::length(way) <= edge + Handling::BlastReach(unit_);
    });
}

void FpsSeat::Show(const Clock& time) {
    const auto seconds = static_cast<float>(time.Delta);
    const Vector3 way = place_ - std::exchange(formerPlace_, place_);
    const float darkness = scene_.Entities.GetScene().Shared<Nightfall>().Darkness;
    if (nightEyes_) {
        nightEyes_->SetEnabled(darkness > Darkness);
    }
    const Node& eye = scene_.Camera.Eye().GetNode();
    if (weapon_) {
        LevelHands();
        weapon_->SetShown(HasWeaponInView());
        weapon_->SetTorch(torchIsOn_ ? 1 : glm::smoothstep(Sunset, 1.0f, darkness));
        weapon_->SetSmoke(scene_.SmokeAt(eye.Position()));
        weapon_->Animate({.Now = time.Now,
                          .Seconds = seconds,
                          .Turn = seconds > 0 ? input_.Look / seconds : Vector2(0),
                          .Speed = seconds > 0 && !rig_ ? glm::length(Vector2(way.x, way.z)) / seconds : 0,
                          .Forward = input_.Move.y});
    }
    muzzle_ = HasWeaponInView() ? std::optional(TracerStart()) : std::nullopt;
    gunMark_.reset();
    HideComrades();
    if (rig_) {
        HideBody(IsGunner() || IsCramped());
        const bool isBomber = unit_.WeaponType == WeaponType::Bomb;
        rig_->ShowGround(place_, gun_, aim_, isBomber ? IsOverTarget() : ReachOfAim() == Reach::Good);
        if (gun_ && unit_.WeaponType != WeaponType::None) {
            gunMark_ = rig_->ImpactOf(place_, *gun_, aim_.Point ? glm::distance(place_, *aim_.Point) : FarAway);
        }
    }
}

}  // namespace Ordovan::Presentation
