#include "Presentation/FirstPerson/FpsViewmodel.h"

#include <algorithm>

#include "Content/Model.h"
#include "Presentation/Effects/Kit/EffectPictures.h"
#include "Presentation/FirstPerson/FpsWeaponShapes.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr float FlashSeconds = 0.06f;
constexpr float SlowestWalk = 0.5f;
constexpr float StepsPerSecond = 9;
constexpr float StepHeight = 0.011f;

/// Comes nearer by a share of the rest, however long the frame was.
template <typename Value>
void Approach(Value& value, const Value& target, float pace, float seconds) {
    value += (target - value) * (1 - std::exp(-pace * seconds));
}

}  // namespace

FpsViewmodel::FpsViewmodel(Node& eye, const UnitDefinition& unit, Faction faction)
    : root_(eye.AddChild("Weapon")),
      muzzle_(root_->AddChild("Muzzle")),
      body_(root_->Add<MeshRenderer>()),
      torch_(root_->AddChild("Torch").Add<Light>(LightKind::Spot)),
      flash_(muzzle_.Add<QuadRenderer>(Handle<Material>())),
      flashLight_(muzzle_.Add<Light>(LightKind::Point)) {
    FpsWeaponShape shape = ShapeOfWeapon(unit, faction);
    rest_ = shape.Rest;
    flashSize_ = shape.Flash;
    muzzle_.SetLocalPosition(shape.Muzzle);
    root_->SetLocalPosition(rest_);
    body_.Shape = assets_.Keep("Weapon", std::move(shape.Mesh));
    Surface metal = Content::ModelMaterial();
    metal.IsCarried = true;
    body_.Surface = assets_.Keep("Weapon in hand", metal);
    body_.Shadows = ShadowCasting::Off;
    // The shadow of the head that looks would always lie on it.
    body_.ReceivesShadows = false;

    Surface flame(MaterialRole::Particle);
    flame.SetBlend(BlendMode::Additive);
    flame.BaseMap = GlowPicture();
    flame.BaseColor = {2.4f, 1.7f, 0.8f};
    flame.IsCarried = true;
    flash_.Surface = assets_.Keep("Muzzle flash", flame);
    flash_.Shadows = ShadowCasting::Off;
    flashLight_.Tint = {1, 0.85f, 0.4f};
    flashLight_.Range = 14;
    flashLight_.Intensity = 12;
    flashLight_.SetEnabled(false);

    // Before the weapon, which it would dazzle.
    torch_.GetNode().SetLocalPosition(shape.Muzzle + Vector3(0, 0, 0.15f));
    torch_.Range = 65;
    torch_.InnerAngle = 10;
    torch_.OuterAngle = 42;
    torch_.Tint = {0.96f, 0.98f, 1};
    torch_.SetEnabled(false);
}

FpsViewmodel::~FpsViewmodel() {
    if (root_) {
        root_->Destroy();
    }
}

void FpsViewmodel::SetTorch(float share) {
    torch_.SetEnabled(share > 0);
    torch_.Intensity = 300 * share;
}

void FpsViewmodel::Fire(const FpsWeaponProfile& profile) {
    kick_ = -std::max(3 * profile.RecoilKick, 0.02f);
    kickPitch_ = std::max(2 * profile.RecoilPitch, 0.5f);
    flashLeft_ = flashSize_ > 0 ? FlashSeconds : 0;
    flashTurn_ += 137;
}

void FpsViewmodel::SetSmoke(float thickness) {
    body_.SetTint(Mix({1, 1, 1}, Color::Hex(0x9A928A), thickness));
}

void FpsViewmodel::Animate(const FpsStride& stride) {
    const float seconds = stride.Seconds;
    Approach(kick_, 0.0f, 14, seconds);
    Approach(kickPitch_, 0.0f, 14, seconds);
    Approach(sway_, glm::clamp(stride.Turn * (-0.005f / 60), Vector2(-0.035f), Vector2(0.035f)), 12, seconds);
    Approach(roll_, std::clamp(stride.Turn.x * -0.01f, -5.0f, 5.0f), 10, seconds);

    const bool walks = stride.Speed > SlowestWalk;
    Approach(thrust_, !walks ? 0.0f : stride.Forward > 0 ? 0.03f : -0.02f, 6, seconds);
    steps_ += walks ? StepsPerSecond * seconds : 0;
    const float side = walks ? StepHeight * std::sin(steps_ / 2) : 0;
    const float down =
        walks ? StepHeight * std::abs(std::cos(steps_ / 2)) : 0.0025f * static_cast<float>(std::sin(2 * stride.Now));
    root_->SetLocalPose(rest_ + Vector3(sway_.x + side, sway_.y - down, thrust_ + kick_),
                        Rotation({-kickPitch_, roll_, -10 * side}));
    ShowFlash(seconds);
}

void FpsViewmodel::ShowFlash(float seconds) {
    flash_.Clear();
    const bool burns = flashLeft_ > 0;
    flashLight_.SetEnabled(burns);
    if (!burns) {
        return;
    }
    flashLeft_ -= seconds;
    const Quaternion turn = muzzle_.Rotation() * Rotation({0, 0, flashTurn_});
    const Vector3 x = turn * Vector3(flashSize_ / 2, 0, 0);
    const Vector3 y = turn * Vector3(0, flashSize_ / 2, 0);
    const Vector3 at = muzzle_.Position();
    // Two tongues and a ball.
    flash_.Add(Quad::Around(at, x, 0.35f * y));
    flash_.Add(Quad::Around(at, 0.35f * x, 0.9f * y));
    flash_.Add(Quad::Around(at, 0.6f * x, 0.6f * y));
}

}  // namespace Ordovan::Presentation
