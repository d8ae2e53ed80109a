#pragma once

// The hills, dunes, ruins and wrecks that dress a battlefield: what each biome gets, what each cluster is built from,
// and the names that their obstacles carry. The name is the only place where a blueprint keeps what a feature is:
//
//     if (const auto landmark = MapFeatureLayout::TryParseLandmark(obstacle.Name)) {
//         Draw(landmark->Role, landmark->Variant);
//     }

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>

#include "Match/Map/MapBlueprint.h"

namespace Ordovan::Match {

enum class MapReliefKind : std::int32_t { Hill, Mound, Dune, Ridge, Spire, Rocks };
constexpr MapReliefKind LastOf(MapReliefKind) {
    return MapReliefKind::Rocks;
}

enum class LandmarkArchetype : std::int32_t {
    AbandonedFob,
    RuinedTown,
    TankGraveyard,
    CrashSite,
    TrenchRedoubt,
    AirfieldRadar
};
constexpr LandmarkArchetype LastOf(LandmarkArchetype) {
    return LandmarkArchetype::AirfieldRadar;
}

enum class LandmarkRole : std::int32_t {
    MilitaryBuilding,
    CivilianBuilding,
    Tower,
    Bunker,
    Shelter,
    Wreck,
    AircraftWreck,
    Radar,
    Hangar,
    Generator,
    Trench,
    Sandbag,
    ControlTower,
    Tent,
    RuinedHangar
};
constexpr LandmarkRole LastOf(LandmarkRole) {
    return LandmarkRole::RuinedHangar;
}

/// What the name of a relief obstacle tells.
struct ReliefFeature {
    MapReliefKind Kind{};
    /// Chooses among the models of the kind.
    int Variant = 0;

    bool operator==(const ReliefFeature&) const = default;
};

/// What the name of one piece of a landmark cluster tells.
struct LandmarkFeature {
    /// Counts the clusters of one map from 0.
    int Cluster = 0;
    LandmarkArchetype Archetype{};
    LandmarkRole Role{};
    /// Chooses among the models of the role.
    int Variant = 0;
    /// Quarter turns of the whole cluster.
    int Quarter = 0;

    bool operator==(const LandmarkFeature&) const = default;
};

/// One piece of a cluster, in world units from the cluster's centre.
struct LandmarkPiece {
    LandmarkRole Role{};
    double OffsetX = 0;
    double OffsetZ = 0;
    double SizeX = 0;
    double SizeZ = 0;
    double Height = 0;

    bool operator==(const LandmarkPiece&) const = default;
};

namespace MapFeatureLayout {

/// The bounds of a number that is drawn by lot; both of them can be drawn.
struct Range {
    int Min = 0;
    int Max = 0;

    bool operator==(const Range&) const = default;
};

struct Shape {
    Range Side;
    Range Height;
    /// Longer than wide, like a dune.
    bool Elongated = false;
};

/// Every feature grows by this on all sides when it is drawn into a grid.
inline constexpr double ClearancePadding = 2.0;
/// Free cells around a feature, so that columns pass between any two.
inline constexpr int LaneMoatCells = 3;
/// Free ground between a feature and the edge of the map.
inline constexpr double EdgeMargin = 48.0;
/// Free ground around a base, beyond its apron.
inline constexpr double BaseZoneExtra = 96.0;
/// Variants are drawn below this.
inline constexpr int MaxVariant = 1048576;

/// The clusters that every map tries to hold, in the order in which they look for room.
inline constexpr std::array GuaranteedOrder{LandmarkArchetype::RuinedTown,    LandmarkArchetype::AirfieldRadar,
                                            LandmarkArchetype::TrenchRedoubt, LandmarkArchetype::TankGraveyard,
                                            LandmarkArchetype::AbandonedFob,  LandmarkArchetype::CrashSite};

/// The kinds to draw from; one that is listed twice comes twice as often.
std::span<const MapReliefKind> ReliefKinds(std::string_view biome);
/// How many relief features a map of this biome aims for.
Range ReliefBudget(std::string_view biome);
const Shape& ReliefShape(MapReliefKind kind);

std::span<const LandmarkPiece> Template(LandmarkArchetype archetype);
/// The piece after `quarter` turns of its cluster, each taking +x to +z.
LandmarkPiece RotateQuarter(const LandmarkPiece& piece, int quarter);

/// Such as RF_Dune_305_3.
std::string ReliefName(const ReliefFeature& feature, int index);
/// Such as LM0_RuinedTown_CivilianBuilding_4_12_1.
std::string LandmarkName(const LandmarkFeature& feature, int piece);
std::optional<ReliefFeature> TryParseRelief(std::string_view name);
std::optional<LandmarkFeature> TryParseLandmark(std::string_view name);

}  // namespace MapFeatureLayout

}  // namespace Ordovan::Match
