/*
 * Keeps a byte per texel for each ground layer and turns the layers into the two pictures the
 * ground is drawn with. A shaped mark works out a box and a weight for any point in it; Stamp gets
 * the texels of that box from Grant and passes each weight to Raise. Raise keeps the greater
 * weight, so marks need no order among themselves, except that those which no longer fit the
 * shared work_ budget are dropped. Compose reads the layers without changing them and mixes in the
 * slow noise of Broad, so the marks have to be in place before it runs.
 */
#include "Presentation/World/Ground/MapGroundPainter.h"

#include <cmath>

#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;
using namespace GroundNoise;

namespace {

// A floor for each side by itself: the density follows the longer side, so a narrow area could
// otherwise end up with hardly any rows or columns.
constexpr int MinTexels = 64;
/// Texels that all marks of one map may touch.
constexpr std::int64_t WorkBudget = 64'000'000;
/// The picture ends plainly, so that it can go on as its edge is.
constexpr float PlainEdge = 40;

// Grant asks this first, because a NaN can pass through a clamp, and turning it into an int is
// undefined.
bool IsFinite(const Vector2& point) {
    return std::isfinite(point.x) && std::isfinite(point.y);
}

// The cast cuts off, so the added half makes it round: 0.5 gives 127.5 + 0.5 = 128. The clamp
// comes first because a share outside 0 to 1 would not fit the byte.
std::uint8_t ToByte(float share) {
    return static_cast<std::uint8_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f);
}

/// What changes slowly over the ground, reckoned on coarse lattices.
struct Broad {
    /// From -1 to 1: toward the dark and the light tone of the land.
    ScalarField Tone;
    /// Where little grows, and where stones lie.
    ScalarField Bare;
    ScalarField Stony;
    /// Of swells and hollows that are too gentle for the mesh.
    ScalarField SlopesX;
    ScalarField SlopesZ;

    // The wide noise is reckoned once per lattice point here, so that Compose need not do it for
    // each texel. Each field is scaled by edge and so dies away toward the border.
    Broad(const Rectangle& area, const GroundColors& colors, std::uint32_t seed) {
        const auto over = [&](float step) {
            // The cast drops a begun step, so two are added on each axis: a width of 1025 at a
            // step of 2 gives 512 + 2.
            return ScalarField({area.X, area.Y}, step, static_cast<int>(area.Width / step) + 2,
                               static_cast<int>(area.Height / step) + 2);
        };
        const auto edge = [&](float x, float z) {
            const float toEdge = std::min({x - area.X, area.X + area.Width - x, z - area.Y, area.Y + area.Height - z});
            return Smooth(0, PlainEdge, toEdge);
        };
        Tone = over(2);
        Tone.Fill([&](float x, float z) {
            // Bent by wider noise: such patches wind and branch, where plain ones are blobs.
            const float bentX = (0.88f * x + 0.47f * z) / colors.Drift + 34 * (Value(x / 47, z / 47, seed + 23) - 0.5f);
            // Both lines turn the point by about 28 degrees, which keeps patches off the axes of
            // the map. Only bentX is divided by Drift, so a greater drift stretches patches in
            // that one direction.
            const float bentZ = 0.88f * z - 0.47f * x + 34 * (Value(x / 47, z / 47, seed + 27) - 0.5f);
            // The three shares add up to 1, so that taking off 0.5 below leaves dark and light in
            // balance.
            const float patch = 0.45f * Value(bentX / 58, bentZ / 58, seed + 29) +
                                0.33f * Value(bentX / 23, bentZ / 23, seed + 31) +
                                0.22f * Value(bentX / 9, bentZ / 9, seed + 37);
            return (patch - 0.5f) * 4 * colors.PatchStrength * edge(x, z);
        });
        Bare = Stony = over(2);
        const auto patches = [&](float size, std::uint32_t own) {
            // size and own are copied because they belong to the outer call, which is over by the
            // time Fill uses the inner function.
            return [&, size, own](float x, float z) {
                const float patch = 0.6f * Value(x / size, z / size, own) + 0.4f * Value(x / 6, z / 6, own + 1);
                // Wear moves both bounds down together: from 0.76 and 0.96 at no wear to 0.56 and
                // 0.76 at 1, so more of the noise counts as a patch.
                return Smooth(0.76f - 0.2f * colors.Wear, 0.96f - 0.2f * colors.Wear, patch) * edge(x, z);
            };
        };
        Bare.Fill(patches(24, seed + 47));
        Stony.Fill(patches(37, seed + 53));
        SlopesX = SlopesZ = over(4);
        const auto swell = [&](float x, float z) {
            return (Value(x / 17, z / 17, seed + 41) * 2.2f + Value(x / 7, z / 7, seed + 43) * 0.7f) *
                   colors.Roughness * edge(x, z);
        };
        // The height of a swell is not kept, only its difference over two units along each axis,
        // which Compose adds to the slopes of the marks.
        SlopesX.Fill([&](float x, float z) { return swell(x + 1, z) - swell(x - 1, z); });
        SlopesZ.Fill([&](float x, float z) { return swell(x, z + 1) - swell(x, z - 1); });
    }
};

}  // namespace

