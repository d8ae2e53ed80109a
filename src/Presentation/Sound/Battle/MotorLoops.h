#pragma once

#include <vector>

#include "Match/Picture/PlayerPicture.h"
#include "Presentation/Sound/AudioManager.h"

namespace Ordovan::Presentation {

/// The engines of the vehicles nearest to the ears, whoever owns them: louder while they drive. Harvesters drill, too.
class MotorLoops {
public:
    static constexpr std::size_t MostVehicles = 12;

    MotorLoops(Engine::Node& node, AudioManager& audio) : node_(node), audio_(audio) {}

    /// Each new picture once.
    void Present(const Match::PlayerPicture& picture, const Engine::Vector3& ears);

private:
    struct Vehicle {
        Match::EntityKey Key;
        /// Where it was when its speed was last judged, and when that was.
        Match::WorldPosition Place;
        double JudgedAt = 0;
        double DroveAt = -1;
        Engine::Handle<FadingSound> Motor{};
        Engine::Handle<FadingSound> Drill{};
    };

    void Run(Engine::Handle<FadingSound>& loop, std::string_view cue, const Match::ViewEntity& vehicle, float level);

    Engine::Node& node_;
    AudioManager& audio_;
    std::vector<Vehicle> vehicles_;
};

}  // namespace Ordovan::Presentation
