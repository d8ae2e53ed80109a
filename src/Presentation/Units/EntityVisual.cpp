#include "Presentation/Units/EntityVisual.h"

#include "Content/ModelLibrary.h"
#include "Presentation/Units/Angles.h"
#include "Presentation/Units/TeamPaint.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Core::EntityKind;
using Core::ViewEntityDto;

namespace {

constexpr float TurnRate = 540;
/// Slower than this, it is only being pushed around.
constexpr float SlowestDrive = 1;
constexpr float SmallestStump = 0.12f;

/// Of its faction, where that has one of its own.
const Content::Model& ModelOf(const ViewEntityDto& entity) {
    const Content::Model* model = nullptr;
    if (entity.Faction == Faction::Syndicate) {
        model = Content::FindModel("F2_" + entity.DefinitionId.ToString());
    }
    model = model ? model : Content::FindModel(entity.DefinitionId);
    return model ? *model : *Content::FindModel("Unknown");
}

Color TeamColor(const ViewEntityDto& entity, int viewerTeam) {
    const Color color = PaintOfTeam(entity.Team, viewerTeam);
    if (!entity.IsAlive) {
        return Mix(color, {0, 0, 0}, 0.6f);
    }
    return entity.IsBuilt ? color : Mix(color, {1, 1, 1}, 0.35f);
}

}  // namespace

EntityVisual::EntityVisual(Node& parent, const ViewEntityDto& entity)
    : root_(ModelOf(entity).Place(parent)),
      parts_(*root_, entity.Key.Id),
      isBuilding_(entity.Key.Kind == EntityKind::Building) {
    const Bounds& size = ModelOf(entity).LocalBounds();
    height_ = size.Max.y;
    radius_ = std::max(size.Size().x, size.Size().z) / 2;
    heading_ = isBuilding_ ? 0 : 180;
    root_->SetLocalRotation(Rotation({0, heading_, 0}));
    if (isBuilding_) {
        lamps_.emplace(*root_, size);
    }
    ShowHarvest(false, false);
}

EntityVisual::~EntityVisual() {
    if (root_) {
        root_->Destroy();
    }
}

void EntityVisual::Show(const ViewEntityDto& entity, const Vector3& place, int viewerTeam, double matchTime) {
    glide_.MoveTo(place, matchTime);
    if (const Color color = TeamColor(entity, viewerTeam); color != painted_) {
        painted_ = color;
        Content::PaintTeam(*root_, color);
    }
    Grow(entity);
    if (root_->IsSelfActive() == entity.IsGarrisoned) {
        root_->SetActive(!entity.IsGarrisoned);
    }
}

void EntityVisual::Grow(const ViewEntityDto& entity) {
    const auto progress = static_cast<float>(entity.BuildProgress);
    const float grown = entity.IsBuilt ? 1 : glm::mix(SmallestStump, 1.0f, std::clamp(progress, 0.0f, 1.0f));
    if (grown != grown_) {
        grown_ = grown;
        root_->SetLocalScale({1, grown, 1});
    }
}

void EntityVisual::Animate(const ViewEntityDto& entity, const Clock& time, const std::optional<Vector3>& aim) {
    const auto seconds = static_cast<float>(std::min(time.Delta, 0.25));
    const Vector3 before = Place();
    const Vector3 place = glide_.Advance(seconds);
    const Vector3 velocity = glide_.Velocity();
    const float formerHeading = heading_;
    if (!isBuilding_) {
        heading_ = TurnToward(heading_, WantedHeading(entity, velocity, aim), TurnRate, seconds);
    }
    if (place != before || heading_ != formerHeading) {
        root_->SetLocalPose(place, Rotation({0, heading_, 0}));
    }
    if (!entity.IsAlive || !entity.IsBuilt) {
        parts_.Rest();
        return;
    }
    const float travel = glm::length(Vector2(place.x - before.x, place.z - before.z));
    parts_.Animate({.Now = time.Now,
                    .Seconds = seconds,
                    .Travel = entity.IsReversing ? -travel : travel,
                    .Turn = heading_ - formerHeading,
                    .Speed = glm::length(Vector2(velocity.x, velocity.z)),
                    .Aim = aim,
                    .Harvests = digs_});
}

float EntityVisual::WantedHeading(const ViewEntityDto& entity, const Vector3& velocity,
                                  const std::optional<Vector3>& aim) const {
    if (glm::length(Vector2(velocity.x, velocity.z)) > SlowestDrive) {
        const float way = entity.IsReversing ? -1.0f : 1.0f;
        return HeadingAlong(way * velocity.x, way * velocity.z);
    }
    if (aim && !parts_.Turret()) {
        return HeadingAlong(aim->x - Place().x, aim->z - Place().z);
    }
    return heading_;
}

void EntityVisual::ShowNight(const ViewEntityDto& entity, float darkness) {
    if (lamps_) {
        lamps_->Shine(entity.IsAlive && entity.IsBuilt ? darkness : 0);
    }
}

void EntityVisual::ShowHarvest(bool digs, bool hasCargo) {
    digs_ = digs;
    if (Node* cargo = parts_.Cargo(); cargo && cargo->IsSelfActive() != hasCargo) {
        cargo->SetActive(hasCargo);
    }
}

Vector3 EntityVisual::Middle() const {
    return Place() + Vector3(0, std::max(0.6f * height_, 0.5f), 0);
}

Vector3 EntityVisual::Muzzle() const {
    return parts_.Muzzle() ? parts_.Muzzle()->Position() : Middle();
}

}  // namespace Ordovan::Presentation