// One density serves both axes, so texels are square: 1024 by 512 units at 2048 texels gives 2 a
// unit and 1024 rows. width_ and height_ are reckoned from area_ and density_, which therefore
// must stay declared before them.
MapGroundPainter::MapGroundPainter(const Rectangle& area, int texels)
    : area_(area),
      density_(static_cast<float>(std::max(texels, MinTexels)) / std::max(area.Width, area.Height)),
      width_(std::max(MinTexels, static_cast<int>(std::lround(area.Width * density_)))),
      height_(std::max(MinTexels, static_cast<int>(std::lround(area.Height * density_)))) {
    for (auto& layer : layers_) {
        layer.resize(static_cast<std::size_t>(width_) * height_);
    }
}

// Column and row are not checked here; callers must keep them within the picture, as HeightsOf
// does by clamping its row.
float MapGroundPainter::Weight(GroundLayer layer, int column, int row) const {
    return static_cast<float>(
               layers_[static_cast<std::size_t>(layer)][static_cast<std::size_t>(row) * width_ + column]) /
           255;
}

// The place must lie short of the far borders: from a corner at -128 with 2 texels a unit and 2048
// columns, x = 895.9 falls in column 2047, the last one.
float MapGroundPainter::WeightAt(GroundLayer layer, const Vector2& at) const {
    const Vector2 texel = (at - Vector2(area_.X, area_.Y)) * density_;
    return Weight(layer, static_cast<int>(texel.x), static_cast<int>(texel.y));
}

// The seed is fixed and only the place counts, so marks that overlap on different layers fray in
// the same way.
float MapGroundPainter::EdgeNoise(const Vector2& point) {
    return Value(point.x * 0.28f, point.y * 0.28f, 991);
}

void MapGroundPainter::Raise(GroundLayer layer, int column, int row, float weight) {
    std::uint8_t& here = layers_[static_cast<std::size_t>(layer)][static_cast<std::size_t>(row) * width_ + column];
    here = std::max(here, ToByte(weight));
}

// The whole box is charged before anything is painted, so a mark appears complete or not at all. A
// refused one costs nothing, and a smaller one after it may still fit.
bool MapGroundPainter::Grant(const Vector2& low, const Vector2& high, Texels& texels) {
    if (!IsFinite(low) || !IsFinite(high)) {
        return false;
    }
    const Vector2 size(width_, height_);
    const Vector2 corner(area_.X, area_.Y);
    // The two clamps differ on purpose: a mark far to the left gets 0 and -1, one far to the right
    // width_ and width_ - 1, and both come out empty instead of smearing the border. Clamping
    // before the cast also keeps huge values out of the ints.
    const Vector2 from = glm::clamp(glm::floor((low - corner) * density_), Vector2(0), size);
    const Vector2 to = glm::clamp(glm::ceil((high - corner) * density_), Vector2(-1), size - 1.0f);
    texels = {static_cast<int>(from.x), static_cast<int>(from.y), static_cast<int>(to.x), static_cast<int>(to.y)};
    if (texels.Right < texels.Left || texels.Far < texels.Near) {
        return false;
    }
    const std::int64_t area =
        static_cast<std::int64_t>(texels.Right - texels.Left + 1) * (texels.Far - texels.Near + 1);
    // A full picture of 2048 by 2048 is 4,194,304 texels, so 15 marks of that size fit. Everywhere
    // paints without asking and is not counted.
    if (work_ + area > WorkBudget) {
        return false;
    }
    work_ += area;
    return true;
}

