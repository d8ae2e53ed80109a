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

MeshData Piece(const MapTerrain& terrain, const Lines& across, const Lines& up, const std::array<int, 4>& part) {
    const auto [left, right, near, far] = part;
    const ScalarField& heights = terrain.Heights();
    const Vector2 size = Vector2(heights.Width() - 1, heights.Height() - 1) * heights.Step();
    MeshData piece;
    for (int row = near; row <= far; ++row) {
        for (int column = left; column <= right; ++column) {
            const Vector2 at(across.All[column], up.All[row]);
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
            piece.Indices.insert(piece.Indices.end(), {at, at + width, at + width + 1, at, at + width + 1, at + 1});
        }
    }
    return piece;
}

}  // namespace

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
