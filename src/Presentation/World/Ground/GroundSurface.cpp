#include "Presentation/World/Ground/GroundSurface.h"

#include "Engine/Render/Components/MeshRenderer.h"
#include "Presentation/World/Ground/GroundDetail.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Squares of the lattice along each side of a piece.
constexpr int PieceSquares = 32;

Vector3 NormalAt(const ScalarField& heights, int column, int row) {
    const auto at = [&](int x, int z) {
        return heights(std::clamp(x, 0, heights.Width() - 1), std::clamp(z, 0, heights.Height() - 1));
    };
    return glm::normalize(Vector3(at(column - 1, row) - at(column + 1, row), 2 * heights.Step(),
                                  at(column, row - 1) - at(column, row + 1)));
}

MeshData Piece(const ScalarField& heights, const Rectangle& area, int left, int near) {
    MeshData piece;
    const int right = std::min(left + PieceSquares, heights.Width() - 1);
    const int far = std::min(near + PieceSquares, heights.Height() - 1);
    for (int row = near; row <= far; ++row) {
        for (int column = left; column <= right; ++column) {
            const Vector2 at = heights.PointAt(column, row);
            piece.Vertices.push_back({{at.x, heights(column, row), at.y},
                                      NormalAt(heights, column, row),
                                      (at - Vector2(area.X, area.Y)) / Vector2(area.Width, area.Height)});
        }
    }
    const auto width = static_cast<std::uint32_t>(right - left + 1);
    for (std::uint32_t row = 0; row < static_cast<std::uint32_t>(far - near); ++row) {
        for (std::uint32_t column = 0; column + 1 < width; ++column) {
            const std::uint32_t at = row * width + column;
            const std::uint32_t up = at + width;
            const auto step = [&](std::uint32_t from, std::uint32_t to) {
                return std::abs(piece.Vertices[from].Position.y - piece.Vertices[to].Position.y);
            };
            // Cut along the slope, not across it: shores would be jagged.
            if (step(at, up + 1) < step(at + 1, up)) {
                piece.Indices.insert(piece.Indices.end(), {at, up, up + 1, at, up + 1, at + 1});
            } else {
                piece.Indices.insert(piece.Indices.end(), {at, up, at + 1, at + 1, up, up + 1});
            }
        }
    }
    return piece;
}

}  // namespace

Rectangle PaintedArea(const MapTerrain& terrain) {
    const ScalarField& heights = terrain.Heights();
    const Vector2 size = Vector2(heights.Width() - 1, heights.Height() - 1) * heights.Step();
    return {heights.Origin().x, heights.Origin().y, size.x, size.y};
}

PreparedGround PrepareGround(const MapSite& site) {
    const ScalarField& heights = site.Terrain.Heights();
    const Rectangle area = PaintedArea(site.Terrain);
    PreparedGround ground{.Colors = site.Painter.Compose(site.Look.Ground, site.Terrain.Seed()),
                          .Grain = GroundDetail::Pixels(site.Look.Ground.Grain * 3.5f),
                          .Pieces = {}};
    for (int near = 0; near < heights.Height() - 1; near += PieceSquares) {
        for (int left = 0; left < heights.Width() - 1; left += PieceSquares) {
            ground.Pieces.push_back(Piece(heights, area, left, near));
        }
    }
    return ground;
}

void BuildGround(MapSite& site, PreparedGround ground) {
    Surface surface(MaterialRole::Lit);
    surface.Highlights = false;
    surface.BaseMap = site.Assets.Keep("Map ground",
                                       {.Width = site.Painter.Width(),
                                        .Height = site.Painter.Height(),
                                        .Format = TextureFormat::Rgb8,
                                        .Filter = TextureFilter::Trilinear,
                                        .Mipmaps = true,
                                        .Anisotropy = 4},
                                       std::move(ground.Colors));
    surface.DetailMap = site.Assets.Keep("Map ground detail",
                                         {.Width = GroundDetail::Texels,
                                          .Height = GroundDetail::Texels,
                                          .Format = TextureFormat::Rgb8,
                                          .Filter = TextureFilter::Trilinear,
                                          .Mipmaps = true,
                                          .Repeat = true},
                                         std::move(ground.Grain));
    const Rectangle area = PaintedArea(site.Terrain);
    surface.DetailTiling = Vector2(area.Width, area.Height) / GroundDetail::TileSize;
    Material& material = site.Assets.Keep("Map ground", surface);
    Node& root = site.Root.AddChild("Ground");
    for (MeshData& piece : ground.Pieces) {
        Mesh& mesh = site.Assets.Keep("Map ground", std::move(piece));
        root.AddChild("Piece").Add<MeshRenderer>(mesh, material).Shadows = ShadowCasting::Off;
    }
}

}  // namespace Ordovan::Presentation
