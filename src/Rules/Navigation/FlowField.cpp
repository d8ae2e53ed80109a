#include "Rules/Navigation/FlowField.h"

#include <limits>

namespace Ordovan::Rules {

FlowField::FlowField(const OccupancyGrid& grid, const WalkableAreas& areas, int goalCell)
    : width_(grid.GridWidth()),
      goalCell_(goalCell),
      passage_(areas.For()),
      ways_(static_cast<std::size_t>((width_ + 1) * (grid.GridHeight() + 2) + 1)) {
    for (int row = 0; row < grid.GridHeight(); ++row) {
        const int first = row * width_;
        Way* const ways = &ways_[PlaceOf(first)];
        for (int column = 0; column < width_; ++column) {
            ways[column].Length = areas.IsWalkable(first + column) ? std::numeric_limits<int>::max() : Blocked;
        }
    }
    for (std::size_t i = 0; i < Neighbours.size(); ++i) {
        offsets_[i] = static_cast<std::size_t>(Neighbours[i].Column + Neighbours[i].Row * (width_ + 1));
    }
    ways_[PlaceOf(goalCell)].Length = 0;
    Wait(PlaceOf(goalCell), 0);
}

void FlowField::Step() {
    const auto nearest = TakeNearest();
    if (!nearest) {
        return;
    }
    const std::size_t place = *nearest;
    for (Directions onward = Onward(place); onward != 0; onward &= onward - 1) {
        const auto direction = static_cast<unsigned>(std::countr_zero(onward));
        const bool isDiagonal = direction % 2 == 1;
        // Nobody squeezes past a corner.
        if (!isDiagonal || (!IsBlockedAt(Beside(place, direction + 1)) && !IsBlockedAt(Beside(place, direction + 7)))) {
            Reach(Beside(place, direction), direction);
        }
    }
}

std::optional<std::size_t> FlowField::TakeNearest() {
    while (waiting_ > 0) {
        std::vector<std::size_t>& rim = RimAt(length_);
        while (next_ < rim.size()) {
            const std::size_t place = rim[next_++];
            --waiting_;
            // Else a shorter way has been found to it since.
            if (ways_[place].Length == length_) {
                return place;
            }
        }
        rim.clear();
        next_ = 0;
        ++length_;
    }
    return std::nullopt;
}

FlowField::Directions FlowField::Onward(std::size_t place) const {
    constexpr Directions All = 0xFF;
    const auto turned = [](Directions directions, unsigned by) {
        return (directions << by | directions >> (8 - by)) & All;
    };
    const Directions from = ways_[place].From;
    if (from == 0) {
        return All;
    }
    // Of all shortest ways, those count that go over corners first, then over edges.
    constexpr Directions Corners = 0b10101010;
    const Directions corners = from & Corners;
    Directions onward = from | turned(corners, 1) | turned(corners, 7);
    for (Directions edges = from & ~Corners; edges != 0; edges &= edges - 1) {
        const auto direction = static_cast<unsigned>(std::countr_zero(edges));
        const std::size_t before = Beside(place, direction + 4);
        // What something hides from the place before is reached only from here.
        if (IsBlockedAt(Beside(before, direction + 2))) {
            onward |= turned(0b110, direction);
        }
        if (IsBlockedAt(Beside(before, direction + 6))) {
            onward |= turned(0b11000000, direction);
        }
    }
    return onward;
}

void FlowField::Reach(std::size_t place, unsigned direction) {
    Way& way = ways_[place];
    const int length = length_ + (direction % 2 == 1 ? Diagonal : Straight);
    if (length < way.Length) {
        way.Length = length;
        way.From = static_cast<std::uint8_t>(1u << direction);
        Wait(place, length);
    } else if (length == way.Length) {
        way.From = static_cast<std::uint8_t>(way.From | 1u << direction);
    }
}

void FlowField::Wait(std::size_t place, int length) {
    RimAt(length).push_back(place);
    ++waiting_;
}

}  // namespace Ordovan::Rules
