#pragma once

// The shortest ways of one kind of body from everywhere to one cell: each cell knows the neighbour to go to next.
// Grown outward from the goal, over edges and corners, no farther than somebody needs it. All units with that goal
// share it. It leads over the ground as it was when the field was made.

#include <array>
#include <bit>
#include <cstddef>
#include <cstdint>
#include <optional>
#include <vector>

#include "Rules/Navigation/WalkableAreas.h"

namespace Ordovan::Rules {

using namespace Match;

class FlowField {
public:
    FlowField(const OccupancyGrid& grid, const WalkableAreas& areas, int goalCell);

    int GoalCell() const { return goalCell_; }
    const Passage& For() const { return passage_; }
    bool IsBlocked(int cell) const { return IsBlockedAt(PlaceOf(cell)); }
    /// Grows from one more cell, if there is one.
    void Step();
    /// Every cell that a way leads from is reached.
    bool IsComplete() const { return waiting_ == 0; }
    bool Reaches(int cell) const { return !IsBlocked(cell) && ways_[PlaceOf(cell)].Length <= length_; }

    /// The neighbour one step nearer the goal, for a cell that it reaches, and not for the goal.
    int NextCell(int cell) const {
        const Neighbour& side = Neighbours[static_cast<std::size_t>(std::countr_zero(ways_[PlaceOf(cell)].From))];
        return cell - side.Column - side.Row * width_;
    }

private:
    struct Neighbour {
        int Column;
        int Row;
    };
    /// In a circle: the even ones lie behind an edge, the odd ones behind a corner.
    static constexpr std::array<Neighbour, 8> Neighbours{
        {{1, 0}, {1, 1}, {0, 1}, {-1, 1}, {-1, 0}, {-1, -1}, {0, -1}, {1, -1}}};
    /// Some of the neighbours, a bit for each.
    using Directions = unsigned;

    /// The length of a step over an edge, and of one over a corner: 7 / 5 is nearly the square root of 2.
    static constexpr int Straight = 5;
    static constexpr int Diagonal = 7;
    /// The length of a way from where nobody can stand.
    static constexpr int Blocked = -1;

    /// The shortest ways from one cell to the goal that the search has found so far.
    struct Way {
        int Length = Blocked;
        /// In which directions the search has come here.
        std::uint8_t From = 0;
    };

    std::size_t PlaceOf(int cell) const { return static_cast<std::size_t>(cell + cell / width_ + width_ + 2); }
    std::size_t Beside(std::size_t place, unsigned direction) const { return place + offsets_[direction % 8]; }
    bool IsBlockedAt(std::size_t place) const { return ways_[place].Length == Blocked; }

    /// The next place to grow from; none when there is none left.
    std::optional<std::size_t> TakeNearest();
    /// Where to grow from a place: not to what others reach by a way as short.
    Directions Onward(std::size_t place) const;
    void Reach(std::size_t place, unsigned direction);
    void Wait(std::size_t place, int length);
    std::vector<std::size_t>& RimAt(int length) { return rims_[static_cast<std::size_t>(length) % rims_.size()]; }

    int width_;
    int goalCell_;
    Passage passage_;
    /// Row by row, with a blocked place between the rows and a blocked row at either end, so that nobody need ask where
    /// the map ends.
    std::vector<Way> ways_;
    /// From a place to each of its neighbours.
    std::array<std::size_t, 8> offsets_{};
    /// The places to grow from next: each list holds those whose ways have one length.
    std::array<std::vector<std::size_t>, 8> rims_;
    static_assert(Diagonal < 8, "the longest step must not come round to the list that is being emptied");
    /// It grows from ways of this length now. No way of at most this length can be shortened any more.
    int length_ = 0;
    std::size_t next_ = 0;
    /// How many places these lists still hold.
    std::size_t waiting_ = 0;
};

}  // namespace Ordovan::Rules
