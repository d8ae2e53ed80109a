#pragma once

#include <deque>
#include <functional>
#include <string_view>
#include <vector>

#include "Engine/Math.h"
#include "Engine/Render/RenderSettings.h"
#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"

namespace Ordovan::Presentation {

class Afterimage;
class EffectKit;
class MushroomCloud;
class SkyBeams;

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
    std::function<void(const Engine::Vector3& at, float radius)> Fell = [](const Engine::Vector3&, float) {};

    void Present(const Match::ViewProjection& view);

    void Update() override;

private:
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
    void FlyBodies(double now);

    EffectKit& kit_;
    /// When the latest ones were shown.
    std::deque<double> shownAt_;
    Afterimage& eye_;
    SkyBeams& beams_;
    MushroomCloud& clouds_;
    std::vector<Body> bodies_;
};

}  // namespace Ordovan::Presentation
