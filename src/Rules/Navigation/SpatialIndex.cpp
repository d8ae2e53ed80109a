#include "Rules/Navigation/SpatialIndex.h"

#include <algorithm>
#include <cmath>

#include "Base/Errors.h"

namespace Ordovan::Rules {

CellCoordinate SpatialIndex::CellOf(double x, double z) const {
    return {static_cast<std::int32_t>(std::floor(x / cellSize_)), static_cast<std::int32_t>(std::floor(z / cellSize_))};
}

int SpatialIndex::Find(const EntityKey& key) const {
    const std::vector<int>& places = places_[static_cast<std::size_t>(key.Kind)];
    const auto id = static_cast<std::size_t>(key.Id);
    const int place = id < places.size() ? places[id] : EndOfChain;
    const bool isKnown = place != EndOfChain && static_cast<std::size_t>(place) < entries_.size() &&
                         entries_[static_cast<std::size_t>(place)].Body.Key == key;
    return isKnown ? place : EndOfChain;
}

void SpatialIndex::Update(const SpatialBody& body) {
    const CellCoordinate cell = CellOf(body.Position.X, body.Position.Z);
    if (const int known = Find(body.Key); known != EndOfChain) {
        entries_[static_cast<std::size_t>(known)].Body = body;
        if (links_[static_cast<std::size_t>(known)].Cell != cell) {
            Leave(known);
            links_[static_cast<std::size_t>(known)].Cell = cell;
            Join(known);
        }
        return;
    }
    const int added = static_cast<int>(entries_.size());
    entries_.push_back({body});
    links_.push_back({cell, EndOfChain});
    std::vector<int>& places = places_[static_cast<std::size_t>(body.Key.Kind)];
    const auto id = static_cast<std::size_t>(body.Key.Id);
    if (id >= places.size()) {
        places.resize(id + 1, EndOfChain);
    }
    places[id] = added;
    Join(added);
}

void SpatialIndex::Clear() {
    entries_.clear();
    links_.clear();
    std::ranges::fill(chains_, EndOfChain);
}

void SpatialIndex::Join(int entry) {
    Link& link = links_[static_cast<std::size_t>(entry)];
    int& first = chains_[ChainOf(link.Cell)];
    link.Next = first;
    first = entry;
}

void SpatialIndex::Leave(int entry) {
    const Link& link = links_[static_cast<std::size_t>(entry)];
    int* next = &chains_[ChainOf(link.Cell)];
    while (*next != entry) {
        next = &links_[static_cast<std::size_t>(*next)].Next;
    }
    *next = link.Next;
}

SpatialQuery SpatialIndex::Query(const WorldPosition& center, double radius, int maxResults) const {
    if (!center.IsInWorld() || !(radius >= 0 && radius <= WorldBound) || maxResults < 1 ||
        maxResults > MaxQueryResults) {
        throw ArgumentRangeError("radius");
    }
    const CellCoordinate low = CellOf(center.X - radius, center.Z - radius);
    const CellCoordinate high = CellOf(center.X + radius, center.Z + radius);
    if ((std::int64_t{high.X} - low.X + 1) * (std::int64_t{high.Z} - low.Z + 1) > MaxQueryCells) {
        throw ArgumentRangeError("Broadphase query exceeds cell budget.", "radius");
    }
    SpatialQuery result;
    ForEachNear(center, radius, [&](const SpatialBody& body) { result.Candidates.push_back(body); });
    std::sort(result.Candidates.begin(), result.Candidates.end(),
              [](const SpatialBody& a, const SpatialBody& b) { return a.Key < b.Key; });
    if (result.Candidates.size() > static_cast<std::size_t>(maxResults)) {
        result.Candidates.resize(static_cast<std::size_t>(maxResults));
        result.Truncated = true;
    }
    return result;
}

}  // namespace Ordovan::Rules
