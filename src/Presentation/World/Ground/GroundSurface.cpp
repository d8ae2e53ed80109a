/*
 * Builds the ground of a map as many small meshes under one painted material. PrepareGround
 * composes the paint and cuts the height lattice into pieces, while MixSoils makes the grain of
 * the three soils; both are gradual and leave the scene alone. BuildGround takes both results,
 * moves them into the site's assets and adds a node for each piece. The paint is stretched over
 * PaintedArea, and each vertex gets its texture coordinates from that same rectangle.
 */
#include "Presentation/World/Ground/GroundSurface.h"

#include "Base/Enums.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Presentation/World/Ground/WildLand.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Squares of the lattice along each side of a piece.
constexpr int PieceSquares = 32;
/// What is lower casts no shadow worth drawing.
constexpr float CliffHeight = 14;

// Takes the slope from the neighbours on both sides. With a step of 2, heights of 3 to the left
// and 5 to the right give -2 against 4 upward, a rise of one half. At the border the point itself
// stands in for the neighbour it lacks.
Vector3 NormalAt(const ScalarField& heights, int column, int row) {
    const auto at = [&](int x, int z) {
        return heights(std::clamp(x, 0, heights.Width() - 1), std::clamp(z, 0, heights.Height() - 1));
    };
    return glm::normalize(Vector3(at(column - 1, row) - at(column + 1, row), 2 * heights.Step(),
                                  at(column, row - 1) - at(column, row + 1)));
}

