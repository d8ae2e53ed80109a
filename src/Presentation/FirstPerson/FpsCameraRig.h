#pragma once

// Turns the battle's camera into the eyes of one of the player's units, and hands what the player does there to the
// match. The match alone decides who is steered, who shoots and what is hit: this shows it.
//
//     auto& rig = node.Add<FpsCameraRig>(devices, match, battleScene);
//     rig.LockPointer = [&](bool locked) { window.SetCursorLocked(locked); };
//     rig.Enter(tank);                      // shown once the match agrees
//     rig.Present(picture);                 // each new picture, after the scene has it

#include <functional>
#include <optional>

#include "Match/PlayedMatch.h"
#include "Presentation/FirstPerson/FpsSeat.h"

namespace Ordovan::Presentation {

class FpsCameraRig final : public Engine::Component {
public:
    /// After the commander's controls, and before the match goes on: what the hands do counts in the same frame.
    static constexpr int Order = -15;

    /// All of them outlive it. While a unit is steered, every key and click is meant for it.
    FpsCameraRig(Engine::Node& node, const Engine::InputDevices& devices, Match::PlayedMatch& match,
                 BattleScene& scene);

    std::function<void(bool)> LockPointer;
    /// What the controls on a touchscreen do, beside all other hands. Moments of it count once.
    FpsInput Fingers;
    /// Each frame, once the camera stands.
    Event<> Placed;
    /// The unit lives and the match goes on, but the player no longer steers it.
    Event<> Dismissed;

    void Enter(const Match::EntityKey& unit);
    /// Back above the battlefield, unless the view is on its way already.
    void Leave();
    /// While a window or the menu is open, hands and pointer are for that.
    void Rest(bool resting);
    void Present(const Match::PlayerPicture& picture);

    /// Null unless the player looks through a unit's eyes.
    const FpsSeat* Seat() const { return seat_ ? &*seat_ : nullptr; }
    /// The commander's controls rest. They count again while the view flies back to them.
    bool HoldsControls() const { return seat_.has_value(); }
    /// The pointer has got away: a click catches it.
    bool IsPointerFree() const { return seat_ && hands_.IsPaused() && !transitions_.IsActive(); }
    /// How far the picture has gone dark since the unit was lost, from 0 to 1.
    float DeathShare() const { return transitions_.Kind() == FpsTransitionKind::Death ? transitions_.Eased() : 0; }

    void Update() override;
    void LateUpdate() override;
    void DrawOverlay() override { Placed.Raise(); }
    void Destroyed() override;

private:
    /// What the commander's camera gets back.
    struct Lens {
        float FieldOfView;
        float Near;
    };

    void Begin(const Match::SteeredUnit& steered);
    void End(bool flies);
    void Lock(bool locked) const;
    void Focus(float seconds);
    ViewPose EyePose() const;
    void PlaceEye(const ViewPose& pose);

    const Engine::InputDevices& devices_;
    Match::PlayedMatch& match_;
    BattleScene& scene_;
    FpsHands hands_;
    bool isResting_ = false;
    FpsTransitions transitions_;
    std::optional<FpsSeat> seat_;
    /// Had the unit alive although nobody steers it any more: the next one tells why.
    std::shared_ptr<const Match::ViewProjection> doubtful_;
    /// The unit that the player has asked for.
    std::optional<Match::EntityKey> wanted_;
    /// The match has yet to hear of it, or has put the player off: whoever has just left a unit must wait for a moment.
    bool mustAsk_ = false;
    /// A match far away may still tell of a unit that the player has left, or was refused. It isn't asked for the next
    /// one before, or nobody could tell which of them it means.
    bool isOldNews_ = false;
    Subscription refused_;
    std::optional<Lens> lens_;
    std::int64_t sequence_ = 0;
    /// Where a flight of the camera begins.
    ViewPose from_;
};

}  // namespace Ordovan::Presentation
