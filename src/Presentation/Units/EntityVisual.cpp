#include "Presentation/Units/EntityVisual.h"

#include <utility>

#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Units/Angles.h"
#include "Presentation/Units/FactionModel.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::EntityKind;
using Match::ViewEntity;

namespace {

constexpr float TurnRate = 540;
/// Softer than others: the match tells only in steps how far a vehicle has turned on the spot.
constexpr float PivotPace = 7;
/// Slower than this, it is only being pushed around.
constexpr float SlowestDrive = 1;
constexpr float ReturnPace = 4;
constexpr float Imperceptible = 0.01f;
/// Less is no hit, only rounding.
constexpr float SmallestHit = 0.0005f;
constexpr Color Black{0.05f, 0.045f, 0.04f};

const Content::Model& ModelOf(const ViewEntity& entity) {
    const Content::Model* model = FindModel(entity.DefinitionId, entity.Faction);
    return model ? *model : *Content::FindModel("Unknown");
}

bool Drives(const Vector3& velocity) {
    return glm::length(Vector2(velocity.x, velocity.z)) > SlowestDrive;
}

float StepOf(const Clock& time) {
    return static_cast<float>(std::min(time.Delta, 0.25));
}

/// The share of its paint that fire has taken, in a few steps.
float SootOf(const ViewEntity& entity) {
    constexpr double Steps = 4;
    const double lost = std::clamp(1 - entity.HealthFraction / 0.6, 0.0, 1.0);
    return 0.4f * static_cast<float>(std::ceil(lost * Steps) / Steps);
}

}  // namespace

EntityVisual::EntityVisual(Node& parent, const ViewEntity& entity, const Vector3& place, double matchTime)
    : root_(ModelOf(entity).Place(parent)),
      unit_(entity.Key.Kind == EntityKind::Unit ? UnitDefinitions::TryGet(entity.DefinitionId) : nullptr),
      model_(ModelOf(entity)),
      shape_(*root_->FindBelow<MeshRenderer>()),
      size_(model_.LocalBounds()),
      parts_(*root_, entity.Key.Id),
      lean_(unit_),
      place_(place),
      wasBuilt_(entity.IsBuilt),
      health_(static_cast<float>(entity.HealthFraction)),
      rank_(entity.Rank) {
    MoveTo(place, matchTime);
    height_ = size_.Max.y;
    radius_ = std::max(size_.Size().x, size_.Size().z) / 2;
    heading_ = static_cast<float>(glm::degrees(entity.Heading));
    angles_ = {0, heading_, 0};
    root_->SetLocalRotation(Rotation(angles_));
    if (entity.Key.Kind == EntityKind::Building) {
        site_.emplace(*root_, model_);
        lamps_.emplace(*root_, size_);
    }
    if (unit_ && unit_->Category == UnitCategory::Vehicle) {
        vehicleLamps_ = VehicleLamps::Of(model_);
    }
    ShowHarvest({}, false);
}

EntityVisual::~EntityVisual() {
    if (root_) {
        root_->Destroy();
    }
}

void EntityVisual::Show(const ViewEntity& entity, const Color& paint) {
    const double now = root_->GetScene().Time().Now;
    const auto health = static_cast<float>(entity.HealthFraction);
    if (std::exchange(health_, health) - health > SmallestHit) {
        hitAt_ = now;
    }
    if (std::exchange(rank_, entity.Rank) < entity.Rank) {
        promotedAt_ = now;
    }
    if (site_ && site_->Show(entity)) {
        painted_.reset();
    }
    Paint(PaintOf(entity, paint), SootOf(entity));
    if (root_->IsSelfActive() == entity.IsGarrisoned) {
        root_->SetActive(!entity.IsGarrisoned);
    }
}

Color EntityVisual::PaintOf(const ViewEntity& entity, const Color& team) const {
    // Cloth is brighter than paint, so that small soldiers are seen.
    const bool isCloth = unit_ && unit_->Category == UnitCategory::Infantry;
    const Color color = Mix(team, {1, 1, 1}, isCloth ? 0.12f : 0);
    if (!entity.IsAlive) {
        return Mix(color, {0, 0, 0}, 0.6f);
    }
    return entity.IsBuilt ? color : Mix(color, {1, 1, 1}, 0.35f);
}

void EntityVisual::Paint(const Color& color, float soot) {
    if (color == painted_ && soot == soot_) {
        return;
    }
    for (MeshRenderer* part : root_->FindAll<MeshRenderer>()) {
        part->SetPaint(color);
        part->SetTint(Mix({1, 1, 1}, Black, soot));
    }
    painted_ = color;
    soot_ = soot;
}

void EntityVisual::Pass(const ViewEntity& entity, const Clock& time) {
    isInSight_ = false;
    place_ = glide_.Advance(StepOf(time));
    ahead_ = Vector3(0);
    const Vector3 velocity = glide_.Velocity();
    speed_ = glm::length(Vector2(velocity.x, velocity.z));
    heading_ = WantedHeading(entity, velocity, std::nullopt);
    root_->SetLocalPosition(place_);
}

