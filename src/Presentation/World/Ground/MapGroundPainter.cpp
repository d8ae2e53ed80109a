#include "Presentation/World/Ground/MapGroundPainter.h"

#include <cmath>

#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;
using namespace GroundNoise;

namespace {

constexpr int MinTexels = 64;
/// Texels that all marks of one map may touch.
constexpr std::int64_t WorkBudget = 64'000'000;
/// Where the sun's light goes, over the ground. It never moves.
const Vector2 SunWay(-0.57f, 0.82f);

bool IsFinite(const Vector2& point) {
    return std::isfinite(point.x) && std::isfinite(point.y);
}

Vector3 AsVector(const Color& color) {
    return {color.R, color.G, color.B};
}

std::uint8_t ToByte(float share) {
    return static_cast<std::uint8_t>(std::clamp(share, 0.0f, 1.0f) * 255 + 0.5f);
}

/// What changes slowly over the ground, reckoned on coarse lattices.
struct Broad {
    ScalarField Macro;
    ScalarField Light;
    ScalarField Dark;
    /// How much brighter the sun makes swells and hollows that are too gentle for the mesh.
    ScalarField Slopes;

    Broad(const Rectangle& area, const GroundColors& colors, std::uint32_t seed) {
        const auto over = [&](float step) {
            return ScalarField({area.X, area.Y}, step, static_cast<int>(area.Width / step) + 2,
                               static_cast<int>(area.Height / step) + 2);
        };
        Macro = Light = Dark = over(6);
        Macro.Fill([&](float x, float z) {
            return (0.65f * Value(x / 96, z / 96, seed) + 0.35f * Value(x / 31, z / 31, seed + 7) - 0.5f) * 2 *
                   colors.MacroStrength;
        });
        const auto patch = [&](float x, float z) {
            return 0.55f * Value(x / 70, z / 70, seed + 29) + 0.3f * Value(x / 28, z / 28, seed + 31) +
                   0.15f * Value(x / 11, z / 11, seed + 37);
        };
        Light.Fill([&](float x, float z) { return Smooth(0.5f, 0.66f, patch(x, z)) * colors.PatchStrength; });
        Dark.Fill([&](float x, float z) { return Smooth(0.5f, 0.34f, patch(x, z)) * colors.PatchStrength; });
        Slopes = over(2);
        const auto swell = [&](float x, float z) {
            return Value(x / 17, z / 17, seed + 41) * 2.2f + Value(x / 5.5f, z / 5.5f, seed + 43) * 0.6f;
        };
        Slopes.Fill([&](float x, float z) {
            return (swell(x + SunWay.x, z + SunWay.y) - swell(x - SunWay.x, z - SunWay.y)) * colors.Roughness;
        });
    }
};

}  // namespace

MapGroundPainter::MapGroundPainter(const Rectangle& area, int texels)
    : area_(area),
      density_(static_cast<float>(std::max(texels, MinTexels)) / std::max(area.Width, area.Height)),
      width_(std::max(MinTexels, static_cast<int>(std::lround(area.Width * density_)))),
      height_(std::max(MinTexels, static_cast<int>(std::lround(area.Height * density_)))) {
    for (auto& layer : layers_) {
        layer.resize(static_cast<std::size_t>(width_) * height_);
    }
}

float MapGroundPainter::Weight(GroundLayer layer, int column, int row) const {
    return static_cast<float>(
               layers_[static_cast<std::size_t>(layer)][static_cast<std::size_t>(row) * width_ + column]) /
           255;
}

float MapGroundPainter::EdgeNoise(const Vector2& point) {
    return Value(point.x * 0.28f, point.y * 0.28f, 991);
}

void MapGroundPainter::Raise(GroundLayer layer, int column, int row, float weight) {
    std::uint8_t& here = layers_[static_cast<std::size_t>(layer)][static_cast<std::size_t>(row) * width_ + column];
    here = std::max(here, ToByte(weight));
}

bool MapGroundPainter::Grant(const Vector2& low, const Vector2& high, Texels& texels) {
    if (!IsFinite(low) || !IsFinite(high)) {
        return false;
    }
    const Vector2 size(width_, height_);
    const Vector2 corner(area_.X, area_.Y);
    const Vector2 from = glm::clamp(glm::floor((low - corner) * density_), Vector2(0), size);
    const Vector2 to = glm::clamp(glm::ceil((high - corner) * density_), Vector2(-1), size - 1.0f);
    texels = {static_cast<int>(from.x), static_cast<int>(from.y), static_cast<int>(to.x), static_cast<int>(to.y)};
    if (texels.Right < texels.Left || texels.Far < texels.Near) {
        return false;
    }
    const std::int64_t area =
        static_cast<std::int64_t>(texels.Right - texels.Left + 1) * (texels.Far - texels.Near + 1);
    if (work_ + area > WorkBudget) {
        return false;
    }
    work_ += area;
    return true;
}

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
    if (!(outer > 0) || !(strength > 0)) {
        return;
    }
    inner = std::clamp(inner, 0.0f, outer);
    const float band = (inner > 0 ? 0.5f : 1.0f) * (outer - inner) * std::clamp(feather, 0.05f, 1.0f);
    Stamp(layer, center - outer, center + outer, [&](const Vector2& point) {
        const float away = glm::distance(point, center);
        const float rough = band * (EdgeNoise(point) - 0.5f) * 0.8f;
        const float fade = Smooth(outer + rough, outer - band + rough, away);
        const float rise = inner > 0 ? Smooth(inner - rough, inner + band - rough, away) : 1;
        return strength * std::min(fade, rise);
    });
}

