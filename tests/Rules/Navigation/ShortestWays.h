#pragma once

// How long the shortest way of one hull really is, found over the corners of everything that is in its way. Far too
// slow for a match, and exact: tests and benchmarks measure marches against it.
//
//     const ShortestWays ways(grid, {.IsVehicle = true});
//     const double length = ways.Length(from, to);

#include <algorithm>
#include <limits>
#include <vector>

#include "Match/Entities/GroundVector.h"
#include "Match/Ground/DirectMovement.h"

namespace Ordovan::Rules {

class ShortestWays {
public:
    ShortestWays(const Match::OccupancyGrid& grid, const Match::Hull& hull) : grid_(grid), hull_(hull) {
        for (int z = 1; z < grid.GridHeight(); ++z) {
            for (int x = 1; x < grid.GridWidth(); ++x) {
                AddCorner(x, z);
            }
        }
        ways_.resize(corners_.size());
        for (std::size_t i = 0; i < corners_.size(); ++i) {
            for (std::size_t other = 0; other < i; ++other) {
                const double length = Straight(corners_[i].Place, corners_[other].Place);
                if (corners_[i].IsPassedToward(corners_[other].Place) &&
                    corners_[other].IsPassedToward(corners_[i].Place) && IsFree(i, corners_[other].Place)) {
                    ways_[i].push_back({other, length});
                    ways_[other].push_back({i, length});
                }
            }
        }
    }

    /// Infinite where there is no way.
    double Length(const Match::WorldPosition& from, const Match::WorldPosition& to) const {
        if (Match::CanTraverse(grid_, from, to, hull_)) {
            return Straight(from, to);
        }
        constexpr double Never = std::numeric_limits<double>::infinity();
        std::vector<double> lengths(corners_.size(), Never);
        std::vector<bool> isFinal(corners_.size());
        for (std::size_t i = 0; i < corners_.size(); ++i) {
            if (corners_[i].IsPassedToward(from) && IsFree(i, from)) {
                lengths[i] = Straight(from, corners_[i].Place);
            }
        }
        double best = Never;
        while (true) {
            std::size_t nearest = corners_.size();
            double least = best;
            for (std::size_t i = 0; i < corners_.size(); ++i) {
                const double length = lengths[i] + Straight(corners_[i].Place, to);
                if (!isFinal[i] && length < least) {
                    nearest = i;
                    least = length;
                }
            }
            if (nearest == corners_.size()) {
                return best;
            }
            isFinal[nearest] = true;
            if (corners_[nearest].IsPassedToward(to) && IsFree(nearest, to)) {
                best = least;
            }
            for (const Way& way : ways_[nearest]) {
                lengths[way.Corner] = std::min(lengths[way.Corner], lengths[nearest] + way.Length);
            }
        }
    }

private:
    /// A place beside the corner of a blocked cell, as near as the hull gets.
    struct Corner {
        Match::WorldPosition Place;
        /// To which side of it the blocked cell lies.
        double SideX;
        double SideZ;

        /// Shortest ways only touch a corner: they lead neither into what is blocked nor straight away from it.
        bool IsPassedToward(const Match::WorldPosition& other) const {
            return (other.X - Place.X) * SideX * (other.Z - Place.Z) * SideZ <= 0;
        }
    };
    struct Way {
        std::size_t Corner;
        double Length;
    };

    static double Straight(const Match::WorldPosition& a, const Match::WorldPosition& b) {
        return Match::GroundDistance(a, b);
    }
    bool IsFree(std::size_t corner, const Match::WorldPosition& other) const {
        return Match::CanTraverse(grid_, corners_[corner].Place, other, hull_);
    }

    /// Where four cells meet and only one of them is blocked.
    void AddCorner(int x, int z) {
        int blocked = 0;
        double sideX = 0;
        double sideZ = 0;
        for (const int left : {0, 1}) {
            for (const int front : {0, 1}) {
                if (!grid_.IsWalkableFor({x - left, z - front}, hull_.IsVehicle)) {
                    ++blocked;
                    sideX = left ? -1 : 1;
                    sideZ = front ? -1 : 1;
                }
            }
        }
        if (blocked == 1) {
            const double room = hull_.Radius + 1e-4;
            corners_.push_back(
                {{x * grid_.GridSize() - sideX * room, 0, z * grid_.GridSize() - sideZ * room}, sideX, sideZ});
        }
    }

    const Match::OccupancyGrid& grid_;
    Match::Hull hull_;
    std::vector<Corner> corners_;
    std::vector<std::vector<Way>> ways_;
};

}  // namespace Ordovan::Rules