// The box from low to high should hold each point where weightAt is above 0, since the mark is cut
// off straight at its sides.
template <typename Function>
void MapGroundPainter::Stamp(GroundLayer layer, const Vector2& low, const Vector2& high, const Function& weightAt) {
    Texels texels;
    if (!Grant(low, high, texels)) {
        return;
    }
    for (int row = texels.Near; row <= texels.Far; ++row) {
        for (int column = texels.Left; column <= texels.Right; ++column) {
            Raise(layer, column, row, weightAt(PointAt(column, row)));
        }
    }
}

void MapGroundPainter::Disc(GroundLayer layer, const Vector2& center, float radius, float strength, float feather) {
    Ring(layer, center, 0, radius, strength, feather);
}

void MapGroundPainter::Ring(GroundLayer layer, const Vector2& center, float inner, float outer, float strength,
                            float feather) {
    // Written as negations so that a NaN, for which each comparison is false, is turned away too.
    if (!(outer > 0) || !(strength > 0)) {
        return;
    }
    inner = std::clamp(inner, 0.0f, outer);
    // A ring fades on two sides and gives each at most half its breadth: 4 to 10 with a feather of
    // 0.5 fades over 1.5 units, while a disc of 10 fades over 5.
    const float band = (inner > 0 ? 0.5f : 1.0f) * (outer - inner) * std::clamp(feather, 0.05f, 1.0f);
    const float reach = outer * 1.3f;
    Stamp(layer, center - reach, center + reach, [&](const Vector2& point) {
        // Nothing in a landscape is round.
        const float bulge = 0.65f * Value(point.x / (0.9f * outer), point.y / (0.9f * outer), 313) +
                            0.35f * Value(point.x / (0.37f * outer), point.y / (0.37f * outer), 317) - 0.5f;
        // The noise is scaled by outer, so small and large marks are dented in the same
        // proportion. Stretching the distance here pulls the edge inward, shrinking it pushes the
        // edge out.
        const float away = glm::distance(point, center) * (1 + 0.7f * bulge);
        const float rough = band * (EdgeNoise(point) - 0.5f) * 0.8f;
        const float fade = Smooth(outer + rough, outer - band + rough, away);
        // The roughness has the opposite sign to that of the outer edge, so a ring grows broader
        // or thinner at a spot rather than shifting sideways. A disc has no inner edge to rise
        // from.
        const float rise = inner > 0 ? Smooth(inner - rough, inner + band - rough, away) : 1;
        return strength * std::min(fade, rise);
    });
}

void MapGroundPainter::Rect(GroundLayer layer, const Vector2& low, const Vector2& high, float strength, float feather) {
    if (!(strength > 0) || !(low.x < high.x) || !(low.y < high.y)) {
        return;
    }
    // Keeps the two bounds of the fade apart even when no feather is asked for.
    feather = std::max(feather, 0.01f);
    Stamp(layer, low - feather, high + feather, [&](const Vector2& point) {
        const Vector2 out = glm::max(glm::max(low - point, point - high), Vector2(0));
        const float rough = feather * (EdgeNoise(point) - 0.5f) * 0.6f;
        return strength * Smooth(feather, 0, glm::length(out) + rough);
    });
}