void MapGroundPainter::Rect(GroundLayer layer, const Vector2& low, const Vector2& high, float strength, float feather) {
    if (!(strength > 0) || !(low.x < high.x) || !(low.y < high.y)) {
        return;
    }
    feather = std::max(feather, 0.01f);
    Stamp(layer, low - feather, high + feather, [&](const Vector2& point) {
        const Vector2 out = glm::max(glm::max(low - point, point - high), Vector2(0));
        const float rough = feather * (EdgeNoise(point) - 0.5f) * 0.6f;
        return strength * Smooth(feather, 0, glm::length(out) + rough);
    });
}

void MapGroundPainter::Road(const std::vector<Vector2>& points, float width, float strength) {
    if (!(width > 0)) {
        return;
    }
    const float half = width / 2;
    const float reach = half + 1;
    const float rut = std::max(0.07f * width, 0.35f);
    for (std::size_t i = 1; i < points.size(); ++i) {
        const Vector2 from = points[i - 1];
        const Vector2 way = points[i] - from;
        const float length2 = glm::dot(way, way);
        if (!(length2 > 1e-6f)) {
            continue;
        }
        const Vector2 side = Vector2(-way.y, way.x) / std::sqrt(length2);
        const auto offAt = [&](const Vector2& point) {
            return point - (from + way * std::clamp(glm::dot(point - from, way) / length2, 0.0f, 1.0f));
        };
        const Vector2 low = glm::min(from, points[i]) - reach;
        const Vector2 high = glm::max(from, points[i]) + reach;
        Stamp(GroundLayer::Dirt, low, high, [&](const Vector2& point) {
            const float rough = (EdgeNoise(point) - 0.5f) * 1.8f;
            return strength * Smooth(half + rough, half * 0.55f + rough, glm::length(offAt(point)));
        });
        Stamp(GroundLayer::Rut, low, high, [&](const Vector2& point) {
            const Vector2 off = offAt(point);
            const float fromRut = std::abs(std::abs(glm::dot(off, side)) - width * 0.22f);
            return glm::length(off) > half ? 0.0f : 0.8f * strength * Smooth(rut, rut * 0.3f, fromRut);
        });
    }
}

std::vector<std::uint8_t> MapGroundPainter::Compose(const GroundColors& colors, std::uint32_t seed) const {
    const Broad broad(area_, colors, seed);
    const Vector3 base = AsVector(colors.Base);
    const Vector3 dirt = AsVector(colors.Dirt);
    const Vector3 rock = AsVector(colors.Rock);
    const Vector3 scorch = AsVector(colors.Scorch);
    const Vector3 rim = glm::mix(base * 1.18f, dirt * 1.12f, 0.4f);
    const Vector3 lightPatch = AsVector(colors.PatchLight) - 1.0f;
    const Vector3 darkPatch = AsVector(colors.PatchDark);

    std::vector<std::uint8_t> pixels(static_cast<std::size_t>(width_) * height_ * 3);
    std::uint8_t* out = pixels.data();
    for (int row = 0; row < height_; ++row) {
        for (int column = 0; column < width_; ++column) {
            const Vector2 at = PointAt(column, row);
            const float macro = broad.Macro.At(at.x, at.y);
            const float grain = Value(at.x / 7, at.y / 7, seed + 13);
            const Vector3 light = 1.0f + lightPatch * broad.Light.At(at.x, at.y);
            const Vector3 patch = glm::mix(light, darkPatch, broad.Dark.At(at.x, at.y));
            Vector3 color = base * (1.0f + macro * Vector3(1.1f, 1, 0.8f)) * patch;
            const auto lay = [&](GroundLayer layer, const Vector3& over, float low, float spread) {
                const float weight = Weight(layer, column, row);
                if (weight > 0) {
                    color = glm::mix(color, over, std::min((low + spread * grain) * weight, 1.0f));
                }
            };
            lay(GroundLayer::Dirt, dirt * (1 + 0.6f * macro), 0.85f, 0.3f);
            lay(GroundLayer::Rock, rock * (1 + 0.5f * macro), 0.8f, 0.4f);
            lay(GroundLayer::Rim, rim, 0.8f, 0.4f);
            lay(GroundLayer::Scorch, scorch, 0.75f, 0.5f);
            const float fine = Value(at.x / 1.7f, at.y / 1.7f, seed + 17) + Hash(column, row, seed) * 0.6f - 0.8f;
            color *= (1 - 0.22f * Weight(GroundLayer::Rut, column, row)) *
                     (1 + broad.Slopes.At(at.x, at.y) + fine * colors.Grain);
            for (int channel = 0; channel < 3; ++channel) {
                *out++ = ToByte(color[channel]);
            }
        }
    }
    return pixels;
}

}  // namespace Ordovan::Presentation
