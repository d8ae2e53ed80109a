/*
 * Makes the model of a building site out of a finished building, one for each stage.
 * UnderConstruction looks in its store and lets Build do the work once: HeightFor turns the stage
 * into a height, Cut removes what lies above it and caps the walls, and scaffolds, stock, supplies
 * and a crane are put around the rest. Cut has to run Below before its Tops and Floors hold
 * anything. Scaffolds follow the boxes of the finished building, while stock lies on the floors
 * that the cut has left.
 */
#include "Content/Buildings/Construction.h"

#include <algorithm>
#include <array>
#include <iterator>
#include <map>
#include <numeric>

#include "Content/Buildings/Masonry.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

namespace {

/// Kerbs and yards are there from the start.
constexpr float FoundationTop = Floor + 0.3f;
/// What reaches above this is the house itself, not what lies about in its yard.
constexpr float HouseFrom = 3;
// Taken off on both sides, so a house loses twice this in width.
constexpr float WallThickness = 0.4f;
/// How far the last floor lies below the top of the walls.
constexpr float WallHeight = 1.3f;
/// What is thinner is cut through like a beam.
constexpr float ThinnestHouse = 3;

// Colors are packed straight into the vertices of the cut, while the Paints below go to the
// ModelBuilder.
constexpr Color FreshConcrete = Color::Hex(0xB9B4A6);
constexpr Color Inside = Color::Hex(0x7C776C);
constexpr Color NewFloor = Color::Hex(0x8F887A);
constexpr Paint Brick{Color::Hex(0x9E5B46)};
constexpr Paint Rust{Color::Hex(0x8A4B2E)};
constexpr Paint Plank{Color::Hex(0xB99A66)};

using Line = std::pair<Vector3, Vector3>;

/// Adds one flat piece to `mesh`, seen from the side to which `normal` points.
void AddFace(MeshData& mesh, std::array<Vector3, 3> corners, const Vector3& normal, std::uint32_t color) {
    // The order of the corners decides which side is seen. Cut lines come in either direction, so
    // the order is checked against the normal and two corners change places if it is wrong.
    if (glm::dot(glm::cross(corners[1] - corners[0], corners[2] - corners[0]), normal) < 0) {
        std::swap(corners[1], corners[2]);
    }
    // Each triangle gets three vertices of its own, so neighbours never share a normal or a color
    // and edges stay sharp.
    for (const Vector3& corner : corners) {
        mesh.Indices.push_back(static_cast<std::uint32_t>(mesh.Vertices.size()));
        mesh.Vertices.push_back({corner, normal, {}, color});
    }
}

/// Lines that hang together: a hoop is cut in two places.
std::vector<std::vector<Line>> PiecesOf(std::vector<Line> lines) {
    // Two triangles reckon the same point on their common edge separately, so the results may
    // differ by rounding.
    constexpr float Near = 0.01f;
    std::vector<std::vector<Line>> pieces;
    while (!lines.empty()) {
        std::vector<Line> piece{lines.back()};
        lines.pop_back();
        // The piece grows while it is walked, and the loop ends once no line is left that touches
        // any of it. An index is used because growing may move the vector's contents.
        for (std::size_t i = 0; i < piece.size(); ++i) {
            // This is a copy, not a reference: the lines added below may move the piece in memory
            // while from and to are still in use.
            const auto [from, to] = piece[i];
            const auto isEnd = [&](const Vector3& at) {
                return glm::distance(at, from) < Near || glm::distance(at, to) < Near;
            };
            const auto meets = [&](const Line& line) { return isEnd(line.first) || isEnd(line.second); };
            // First copied, then erased by the same test, so each line ends up in exactly one
            // piece.
            std::ranges::copy_if(lines, std::back_inserter(piece), meets);
            std::erase_if(lines, meets);
        }
        pieces.push_back(std::move(piece));
    }
    return pieces;
}

/// Cuts a building at one height. Where a solid is cut, the top of its walls shows, and a floor between them.
class Cut {
public:
    explicit Cut(float height) : height_(height) {}

