#pragma once

#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/PlayerPicture.h"
#include "Presentation/Sound/AudioManager.h"
#include "Presentation/World/Sky/Weather.h"

namespace Ordovan::Presentation {

/// What is heard where nobody fights: weather, the night, thunder, and crystal that sings.
class Surroundings {
public:
    Surroundings(Engine::Node& node, AudioManager& audio, const Match::MapBlueprint& map);

    /// Each new picture once.
    void Present(const Match::PlayerPicture& picture, const Engine::Vector3& ears);
    /// Each frame.
    void Update();

private:
    /// The cue of what is heard of it; none on a clear day.
    std::string_view Air(double matchTime) const;
    const Weather& Sky() const;
    void HearCrystal(const std::vector<Match::ResourceCellSnapshot>& cells, const Engine::Vector3& ears);

    Engine::Node& node_;
    AudioManager& audio_;
    std::string biome_;
    double cellSize_;
    Engine::Handle<FadingSound> weather_;
    Engine::Handle<FadingSound> crystal_;
    /// Until the weather turns for the first time, the wind of the land is heard.
    bool hasTurned_ = false;
    bool isStorming_ = false;
    int flashes_ = 0;
};

}  // namespace Ordovan::Presentation
