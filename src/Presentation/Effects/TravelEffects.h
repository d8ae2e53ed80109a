#pragma once

#include <functional>
#include <unordered_map>

#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Render/Components/TrailRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"
#include "Engine/Scene/Component.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Presentation {

class EffectKit;
class EntityView;
class EntityVisual;

/// What moving units leave behind them: dust, tracks and exhaust, the glow of jets, white lines in the sky, and dust on
/// the ground below a rotor. Whoever stands still costs next to nothing.
class TravelEffects : public Engine::Component {
public:
    /// After the units have moved.
    static constexpr int Order = 20;

    /// Both must outlive it.
    TravelEffects(Engine::Node& node, const EntityView& entities, EffectKit& kit);

    /// Told again and again of each vehicle on the ground, where it is drawn and which way it heads: plants bend there.
    std::function<void(const Engine::Vector3& at, const Engine::Vector3& way)> Trample;

    void Update() override;

private:
    /// How far a unit has come since the last of each.
    struct Trace {
        Engine::Vector3 Place{0};
        float ToDust = 0;
        float ToTrack = 0;
        double NextExhaust = 0;
        Engine::Vector3 TrackLeft{0};
        Engine::Vector3 TrackRight{0};
        bool HasTrack = false;
        Engine::Handle<Engine::TrailRenderer> Trails[2];
        std::int64_t Seen = 0;
    };

    void Drive(const EntityVisual& unit, Trace& trace, float travel);
    void Press(const EntityVisual& unit, Trace& trace);
    void FlyJet(const EntityVisual& unit, Trace& trace, float travel);
    void Hover(const EntityVisual& unit, Trace& trace);
    void BlurRotor(const EntityVisual& unit);

    const EntityView& entities_;
    EffectKit& kit_;
    Engine::AssetSet assets_;
    Engine::QuadRenderer& rotors_;
    std::unordered_map<Match::EntityKey, Trace> traces_;
    std::int64_t frame_ = 0;
    double nextStep_ = 0;
};

}  // namespace Ordovan::Presentation
