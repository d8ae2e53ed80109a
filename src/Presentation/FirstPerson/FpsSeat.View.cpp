// Where the eye is that looks from a seat.

#include "Presentation/FirstPerson/FpsSeat.h"

#include <algorithm>

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Eyes are at this share of a soldier's height.
constexpr float EyeShare = 0.9f;
// Dogs are seen from behind.
constexpr float DogDistance = 6;
constexpr float PivotHeight = 1.7f;
/// Above the ground.
constexpr float LowestEye = 0.8f;
/// Units a second.
constexpr float ApproachPace = 60;
constexpr float RetreatPace = 12;
constexpr float OverTop = 1.4f;
/// Tracers begin so far before the muzzle: nearer, they would fill the view.
constexpr float TracerGap = 2.5f;

}  // namespace

void FpsSeat::Follow(float seconds) {
    if (const Node* body = scene_.Entities.VisualRoot(key_)) {
        place_ = body->Position();
    }
    if (const auto chase = Chase()) {
        const Vector3 way = chase->Position - Pivot();
        const float distance = glm::length(way);
        const float room = RoomAlong({Pivot(), way / distance}, distance, scene_.Entities, map_);
        room_ = std::clamp(room, std::min(room_, distance) - ApproachPace * seconds, room_ + RetreatPace * seconds);
    }
}

std::optional<ViewPose> FpsSeat::Chase() const {
    if (rig_ && !IsGunner()) {
        return rig_->Chase(place_, yaw_, pitch_);
    }
    if (IsDog()) {
        const Vector3 way = Rotation({std::clamp(pitch_, -10.0f, 40.0f), yaw_, 0}) * Vector3(0, 0, DogDistance);
        return ViewPose{Pivot() - way, Rotation({pitch_, yaw_, 0})};
    }
    return std::nullopt;
}

ViewPose FpsSeat::Pose() const {
    const GroundSwell& land = scene_.Hills.Land();
    ViewPose view = PoseOnPlain();
    // An eye that follows a unit rises with it, and stays above the ground behind it.
    view.Position.y = std::max(view.Position.y + land.HeightAt(place_.x, place_.z),
                               land.HeightAt(view.Position.x, view.Position.z) + LowestEye);
    return view;
}

void FpsSeat::LevelHands() const {
    const Node& eye = scene_.Camera.Eye().GetNode();
    const Vector3 at = eye.Position();
    hands_->SetPosition(at - Vector3(0, scene_.Hills.Land().HeightAt(at.x, at.z), 0));
}

Vector3 FpsSeat::TracerStart() const {
    const GroundSwell& land = scene_.Hills.Land();
    const Node& eye = scene_.Camera.Eye().GetNode();
    Vector3 start = weapon_->Muzzle() + TracerGap * eye.Forward();
    start.y += land.HeightAt(eye.Position().x, eye.Position().z) - land.HeightAt(start.x, start.z);
    return start;
}

ViewPose FpsSeat::PoseOnPlain() const {
    if (const auto chase = Chase()) {
        return Clear(*chase);
    }
    if (rig_) {
        return rig_->Gunner(place_, gun_, yaw_, pitch_);
    }
    return {place_ + Vector3(0, EyeShare * height_, 0), Rotation({pitch_, yaw_, 0})};
}

Vector3 FpsSeat::Pivot() const {
    return place_ + Vector3(0, PivotHeight, 0);
}

ViewPose FpsSeat::Clear(const ViewPose& chase) const {
    const Vector3 way = chase.Position - Pivot();
    Vector3 eye = Pivot() + way * std::min(room_ / glm::length(way), 1.0f);
    // The unit must not hide what lies before it, however near the eye has come.
    eye.y = std::max({eye.y, scene_.Map.HeightAt(eye.x, eye.z) + LowestEye, place_.y + height_ + OverTop});
    return {eye, chase.Rotation};
}

}  // namespace Ordovan::Presentation
