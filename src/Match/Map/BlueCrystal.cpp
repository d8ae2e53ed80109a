#include "Match/Map/BlueCrystal.h"

#include <algorithm>
#include <limits>
#include <set>
#include <tuple>
#include <unordered_set>

namespace Ordovan::Match {
namespace {

constexpr std::size_t FieldCount = 2;
constexpr int CellsPerField = 6;
constexpr double MinSeparation = 48;

struct ByRow {
    bool operator()(CellCoordinate a, CellCoordinate b) const { return std::tie(a.Z, a.X) < std::tie(b.Z, b.X); }
};
using CellsByRow = std::set<CellCoordinate, ByRow>;

/// Where a field may begin.
struct Candidate {
    CellCoordinate Cell;
    WorldPosition Middle;
    double BaseDistance;
};

/// The farthest from all bases first.
std::vector<Candidate> FindCandidates(const MapBlueprint& map) {
    std::vector<Candidate> candidates;
    for (const ResourceFieldCell& field : map.ResourceFields()) {
        const CellCoordinate cell{field.CellX, field.CellZ};
        const WorldPosition middle{(cell.X + 0.5) * map.GridSize(), 0, (cell.Z + 0.5) * map.GridSize()};
        double distance = map.BaseSites().empty() ? 0 : std::numeric_limits<double>::infinity();
        for (const BaseSite& site : map.BaseSites()) {
            distance = std::min(distance, GroundDistance(middle, site.Position));
        }
        candidates.push_back({cell, middle, distance});
    }
    std::ranges::sort(candidates, [](const Candidate& a, const Candidate& b) {
        return a.BaseDistance != b.BaseDistance ? a.BaseDistance > b.BaseDistance : ByRow()(a.Cell, b.Cell);
    });
    return candidates;
}

/// Spreads from one cell over the crystal beside it.
void Grow(CellCoordinate seed, const std::unordered_set<CellCoordinate>& crystal, CellsByRow& blue) {
    std::vector<CellCoordinate> reached{seed};
    int grown = 0;
    for (std::size_t next = 0; next < reached.size() && grown < CellsPerField; ++next) {
        const auto [x, z] = reached[next];
        grown += blue.insert({x, z}).second ? 1 : 0;
        for (const CellCoordinate beside : {CellCoordinate{x + 1, z}, {x - 1, z}, {x, z + 1}, {x, z - 1}}) {
            if (crystal.contains(beside) && std::ranges::find(reached, beside) == reached.end()) {
                reached.push_back(beside);
            }
        }
    }
}

}  // namespace

std::vector<CellCoordinate> SelectBlueCrystal(const MapBlueprint& blueprint) {
    const std::vector<Candidate> candidates = FindCandidates(blueprint);
    std::unordered_set<CellCoordinate> crystal;
    for (const Candidate& candidate : candidates) {
        crystal.insert(candidate.Cell);
    }
    CellsByRow blue;
    std::vector<WorldPosition> seeds;
    for (const Candidate& candidate : candidates) {
        const auto isTooNear = [&](const WorldPosition& seed) {
            return GroundDistance(seed, candidate.Middle) < MinSeparation;
        };
        if (seeds.size() < FieldCount && !blue.contains(candidate.Cell) && std::ranges::none_of(seeds, isTooNear)) {
            seeds.push_back(candidate.Middle);
            Grow(candidate.Cell, crystal, blue);
        }
    }
    return {blue.begin(), blue.end()};
}

}  // namespace Ordovan::Match