// Each stretch between two points is stamped by itself. Where stretches overlap at a bend, the
// greater weight stays, so joints do not show as darker spots.
void MapGroundPainter::Road(const std::vector<Vector2>& points, float width, float strength,
                            const std::vector<Vector2>& ends) {
    if (!(width > 0)) {
        return;
    }
    // 0 at an end and full from two widths away, so 14 units for a road of 7. The nearest end
    // decides; without ends the share is 1 everywhere.
    const auto used = [&](const Vector2& point) {
        float share = 1;
        for (const Vector2& end : ends) {
            share = std::min(share, Smooth(0, 2 * width, glm::distance(point, end)));
        }
        return share;
    };
    const float half = width / 2;
    // The roughness of the dirt shifts its edge by at most 0.9, so one unit beyond the half width
    // is enough.
    const float reach = half + 1;
    const float rut = std::max(0.09f * width, 0.35f);
    for (std::size_t i = 1; i < points.size(); ++i) {
        const Vector2 from = points[i - 1];
        const Vector2 way = points[i] - from;
        const float length2 = glm::dot(way, way);
        // Points that coincide give no direction, and the steps below divide by this length.
        if (!(length2 > 1e-6f)) {
            continue;
        }
        const Vector2 side = Vector2(-way.y, way.x) / std::sqrt(length2);
        // From the nearest point of the stretch. The clamp stops at both ends, which rounds them
        // off and closes the gap at bends.
        const auto offAt = [&](const Vector2& point) {
            return point - (from + way * std::clamp(glm::dot(point - from, way) / length2, 0.0f, 1.0f));
        };
        const Vector2 low = glm::min(from, points[i]) - reach;
        const Vector2 high = glm::max(from, points[i]) + reach;
        Stamp(GroundLayer::Dirt, low, high, [&](const Vector2& point) {
            const Vector2 off = offAt(point);
            const float rough = (EdgeNoise(point) - 0.5f) * 1.8f;
            // Something grows between the wheels, in places.
            const float strip = Smooth(0.15f * width, 0.04f * width, std::abs(glm::dot(off, side))) *
                                Smooth(0.35f, 0.7f, Value(point.x / 9, point.y / 9, 577));
            const float left = used(point);
            const float wide = half * (0.3f + 0.7f * left);
            return strength * std::min(3 * left, 1.0f) * (1 - 0.55f * strip) *
                   Smooth(wide + rough, wide * 0.55f + rough, glm::length(off));
        });
        Stamp(GroundLayer::Rut, low, high, [&](const Vector2& point) {
            const Vector2 off = offAt(point);
            // The two absolute values fold both wheel marks into one: they run 0.22 of the width
            // to either side, 1.54 units for a road of 7.
            const float fromRut = std::abs(std::abs(glm::dot(off, side)) - width * 0.22f);
            return glm::length(off) > half ? 0.0f : 0.8f * strength * used(point) * Smooth(rut, rut * 0.3f, fromRut);
        });
    }
}

// `way` must have length 1, as it is not normalized here. half.x runs along it and half.y across.
void MapGroundPainter::Furrows(const Vector2& center, const Vector2& half, const Vector2& way, float strength) {
    constexpr float Apart = 2.6f;
    const Vector2 side(-way.y, way.x);
    // Half the upright box around the turned field: with `way` (0, 1) and half (10, 4) it is (4,
    // 10).
    const Vector2 reach = glm::abs(way) * half.x + glm::abs(side) * half.y;
    // How much earth shows, and how deep it was turned.
    const auto turned = [&](const Vector2& point, float deep, float shallow) {
        const Vector2 off = point - center;
        const Vector2 at(glm::dot(off, way), glm::dot(off, side));
        const Vector2 inside = half - glm::abs(at) + (EdgeNoise(point) - 0.5f) * 2.0f;
        const float bend = 0.6f * Value(point.x / 7, point.y / 7, 733);
        // A zigzag that is 1 at every 2.6 units and 0 midway. The added 100 furrows keep the sum
        // above 0 across any field of less than 260 units to a side, since abs would mirror the
        // pattern where it turned negative.
        const float wave = std::abs(std::fmod(std::abs(at.y + 100 * Apart + bend), Apart) / Apart * 2 - 1);
        // Here and there grass has taken it back.
        const float left = Smooth(0.75f, 0.5f, Value(point.x / 8, point.y / 8, 739));
        return strength * (shallow + (deep - shallow) * Smooth(0.3f, 0.7f, wave)) * (0.35f + 0.65f * left) *
               Smooth(0, 1.5f, std::min(inside.x, inside.y));
    };
    // Both layers use the same zigzag, so they line up: dirt still shows at 0.3 between the
    // furrows, ruts not at all.
    Stamp(GroundLayer::Dirt, center - reach, center + reach, [&](const Vector2& at) { return turned(at, 1, 0.3f); });
    Stamp(GroundLayer::Rut, center - reach, center + reach, [&](const Vector2& at) { return turned(at, 0.8f, 0); });
}

