#pragma once

#include <deque>
#include <functional>
#include <string_view>
#include <vector>

#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Render/RenderSettings.h"
#include "Engine/Render/Resources/AssetSet.h"
#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Presentation {

class EffectKit;
class MushroomCloud;

/// The great moments of a battle: the ion cannon gathers its light and burns a hole into the land, a missile climbs out
/// of its silo and comes down as a second sun, soldiers leap from a plane.
///
///     auto& strikes = node.Add<StrikeEffects>(kit, settings);
///     strikes.Present(projection);                // each new picture once
class StrikeEffects : public Engine::Component {
public:
    static constexpr int Order = 20;

    /// Both must outlive it.
    StrikeEffects(Engine::Node& node, EffectKit& kit, Engine::RenderSettings& settings);

    /// What the blast does to the woods within a radius.
    std::function<void(const Engine::Vector3& at, float radius)> Fell;

    void Present(const Match::ViewProjection& view);

    void Update() override;
    void Destroyed() override;

private:
    /// A column of light.
    struct Beam {
        Engine::Vector3 Foot{0};
        double Start = 0;
        double End = 1;
        float FromWidth = 1;
        float ToWidth = 1;
        Engine::Color FromTint{};
        Engine::Color ToTint{};
        /// It circles its foot, and closes in on it.
        float Orbit = 0;
        float Angle = 0;
    };
    /// Something that flies by itself.
    struct Body {
        Engine::Handle<Engine::Node> Model;
        double Start = 0;
        double End = 1;
        /// Moves it; `share` goes from 0 to 1.
        std::function<void(Engine::Node& model, float share)> Move;
    };

    void AimIonCannon(const Engine::Vector3& at, double seconds);
    void FireIonCannon(const Engine::Vector3& at);
    void LaunchMissile(const Engine::Vector3& from);
    void DropMissile(const Engine::Vector3& at, double seconds);
    void Detonate(const Engine::Vector3& at);
    void FlyPast(const Engine::Vector3& overhead);
    void DropSoldiers(const Engine::Vector3& at, double seconds, Faction faction);

    Engine::Node& Send(std::string_view model, double after, double seconds,
                       std::function<void(Engine::Node& model, float share)> move);
    void ShowBeams(double now);
    void FlyBodies(double now);
    /// The picture turns white for a moment; then the eye sees the fire before dark land, until it has recovered.
    void Dazzle(float stops);
    /// All light turns to that of a great fire, and back.
    void Redden(float seconds);
    void ShowLight();

    EffectKit& kit_;
    Engine::RenderSettings& settings_;
    Engine::AssetSet assets_;
    /// When the latest ones were shown.
    std::deque<double> shownAt_;
    Engine::QuadRenderer& light_;
    MushroomCloud& clouds_;
    std::vector<Beam> beams_;
    std::vector<Body> bodies_;
    /// Stops, and how long ago.
    float dazzle_ = 0;
    float dazzledFor_ = 0;
    float glow_ = 0;
    float glowPerSecond_ = 1;
};

}  // namespace Ordovan::Presentation
