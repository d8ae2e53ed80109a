#pragma once

#include <cstdint>
#include <vector>

#include "Base/Gradual.h"
#include "Base/RandomStream.h"
#include "Presentation/World/Ground/SoilTile.h"

namespace Ordovan::Presentation::SoilTile {

/// Height in texels and brightness of each place of a tile. What reaches over an edge comes in at the other one.
///
///     Canvas canvas;
///     co_await canvas.Fill([](float u, float v) { return Canvas::Spot{HeightAt(u, v), ShadeAt(u, v)}; });
///     canvas.Strew(240, 1, 5, chance);
///     co_return co_await canvas.Finish(0.3f);
class Canvas {
public:
    static constexpr int Count = Texels * Texels;

    struct Spot {
        float Height = 0;
        float Shade = 0;
    };

    static int Wrap(int texel) { return texel & (Texels - 1); }

    template <typename Function>
    Gradual Fill(Function spotAt) {
        constexpr int AtOnce = 32 * Texels;
        for (int i = 0; i < Count; ++i) {
            spots_[i] = spotAt(static_cast<float>(i % Texels) / Texels, static_cast<float>(i / Texels) / Texels);
            if (i % AtOnce == 0) {
                co_yield 0;
            }
        }
    }

    /// Round stones that lie on what is there.
    void Strew(int count, float smallest, float largest, RandomStream& chance);
    /// Each blade rises from where it grows, and shows its own green.
    void Grow(int blades, RandomStream& chance);

    /// Once everything lies on it. `relief` says how strongly slopes show.
    GradualOf<std::vector<std::uint8_t>> Finish(float relief);
    std::vector<std::uint8_t> Pack(float relief) const;

private:
    /// Whatever is higher is seen.
    void Put(int column, int row, const Spot& spot);
    /// Takes out what is wider than a stone: it would be seen to repeat.
    void Even();

    std::vector<Spot> spots_ = std::vector<Spot>(Count);
};

}  // namespace Ordovan::Presentation::SoilTile