// Clamps the row because Compose asks for rows past the last one; the copy it gets makes the
// ground level off there.
std::vector<float> MapGroundPainter::HeightsOf(int row) const {
    row = std::clamp(row, 0, height_ - 1);
    std::vector<float> heights;
    heights.reserve(static_cast<std::size_t>(width_));
    for (int column = 0; column < width_; ++column) {
        const auto weight = [&](GroundLayer layer) { return Weight(layer, column, row); };
        heights.push_back(0.6f * weight(GroundLayer::Rim) - 0.45f * weight(GroundLayer::Scorch) -
                          0.2f * weight(GroundLayer::Dirt) - 0.3f * weight(GroundLayer::Rut));
    }
    return heights;
}

// Runs in steps and reads the painter and `colors` through references after each pause, so both
// must outlive the result.
GradualOf<PaintedGround> MapGroundPainter::Compose(const GroundColors& colors, std::uint32_t seed) const {
    const Broad broad(area_, colors, seed);
    const auto toSlope = [](float slope) { return ToByte(0.5f + slope / 2); };
    PaintedGround ground;
    const std::size_t count = static_cast<std::size_t>(width_) * height_;
    ground.Cover.reserve(count * 4);
    ground.Relief.reserve(count * 4);
    // Only three rows of heights are held at a time. The first row has none below it and stands in
    // for that itself.
    std::vector<float> below = HeightsOf(0);
    std::vector<float> here = below;
    std::vector<float> above = HeightsOf(1);
    for (int row = 0; row < height_; ++row) {
        for (int column = 0; column < width_; ++column) {
            const Vector2 at = PointAt(column, row);
            const auto weight = [&](GroundLayer layer) { return Weight(layer, column, row); };
            const float fine = 0.5f * Value(at.x / 2.3f, at.y / 2.3f, seed + 17) +
                               0.5f * Value(at.x / 5.3f, at.y / 5.3f, seed + 19) - 0.5f;
            const float tone = broad.Tone.At(at.x, at.y) + fine * 1.5f * colors.PatchStrength;
            const float rim = weight(GroundLayer::Rim);
            const float bare = broad.Bare.At(at.x, at.y) * (0.4f + 0.6f * fine);
            const float stony = broad.Stony.At(at.x, at.y) * (0.35f + 0.6f * fine);
            // Four bytes a texel: dirt, rock, scorch and tone. Rims show as dirt and ruts darken a
            // little as scorch; a tone of 0 is stored as 128.
            ground.Cover.insert(ground.Cover.end(),
                                {ToByte(std::max({weight(GroundLayer::Dirt), rim * (0.25f + 0.7f * fine), bare})),
                                 ToByte(std::max(weight(GroundLayer::Rock), stony)),
                                 ToByte(std::max(weight(GroundLayer::Scorch), 0.28f * weight(GroundLayer::Rut))),
                                 ToByte(0.5f + tone / 2)});
            // The neighbours lie two texels apart, hence density_ / 2 below: at 2 texels a unit, a
            // difference of 0.1 spans one unit and is a slope of 0.1.
            const float across = here[std::min(column + 1, width_ - 1)] - here[std::max(column - 1, 0)];
            const float up = above[column] - below[column];
            ground.Relief.insert(ground.Relief.end(),
                                 {toSlope(broad.SlopesX.At(at.x, at.y) + across * density_ / 2),
                                  toSlope(broad.SlopesZ.At(at.x, at.y) + up * density_ / 2), 0, 255});
        }
        // Moves the three rows up by one; the order matters, as each takes over what the next is
        // about to lose.
        below = std::move(here);
        here = std::move(above);
        above = HeightsOf(row + 2);
        if (row % RowsAtOnce == 0) {
            co_yield 0;
        }
    }
    co_return ground;
}

}  // namespace Ordovan::Presentation
