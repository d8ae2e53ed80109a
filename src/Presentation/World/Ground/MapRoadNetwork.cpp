/*
 * Links bases, crystal fields, the middle of the map and further places with roads. Plan snaps
 * each of them to an open cell and notes pairs of cells in edges_; Build then finds a way for each
 * pair, shortens it where it ends in crystal and has LineOf turn the cells into a bent line in map
 * units. Plan has to come first, since Build only reads edges_. Bent and Walk also serve lines
 * from elsewhere.
 */
#include "Presentation/World/Ground/MapRoadNetwork.h"

#include <optional>
#include <set>

#include "Presentation/World/Ground/RoadSearch.h"

namespace Ordovan::Presentation {

using Engine::Vector2;
using Match::CellCoordinate;

namespace {

constexpr std::size_t MaxRoads = 48;
constexpr std::size_t MaxPoints = 512;
/// How far, in cells, a road may end from what it leads to.
constexpr int SnapReach = 6;

class Network {
public:
    // OpenCells already uses blueprint_ and cellSize_ while search_ is being set up, so both must
    // stay declared before it. The blueprint is held by reference, so the terrain has to outlive
    // the network.
    explicit Network(const MapTerrain& terrain)
        : blueprint_(terrain.Blueprint()),
          cellSize_(static_cast<float>(blueprint_.GridSize())),
          search_(OpenCells(terrain), blueprint_.GridWidth()) {}

    void Plan(const std::vector<Vector2>& places);
    std::vector<RoadLine> Build();

private:
    using Nodes = std::vector<CellCoordinate>;

    std::vector<bool> OpenCells(const MapTerrain& terrain) const;
    Vector2 CenterOf(CellCoordinate cell) const { return (Vector2(cell.X, cell.Z) + 0.5f) * cellSize_; }
    /// The nearest open cell, but rather the next one than one beside a rock or a shore: roads pass there at a
    /// distance, and what leads to it would stick out of them.
    std::optional<CellCoordinate> Snap(const Vector2& place) const;
    // A place with no open cell in reach is left out, so a list may end up shorter than what went
    // into it, or empty.
    void AddSnapped(Nodes& nodes, const Vector2& place) const {
        if (const auto cell = Snap(place)) {
            nodes.push_back(*cell);
        }
    }
    bool IsCrystal(CellCoordinate cell) const {
        return std::ranges::any_of(blueprint_.ResourceFields(), [&](const Match::ResourceFieldCell& field) {
            return field.CellX == cell.X && field.CellZ == cell.Z;
        });
    }
    /// The middles of crystal fields; cells that touch, even at a corner, are one field.
    std::vector<Vector2> CrystalFields() const;
    void Join(CellCoordinate from, CellCoordinate to);
    /// With up to `count` of them.
    void JoinNearest(CellCoordinate from, Nodes to, int count);
    RoadLine LineOf(const std::vector<CellCoordinate>& way) const;

