#pragma once

#include <cfloat>
#include <map>
#include <memory>
#include <optional>

#include "Match/Steering/PossessionInput.h"
#include "Presentation/BattleScene.h"
#include "Presentation/FirstPerson/FpsHands.h"
#include "Presentation/FirstPerson/FpsHiddenBody.h"
#include "Presentation/FirstPerson/FpsShotFeedback.h"
#include "Presentation/FirstPerson/FpsVehicleRig.h"
#include "Presentation/FirstPerson/FpsViewmodel.h"

namespace Ordovan::Presentation {

/// The player's place in one unit, as long as they steer it: which way they look, what they hold, and how the unit
/// shows at once what their hands do.
///
///     FpsSeat seat(scene, map, steered, definition);
///     match.Steer(seat.Steer(input, seconds));
///     eye.SetPose(seat.Pose());
///     seat.Show(time);
class FpsSeat {
public:
    FpsSeat(BattleScene& scene, const Match::MapBlueprint& map, const Match::SteeredUnit& steered,
            const UnitDefinition& unit);
    ~FpsSeat();
    FpsSeat(const FpsSeat&) = delete;
    FpsSeat& operator=(const FpsSeat&) = delete;

    const Match::EntityKey& Key() const { return key_; }
    const UnitDefinition& Unit() const { return unit_; }
    const FpsWeaponProfile& Profile() const { return profile_; }

    /// What the match is told of a frame of play. Without input the unit stands still.
    Match::PossessionInput Steer(const FpsInput& input, float seconds);
    void Present(const Match::SteeredUnit& steered, const FpsShotFeedback& shots);

    /// Once the unit has moved.
    void Follow(float seconds);
    /// Where the eye belongs now, on the land as it is seen.
    ViewPose Pose() const;
    /// Once the eye is there.
    void Show(const Engine::Clock& time);

    /// On the ground; the last one known when the unit is gone.
    const Engine::Vector3& Place() const { return place_; }
    /// The scope is up.
    bool IsScoped() const { return isScoped_; }
    /// Faster than it can go for long.
    bool IsRushing() const { return isRushing_; }
    /// Where the gun points while it comes round; none when it goes where the eyes go.
    const std::optional<Engine::Vector3>& GunMark() const { return gunMark_; }
    const FpsAim& Aim() const { return aim_; }
    /// Whether the unit can hit, or an engineer take, what the player aims at.
    enum class Reach { Nothing, TooClose, TooFar, Good };
    Reach ReachOfAim() const;
    /// The player wants to go somewhere.
    bool IsPushed() const { return input_.Move != Engine::Vector2(0); }

private:
    /// As the match judges it.
    bool CanHarm(Name target) const;
    /// Bombs that fall now find an enemy.
    bool IsOverTarget() const;
    /// Dogs are seen from behind.
    bool IsDog() const { return unit_.WeaponType == WeaponType::Claws; }
    bool IsGunner() const { return rig_ && isGunner_; }
    /// With its back to a wall, the eye is too near to see more of the unit than odd parts.
    bool IsCramped() const { return room_ < CrampedRoom; }
    bool HasWeaponInView() const { return weapon_ && !isScoped_ && (!rig_ || isGunner_); }
    static constexpr float CrampedRoom = 3.5f;

    void Look(const FpsInput& input, float seconds);
    Match::PossessionInput Drive(const FpsInput& input) const;
    void Turn(float seconds);
    /// It looks outwards, at the edge of the map.
    bool LeavesMap() const;
    /// Where the eye would be if the land were the plain that the rules know.
    ViewPose PoseOnPlain() const;
    /// The hands rise with the eye, not with the ground below them.
    void LevelHands() const;
    /// Before the weapon in hand, on whatever slope.
    Engine::Vector3 TracerStart() const;
    /// Where the eye belongs with nothing in its way; none when it looks from the unit itself.
    std::optional<ViewPose> Chase() const;
    /// What the eye circles.
    Engine::Vector3 Pivot() const;
    /// Out of buildings and hills that are between it and the unit.
    ViewPose Clear(const ViewPose& chase) const;
    void HideBody(bool hidden);
    /// Soldiers of one's own side stand so close that one of them would fill the view.
    void HideComrades();
    void HoldUnit();

    BattleScene& scene_;
    const Match::MapBlueprint& map_;
    const Match::EntityKey key_;
    const UnitDefinition& unit_;
    const FpsWeaponProfile& profile_;
    Engine::Handle<Engine::Node> hands_;
    std::unique_ptr<FpsViewmodel> weapon_;
    /// Dogs carry no torch, but see in the dark.
    Engine::Handle<Engine::Light> nightEyes_;
    /// Null for who walks.
    std::unique_ptr<FpsVehicleRig> rig_;
    std::optional<FpsHiddenBody> hiddenBody_;
    std::map<Match::EntityKey, FpsHiddenBody> hiddenComrades_;

    /// Of the unit's model.
    float height_;
    Engine::Vector3 place_{0};
    Engine::Vector3 formerPlace_{0};
    // Degrees. The view's yaw 0 looks along z, and down is positive; a body's heading is as models have it.
    float yaw_ = 0;
    float pitch_ = 0;
    /// Part of the pitch, until the arms have the weapon down again.
    float recoil_ = 0;
    float heading_ = 0;
    float reportedHeading_ = 0;
    Engine::Vector2 reportedPlace_{0};
    /// Between the unit and whatever is behind it. The eye comes nearer quickly, and moves back softly.
    float room_ = FLT_MAX;
    std::optional<Match::SteeredUnit::Gun> gun_;
    FpsAim aim_;
    std::optional<Engine::Vector3> gunMark_;
    std::optional<Engine::Vector3> muzzle_;

    FpsInput input_;
    bool isGunner_ = false;
    bool wantsGunner_ = false;
    bool isScoped_ = false;
    bool isRushing_ = false;
    bool torchIsOn_ = false;
};

}  // namespace Ordovan::Presentation
