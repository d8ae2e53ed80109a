#include "Presentation/Sound/Battle/MotorLoops.h"

#include <algorithm>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Presentation {

using namespace Match;

namespace {

constexpr float FadeSeconds = 0.4f;
/// Units a second; slower ones stand.
constexpr double DrivingSpeed = 0.25;
/// Seconds. The match moves units ten times a second, and between two steps everybody seems to stand.
constexpr double JudgingTime = 0.15;
/// Whoever is held up for less is heard as before.
constexpr double ShortestStop = 0.5;
constexpr float Idling = 0.23f;

struct Heard {
    const ViewEntity* Vehicle;
    std::string_view Cue;
    bool Flies;
    double Distance;
};

std::string_view MotorOf(const UnitDefinition& vehicle) {
    if (!vehicle.IsAir) {
        return "Tank";
    }
    return vehicle.Hovers ? "Helicopter" : "Jet";
}

std::vector<Heard> FindNearest(const PlayerPicture& picture, const Engine::Vector3& ears) {
    std::vector<Heard> heard;
    if (picture.Phase == MatchPhase::Ended) {
        // Nobody works on behind the result.
        return heard;
    }
    for (const auto& entity : *picture.View->Entities) {
        const UnitDefinition* unit = UnitDefinitions::TryGet(entity->DefinitionId);
        if (entity->Key.Kind != EntityKind::Unit || !entity->IsAlive || !unit ||
            unit->Category != UnitCategory::Vehicle) {
            continue;
        }
        const std::string_view cue = MotorOf(*unit);
        const double distance = GroundDistance(entity->Position, {ears.x, 0, ears.z});
        if (distance < AudioDefinitions::TryGet(cue)->Range) {
            heard.push_back({entity.get(), cue, unit->IsAir, distance});
        }
    }
    std::ranges::stable_sort(heard, {}, &Heard::Distance);
    heard.resize(std::min(heard.size(), MotorLoops::MostVehicles));
    return heard;
}

bool IsHarvesting(const PlayerPicture& picture, const EntityKey& key) {
    const auto harvester = std::ranges::find(*picture.Harvesters, key, &HarvesterSnapshot::Key);
    return harvester != picture.Harvesters->end() && harvester->IsHarvesting();
}

void FadeOut(Engine::Handle<FadingSound>& loop) {
    if (loop) {
        loop->FadeOut();
    }
    loop = {};
}

}  // namespace

void MotorLoops::Present(const PlayerPicture& picture, const Engine::Vector3& ears) {
    const double now = picture.View->ServerTime;
    const std::vector<Heard> nearest = FindNearest(picture, ears);
    std::erase_if(vehicles_, [&](Vehicle& vehicle) {
        const bool isHeard =
            std::ranges::any_of(nearest, [&](const Heard& heard) { return heard.Vehicle->Key == vehicle.Key; });
        if (!isHeard) {
            FadeOut(vehicle.Motor);
            FadeOut(vehicle.Drill);
        }
        return !isHeard;
    });
    for (const Heard& heard : nearest) {
        const ViewEntity& seen = *heard.Vehicle;
        auto vehicle = std::ranges::find(vehicles_, seen.Key, &Vehicle::Key);
        if (vehicle == vehicles_.end()) {
            vehicle = vehicles_.insert(vehicle, {seen.Key, seen.Position, now});
        }
        if (const double seconds = now - vehicle->JudgedAt; seconds > JudgingTime) {
            if (GroundDistance(vehicle->Place, seen.Position) > DrivingSpeed * seconds) {
                vehicle->DroveAt = now;
            }
            vehicle->Place = seen.Position;
            vehicle->JudgedAt = now;
        }
        // Aircraft that wait over a base would drone without end, but whoever sits in one hears it.
        const bool isSilent = heard.Flies && !(picture.Steered && picture.Steered->Unit == seen.Key);
        const bool drives = now - vehicle->DroveAt < ShortestStop;
        Run(vehicle->Motor, heard.Cue, seen, drives ? 1 : isSilent ? 0 : Idling);
        if (IsHarvesting(picture, seen.Key)) {
            Run(vehicle->Drill, "HarvesterDrill", seen, 1);
        } else {
            FadeOut(vehicle->Drill);
        }
    }
}

void MotorLoops::Run(Engine::Handle<FadingSound>& loop, std::string_view cue, const ViewEntity& vehicle, float level) {
    if (!loop) {
        loop = audio_.AddLoop(node_, cue, FadeSeconds);
        if (!loop) {
            return;
        }
        // A column of the same tanks must not hum like one.
        loop->Source().Pitch *= 0.94f + 0.02f * static_cast<float>(vehicle.Key.Id % 7);
    }
    loop->GetNode().SetPosition({vehicle.Position.X, vehicle.Position.Y, vehicle.Position.Z});
    loop->FadeTo(level);
}

}  // namespace Ordovan::Presentation