    /// What is left of the shape; it must be in the building's own place.
    MeshData Below(const MeshData& shape) {
        // One number for each vertex, equal for those of the same solid. Lines are gathered by it,
        // so that walls of two solids that overlap are closed separately.
        const std::vector<std::uint32_t> solids = SolidsOf(shape);
        MeshData rest;
        for (std::size_t i = 0; i + 2 < shape.Indices.size(); i += 3) {
            Clip(shape, i, solids[shape.Indices[i]], rest);
        }
        for (const auto& [solid, lines] : edges_) {
            std::ranges::for_each(PiecesOf(lines), [this](const auto& piece) { Close(piece); });
        }
        // Only the edges are dropped; tops and floors stay for the caller to fetch.
        edges_.clear();
        return rest;
    }

    MeshData& Tops() { return tops_; }
    /// Where masons stand now, with the walls around them.
    const std::vector<Bounds>& Floors() const { return floors_; }

private:
    // Cuts one triangle at the height. Walking around its edges keeps the corners below and adds a
    // point wherever an edge crosses, which leaves nothing, three corners or four.
    void Clip(const MeshData& shape, std::size_t first, std::uint32_t solid, MeshData& rest) {
        const ModelFinish finish = shape.Vertices[shape.Indices[first]].Finish;
        if (finish == ModelFinish::Glow || finish == ModelFinish::Crystal) {
            // Lamps come last, and harvesters later.
            return;
        }
        std::vector<MeshVertex> kept;
        std::vector<Vector3> cuts;
        for (std::size_t corner = 0; corner < 3; ++corner) {
            const MeshVertex& from = shape.Vertices[shape.Indices[first + corner]];
            const MeshVertex& to = shape.Vertices[shape.Indices[first + (corner + 1) % 3]];
            // A corner exactly at the height counts as below, so a flat roof at that height stays
            // whole and gives no line.
            const bool isBelow = from.Position.y <= height_;
            if (isBelow) {
                kept.push_back(from);
            }
            if (isBelow != (to.Position.y <= height_)) {
                // The division is sound because the two ends lie on different sides and so differ
                // in height. Cut at 3, an edge from 2 to 6 gives a share of 0.25.
                const float share = (height_ - from.Position.y) / (to.Position.y - from.Position.y);
                // Normal, color and finish come from the first end; only place and texture
                // coordinates are mixed.
                MeshVertex between = from;
                between.Position = glm::mix(from.Position, to.Position, share);
                between.Uv = glm::mix(from.Uv, to.Uv, share);
                kept.push_back(between);
                cuts.push_back(between.Position);
            }
        }
        // Taken before the corners are added, as the new indices count from here.
        const auto start = static_cast<std::uint32_t>(rest.Vertices.size());
        rest.Vertices.insert(rest.Vertices.end(), kept.begin(), kept.end());
        // A fan around the first corner: four corners give two triangles, and fewer than three
        // give none.
        for (std::uint32_t i = 2; i < kept.size(); ++i) {
            rest.Indices.insert(rest.Indices.end(), {start, start + i - 1, start + i});
        }
        if (cuts.size() == 2) {
            edges_[solid].emplace_back(cuts[0], cuts[1]);
        }
    }