void EntityVisual::Animate(const ViewEntity& entity, const Clock& time, const std::optional<Vector3>& aim,
                           const HeldUnit* held) {
    const float seconds = StepOf(time);
    isInSight_ = true;
    const Vector3 before = place_;
    place_ = glide_.Advance(seconds);
    Vector3 velocity = glide_.Velocity();
    const float formerHeading = heading_;
    if (held) {
        ahead_ = Vector3(held->Place.x, place_.y, held->Place.y) - place_;
        velocity = seconds > 0 ? (place_ + ahead_ - before) / seconds : Vector3(0);
        heading_ = held->Heading;
    } else if (!site_) {
        const bool pivots = IsGroundVehicle() && !Drives(velocity);
        heading_ = TurnToward(heading_, WantedHeading(entity, velocity, aim), TurnRate, seconds,
                              pivots ? PivotPace : UsualTurnPace);
    }
    place_ += ahead_;
    ahead_ = glm::length(ahead_) > Imperceptible ? ahead_ * std::exp(-ReturnPace * seconds) : Vector3(0);
    speed_ = glm::length(Vector2(velocity.x, velocity.z));
    const float travel = glm::length(Vector2(place_.x - before.x, place_.z - before.z));
    const bool reverses =
        held ? glm::dot(velocity, Rotation({0, heading_, 0}) * Vector3(0, 0, -1)) < 0 : entity.IsReversing;
    const Activity activity{.Now = time.Now,
                            .Seconds = seconds,
                            .Travel = reverses ? -travel : travel,
                            .Turn = TurnBetween(formerHeading, heading_),
                            .Speed = speed_,
                            .Height = place_.y,
                            .Aim = aim,
                            .Harvests = digs_};
    lean_.Advance(activity);
    const Vector3 stands = place_ + Vector3(0, lean_.Rise(), 0);
    const Vector3 angles(lean_.Pitch(), heading_, lean_.Roll());
    if (stands != root_->LocalPosition() || angles != angles_) {
        angles_ = angles;
        root_->SetLocalPose(stands, Rotation(angles));
    }
    if (site_) {
        site_->TurnCrane(time.Now);
    }
    if (entity.IsAlive && entity.IsBuilt) {
        parts_.Animate(activity);
    } else {
        parts_.Rest();
    }
    shape_.Settle();
    shape_.BonePoses();
}

void EntityVisual::Fire(double now) {
    parts_.Fire(now);
    lean_.Fire(parts_.TurretYaw());
}

void EntityVisual::Enlarge(float scale) {
    if (scale != scale_ && unit_ && unit_->Category == UnitCategory::Infantry) {
        scale_ = scale;
        root_->SetLocalScale(Vector3(scale));
        // Whoever is far enough away to see them so large doesn't see their fingers.
        constexpr float FromAfar = 1.25f;
        shape_.Shape = scale > FromAfar ? model_.Outline() : model_.Shape();
    }
}

float EntityVisual::WantedHeading(const ViewEntity& entity, const Vector3& velocity,
                                  const std::optional<Vector3>& aim) const {
    if (Drives(velocity)) {
        const float way = entity.IsReversing ? -1.0f : 1.0f;
        return HeadingAlong(way * velocity.x, way * velocity.z);
    }
    if (aim && !parts_.Turret()) {
        return HeadingAlong(aim->x - Place().x, aim->z - Place().z);
    }
    return IsGroundVehicle() ? static_cast<float>(glm::degrees(entity.Heading)) : heading_;
}

void EntityVisual::ShowNight(const ViewEntity& entity, float darkness) {
    if (lamps_) {
        const double now = root_->GetScene().Time().Now;
        if (std::exchange(wasBuilt_, entity.IsBuilt) != entity.IsBuilt && entity.IsBuilt) {
            lamps_->Greet(now);
        }
        lamps_->Shine(entity.IsAlive && entity.IsBuilt ? darkness : 0, entity.HealthFraction, now);
    }
}

void EntityVisual::ShowHarvest(std::optional<Content::CrystalKind> digs, bool hasCargo) {
    digs_ = digs.has_value();
    dug_ = digs.value_or(dug_);
    for (const Content::CrystalKind kind : {Content::CrystalKind::Toxic, Content::CrystalKind::Blue}) {
        const bool isCarried = hasCargo && kind == dug_;
        if (Node* cargo = parts_.Cargo(kind); cargo && cargo->IsSelfActive() != isCarried) {
            cargo->SetActive(isCarried);
        }
    }
}

Vector3 EntityVisual::Middle() const {
    return Place() + Vector3(0, std::max(0.6f * height_, 0.5f), 0);
}

Vector3 EntityVisual::Muzzle() const {
    return parts_.Muzzle() ? parts_.Muzzle()->Position() : Middle();
}

}  // namespace Ordovan::Presentation