    const Match::MapBlueprint& blueprint_;
    float cellSize_;
    RoadSearch search_;
    std::vector<std::pair<CellCoordinate, CellCoordinate>> edges_;
};

std::vector<bool> Network::OpenCells(const MapTerrain& terrain) const {
    std::vector<bool> open;
    // x runs fastest, to match the grid width that is handed to search_.
    for (int z = 0; z < blueprint_.GridHeight(); ++z) {
        for (int x = 0; x < blueprint_.GridWidth(); ++x) {
            const Vector2 at = CenterOf({x, z});
            open.push_back(terrain.IsOpen(at.x, at.y));
        }
    }
    return open;
}

std::optional<CellCoordinate> Network::Snap(const Vector2& place) const {
    const int x = std::clamp(static_cast<int>(place.x / cellSize_), 0, blueprint_.GridWidth() - 1);
    const int z = std::clamp(static_cast<int>(place.y / cellSize_), 0, blueprint_.GridHeight() - 1);
    std::optional<CellCoordinate> nearest;
    constexpr float Detour = 1.5f;
    // An inner cell must be less than 7.5 cells away and one at an edge less than 6, so the
    // corners of the square, at about 8.5, are out.
    float least = SnapReach + Detour;
    for (int dz = -SnapReach; dz <= SnapReach; ++dz) {
        for (int dx = -SnapReach; dx <= SnapReach; ++dx) {
            if (!search_.IsOpen(x + dx, z + dz)) {
                continue;
            }
            // An edge cell right at the place counts as 1.5 away and loses to an inner one beside
            // it, even diagonally at 1.41.
            const float away = glm::length(Vector2(dx, dz)) + (search_.IsEdge(x + dx, z + dz) ? Detour : 0);
            if (away < least) {
                least = away;
                nearest = {x + dx, z + dz};
            }
        }
    }
    return nearest;
}

std::vector<Vector2> Network::CrystalFields() const {
    std::set<std::pair<int, int>> left;
    for (const Match::ResourceFieldCell& cell : blueprint_.ResourceFields()) {
        left.emplace(cell.CellZ, cell.CellX);
    }
    std::vector<Vector2> middles;
    // `field` is both the result and the queue: the loop below goes on as long as neighbours are
    // added. Taking a cell out of `left` marks it as visited, so none is counted twice.
    while (!left.empty()) {
        std::vector<std::pair<int, int>> field{*left.begin()};
        left.erase(left.begin());
        Vector2 sum(0);
        for (std::size_t i = 0; i < field.size(); ++i) {
            // A copy, since push_back may move the elements while z and x are still in use.
            const auto [z, x] = field[i];
            sum += CenterOf({x, z});
            // Counts through the 3 by 3 block: 5 is the same z and the next x, 4 the cell itself,
            // which is already gone from `left`.
            for (int near = 0; near < 9; ++near) {
                const std::pair<int, int> next{z + near / 3 - 1, x + near % 3 - 1};
                if (left.erase(next) > 0) {
                    field.push_back(next);
                }
            }
        }
        middles.push_back(sum / static_cast<float>(field.size()));
    }
    return middles;
}

// A road has no direction, so a pair counts as known either way round. Two places can snap to one
// cell, which needs no road. Once MaxRoads is reached, further pairs are dropped.
void Network::Join(CellCoordinate from, CellCoordinate to) {
    const auto isKnown = [&](const auto& edge) {
        return (edge.first == from && edge.second == to) || (edge.first == to && edge.second == from);
    };
    if (from != to && edges_.size() < MaxRoads && std::ranges::none_of(edges_, isKnown)) {
        edges_.emplace_back(from, to);
    }
}

// Goes by straight distance, not by the length of the way. A pair that is already joined still
// uses up one of `count`. The list is a copy because it gets sorted.
void Network::JoinNearest(CellCoordinate from, Nodes to, int count) {
    std::ranges::stable_sort(to, {},
                             [&](CellCoordinate cell) { return glm::distance(CenterOf(cell), CenterOf(from)); });
    for (int i = 0; i < std::min(count, static_cast<int>(to.size())); ++i) {
        Join(from, to[i]);
    }
}

void Network::Plan(const std::vector<Vector2>& places) {
    Nodes bases;
    Nodes fields;
    Nodes middle;
    for (const Match::BaseSite& site : blueprint_.BaseSites()) {
        AddSnapped(bases, {site.Position.X, site.Position.Z});
    }
    for (const Vector2& field : CrystalFields()) {
        AddSnapped(fields, field);
    }
    AddSnapped(middle, Vector2(blueprint_.MapWidth(), blueprint_.MapHeight()) / 2.0f);
    // The order decides what is kept when MaxRoads runs out: roads to the middle first, those to
    // further places last.
    for (const CellCoordinate base : bases) {
        JoinNearest(base, middle, 1);
    }
    for (const CellCoordinate base : bases) {
        JoinNearest(base, fields, 2);
    }
    // A base picks only its two nearest fields, so each field also asks for its nearest base, lest
    // one be left without a road.
    for (const CellCoordinate field : fields) {
        JoinNearest(field, bases, 1);
    }
    Nodes all = bases;
    all.insert(all.end(), fields.begin(), fields.end());
    all.insert(all.end(), middle.begin(), middle.end());
    // These lead to the nodes planned above but not to one another, as `all` does not grow here.
    for (const Vector2& place : places) {
        if (const auto cell = Snap(place)) {
            JoinNearest(*cell, all, 1);
        }
    }
}

std::vector<RoadLine> Network::Build() {
    std::vector<RoadLine> roads;
    for (const auto& [from, to] : edges_) {
        Nodes way = search_.Find(from, to);
        // Harvesters have driven into the crystal, but not across it.
        constexpr std::ptrdiff_t Inside = 3;
        const auto isFree = [this](CellCoordinate at) { return !IsCrystal(at); };
        // base() of the reverse iterator points one past the last free cell, or to the start when
        // the whole way is crystal.
        const auto last = std::find_if(way.rbegin(), way.rend(), isFree).base();
        // Keeps up to three crystal cells at the end: of 10 cells with the last 5 in crystal, 8
        // remain. The front is treated likewise below, and a way wholly in crystal keeps its first
        // three.
        way.erase(last + std::min(way.end() - last, Inside), way.end());
        const auto first = std::ranges::find_if(way, isFree);
        way.erase(way.begin(), first - std::min(first - way.begin(), Inside));
        if (way.size() > 1) {
            roads.push_back(LineOf(way));
        }
    }
    return roads;
}

RoadLine Network::LineOf(const std::vector<CellCoordinate>& way) const {
    RoadLine line;
    for (std::size_t i = 0; i < way.size(); ++i) {
        // Only the ends and the turns are kept: (0,0), (1,0), (2,0), (3,1) loses (1,0). This
        // leaves long stretches, whose corners Bent can cut widely.
        const bool isStraight = i > 0 && i + 1 < way.size() && way[i].X - way[i - 1].X == way[i + 1].X - way[i].X &&
                                way[i].Z - way[i - 1].Z == way[i + 1].Z - way[i].Z;
        if (!isStraight) {
            line.push_back(CenterOf(way[i]));
        }
    }
    line = Bent(std::move(line));
    // Bent makes up to four points of each, so this takes more than 128 ends and turns. The last
    // point is moved into the last place kept, so the road still arrives where it should.
    if (line.size() > MaxPoints) {
        line[MaxPoints - 1] = line.back();
        line.resize(MaxPoints);
    }
    return line;
}

}  // namespace

// Cuts each corner by putting points at a quarter and three quarters of each stretch, while both
// ends stay. A round doubles the count, 3 to 6 to 12; a line of two points is straight and
// returned as it is.
RoadLine Bent(RoadLine line) {
    for (int round = 0; round < 2 && line.size() > 2; ++round) {
        RoadLine smooth{line.front()};
        for (std::size_t i = 1; i < line.size(); ++i) {
            smooth.push_back(glm::mix(line[i - 1], line[i], 0.25f));
            smooth.push_back(glm::mix(line[i - 1], line[i], 0.75f));
        }
        smooth.push_back(line.back());
        line = std::move(smooth);
    }
    return line;
}

// `visit` returns the distance to the next stop, which must be above 0 for the walk to move on.
// `next` counts from the start of the current stretch: with stretches of 10, a first stop at 4 and
// steps of 5, the stops are at 4 and 9, then at 4 in the second.
void Walk(const RoadLine& road, float first, const std::function<float(const Vector2&, const Vector2&)>& visit) {
    float next = first;
    for (std::size_t i = 1; i < road.size(); ++i) {
        const float length = glm::distance(road[i - 1], road[i]);
        while (length > 0.001f && next <= length) {
            const Vector2 way = (road[i] - road[i - 1]) / length;
            next += visit(road[i - 1] + way * next, way);
        }
        // Carries the rest over the corner, so spacing follows the road. Stretches too short to
        // give a direction are passed over but still counted.
        next -= length;
    }
}

std::vector<RoadLine> LayRoads(const MapTerrain& terrain, const std::vector<Vector2>& places) {
    Network network(terrain);
    network.Plan(places);
    return network.Build();
}

}  // namespace Ordovan::Presentation
