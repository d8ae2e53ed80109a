#include "Presentation/World/Ground/WildLand.h"

#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Each step outward is longer than the last by this factor.
constexpr float Growth = 1.25f;

/// Where the lattice has its lines along one axis: those of the ground, and further ones on both sides.
struct Lines {
    std::vector<float> All;
    /// The first and the last that the ground has too.
    int First = 0;
    int Last = 0;

    Lines(float start, float step, int count) {
        std::vector<float> out;
        float away = step;
        for (float next = step * Growth; away < WildLandReach; next *= Growth) {
            out.push_back(away);
            away += next;
        }
        for (auto line = out.rbegin(); line != out.rend(); ++line) {
            All.push_back(start - *line);
        }
        First = static_cast<int>(All.size());
        for (int i = 0; i < count; ++i) {
            All.push_back(start + static_cast<float>(i) * step);
        }
        Last = static_cast<int>(All.size()) - 1;
        const float end = All.back();
        for (const float line : out) {
            All.push_back(end + line);
        }
    }
    int End() const { return static_cast<int>(All.size()) - 1; }
};

/// Woods and bare places, as they look from afar; none where the ground begins.
Color TintAt(const MapTerrain& terrain, const Vector2& at) {
    const Vector2 outside = glm::max(glm::max(-at, at - Vector2(terrain.Width(), terrain.Height())), Vector2(0));
    const float wood = GroundNoise::Smooth(0.4f, 0.65f, GroundNoise::Value(at.x / 90, at.y / 90, terrain.Seed() + 61));
    const float shade = 1 - 0.35f * wood * GroundNoise::Smooth(MapTerrain::Margin, 260, glm::length(outside));
    return {shade, shade, shade};
}

/// How far it is from there to the edge of the map; 0 on the map.
float AwayFrom(const MapTerrain& terrain, const Vector2& at) {
    return glm::length(glm::max(glm::max(-at, at - Vector2(terrain.Width(), terrain.Height())), Vector2(0)));
}

MeshData Piece(const MapTerrain& terrain, const Lines& across, const Lines& up, const std::array<int, 4>& part) {
    const auto [left, right, near, far] = part;
    const ScalarField& heights = terrain.Heights();
    const Vector2 size = Vector2(heights.Width() - 1, heights.Height() - 1) * heights.Step();
    MeshData piece;
    for (int row = near; row <= far; ++row) {
        for (int column = left; column <= right; ++column) {
            const bool isSeam = row == 0 || row == up.First || row == up.Last || row == up.End() || column == 0 ||
                                column == across.First || column == across.Last || column == across.End();
            Vector2 at(across.All[column], up.All[row]);
            if (!isSeam) {
                at = OffTheRow(terrain, at,
                               {across.All[column + 1] - across.All[column], up.All[row + 1] - up.All[row]});
            }
            constexpr float Beside = 4;
            const auto height = [&](float x, float z) { return terrain.WildHeightAt(x, z); };
            const Vector3 normal =
                glm::normalize(Vector3(height(at.x - Beside, at.y) - height(at.x + Beside, at.y), 2 * Beside,
                                       height(at.x, at.y - Beside) - height(at.x, at.y + Beside)));
            piece.Vertices.push_back({{at.x, height(at.x, at.y), at.y},
                                      normal,
                                      (at - heights.Origin()) / size,
                                      TintAt(terrain, at).Packed()});
        }
    }
    const auto width = static_cast<std::uint32_t>(right - left + 1);
    for (std::uint32_t row = 0; row < static_cast<std::uint32_t>(far - near); ++row) {
        for (std::uint32_t column = 0; column + 1 < width; ++column) {
            const std::uint32_t at = row * width + column;
            AddSquare(piece, terrain, {at, at + width, at + width + 1, at, at + width + 1, at + 1});
        }
    }
    return piece;
}

}  // namespace

Vector2 OffTheRow(const MapTerrain& terrain, const Vector2& at, const Vector2& size) {
    const auto draw = [&](std::uint32_t own) {
        return GroundNoise::Hash(static_cast<int>(at.x * 2), static_cast<int>(at.y * 2), own) - 0.5f;
    };
    const float away = AwayFrom(terrain, at);
    const float wild = away > 0 ? GroundNoise::Smooth(12, 30, away) : static_cast<float>(terrain.IsRugged(at));
    return at + Vector2(draw(1), draw(2)) * 0.7f * size * wild;
}

void AddSquare(MeshData& piece, const MapTerrain& terrain, const std::array<std::uint32_t, 6>& corners) {
    constexpr float Foot = 1.5f;
    for (std::size_t first = 0; first < corners.size(); first += 3) {
        const std::array triangle{piece.Vertices[corners[first]], piece.Vertices[corners[first + 1]],
                                  piece.Vertices[corners[first + 2]]};
        const Vector3 middle = (triangle[0].Position + triangle[1].Position + triangle[2].Position) / 3.0f;
        const bool isFace = middle.y > Foot && terrain.IsRugged({middle.x, middle.z});
        const Vector3 normal = glm::normalize(
            glm::cross(triangle[1].Position - triangle[0].Position, triangle[2].Position - triangle[0].Position));
        const float own = GroundNoise::Hash(static_cast<int>(middle.x * 4), static_cast<int>(middle.z * 4), 7);
        const float shade = 0.82f + 0.18f * own;
        for (std::size_t corner = 0; corner < 3; ++corner) {
            if (isFace) {
                piece.Indices.push_back(static_cast<std::uint32_t>(piece.Vertices.size()));
                piece.Vertices.push_back(triangle[corner]);
                piece.Vertices.back().Normal = normal;
                piece.Vertices.back().Color = Color{shade, shade, shade}.Packed();
            } else {
                piece.Indices.push_back(corners[first + corner]);
            }
        }
    }
}

std::vector<MeshData> WildLand(const MapTerrain& terrain) {
    const ScalarField& heights = terrain.Heights();
    const Lines across(heights.Origin().x, heights.Step(), heights.Width());
    const Lines up(heights.Origin().y, heights.Step(), heights.Height());
    const std::array<int, 4> parts[] = {{0, across.End(), 0, up.First},
                                        {0, across.End(), up.Last, up.End()},
                                        {0, across.First, up.First, up.Last},
                                        {across.Last, across.End(), up.First, up.Last}};
    std::vector<MeshData> pieces;
    for (const auto& part : parts) {
        pieces.push_back(Piece(terrain, across, up, part));
    }
    return pieces;
}

}  // namespace Ordovan::Presentation
