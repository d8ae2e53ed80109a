#include "Hosting/Modes/SandboxSupervisor.h"

#include <algorithm>
#include <numbers>

#include "Base/Trigonometry.h"
#include "Rules/MatchRules.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;

namespace {

constexpr int BatchSize = 5;
constexpr int SearchRings = 6;
constexpr int PlacesInRing = 12;
constexpr double RingDistance = 8;

/// Room that a unit gets around it, so that a batch doesn't stand in a heap.
double ElbowRoom(const UnitDefinition& unit) {
    if (unit.IsAir) {
        return 5;
    }
    const bool isVehicle = unit.ArmorType == ArmorType::LightVehicle || unit.ArmorType == ArmorType::HeavyVehicle;
    return isVehicle || unit.IsHarvester ? 4 : 2;
}

}  // namespace

const SandboxOptionsDefinition& SandboxSupervisor::Options() const {
    return rules_.Sandbox->GetOptions();
}

int SandboxSupervisor::UnitCount() const {
    return rules_.Sandbox->UnitCount();
}

int SandboxSupervisor::BuildingCount() const {
    return rules_.Sandbox->BuildingCount();
}

bool SandboxSupervisor::TrySetOptions(const SandboxOptionsDefinition& options) {
    if (!rules_.State().IsRunning()) {
        return false;
    }
    rules_.Sandbox->SetOptions(options);
    rules_.RefreshFog();
    return true;
}

SandboxSpawnResult SandboxSupervisor::TrySpawn(std::string_view unitType, SandboxSpawnSide side, int count,
                                               const WorldPosition& position) {
    const bool isTarget = side == SandboxSpawnSide::Target;
    const std::int64_t owner = isTarget ? rules_.Setup.FindOpponent() : rules_.Setup.HumanOwner;
    const UnitDefinition* unit = FactionCatalog::TryUnitFor(rules_.State(), owner, unitType);
    const auto isOnMap = [](double value, double size) { return value >= 0 && value <= size; };
    if (!rules_.State().IsRunning() || owner == 0 || !unit || (count != 1 && count != BatchSize) ||
        !isOnMap(position.X, rules_.State().MapWidth()) || !isOnMap(position.Z, rules_.State().MapHeight())) {
        return {0, "unavailable"};
    }
    SandboxSpawnResult result;
    while (result.Spawned < count && result.Reason.empty()) {
        const auto place = FindRoom(*unit, position);
        if (!rules_.Sandbox->CanCreateUnit(owner)) {
            result.Reason = "unitLimit";
        } else if (!place) {
            result.Reason = "noSpace";
        } else if (const auto key = rules_.Arrivals.TrySpawn(owner, unit->Id, *place)) {
            ++result.Spawned;
            if (isTarget) {
                rules_.Sandbox->MarkPassive(*key);
                rules_.Orders.Book.SetStance(*key, UnitStance::Standground);
            }
        } else {
            result.Reason = "unavailable";
        }
    }
    rules_.RefreshFog();
    return result;
}

std::optional<WorldPosition> SandboxSupervisor::FindRoom(const UnitDefinition& unit,
                                                         const WorldPosition& position) const {
    const WorldPosition center{position.X, 0, position.Z};
    if (IsFree(unit, center)) {
        return center;
    }
    for (int ring = 1; ring <= SearchRings; ++ring) {
        for (int i = 0; i < PlacesInRing; ++i) {
            const double angle = i * 2 * std::numbers::pi / PlacesInRing;
            const WorldPosition place{center.X + ring * RingDistance * Cos(angle), 0,
                                      center.Z + ring * RingDistance * Sin(angle)};
            if (IsFree(unit, place)) {
                return place;
            }
        }
    }
    return std::nullopt;
}

bool SandboxSupervisor::IsFree(const UnitDefinition& unit, const WorldPosition& position) const {
    const double room = ElbowRoom(unit);
    const MatchState& state = rules_.State();
    if (!(position.X >= room && position.X <= state.MapWidth() - room && position.Z >= room &&
          position.Z <= state.MapHeight() - room)) {
        return false;
    }
    Hull hull = UnitGround::HullOf(unit);
    hull.Radius = room;
    if (!rules_.Orders.Ground.IsClear(position, position, hull)) {
        return false;
    }
    const auto entities = state.SnapshotEntities();
    return std::ranges::none_of(*entities, [&](const EntityState& other) {
        const UnitDefinition* neighbour = UnitDefinitions::TryGet(other.DefinitionId);
        return other.IsAlive() && neighbour && neighbour->IsAir == unit.IsAir &&
               GroundDistance(other.Position, position) < room + ElbowRoom(*neighbour);
    });
}

}  // namespace Ordovan::Hosting
