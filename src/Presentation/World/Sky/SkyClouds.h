#pragma once

#include <vector>

#include "Engine/Render/Components/LooseDrawable.h"
#include "Engine/Render/Resources/Material.h"
#include "Presentation/Effects/Kit/BillowPainter.h"

namespace Ordovan::Presentation {

/// Clouds that drift round the map, outside its edges. Only the highest quality has them.
///
///     root.AddChild("[SkyClouds]").Add<SkyClouds>(Vector2(map.MapWidth(), map.MapHeight()), seed);
class SkyClouds : public Engine::LooseDrawable {
public:
    SkyClouds(Engine::Node& node, const Engine::Vector2& map, std::uint32_t seed);

    /// The length of the ring that lies so far outside a map.
    static float Perimeter(const Engine::Vector2& map, float outside);
    /// Where whoever follows this ring is after so much of it.
    static Engine::Vector2 RectPoint(float along, const Engine::Vector2& map, float outside);

    void Enabled() override { List(); }
    bool Advance(float seconds) override;
    Engine::Bounds WorldBounds() const override;
    void AppendTriangles(Engine::RenderFrame& frame) const override;
    const Engine::Material* Paint() const override { return isShown_ ? &surface_ : nullptr; }

private:
    struct Cloud {
        float Outside;
        float Along;
        float Height;
        /// Around its middle.
        std::vector<BillowPainter::Billow> Billows;
    };

    Engine::Vector2 map_;
    Engine::Material surface_;
    std::vector<Cloud> clouds_;
    bool isShown_ = false;
};

}  // namespace Ordovan::Presentation
