#pragma once

#include <functional>
#include <vector>

#include "Engine/Render/Resources/AssetSet.h"
#include "Engine/Scene/Component.h"
#include "Presentation/Effects/Kit/Blasts.h"
#include "Presentation/Effects/Kit/BurnRhythm.h"
#include "Presentation/Effects/Kit/Cinders.h"
#include "Presentation/Effects/Kit/FlashLights.h"
#include "Presentation/Effects/Kit/GroundMarks.h"
#include "Presentation/Effects/Kit/Gunfire.h"
#include "Presentation/Effects/Kit/Puffs.h"

namespace Ordovan::Presentation {

/// What everything that burns, bursts and drives on one battlefield is shown with. Whoever shows something takes it
/// from here, so that it is drawn together and costs nothing while nothing happens.
///
///     auto& kit = node.Add<EffectKit>();
///     kit.Explode(Blast::Vehicle, place);
///     kit.After(0.5, [&kit, place] { kit.Smoke.Burst(Puff::Plume, place, 4); });
class EffectKit : public Engine::Component {
    /// Before those who paint with it.
    Engine::AssetSet assets_;

public:
    /// After all who ask for effects.
    static constexpr int Order = 40;

    explicit EffectKit(Engine::Node& node);

    Puffs Smoke;
    Cinders Pieces{Smoke};
    Gunfire Guns;
    FlashLights Lights;
    GroundMarks Marks;
    /// What shakes the camera, and how much: 1 is the end of the world.
    std::function<void(const Engine::Vector3& at, float amount)> Shake = [](const Engine::Vector3&, float) {};

    /// What covers the ground: dust and tracks look like it.
    void SetEarth(const Engine::Color& earth);

    /// `drift` is how fast it was still moving.
    void Explode(Blast blast, const Engine::Vector3& at, float size = 1, const Engine::Vector3& drift = {0, 0, 0});

    /// Sets fire to a place. It burns down in so many seconds and smokes to the end.
    void Ignite(const Engine::Vector3& at, float size, float seconds);

    /// For what burns as long as its owner says, in its BurnRhythm. It smokes in any case; `heat` goes up to 1.
    void Burn(const Engine::Vector3& at, float size, float heat, std::int64_t round);
    /// The part of its health below which anything smokes, and burns.
    static constexpr float SmokesBelow = 0.5f;
    static constexpr float BurnsBelow = 0.25f;

    /// A ring that runs over the ground.
    struct Wave {
        Engine::Vector3 At{0};
        float From = 0;
        float To = 20;
        float Seconds = 0.5f;
        Engine::Color Tint{1, 1, 1, 0.25f};
    };
    void Send(const Wave& wave);

    /// Ground that glows through its cracks until it has cooled down.
    void Melt(const Engine::Vector3& at, float radius, float seconds, const Engine::Color& tint);

    /// Does something later, as long as the battlefield is there.
    void After(double seconds, std::function<void()> action);

    /// Whether the camera sees anything within `radius`, from so near that little things matter.
    bool SeesDetail(const Engine::Vector3& at, float radius = 3) const;
    /// From what the camera looks at.
    float DistanceFromView(const Engine::Vector3& at) const;

    void Update() override;

private:
    struct Cue {
        double At;
        std::function<void()> Action;
    };
    struct RunningWave {
        Wave Of;
        double Start;
    };

    struct Melted {
        Engine::Vector3 At;
        float Radius;
        float Seconds;
        Engine::Color Tint;
        double Start;
    };

    struct Fire {
        Engine::Vector3 At{0};
        float Size = 1;
        double Start = 0;
        float Seconds = 1;
    };

    void RunCues(double now);
    void FeedFires(double now);
    void ShowWaves(double now);
    void ShowMelted(double now);

    Engine::QuadRenderer& rings_;
    Engine::QuadRenderer& cracks_;
    std::vector<RunningWave> waves_;
    std::vector<Melted> melted_;
    std::vector<Cue> cues_;
    std::vector<Fire> fires_;
    BurnRhythm rhythm_;
    /// Where the camera is, and which way it looks.
    Engine::Vector3 eye_{0};
    Engine::Vector3 ahead_{0, 0, 1};
};

}  // namespace Ordovan::Presentation
