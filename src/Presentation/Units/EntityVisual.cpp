#include "Presentation/Units/EntityVisual.h"

#include <utility>

#include "Definitions/BuildingDefinitions.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Units/FactionModel.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::EntityKind;
using Match::ViewEntity;

namespace {

/// Less is no hit, only rounding.
constexpr float SmallestHit = 0.0005f;
constexpr Color Black{0.05f, 0.045f, 0.04f};

/// Players see through their own decoys.
constexpr Color HologramTint{0.45f, 0.85f, 1, 0.55f};

Material& Hologram() {
    static auto& hologram = *[] {
        auto* made = new Material("Hologram", MaterialRole::Unlit);
        made->SetBlend(BlendMode::Alpha);
        return made;
    }();
    return hologram;
}

const Content::Model& ModelOf(const ViewEntity& entity) {
    const Content::Model* model = FindModel(entity.DefinitionId, entity.Faction);
    return model ? *model : *Content::FindModel("Unknown");
}

/// Nobody works in walls and mines.
bool IsLitAtNight(Name building) {
    return !BuildingDefinitions::Has(building, &BuildingDefinition::IsWall) &&
           !BuildingDefinitions::Has(building, &BuildingDefinition::IsMine);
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
      course_(entity, place, unit_ && unit_->IsGroundVehicle()),
      lean_(unit_),
      isLitAtNight_(IsLitAtNight(entity.DefinitionId)),
      wasBuilt_(entity.IsBuilt),
      health_(static_cast<float>(entity.HealthFraction)),
      rank_(entity.Rank) {
    MoveTo(place, matchTime);
    height_ = size_.Max.y;
    radius_ = std::max(size_.Size().x, size_.Size().z) / 2;
    angles_ = {0, Heading(), 0};
    root_->SetLocalRotation(Rotation(angles_));
    if (entity.Key.Kind == EntityKind::Building) {
        site_.emplace(*root_, model_);
        lamps_.emplace(*root_, size_);
    }
    if (unit_ && unit_->Category == UnitCategory::Vehicle) {
        vehicleLamps_ = VehicleLamps::Of(model_);
    }
    if (unit_ && unit_->IsDecoy) {
        shape_.Surface = Hologram();
        shape_.Shadows = ShadowCasting::Off;
        badge_ = &Content::FindModel("DecoyBadge")->Place(*root_);
        badge_->SetLocalPosition({0, 5.2f, 0});
        auto& letters = *badge_->FindBelow<MeshRenderer>();
        letters.Surface = Material::Default(MaterialRole::Unlit);
        letters.Shadows = ShadowCasting::Off;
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
    if (std::exchange(wasBuilt_, entity.IsBuilt) != entity.IsBuilt && entity.IsBuilt && lamps_) {
        lamps_->Greet(now);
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
        part->SetTint(badge_ ? HologramTint : Mix({1, 1, 1}, Black, soot));
    }
    painted_ = color;
    soot_ = soot;
}

void EntityVisual::Pass(const ViewEntity& entity, const Clock& time) {
    isInSight_ = false;
    course_.Pass(entity, StepOf(time));
    root_->SetLocalPosition(Place());
}

void EntityVisual::Animate(const ViewEntity& entity, const Clock& time, const std::optional<Vector3>& aim,
                           const HeldUnit* held) {
    isInSight_ = true;
    // Whoever has no turret turns to its target with its whole body.
    Activity activity = course_.Advance(entity, StepOf(time), parts_.Turret() ? std::nullopt : aim, held);
    activity.Now = time.Now;
    activity.Aim = aim;
    activity.Harvests = digs_;
    lean_.Advance(activity);
    const Vector3 stands = Place() + Vector3(0, lean_.Rise(), 0);
    const Vector3 angles(lean_.Pitch(), Heading(), lean_.Roll());
    if (stands != root_->LocalPosition() || angles != angles_) {
        angles_ = angles;
        root_->SetLocalPose(stands, Rotation(angles));
    }
    if (site_) {
        site_->TurnCrane(time.Now);
    }
    if (const Camera* eye = badge_ ? Camera::Main(root_->GetScene()) : nullptr) {
        badge_->SetRotation(eye->GetNode().Rotation());
        // Whoever steers it would look through it.
        badge_->SetActive(!held);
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

void EntityVisual::ShowNight(const ViewEntity& entity, float darkness) {
    if (lamps_) {
        lamps_->Shine(isLitAtNight_ && entity.IsAlive && entity.IsBuilt ? darkness : 0, entity.HealthFraction,
                      root_->GetScene().Time().Now);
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