    // Closes one outline. Its triangles all run to the middle of its box; narrow pieces get a
    // plain lid, larger ones a wall top, inner walls and a floor.
    void Close(const std::vector<Line>& lines) {
        Bounds box;
        for (const Line& line : lines) {
            box.Grow(line.first);
            box.Grow(line.second);
        }
        const Vector3 middle = box.Center();
        const Vector3 size = box.Size();
        const Vector3 up(0, 1, 0);
        const std::uint32_t fresh = FreshConcrete.Packed();
        if (std::min(size.x, size.z) < ThinnestHouse) {
            for (const auto& [from, to] : lines) {
                AddFace(tops_, {from, to, middle}, up, fresh);
            }
            return;
        }
        // Shrinks the outline toward the middle by the wall's thickness: with a width of 8 the
        // factor is 0.9, and an edge 4 from the middle moves to 3.6. The limit above keeps the
        // factor well over zero.
        const Vector3 inner(1 - 2 * WallThickness / size.x, 1, 1 - 2 * WallThickness / size.z);
        // Low walls have their floor at the foundation, not below it. Build never cuts lower than
        // FoundationTop, so this is never negative.
        const Vector3 down(0, std::min(WallHeight, height_ - FoundationTop), 0);
        for (const auto& [from, to] : lines) {
            const Vector3 nearFrom = middle + (from - middle) * inner;
            const Vector3 nearTo = middle + (to - middle) * inner;
            AddFace(tops_, {from, to, nearTo}, up, fresh);
            AddFace(tops_, {from, nearTo, nearFrom}, up, fresh);
            // The tiny offset keeps normalize from dividing by zero when a line runs through the
            // middle.
            const Vector3 inward = glm::normalize(middle - (from + to) * 0.5f + Vector3(1e-5f, 0, 0));
            AddFace(tops_, {nearFrom, nearTo, nearTo - down}, inward, Inside.Packed());
            AddFace(tops_, {nearFrom, nearTo - down, nearFrom - down}, inward, Inside.Packed());
            AddFace(tops_, {nearFrom - down, nearTo - down, middle - down}, up, NewFloor.Packed());
        }
        // All points of the outline lie at one height, so this box is flat and its center is on
        // the floor, as AddStock needs it.
        floors_.push_back({box.Min - down, box.Max - down});
    }

