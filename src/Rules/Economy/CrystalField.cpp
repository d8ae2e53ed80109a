#include "Rules/Economy/CrystalField.h"

#include <algorithm>
#include <array>
#include <tuple>

namespace Ordovan::Rules {
namespace {

/// Cells that may be seeded in one step.
constexpr int MaxSeeded = 64;
/// A crystal left with less than this is gone.
constexpr double Traces = 1e-9;
constexpr double FallowSeconds = 360;
/// What a stream that is seeded with 0 starts from.
constexpr std::uint32_t SeedForZero = 0x6D2B79F5;

/// In [0, 1).
double NextFraction(RandomStream& random) {
    return static_cast<double>(random.Next() & 0x7FFFFFFF) / 2147483648.0;
}

}  // namespace

std::uint32_t CrystalField::SeedOf(const MatchStamp& stamp) {
    std::uint32_t hash = 2166136261u;
    const auto mix = [&hash](std::uint32_t value) { hash = (hash ^ value) * 16777619u; };
    for (const char digit : stamp.MatchUid.ToString()) {
        mix(static_cast<std::uint32_t>(digit));
    }
    mix(static_cast<std::uint32_t>(stamp.Epoch));
    mix(static_cast<std::uint32_t>(stamp.Generation));
    return hash;
}

CrystalField::CrystalField(const OccupancyGrid& grid, const ResourceDefinition& tuning, std::uint32_t seed,
                           double plenty)
    : grid_(grid), tuning_(tuning), random_(seed == 0 ? SeedForZero : seed) {
    tuning_.CrystalPerCell *= plenty;
    tuning_.CrystalRegenRate *= plenty;
    tuning_.CrystalSpreadMinAmount *= plenty;
    for (const ResourceFieldCell& cell : grid.Blueprint().ResourceFields()) {
        Add({cell.CellX, cell.CellZ}, {cell.Amount * plenty, cell.MaxAmount * plenty});
    }
}

void CrystalField::Add(CellCoordinate cell, const Crystal& crystal) {
    if (!cells_.Contains(cell) && cells_.Size() < MapLimits::MaxResourceCells) {
        cells_.Set(cell, crystal);
        snapshot_.reset();
    }
}

std::optional<ResourceCellSnapshot> CrystalField::TryGet(CellCoordinate cell) const {
    const Crystal* crystal = cells_.Find(cell);
    return crystal ? std::optional(ResourceCellSnapshot{cell, crystal->Amount, crystal->MaxAmount}) : std::nullopt;
}

SharedList<ResourceCellSnapshot> CrystalField::Snapshot() const {
    if (!snapshot_) {
        std::vector<ResourceCellSnapshot> list;
        list.reserve(cells_.Size());
        for (const auto& [cell, crystal] : cells_) {
            list.push_back({cell, crystal.Amount, crystal.MaxAmount});
        }
        std::ranges::sort(list, {},
                          [](const ResourceCellSnapshot& item) { return std::tuple(item.Cell.Z, item.Cell.X); });
        snapshot_ = Share(std::move(list));
    }
    return snapshot_;
}

double CrystalField::Harvest(CellCoordinate cell, double requested) {
    Crystal* crystal = cells_.Find(cell);
    if (!crystal || !(requested > 0)) {
        return 0;
    }
    const double taken = std::min(requested, crystal->Amount);
    crystal->Amount -= taken;
    snapshot_.reset();
    if (crystal->Amount <= Traces) {
        Remove(cell);
    }
    return taken;
}

bool CrystalField::Remove(CellCoordinate cell) {
    const bool removed = cells_.Remove(cell);
    if (removed) {
        snapshot_.reset();
        if (grid_.IsCrystalGround(cell)) {
            fallow_.Set(cell, FallowSeconds);
        }
    }
    return removed;
}

void CrystalField::Grow(double dt) {
    std::vector<CellCoordinate> seeded;
    for (auto& [cell, crystal] : cells_) {
        if (crystal.Amount < crystal.MaxAmount) {
            crystal.Amount = std::min(crystal.MaxAmount, crystal.Amount + tuning_.CrystalRegenRate * dt);
            snapshot_.reset();
        }
        if (crystal.Amount >= tuning_.CrystalSpreadMinAmount) {
            if (const auto neighbour = DrawSeededNeighbour(cell); neighbour && seeded.size() < MaxSeeded) {
                seeded.push_back(*neighbour);
            }
        }
    }
    for (const CellCoordinate cell : seeded) {
        Sprout(cell);
    }
    RestoreFallow(dt);
}

void CrystalField::Sprout(CellCoordinate cell) {
    Add(cell, {tuning_.CrystalPerCell * 0.5, tuning_.CrystalPerCell});
}

void CrystalField::RestoreFallow(double dt) {
    for (const CellCoordinate cell : fallow_.Keys()) {
        double& seconds = *fallow_.Find(cell);
        seconds -= dt;
        if (seconds <= 0) {
            fallow_.Remove(cell);
            Sprout(cell);
        }
    }
}

std::optional<CellCoordinate> CrystalField::DrawSeededNeighbour(CellCoordinate cell) {
    if (NextFraction(random_) >= tuning_.CrystalSpreadChance) {
        return std::nullopt;
    }
    constexpr std::array<CellCoordinate, 4> directions{{{1, 0}, {-1, 0}, {0, 1}, {0, -1}}};
    const CellCoordinate direction = directions[static_cast<std::size_t>(NextFraction(random_) * 4)];
    const CellCoordinate neighbour{cell.X + direction.X, cell.Z + direction.Z};
    const bool isFree = grid_.IsWalkable(neighbour) && !cells_.Contains(neighbour);
    return isFree ? std::optional(neighbour) : std::nullopt;
}

}  // namespace Ordovan::Rules
