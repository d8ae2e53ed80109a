#include "Presentation/FirstPerson/FpsCameraRig.h"

#include <utility>

#include "Engine/Scene/Scene.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// The weapon is this near to the eye.
constexpr float NearestOfBody = 0.08f;
constexpr float ZoomPace = 18;
/// A wider view makes speed felt.
constexpr float RushWidth = 1.12f;
/// So high above the ground is what the eye follows.
constexpr float BodyHeight = 1.7f;
/// How much of them somebody on the ground sees.
constexpr float HillsWithin = 0.5f;

}  // namespace

FpsCameraRig::FpsCameraRig(Node& node, const InputDevices& devices, Match::PlayedMatch& match, BattleScene& scene)
    : Component(node),
      devices_(devices),
      match_(match),
      scene_(scene),
      refused_(match.SteeringRefused.Subscribe([this](Match::PossessionRefusal refusal) {
          mustAsk_ |= refusal == Match::PossessionRefusal::Cooldown;
          if (refusal == Match::PossessionRefusal::InactiveMatch) {
              wanted_.reset();
              // A match that was silent may still give the unit for a moment.
              isOldNews_ = match_.Connection() <= Match::ConnectionState::Silent;
          }
      })) {}

void FpsCameraRig::Enter(const Match::EntityKey& unit) {
    if (!seat_) {
        wanted_ = unit;
        mustAsk_ = true;
    }
}

void FpsCameraRig::Leave() {
    if (seat_ && !transitions_.IsActive()) {
        End(true);
    }
}

void FpsCameraRig::Rest(bool resting) {
    const bool goesOn = std::exchange(isResting_, resting) && !resting;
    // A pointer that comes free takes over from the gamepad, which would lose its place in the menu.
    const bool needsPointer = resting && devices_.InUse != Device::Gamepad;
    if (seat_ && (goesOn || needsPointer)) {
        Lock(goesOn);
    }
}

void FpsCameraRig::Present(const Match::PlayerPicture& picture) {
    const auto& steered = picture.Steered;
    if (!seat_) {
        isOldNews_ = isOldNews_ && steered;
        // Of two that were asked for in haste, the match gives the first.
        if (steered && !isOldNews_ && wanted_ && picture.Phase == Match::MatchPhase::Running) {
            Begin(*steered);
        }
        return;
    }
    const FpsShotFeedback shots = FpsShotFeedback::Collect(*picture.View->Readouts, seat_->Key());
    if (steered && steered->Unit == seat_->Key() && picture.Phase == Match::MatchPhase::Running) {
        seat_->Present(*steered, shots);
    } else if (transitions_.Kind() != FpsTransitionKind::Death) {
        const auto unit = picture.View->Find(seat_->Key());
        if (!unit || !unit->IsAlive) {
            transitions_.Begin(FpsTransitionKind::Death);
        } else if (!doubtful_ && picture.Phase == Match::MatchPhase::Running) {
            doubtful_ = picture.View;
        } else if (picture.View != doubtful_) {
            End(true);
            if (picture.Phase == Match::MatchPhase::Running) {
                Dismissed.Raise();
            }
        }
    }
}

void FpsCameraRig::Begin(const Match::SteeredUnit& steered) {
    const auto shown = scene_.Entities.LastSeen(steered.Unit);
    const UnitDefinition* unit = shown ? UnitDefinitions::TryGet(shown->DefinitionId) : nullptr;
    if (!unit) {
        return;
    }
    Camera& eye = scene_.Camera.Eye();
    from_ = EyePose();
    lens_ = Lens{eye.FieldOfView, eye.Near};
    if (unit->Category == UnitCategory::Infantry) {
        eye.Near = NearestOfBody;
    }
    scene_.Camera.SetEnabled(false);
    seat_.emplace(scene_, *match_.Map(), steered, *unit);
    transitions_.Begin(FpsTransitionKind::Enter);
    Lock(!isResting_);
}

