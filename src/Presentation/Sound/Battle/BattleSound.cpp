#include "Presentation/Sound/Battle/BattleSound.h"

#include <cmath>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::CommandStatus;

BattleSound::BattleSound(Node& node, AudioManager& audio, const Match::MapBlueprint& map,
                         const Match::PlayerSeat& player)
    : Component(node),
      audio_(audio),
      ears_(node.AddChild("Ears")),
      noise_(audio),
      motors_(node, audio),
      surroundings_(node, audio, map),
      announcer_(audio, player),
      troops_(audio, player) {
    ears_.Add<AudioListener>();
    PlaceEars();
    audio_.Music.Play(MusicMood::Peace);
}

void BattleSound::Present(const Match::PlayerPicture& picture) {
    isSteering_ = picture.Steered.has_value();
    const auto before = std::exchange(view_, picture.View);
    if (!before) {
        announcer_.Begin();
    } else if (before != view_) {
        noise_.Present(*view_, *before);
        announcer_.Present(picture, *before);
    }
    // A match whose server has gone ends without another view.
    motors_.Present(picture, ears_.Position());
    if (before != view_) {
        surroundings_.Present(picture, ears_.Position());
    }
}

void BattleSound::Select(const PlayerSelection& selection) {
    if (view_) {
        troops_.Select(selection, *view_);
    }
}

void BattleSound::Report(const Match::CommandAnswer& answer) {
    if (answer.Result.Status == CommandStatus::Accepted && view_) {
        troops_.Accept(answer, *view_);
        announcer_.Accept(answer.Kind);
    } else if (answer.Result.Reason != Match::SafeRefusal::None) {
        audio_.PlayCue("UiDenied");
        announcer_.Refuse(answer.Result.Reason);
    }
}

void BattleSound::LateUpdate() {
    PlaceEars();
    noise_.Update();
    surroundings_.Update();
    announcer_.Update();
    troops_.Update();
}

void BattleSound::PlaceEars() {
    const Camera* camera = Camera::Main(GetScene());
    if (!camera) {
        return;
    }
    const Node& eye = camera->GetNode();
    Vector3 place = eye.Position();
    const Vector3 forward = eye.Forward();
    // From above, the player is with the troops that they look at.
    if (!isSteering_ && forward.y < -0.05f) {
        place -= forward * (place.y / forward.y);
    }
    ears_.SetPose(place, Rotation({0, glm::degrees(std::atan2(forward.x, forward.z)), 0}));
}

}  // namespace Ordovan::Presentation