// Makes one piece from the lattice point at `left`, `near`. Its last row and column of points are
// also the first of the next pieces, so neighbours share their edge. Pieces at the far sides may
// be smaller: of 100 points in a row, the fourth piece gets 96 to 99.
MeshData Piece(const MapTerrain& terrain, const Rectangle& area, int left, int near) {
    const ScalarField& heights = terrain.Heights();
    MeshData piece;
    const int right = std::min(left + PieceSquares, heights.Width() - 1);
    const int far = std::min(near + PieceSquares, heights.Height() - 1);
    for (int row = near; row <= far; ++row) {
        for (int column = left; column <= right; ++column) {
            const Vector2 place = heights.PointAt(column, row);
            // The outer rim keeps its exact place, so that the ground ends where PaintedArea ends.
            // Points inside may be moved, which hides the rows of the lattice.
            const bool isSeam = row == 0 || column == 0 || row == heights.Height() - 1 || column == heights.Width() - 1;
            const Vector2 at = isSeam ? place : OffTheRow(terrain, place, Vector2(heights.Step()));
            // A height of the lattice holds only for its own point, so a moved one has to ask the
            // terrain again. The normal below still comes from the lattice point.
            const float height = at == place ? heights(column, row) : terrain.WildHeightAt(at.x, at.y);
            piece.Vertices.push_back({{at.x, height, at.y},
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
            const bool isRising = step(at, up + 1) < step(at + 1, up);
            // Heights of 0, 3, 3 and 6 at `at`, `at + 1`, `up` and `up + 1` differ by 6 over one
            // diagonal and by 0 over the other, so the cut runs between the two threes. Both
            // orders of corners turn the same way, so all triangles face the same side.
            const std::array<std::uint32_t, 6> corners = isRising ? std::array{at, up, up + 1, at, up + 1, at + 1}
                                                                  : std::array{at, up, at + 1, at + 1, up, up + 1};
            AddSquare(piece, terrain, corners);
        }
    }
    return piece;
}

/// What its grain makes of a colour where it is dark and where it is bright: grass is greener between its blades, snow
/// bluer in its hollows.
Soil SoilOf(SoilKind kind, const Color& color) {
    constexpr EnumTable<SoilKind, std::pair<Color, Color>> Spans{{{{0.58f, 0.7f, 0.56f}, {1.34f, 1.26f, 1.3f}},
                                                                  {{0.88f, 0.86f, 0.83f}, {1.1f, 1.12f, 1.14f}},
                                                                  {{0.84f, 0.88f, 0.95f}, {1.14f, 1.1f, 1.05f}},
                                                                  {{0.66f, 0.65f, 0.64f}, {1.28f, 1.28f, 1.26f}},
                                                                  {{0.64f, 0.62f, 0.6f}, {1.3f, 1.3f, 1.32f}},
                                                                  {{0.6f, 0.6f, 0.62f}, {1.32f, 1.32f, 1.3f}}}};
    const auto& [deep, bright] = Spans[kind];
    // Each channel stops at 1: a red of 0.8 times 1.34 would be 1.07.
    const auto times = [&](const Color& share) {
        return Color{std::min(color.R * share.R, 1.0f), std::min(color.G * share.G, 1.0f),
                     std::min(color.B * share.B, 1.0f)};
    };
    // The grain stays empty here; BuildGround fills it in once the texture exists.
    return {.Grain = {}, .Deep = times(deep), .Bright = times(bright)};
}

}  // namespace

Rectangle PaintedArea(const MapTerrain& terrain) {
    const ScalarField& heights = terrain.Heights();
    // There is one square fewer than points: 101 points with a step of 4 span 400 units.
    const Vector2 size = Vector2(heights.Width() - 1, heights.Height() - 1) * heights.Step();
    return {heights.Origin().x, heights.Origin().y, size.x, size.y};
}

// Keeps the order of `colors.Soils`, by which BuildGround matches each tile with its colour. The
// coroutine holds only a reference, so the colours must outlive it.
GradualOf<SoilPixels> MixSoils(const GroundColors& colors) {
    SoilPixels pixels;
    for (std::size_t i = 0; i < pixels.size(); ++i) {
        pixels[i] = co_await SoilTile::Pixels(colors.Soils[i]);
    }
    co_return pixels;
}

// The site is held by reference and must stay alive until the last step is done.
GradualOf<PreparedGround> PrepareGround(const MapSite& site) {
    const ScalarField& heights = site.Terrain.Heights();
    const Rectangle area = PaintedArea(site.Terrain);
    PreparedGround ground;
    ground.Paint = co_await site.Painter.Compose(site.Look.Ground, site.Terrain.Seed());
    // Assigned, not added, so it has to come before the loop: later it would throw away the pieces
    // made there.
    ground.Pieces = WildLand(site.Terrain);
    // Stops before the last row of points, which only closes the piece before it and has no
    // squares of its own.
    for (int near = 0; near < heights.Height() - 1; near += PieceSquares) {
        for (int left = 0; left < heights.Width() - 1; left += PieceSquares) {
            ground.Pieces.push_back(Piece(site.Terrain, area, left, near));
        }
        // Pauses after each row of pieces, so that a large map needn't be built in one go.
        co_yield 0;
    }
    co_return ground;
}

// Uses up both arguments by moving their pixels and meshes into the assets. The paint must have
// the painter's width and height, and the soils must come from the same ground colours as this
// site's, as they are matched by index.
Material& BuildGround(MapSite& site, PreparedGround ground, SoilPixels soils) {
    const GroundColors& colors = site.Look.Ground;
    Surface surface(MaterialRole::Ground);
    TextureDescription picture{.Width = site.Painter.Width(),
                               .Height = site.Painter.Height(),
                               .Filter = TextureFilter::Trilinear,
                               .Srgb = false,
                               .Mipmaps = true,
                               .Anisotropy = 4};
    surface.BaseMap = site.Assets.Keep("Map ground", picture, std::move(ground.Paint.Cover));
    surface.DetailMap = site.Assets.Keep("Map relief", picture, std::move(ground.Paint.Relief));
    const std::array tints{colors.Base, colors.Dirt, colors.Rock};
    for (std::size_t i = 0; i < tints.size(); ++i) {
        const TextureDescription tile{.Width = SoilTile::Texels,
                                      .Height = SoilTile::Texels,
                                      .Filter = TextureFilter::Trilinear,
                                      .Srgb = false,
                                      .Mipmaps = true,
                                      .Repeat = true,
                                      .Anisotropy = 4};
        surface.Soils[i] = SoilOf(colors.Soils[i], tints[i]);
        // Follows SoilOf, whose result replaces the whole entry and would wipe out a grain set
        // earlier.
        surface.Soils[i].Grain = site.Assets.Keep("Soil", tile, std::move(soils[i]));
    }
    surface.LightTone = colors.LightTone;
    surface.DarkTone = colors.DarkTone;
    surface.Burnt = colors.Scorch;
    Material& material = site.Assets.Keep("Map ground", surface);
    Node& root = site.Root.AddChild("Ground");
    for (MeshData& piece : ground.Pieces) {
        Mesh& mesh = site.Assets.Keep("Map ground", std::move(piece));
        // The highest point decides, and a piece must rise above 14 to count. Pieces as wide as
        // WildLandReach or wider cast no shadow, however high they are.
        const bool isCliff = mesh.LocalBounds().Max.y > CliffHeight && mesh.LocalBounds().Size().x < WildLandReach;
        // A node for each piece gives each mesh its own shadow setting, while all share the one
        // material that is returned.
        root.AddChild("Piece").Add<MeshRenderer>(mesh, material).Shadows =
            isCliff ? ShadowCasting::On : ShadowCasting::Off;
    }
    return material;
}

}  // namespace Ordovan::Presentation
