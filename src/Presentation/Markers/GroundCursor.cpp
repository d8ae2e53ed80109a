/*
 * Draws what lies on the ground while the player picks a place: the ghost of a building with its
 * footprint and grid, the land within reach and the land that is taken, or a target circle.
 * SetReach and Hold build meshes and upload them, whereas showing mostly moves, tints and switches
 * nodes that exist already. ShowBuilding and ShowCircle put away each other's marks, and Hide puts
 * away all of them.
 */
#include "Presentation/Markers/GroundCursor.h"

#include <algorithm>
#include <set>

#include "Presentation/Markers/RingMesh.h"
#include "Presentation/Units/FactionModel.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr Color Fitting{0.3f, 0.95f, 0.45f};
constexpr Color Refused{1, 0.25f, 0.2f};
constexpr Color Reach{0.55f, 0.85f, 1, 0.8f};
constexpr Color Danger{1, 0.42f, 0.2f, 0.9f};
/// Cells of the grid that show around a footprint.
constexpr int GridMargin = 6;
constexpr float LineWidth = 0.22f;
/// So far over the ground, the ghost's floors and roofs don't flicker with those of a building in its place.
constexpr float AboveOthers = 0.07f;

/// A flat rectangle seen from above, between two corners.
void AddRectangle(MeshData& mesh, Vector2 low, Vector2 high, float lowAlpha, float highAlpha, bool alongX,
                  const Color& tone = {}) {
    // Taken before the corners are added, so that the indices point at this rectangle and not at
    // the first one in the mesh.
    const auto first = static_cast<std::uint32_t>(mesh.Vertices.size());
    // In this order the triangles face up. If low exceeded high on one of the axes, they would
    // face down.
    for (const Vector2 corner : {low, Vector2(low.x, high.y), high, Vector2(high.x, low.y)}) {
        const bool isHigh = alongX ? corner.x == high.x : corner.y == high.y;
        mesh.Vertices.push_back(
            {.Position = {corner.x, 0, corner.y}, .Color = tone.WithAlpha(isHigh ? highAlpha : lowAlpha).Packed()});
    }
    for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) {
        mesh.Indices.push_back(first + corner);
    }
}

/// The ground that is taken, from the origin on.
MeshData FootprintMesh(int width, int depth, float cell) {
    MeshData mesh;
    AddRectangle(mesh, Vector2(0), Vector2(width, depth) * cell, 0.45f, 0.45f, true);
    return mesh;
}

/// The lines of the map around such a footprint; they fade outwards.
MeshData GridMesh(int width, int depth, float cell) {
    const Vector2 size(width, depth);
    // Half strength at the footprint, none from six cells away on, measured diagonally at the
    // corners. For a footprint of 2 by 3, the point (5, 1) lies 3 cells outside: 0.5 * (1 - 3 / 6)
    // = 0.25.
    const auto strength = [&](Vector2 at) {
        const Vector2 outside = glm::max(glm::max(-at, at - size), Vector2(0));
        return 0.5f * std::max(0.0f, 1 - glm::length(outside) / GridMargin);
    };
    MeshData mesh;
    for (int x = -GridMargin; x <= width + GridMargin; ++x) {
        for (int z = -GridMargin; z <= depth + GridMargin; ++z) {
            const Vector2 at(x, z);
            for (const Vector2 way : {Vector2(1, 0), Vector2(0, 1)}) {
                const float here = strength(at);
                const float there = strength(at + way);
                if (here > 0 || there > 0) {
                    const Vector2 side = Vector2(way.y, way.x) * LineWidth / 2.0f;
                    AddRectangle(mesh, at * cell - side, (at + way) * cell + side, here, there, way.x > 0);
                }
            }
        }
    }
    return mesh;
}

/// Everything that lies in one of the rectangles, with a line around it: light and dark, to be seen on any land.
MeshData ReachMesh(const std::vector<Match::CellRectangle>& reach, float cell) {
    const auto isInside = [&](int x, int z) {
        return std::ranges::any_of(reach, [&](const Match::CellRectangle& part) {
            return x >= part.X && x < part.X + part.Width && z >= part.Z && z < part.Z + part.Height;
        });
    };
    constexpr float Fill = 0.12f;
    constexpr float Edge = 0.75f;
    // A set, as the rectangles may overlap: a cell that was filled twice would look denser than
    // the rest.
    std::set<std::pair<int, int>> cells;
    for (const Match::CellRectangle& part : reach) {
        for (int x = part.X; x < part.X + part.Width; ++x) {
            for (int z = part.Z; z < part.Z + part.Height; ++z) {
                cells.emplace(x, z);
            }
        }
    }
    MeshData mesh;
    for (const auto& [x, z] : cells) {
        const Vector2 low = Vector2(x, z) * cell;
        const Vector2 high = low + cell;
        AddRectangle(mesh, low, high, Fill, Fill, true);
        for (const auto& [dx, dz] : {std::pair(-1, 0), {1, 0}, {0, -1}, {0, 1}}) {
            if (isInside(x + dx, z + dz)) {
                continue;
            }
            constexpr float Width = 0.5f;
            const Vector2 out(dx, dz);
            // The middle of the side that borders on a cell outside. For a cell of size 2 at the
            // origin and its side toward +x, that is (2, 1) and along is (0, 1). The light line
            // then covers x from 1.5 to 2 and the dark one from 1 to 1.5, both within the cell.
            const Vector2 edge = (low + high + out * cell) / 2.0f;
            const Vector2 along = glm::abs(Vector2(dz, dx)) * cell / 2.0f;
            const auto line = [&](float inner, float outer, const Color& tone) {
                const Vector2 from = edge - out * inner - along;
                const Vector2 to = edge - out * outer + along;
                // On the sides toward -x and -z, going inward raises the coordinate and from lies
                // beyond to, so the corners are sorted for AddRectangle.
                AddRectangle(mesh, glm::min(from, to), glm::max(from, to), Edge, Edge, true, tone);
            };
            line(Width, 0, {});
            line(2 * Width, Width, {0, 0, 0});
        }
    }
    return mesh;
}

