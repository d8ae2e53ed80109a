#include "Presentation/Sound/Battle/Surroundings.h"

#include "Engine/Scene/Scene.h"
#include "Match/Map/DayNightCycle.h"

namespace Ordovan::Presentation {

using namespace Match;

namespace {

constexpr float FadeSeconds = 2;
/// From here on, those who live by night are heard.
constexpr double Nightfall = 0.45;
constexpr float LightWeather = 0.6f;

}  // namespace

Surroundings::Surroundings(Engine::Node& node, AudioManager& audio, const MapBlueprint& map)
    : node_(node), audio_(audio), biome_(map.Biome()), cellSize_(map.GridSize()) {}

std::string_view Surroundings::Air(double matchTime) const {
    if (Sky().Kind != WeatherKind::Clear) {
        return biome_ == "arctic" ? "Snow" : biome_ == "desert" ? "Wind" : "Rain";
    }
    return DayNightCycle::DarknessAtHour(DayNightCycle::ClockHour(matchTime)) > Nightfall ? "Night" : "";
}

const Weather& Surroundings::Sky() const {
    return audio_.GetScene().Shared<Weather>();
}

void Surroundings::Present(const PlayerPicture& picture, const Engine::Vector3& ears) {
    const ViewProjection& view = *picture.View;
    const bool wasStorming = std::exchange(isStorming_, view.Storm && view.Storm->Active);
    if (isStorming_ && !wasStorming) {
        audio_.PlayCue("KlaxonAlarm");
    }
    std::string_view weather = Air(view.ServerTime);
    hasTurned_ = hasTurned_ || !weather.empty();
    if (!hasTurned_) {
        weather = biome_ == "arctic" ? "Snow" : "Wind";
    }
    if (weather_ && weather_->Cue().Id != weather) {
        weather_->FadeOut();
        weather_ = {};
    }
    if (!weather_) {
        weather_ = audio_.AddLoop(node_, weather, FadeSeconds);
    }
    if (weather_) {
        weather_->FadeTo(Sky().Kind == WeatherKind::Light ? LightWeather : 1);
    }
    HearCrystal(*picture.Crystal, ears);
}

void Surroundings::HearCrystal(const std::vector<ResourceCellSnapshot>& cells, const Engine::Vector3& ears) {
    std::optional<Engine::Vector3> nearest;
    for (const ResourceCellSnapshot& cell : cells) {
        const Engine::Vector3 place((cell.Cell.X + 0.5) * cellSize_, 0, (cell.Cell.Z + 0.5) * cellSize_);
        if (cell.Amount > 0 && (!nearest || glm::distance(place, ears) < glm::distance(*nearest, ears))) {
            nearest = place;
        }
    }
    if (!crystal_) {
        crystal_ = audio_.AddLoop(node_, "Crystals", FadeSeconds);
    }
    if (crystal_) {
        crystal_->FadeTo(nearest ? 1 : 0);
        crystal_->GetNode().SetPosition(nearest.value_or(ears));
    }
}

void Surroundings::Update() {
    if (std::exchange(flashes_, Sky().Flashes) != Sky().Flashes) {
        audio_.PlayCue("Thunder");
    }
}

}  // namespace Ordovan::Presentation