void FpsCameraRig::End(bool flies) {
    match_.EndSteering();
    isOldNews_ = match_.Picture()->Steered.has_value();
    wanted_.reset();
    doubtful_.reset();
    const Vector3 place = seat_->Place();
    seat_.reset();
    scene_.Map.KeepClear(std::nullopt);
    Camera& eye = scene_.Camera.Eye();
    eye.FieldOfView = lens_->FieldOfView;
    eye.Near = lens_->Near;
    Lock(false);

    scene_.Camera.SetTarget({place.x, 0, place.z});
    if (!flies) {
        scene_.Camera.SetEnabled(true);
        return;
    }
    from_ = EyePose();
    transitions_.Begin(FpsTransitionKind::Exit);
}

void FpsCameraRig::Destroyed() {
    if (seat_) {
        match_.EndSteering();
        seat_.reset();
        Lock(false);
    }
}

void FpsCameraRig::Lock(bool locked) const {
    if (LockPointer) {
        LockPointer(locked);
    }
}

void FpsCameraRig::Update() {
    if (!isOldNews_ && std::exchange(mustAsk_, false) && wanted_) {
        match_.BeginSteering(*wanted_);
    }
    const Clock& time = GetScene().Time();
    const FpsTransitionKind finished = transitions_.Tick(time.UnscaledDelta);
    if (finished == FpsTransitionKind::Exit) {
        scene_.Camera.SetEnabled(true);
    } else if (finished == FpsTransitionKind::Death) {
        End(false);
    }
    if (!seat_ || time.Delta == 0) {
        return;
    }
    const auto seconds = static_cast<float>(time.Delta);
    FpsInput input = (isResting_ ? FpsInput() : hands_.Read(devices_, seconds)) + Fingers;
    Fingers = Fingers.Held();
    // Through a scope, the same way of the hand turns the view less.
    input.Look *= scene_.Camera.Eye().FieldOfView / lens_->FieldOfView;
    if (!isResting_ && hands_.WantsPointer()) {
        Lock(true);
    }
    if (transitions_.IsActive()) {
        input = {};
    }
    if (input.UsesAbility && !seat_->Unit().Ability.Empty()) {
        match_.UseSteeredAbility();
    }
    Match::PossessionInput report = seat_->Steer(input, seconds);
    report.Seq = ++sequence_;
    match_.Steer(report);
}

void FpsCameraRig::LateUpdate() {
    const float share = transitions_.Eased();
    const float way = transitions_.Kind() == FpsTransitionKind::Enter ? share : 1;
    const float within = seat_ ? way : transitions_.Kind() == FpsTransitionKind::Exit ? 1 - share : 0;
    scene_.Fog.SeeFromWithin(within);
    // The rules know a plain: no hill may hide who can be shot there.
    scene_.Hills.SetShare(1 - (1 - HillsWithin) * within);
    if (seat_) {
        seat_->Follow(static_cast<float>(GetScene().Time().Delta));
        const ViewPose pose = seat_->Pose();
        PlaceEye(transitions_.Kind() == FpsTransitionKind::Enter ? Blend(from_, pose, share) : pose);
        scene_.Map.KeepClear(MapDecor::Sight{EyePose().Position, seat_->Place() + Vector3(0, BodyHeight, 0)});
        Focus(static_cast<float>(GetScene().Time().Delta));
        seat_->Show(GetScene().Time());
        // What shakes the ground there shakes the view.
        scene_.Camera.SetTarget({seat_->Place().x, 0, seat_->Place().z});
    } else if (transitions_.Kind() == FpsTransitionKind::Exit) {
        scene_.Camera.Place();
        PlaceEye(Blend(from_, EyePose(), share));
    }
}

void FpsCameraRig::Focus(float seconds) {
    Camera& eye = scene_.Camera.Eye();
    const float usual = lens_->FieldOfView * (seat_->IsRushing() ? RushWidth : 1);
    const float wanted = seat_->IsScoped() ? seat_->Profile().ZoomFov : usual;
    eye.FieldOfView = glm::mix(wanted, eye.FieldOfView, std::exp(-ZoomPace * seconds));
}

ViewPose FpsCameraRig::EyePose() const {
    const Node& eye = scene_.Camera.Eye().GetNode();
    return {eye.Position(), eye.Rotation()};
}

void FpsCameraRig::PlaceEye(const ViewPose& pose) {
    scene_.Camera.Eye().GetNode().SetPose(pose.Position, pose.Rotation);
}

}  // namespace Ordovan::Presentation