MeshRenderer& AddFlat(Node& parent, std::string name, Mesh& shape, Material& paint) {
    auto& flat = parent.AddChild(std::move(name)).Add<MeshRenderer>(shape, paint);
    flat.Shadows = ShadowCasting::Off;
    flat.GetNode().SetLocalPosition({0, GroundLevels::Markers, 0});
    return flat;
}

}  // namespace

// Members are initialised in the order the class declares them: site_ must come before cells_, and
// ground_ before taken_. The meshes for footprint, grid and reach are filled later by Hold and
// SetReach.
GroundCursor::GroundCursor(Node& node, double cellSize)
    : Component(node),
      cellSize_(static_cast<float>(cellSize)),
      paint_("Ground cursor", MaterialRole::Unlit),
      ghostPaint_("Building ghost", MaterialRole::Lit),
      circle_("Target", RingMesh(96, 0.96f)),
      site_(node.AddChild("Site")),
      cells_(AddFlat(site_, "Cells", footprint_, paint_)),
      ground_(AddFlat(node, "Reach", reach_, paint_)),
      taken_(AddFlat(ground_.GetNode(), "Taken", takenGround_, paint_)),
      target_(AddFlat(node, "Target", circle_, paint_)) {
    paint_.SetBlend(BlendMode::Alpha);
    paint_.Queue = RenderQueue::Transparent + 8;
    ghostPaint_.SetBlend(BlendMode::Alpha);
    // Its own walls don't shine through each other.
    ghostPaint_.WritesDepth = true;
    ghostPaint_.Queue = RenderQueue::Transparent + 9;
    AddFlat(site_, "Grid", grid_, paint_).SetTint(Color{1, 1, 1, 0.35f});
    target_.SetTint(Danger);
    ground_.SetTint(Reach);
    taken_.SetTint(Refused.WithAlpha(0.6f));
    // Counts from ground_, its parent, and replaces the height that AddFlat gave it: just above
    // the reach, and shown and hidden together with it.
    taken_.GetNode().SetLocalPosition({0, 0.01f, 0});
    Hide();
}

void GroundCursor::Hold(Name building, Faction faction, const Match::CellRectangle& cells) {
    // Meshes and ghost are built anew only for another name, which keeps repeated calls cheap. The
    // same name is taken to mean the same faction and size.
    if (building_ == building) {
        return;
    }
    building_ = building;
    footprint_.Upload(FootprintMesh(cells.Width, cells.Height, cellSize_));
    grid_.Upload(GridMesh(cells.Width, cells.Height, cellSize_));
    if (ghost_) {
        ghost_->Destroy();
    }
    if (const Content::Model* model = FindModel(building, faction)) {
        ghost_ = model->Place(site_);
        // The footprint starts at its corner, but the model is placed by its middle: 3 cells of
        // size 2 put it at x 3.
        ghost_->SetLocalPosition(Vector3(static_cast<float>(cells.Width) * cellSize_ / 2, AboveOthers,
                                         static_cast<float>(cells.Height) * cellSize_ / 2));
        for (MeshRenderer* part : ghost_->FindAll<MeshRenderer>()) {
            part->Surface = ghostPaint_;
            part->Shadows = ShadowCasting::Off;
        }
    }
}

void GroundCursor::ShowBuilding(Name building, Faction faction, const Match::CellRectangle& cells, bool fits) {
    Hold(building, faction, cells);
    const Color color = fits ? Fitting : Refused;
    cells_.SetTint(color);
    if (ghost_) {
        for (MeshRenderer* part : ghost_->FindAll<MeshRenderer>()) {
            // Red ground says that it doesn't fit: a red building over it would only hide what is in the way.
            part->SetTint(fits ? Mix({1, 1, 1}, color, 0.55f).WithAlpha(0.62f) : Color{1, 1, 1, 0.3f});
        }
    }
    // The meshes start at the site's origin, so moving this node to the first cell's corner is all
    // it takes to show the building elsewhere.
    site_.SetLocalPosition({static_cast<float>(cells.X) * cellSize_, 0, static_cast<float>(cells.Z) * cellSize_});
    site_.SetActive(true);
    ground_.GetNode().SetActive(true);
    target_.GetNode().SetActive(false);
}

void GroundCursor::SetReach(const std::vector<Match::CellRectangle>& reach,
                            const std::vector<Match::CellRectangle>& taken) {
    reach_.Upload(ReachMesh(reach, cellSize_));
    takenGround_.Upload(ReachMesh(taken, cellSize_));
}

void GroundCursor::ShowCircle(const Match::WorldPosition& center, double radius) {
    Node& node = target_.GetNode();
    node.SetLocalPosition({center.X, GroundLevels::Markers, center.Z});
    // The ring is made once, in the constructor, and sized here by scale alone, so a new radius
    // needs no new mesh.
    node.SetLocalScale(Vector3(static_cast<float>(radius)));
    node.SetActive(true);
    site_.SetActive(false);
}

void GroundCursor::Hide() {
    ground_.GetNode().SetActive(false);
    site_.SetActive(false);
    target_.GetNode().SetActive(false);
}

}  // namespace Ordovan::Presentation
