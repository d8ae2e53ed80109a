#pragma once

// How the rules of the battlefield show their state. Whoever shows or judges the match reads these records, never
// the rules.

#include <cstdint>
#include <string>
#include <vector>

#include "Definitions/UnitDefinitions.h"
#include "Match/Entities/Entity.h"
#include "Match/Entities/Roster.h"
#include "Match/Map/MapFeatureLayout.h"

namespace Ordovan::Match {

enum class CrateKind : std::int32_t { Credits, Repair };
constexpr CrateKind LastOf(CrateKind) {
    return CrateKind::Repair;
}

struct CrateSnapshot {
    std::int64_t Id = 0;
    CrateKind Kind{};
    WorldPosition Position{};

    bool operator==(const CrateSnapshot&) const = default;
};

/// An engineer at work on a neutral building.
struct NeutralCaptureSnapshot {
    EntityKey Engineer{};
    EntityKey Target{};
    /// 0 to 1.
    double Progress = 0;
    std::int64_t Owner = 0;

    bool operator==(const NeutralCaptureSnapshot&) const = default;
};

struct PassengerSnapshot {
    Name DefinitionId{};
    double HitPoints = 0;
    double MaxHitPoints = 0;
    EntityKey Unit{};

    bool operator==(const PassengerSnapshot&) const = default;
};

struct TransportSnapshot {
    EntityKey Transport{};
    std::int64_t Owner = 0;
    int Capacity = 0;
    /// Those aboard, in the order in which they boarded.
    std::vector<PassengerSnapshot> Passengers{};

    bool operator==(const TransportSnapshot&) const = default;
};

struct UnitAbilitySnapshot {
    EntityKey Unit{};
    Name Ability{};
    double ActiveUntil = 0;
    double ReadyAt = 0;
    double SpeedMultiplier = 1;

    bool operator==(const UnitAbilitySnapshot&) const = default;
};

struct IonStormSnapshot {
    bool Active = false;
    double StartedAt = 0;
    double EndsAt = 0;

    bool operator==(const IonStormSnapshot&) const = default;
};

/// Ground that harms the enemies of who has poisoned it.
struct ToxicZoneSnapshot {
    WorldPosition Center{};
    double Radius = 0;
    /// When it is clean again, in seconds of the match clock.
    double EndsAt = 0;

    bool operator==(const ToxicZoneSnapshot&) const = default;
};

struct WreckSnapshot {
    std::int64_t Id = 0;
    Name DefinitionId{};
    /// Whose armies drove such a vehicle.
    Ordovan::Faction Faction{};
    WorldPosition Position{};
    double Heading = 0;
    double CreatedAt = 0;
    double ExpiresAt = 0;
    /// 0 to 1.
    double ReclaimProgress = 0;
    bool BlocksVehicles = false;

    bool operator==(const WreckSnapshot&) const = default;
};

enum class StructureState : std::int32_t { Ruin, Intact };
constexpr StructureState LastOf(StructureState) {
    return StructureState::Intact;
}

/// A building of the landscape that infantry can hold. `Index` is its place among the map's obstacles.
struct GarrisonStructureSnapshot {
    int Index = 0;
    LandmarkRole Role{};
    WorldPosition Center{};
    double SizeX = 0;
    double SizeZ = 0;
    double Height = 0;
    StructureState State{};
    double HitPoints = 0;
    double MaxHitPoints = 0;
    std::int64_t OccupantOwner = 0;
    int OccupantTeam = 0;
    std::vector<EntityKey> Occupants{};
    int Slots = 0;

    bool operator==(const GarrisonStructureSnapshot&) const = default;
};

enum class ControlPointKind : std::int32_t { RadioTower, FuelDepot, FieldHospital };
constexpr ControlPointKind LastOf(ControlPointKind) {
    return ControlPointKind::FieldHospital;
}

struct ControlPointSnapshot {
    int Index = 0;
    ControlPointKind Kind{};
    WorldPosition Center{};
    int OwnerTeam = 0;
    std::int64_t Owner = 0;
    /// 0 to 1.
    double Progress = 0;
    int ProgressTeam = 0;
    int CapturingTeam = 0;
    bool Contested = false;

    bool operator==(const ControlPointSnapshot&) const = default;
};

/// `Index` is its place among the map's obstacles.
struct BridgeSnapshot {
    int Index = 0;
    WorldPosition Center{};
    double SizeX = 0;
    double SizeZ = 0;
    double HitPoints = 0;
    double MaxHitPoints = 0;
    bool Destroyed = false;
    /// Where an engineer stands to repair it.
    std::vector<WorldPosition> Anchors{};

    bool operator==(const BridgeSnapshot&) const = default;
};

}  // namespace Ordovan::Match
