#pragma once

// Who is near a place. Bodies are sorted into square cells, refilled every movement and combat tick.
//
//     index.Clear();
//     index.Update({unit.Key, unit.Position});
//     const SpatialQuery near = index.Query(position, 9);

#include <array>
#include <cstddef>
#include <cstdint>
#include <vector>

#include "Base/Enums.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Rules {

using namespace Match;

struct SpatialBody {
    EntityKey Key;
    WorldPosition Position;
    bool IsAir = false;
    /// The body's team; 0 for neutral bodies, and where it doesn't matter.
    int Team = 0;

    bool operator==(const SpatialBody&) const = default;
};

struct SpatialQuery {
    /// The bodies that were found, in the order of their keys.
    std::vector<SpatialBody> Candidates;
    /// There were more than asked for.
    bool Truncated = false;
};

class SpatialIndex {
public:
    static constexpr int MaxQueryCells = 4096;
    static constexpr int MaxQueryResults = 1024;

    /// `cellSize` in world units, from 1.
    explicit SpatialIndex(double cellSize) : cellSize_(cellSize) {}

    std::size_t Count() const { return entries_.size(); }

    /// Adds or moves a body.
    void Update(const SpatialBody& body);
    void Clear();

    /// The bodies of every cell that the square around `center` touches: some may be farther away than `radius`.
    /// Throws ArgumentRangeError for a bad place or radius, and for one that covers too many cells.
    SpatialQuery Query(const WorldPosition& center, double radius, int maxResults = MaxQueryResults) const;
    /// Calls `visit` with the same bodies, in no particular order: the quick way for who needs no list.
    template <typename Visitor>
    void ForEachNear(const WorldPosition& center, double radius, const Visitor& visit) const {
        const CellCoordinate low = CellOf(center.X - radius, center.Z - radius);
        const CellCoordinate high = CellOf(center.X + radius, center.Z + radius);
        for (int x = low.X; x <= high.X; ++x) {
            for (int z = low.Z; z <= high.Z; ++z) {
                for (int index = chains_[ChainOf({x, z})]; index != EndOfChain;) {
                    const Link& link = links_[static_cast<std::size_t>(index)];
                    if (link.Cell == CellCoordinate{x, z}) {
                        visit(entries_[static_cast<std::size_t>(index)].Body);
                    }
                    index = link.Next;
                }
            }
        }
    }

private:
    static constexpr int EndOfChain = -1;
    /// Cells that lie this many apart share a chain.
    static constexpr std::int32_t ChainsAcross = 128;

    /// One line of the processor's memory for each body: whoever looks around loads many of them.
    struct alignas(64) Entry {
        SpatialBody Body;
    };
    /// The bodies of one cell form a chain.
    struct Link {
        CellCoordinate Cell;
        int Next;
    };

    CellCoordinate CellOf(double x, double z) const;
    static std::size_t ChainOf(CellCoordinate cell) {
        return static_cast<std::size_t>((cell.Z & (ChainsAcross - 1)) * ChainsAcross + (cell.X & (ChainsAcross - 1)));
    }
    /// Where the body is among the entries; EndOfChain for an unknown one.
    int Find(const EntityKey& key) const;
    void Join(int entry);
    void Leave(int entry);

    double cellSize_;
    std::vector<Entry> entries_;
    /// For each entry, its place in a chain.
    std::vector<Link> links_;
    std::vector<int> chains_ = std::vector<int>(std::size_t{ChainsAcross} * ChainsAcross, EndOfChain);
    /// For each kind and id, the entry that it last had. Whoever looks up compares the key.
    std::array<std::vector<int>, CountOf<EntityKind>> places_;
};

}  // namespace Ordovan::Rules