    // Edges wait here between Clip and Close, since an outline is whole only after all triangles
    // have been cut.
    float height_;
    /// By the solid that was cut.
    std::map<std::uint32_t, std::vector<Line>> edges_;
    MeshData tops_;
    std::vector<Bounds> floors_;
};

/// The height below which that share of all walls and roofs lies: each stage is as much work as the others.
float HeightFor(const Model& finished, float share) {
    constexpr int Layers = 64;
    std::array<float, Layers> areas{};
    // Layers are counted from height 0 up to the highest point.
    const float layer = finished.LocalBounds().Max.y / Layers;
    const MeshData& shape = finished.Shape().Data();
    for (std::size_t i = 0; i + 2 < shape.Indices.size(); i += 3) {
        const Vector3& a = shape.Vertices[shape.Indices[i]].Position;
        const Vector3& b = shape.Vertices[shape.Indices[i + 1]].Position;
        const Vector3& c = shape.Vertices[shape.Indices[i + 2]].Position;
        const auto [low, high] = std::minmax({a.y, b.y, c.y});
        // The highest point itself would fall into layer 64, and what lies below 0 into a negative
        // one; both are brought back into the array.
        const int first = std::clamp(static_cast<int>(low / layer), 0, Layers - 1);
        const int last = std::clamp(static_cast<int>(high / layer), first, Layers - 1);
        // The cross product is twice the area, which does no harm as only shares are compared. A
        // triangle that spans layers 10 to 13 gives a quarter to each.
        const float area = glm::length(glm::cross(b - a, c - a)) / static_cast<float>(last - first + 1);
        // Triangles that end at or below the foundation are skipped as a whole, as they stand from
        // the start.
        for (int at = first; at <= last && high > FoundationTop; ++at) {
            areas[static_cast<std::size_t>(at)] += area;
        }
    }
    const float wanted = share * std::accumulate(areas.begin(), areas.end(), 0.0f);
    float below = 0;
    for (int at = 0; at < Layers; ++at) {
        below += areas[static_cast<std::size_t>(at)];
        if (below >= wanted) {
            // The answer is the upper edge of the layer: if layer 31 reaches the wanted sum, it is
            // half the building's height.
            return static_cast<float>(at + 1) * layer;
        }
    }
    return finished.LocalBounds().Max.y;
}

/// The large bodies of a building, each with those that it touches: scaffolding goes around them.
std::vector<Bounds> HousesOf(const Model& finished) {
    const MeshData& shape = finished.Shape().Data();
    const std::vector<std::uint32_t> solids = SolidsOf(shape);
    std::map<std::uint32_t, Bounds> boxes;
    for (std::size_t i = 0; i < solids.size(); ++i) {
        boxes[solids[i]].Grow(shape.Vertices[i].Position);
    }
    std::vector<Bounds> houses;
    for (const auto& [solid, box] : boxes) {
        const Vector3 size = box.Size();
        // A body must be higher than 2, reach above the yard and be wide in both directions, which
        // leaves out masts, fences and slabs.
        if (size.y > 2 && box.Max.y > HouseFrom && std::min(size.x, size.z) > ThinnestHouse) {
            houses.push_back(box);
        }
    }
    // Only the ground plan counts, not the height, and gaps of less than 1.6 count as touching,
    // since no scaffold fits between.
    const auto touch = [](const Bounds& a, const Bounds& b) {
        constexpr float Between = 1.6f;
        return a.Min.x < b.Max.x + Between && b.Min.x < a.Max.x + Between && a.Min.z < b.Max.z + Between &&
               b.Min.z < a.Max.z + Between;
    };
    for (std::size_t i = 0; i < houses.size(); ++i) {
        for (std::size_t other = i + 1; other < houses.size(); ++other) {
            if (touch(houses[i], houses[other])) {
                houses[i].Grow(houses[other]);
                houses.erase(houses.begin() + static_cast<std::ptrdiff_t>(other));
                // It may touch others now.
                other = i;
            }
        }
    }
    return houses;
}

/// Poles, boards and braces around a box, up to `top`.
void AddScaffold(ModelBuilder& site, const Bounds& house, float top) {
    constexpr float Storey = 2.6f;
    constexpr float Bay = 4;
    constexpr Paint Pole{Color::Hex(0x8F979C)};
    constexpr Paint Board{Color::Hex(0xA88A5E)};
    const Vector3 middle = house.Center();
    const float height = top - Floor;
    for (int side = 0; side < 4; ++side) {
        const bool alongX = side % 2 == 0;
        const float length = alongX ? house.Size().x : house.Size().z;
        const float out = (alongX ? house.Size().z : house.Size().x) / 2 + 0.7f;
        // Each side is built as if it were the front one and then turned into place, so the shapes
        // below need only one set of positions.
        site.From({middle.x, 0, middle.z}, {0, 90.0f * static_cast<float>(side), 0});
        // A length of 10 gives 3 bays of 3.8 with poles at -5.7, -1.9, 1.9 and 5.7. At least one
        // bay is needed, as the step and the choice of the braced bay divide by this number.
        const int bays = std::max(1, static_cast<int>(std::round(length / Bay)));
        const float step = (length + 1.4f) / static_cast<float>(bays);
        for (int pole = 0; pole <= bays; ++pole) {
            const float x = (static_cast<float>(pole) - static_cast<float>(bays) / 2) * step;
            site.Bar(Pole, {0.2f, height, 0.2f}, {x, Floor + height / 2, -out - 0.5f});
        }
        for (float floor = Floor + Storey; floor < top; floor += Storey) {
            site.Bar(Board, {length + 2, 0.14f, 0.95f}, {0, floor, -out - 0.05f});
            site.Bar(Pole, {length + 2, 0.12f, 0.12f}, {0, floor + 1, -out - 0.5f});
            // A brace is the diagonal of a bay: with a step of 3.8 it rises by 34 degrees and is
            // 4.6 long.
            const float slope = glm::degrees(std::atan(Storey / step));
            // One bay in each storey gets a brace, and it moves on with storey and side.
            const int braced = (side + static_cast<int>(floor / Storey)) % bays;
            const float x = (static_cast<float>(braced) + 0.5f - static_cast<float>(bays) / 2) * step;
            site.Bar(Pole, {step / std::cos(glm::radians(slope)), 0.12f, 0.12f}, {x, floor - Storey / 2, -out - 0.55f},
                     {0, 0, slope});
        }
    }
    // Back to the site's own coordinates; what is added next would otherwise be turned with the
    // last side.
    site.From(Vector3(0));
}

/// Over one corner of the site, with a load on its hook.
void AddCrane(ModelBuilder& site, const Bounds& lot, float height) {
    const Vector3 foot(lot.Max.x - 1.6f, Floor, lot.Max.z - 1.6f);
    const float reach = 0.62f * std::min(lot.Size().x, lot.Size().z);
    site.Bar(Concrete, {2.6f, 0.6f, 2.6f}, foot + Vector3(0, 0.3f, 0));
    AddLattice(site, Yellow, 1.3f, 1.3f, height, foot);
    // The jib is a part of its own, so all that follows counts from the top of the mast. From its
    // corner, 40 degrees turn it inward over the site.
    site.Begin(CraneJib, {}, foot + Vector3(0, height, 0), {0, 40, 0});
    site.Bar(Yellow, {1.5f, 1.5f, 1.5f}, {0, 0.5f, 0});
    site.Bar(Pane, {1.1f, 0.8f, 0.2f}, {0, 0.7f, -0.75f});
    // Reaches from 4 behind the mast, where the counterweight hangs, to the full reach in front.
    site.Bar(Yellow, {0.5f, 0.5f, reach + 4}, {0, 1.6f, -reach / 2 + 2});
    site.Bar(Yellow, {0.3f, 1.9f, 0.3f}, {0, 2.6f, 0});
    // The tie falls from 3.5 at the post to 1.7 at the boom, so its angle depends on the reach:
    // about 6 degrees for a reach of 20.
    site.Bar(DarkSteel, {0.1f, 0.1f, reach * 0.86f}, {0, 2.6f, -reach * 0.42f},
             {-glm::degrees(std::atan(1.8f / reach / 0.86f)), 0, 0});
    site.Box(DarkConcrete, {1.4f, 1.4f, 1.2f}, {0, 1.2f, 3.4f});
    site.Bar(DarkSteel, {0.08f, 3.4f, 0.08f}, {0, -0.2f, -reach * 0.8f});
    site.Bar(Timber, {2.4f, 0.35f, 0.9f}, {0, -2, -reach * 0.8f});
}

/// What masons have carried up to go on with: steel for the next floor, bricks, planks and barrels.
void AddStock(ModelBuilder& site, const Bounds& floor) {
    constexpr float Narrowest = 5;
    const Vector3 room = floor.Size() - 2 * WallThickness;
    if (std::min(room.x, room.z) < Narrowest) {
        return;
    }
    site.From(floor.Center());
    // A net of bars over a quarter of the floor.
    const Vector3 net(0.4f * room.x, 0.1f, 0.36f * room.z);
    const Vector3 corner(-0.43f * room.x, 0.36f, 0.08f * room.z);
    constexpr int Bars = 6;
    // Seven bars each way, since both ends are counted. The second set lies 0.08 higher, on top of
    // the first.
    for (int bar = 0; bar <= Bars; ++bar) {
        const float share = static_cast<float>(bar) / Bars;
        site.Bar(Rust, {net.x, 0.1f, 0.1f}, corner + Vector3(net.x / 2, 0, net.z * share));
        site.Bar(Rust, {0.1f, 0.1f, net.z}, corner + Vector3(net.x * share, 0.08f, net.z / 2));
    }
    const Vector3 pallet(0.28f * room.x, 0, 0.27f * room.z);
    site.Bar(Timber, {1.9f, 0.2f, 1.6f}, pallet + Vector3(0, 0.1f, 0), {0, 12, 0});
    site.Box(Brick, {1.7f, 0.9f, 1.4f}, pallet + Vector3(0, 0.65f, 0), {0, 12, 0});
    const Vector3 pile(-0.2f * room.x, 0, -0.28f * room.z);
    for (int plank = 0; plank < 5; ++plank) {
        // Three planks below and two above: plank / 3 is the layer and plank % 3 the place in it.
        site.Bar(Plank, {3.4f, 0.14f, 0.36f},
                 pile + Vector3(0, 0.1f + 0.15f * static_cast<float>(plank / 3), 0.42f * static_cast<float>(plank % 3)),
                 {0, 5 * static_cast<float>(plank), 0});
    }
    for (const float off : {0.0f, 1.0f}) {
        site.Cylinder(off > 0 ? Orange : Steel, {0.85f, 1.1f, 0.85f},
                      {0.22f * room.x + off, 0.55f, -0.3f * room.z + 0.3f * off});
    }
    site.From(Vector3(0));
}

/// What lies ready at the foot of the walls.
void AddSupplies(ModelBuilder& site, const Bounds& lot) {
    const Vector3 corner(lot.Min.x + 2.6f, Floor, lot.Min.z + 1.9f);
    for (int beam = 0; beam < 4; ++beam) {
        site.Bar(beam % 2 ? Steel : Orange, {3.6f, 0.28f, 0.28f},
                 corner + Vector3(0, 0.35f, 0.42f * static_cast<float>(beam) - 0.6f));
    }
    const Vector3 pallet(lot.Max.x - 2.4f, Floor, lot.Min.z + 1.9f);
    site.Bar(Timber, {1.9f, 0.2f, 1.6f}, pallet + Vector3(0, 0.1f, 0));
    site.Box(Brick, {1.7f, 1, 1.4f}, pallet + Vector3(0, 0.7f, 0));
    // Sand, and the mixer that it goes into.
    const Vector3 heap = pallet - Vector3(3.4f, 0, 0);
    site.Cylinder(Sand, {3, 1.1f, 2.4f}, heap + Vector3(0, 0.5f, 0), {}, 0.15f);
    const Vector3 mixer = heap - Vector3(2.6f, 0, 0);
    site.Bar(DarkSteel, {1.3f, 0.15f, 1.3f}, mixer + Vector3(0, 0.5f, 0));
    site.Cylinder(Orange, {1.4f, 1.5f, 1.4f}, mixer + Vector3(0, 1.25f, 0), {32, 0, 0}, 0.6f);
}

std::vector<ModelPart> Build(const Model& finished, int stage) {
    const float share = static_cast<float>(stage) / ConstructionStages;
    const float top = finished.LocalBounds().Max.y;
    // The first stage shows the foundation alone. Later cuts go 0.05 below the layer's edge, so a
    // flat surface right at that edge is left out.
    const float height = stage == 0 ? FoundationTop : std::max(FoundationTop, HeightFor(finished, share) - 0.05f);
    Cut cut(height);
    std::vector<ModelPart> parts{{.Name = "Body", .Shape = cut.Below(finished.Shape().Data())}};
    ModelBuilder site;
    site.Begin("Site");
    // The tops bring their colors in their vertices and are already in the building's place, hence
    // white and no transform.
    site.Add({{1, 1, 1}}, cut.Tops(), Matrix4(1));
    const Bounds& lot = finished.LocalBounds();
    // Small things such as crates are only cut; scaffolds and stock need a lot wider than 10, and
    // a crane one wider than 20.
    if (const float width = std::min(lot.Size().x, lot.Size().z); width > 10) {
        for (const Bounds& house : HousesOf(finished)) {
            // Scaffolds run ahead of the walls by 2.4 but end 0.4 above the finished house: cut at
            // 5, a house 6 high gets 6.4.
            AddScaffold(site, house, std::min(height + 2.4f, house.Max.y + 0.4f));
        }
        for (const Bounds& floor : cut.Floors()) {
            AddStock(site, floor);
        }
        AddSupplies(site, lot);
        if (width > 20) {
            // Comes last, because it opens the jib's part and whatever followed would turn with
            // it.
            AddCrane(site, lot, top + 3);
        }
    }
    for (ModelPart& part : site.Take()) {
        parts.push_back(std::move(part));
    }
    return parts;
}

}  // namespace

const Model& UnderConstruction(const Model& finished, int stage) {
    // Never destroyed, so the references handed out hold until the program ends. They also survive
    // new entries, as each model is held by its own pointer. The key is the address of the
    // finished model, which therefore has to stay where it is.
    static auto& made = *new std::map<std::pair<const Model*, int>, std::unique_ptr<Model>>();
    auto& model = made[{&finished, std::clamp(stage, 0, ConstructionStages - 1)}];
    // A new entry starts out empty, so each site is built when it is first asked for.
    if (!model) {
        model = std::make_unique<Model>(finished.Name() + "Site", Build(finished, stage));
    }
    return *model;
}

}  // namespace Ordovan::Content
