#pragma once

// What every rule speaks of: the key that names one entity of one match, places in the world, and an entity's record.

#include <algorithm>
#include <cmath>
#include <compare>
#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <functional>
#include <string_view>

#include "Base/Ids.h"
#include "Base/Name.h"
#include "Base/Numbers.h"

namespace Ordovan::Match {

/// The kinds of entities; 0 names none.
enum class EntityKind : std::int32_t { Unit = 1, Building = 2, Resource = 3 };
constexpr EntityKind FirstOf(EntityKind) {
    return EntityKind::Unit;
}
constexpr EntityKind LastOf(EntityKind) {
    return EntityKind::Resource;
}

/// Ordered by match, kind and id: the last tie-break of every choice. The default key means "none".
struct EntityKey {
    Uid MatchUid;
    EntityKind Kind{};
    std::int64_t Id = 0;

    bool IsValid() const;
    auto operator<=>(const EntityKey&) const = default;
};

/// No coordinate lies farther out, on any map.
inline constexpr double WorldBound = 1'000'000;

/// A point in world units: x and z span the ground, y is height.
struct WorldPosition {
    double X = 0;
    double Y = 0;
    double Z = 0;

    bool IsFinite() const { return std::isfinite(X) && std::isfinite(Y) && std::isfinite(Z); }
    /// Finite, and no coordinate beyond a million: what movement and fights accept as a place.
    bool IsInWorld() const {
        return std::fabs(X) <= WorldBound && std::fabs(Y) <= WorldBound && std::fabs(Z) <= WorldBound;
    }
    bool operator==(const WorldPosition&) const = default;
};

/// Distance over the ground; height plays no part.
inline double GroundDistance(const WorldPosition& a, const WorldPosition& b) {
    const double x = a.X - b.X;
    const double z = a.Z - b.Z;
    return std::sqrt(x * x + z * z);
}

struct CellCoordinate {
    std::int32_t X = 0;
    std::int32_t Z = 0;

    bool operator==(const CellCoordinate&) const = default;
};

/// In steps over edges and corners.
inline int CellsBetween(CellCoordinate a, CellCoordinate b) {
    return std::max(std::abs(a.X - b.X), std::abs(a.Z - b.Z));
}

/// One entity as it was when asked. A copy: it does not follow later changes.
struct EntityState {
    EntityKey Key;
    Name DefinitionId;
    /// The owner's id; 0 for a neutral entity.
    std::int64_t Owner = 0;
    WorldPosition Position;
    double HeadingRadians = 0;
    double HitPoints = 0;
    double MaxHitPoints = 0;
    double ResourceAmount = 0;

    bool IsAlive() const { return HitPoints > 0; }
    bool operator==(const EntityState&) const = default;
};

namespace CoreLimits {

inline constexpr int MaxSelection = 30;
inline constexpr int MaxActors = 64;
inline constexpr int MaxEntities = 16384;
inline constexpr int MaxPendingCommands = 256;

constexpr bool PositiveId(std::int64_t value) {
    return value >= 1 && value <= MaxExactInteger;
}

/// Whether this can name a definition: 1 to 64 characters, an ASCII letter, then letters, digits or underscores.
bool DefinitionId(std::string_view id);

}  // namespace CoreLimits

}  // namespace Ordovan::Match

template <>
struct std::hash<Ordovan::Match::EntityKey> {
    std::size_t operator()(const Ordovan::Match::EntityKey& key) const noexcept {
        const auto number = static_cast<std::uint64_t>(key.Id) * 4 + static_cast<std::uint64_t>(key.Kind);
        return std::hash<Ordovan::Uid>{}(key.MatchUid) ^ (number * 0x9E3779B97F4A7C15u);
    }
};

template <>
struct std::hash<Ordovan::Match::CellCoordinate> {
    std::size_t operator()(Ordovan::Match::CellCoordinate cell) const noexcept {
        return (static_cast<std::uint64_t>(static_cast<std::uint32_t>(cell.X)) << 32 |
                static_cast<std::uint32_t>(cell.Z)) *
                   0x9E3779B97F4A7C15u >>
               16;
    }
};
