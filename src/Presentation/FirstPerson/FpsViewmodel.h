#pragma once

#include <string_view>

#include "Definitions/Faction.h"
#include "Definitions/UnitDefinitions.h"
#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"
#include "Engine/Scene/Node.h"
#include "Presentation/FirstPerson/FpsWeaponProfile.h"

namespace Ordovan::Presentation {

/// How the body moves that carries the weapon.
struct FpsStride {
    double Now = 0;
    float Seconds = 0;
    /// Degrees a second that the player turns.
    Engine::Vector2 Turn{0};
    /// Units a second over the ground.
    float Speed = 0;
    float Forward = 0;
};

/// The weapon and the hands that the player sees while they look through a unit's eyes. It follows the view a little
/// late, rocks with each step, kicks back and flashes. It leaves the scene with this object.
///
///     FpsViewmodel weapon(eyeNode, rifleman, faction);
///     weapon.Fire(ProfileOf(rifleman));
///     weapon.Animate(stride);
class FpsViewmodel {
public:
    FpsViewmodel(Engine::Node& eye, const UnitDefinition& unit, Faction faction);
    ~FpsViewmodel();
    FpsViewmodel(const FpsViewmodel&) = delete;
    FpsViewmodel& operator=(const FpsViewmodel&) = delete;

    void Fire(const FpsWeaponProfile& profile);
    void Animate(const FpsStride& stride);
    /// Hidden behind a scope.
    void SetShown(bool shown) { root_->SetActive(shown); }
    /// What is around it keeps the daylight off.
    void SetSmoke(float thickness);
    /// How brightly it burns, from 0 to 1.
    void SetTorch(float share);

    /// Where shots leave, in the world.
    Engine::Vector3 Muzzle() const { return muzzle_.Position(); }

private:
    void ShowFlash(float seconds);

    Engine::AssetSet assets_;
    Engine::Handle<Engine::Node> root_;
    Engine::Node& muzzle_;
    Engine::MeshRenderer& body_;
    Engine::Light& torch_;
    Engine::QuadRenderer& flash_;
    Engine::Light& flashLight_;
    Engine::Vector3 rest_;
    float flashSize_;

    Engine::Vector2 sway_{0};
    float roll_ = 0;
    float thrust_ = 0;
    float steps_ = 0;
    float kick_ = 0;
    float kickPitch_ = 0;
    float flashLeft_ = 0;
    float flashTurn_ = 0;
};

}  // namespace Ordovan::Presentation
