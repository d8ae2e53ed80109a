/*
 * Keeps the scene's loose drawables moving and gives them a shared way to write ribbons. List
 * enters a drawable in RenderWorld and, the first time in a scene, adds the one clock at the root
 * that advances all of them. A drawable leaves when its Advance returns false or when it is
 * disabled, and must call List to come back.
 */
#include "Engine/Render/Components/LooseDrawable.h"

#include "Engine/Render/RenderWorld.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {

namespace {

/// Moves what is loose once a frame, after everything that may carry it.
class EffectClock : public Component {
public:
    static constexpr int Order = 1'000'000;
    using Component::Component;

    void LateUpdate() override {
        auto& loose = GetScene().Shared<RenderWorld>().Loose;
        const auto seconds = static_cast<float>(GetScene().Time().Delta);
        // Backwards, since one that leaves gives its place to the last.
        for (std::size_t i = loose.Items().size(); i-- > 0;) {
            LooseDrawable& item = *loose.Items()[i];
            if (!item.Advance(seconds)) {
                loose.Remove(item);
            }
        }
    }
};

}  // namespace

void LooseDrawable::List() {
    auto& world = GetScene().Shared<RenderWorld>();
    if (!world.HasEffectClock) {
        world.HasEffectClock = true;
        GetScene().Root().Add<EffectClock>();
    }
    world.Loose.Add(*this);
}

void LooseDrawable::Disabled() {
    GetScene().Shared<RenderWorld>().Loose.Remove(*this);
}

void AppendRibbon(RenderFrame& frame, const std::vector<RibbonPoint>& points, bool closed) {
    const std::size_t count = points.size();
    if (count < 2) {
        return;
    }
    // Indices count from the start of the frame's shared vertices, so this has to be read before
    // any are added.
    const auto first = static_cast<std::uint32_t>(frame.LooseVertices.size());
    // A closed ribbon repeats its first point at the end, so that u reaches 1 there instead of
    // running back to 0 over the last stretch. Three points give 4 sections, 8 vertices and 18
    // indices.
    const std::size_t sections = closed ? count + 1 : count;
    for (std::size_t i = 0; i < sections; ++i) {
        const RibbonPoint& point = points[i % count];
        // An open ribbon's ends have one neighbour and use their own point in place of the other.
        const Vector3& before = points[i > 0 ? i - 1 : (closed ? count - 1 : 0)].Position;
        const Vector3& after = points[i + 1 < count ? i + 1 : (closed ? (i + 1) % count : i)].Position;
        Vector3 side = glm::cross(after - before, point.Facing);
        const float length = glm::length(side);
        // Without a direction, or with one along Facing, there is no side to go to: the section
        // shrinks to a point instead of dividing by zero.
        side = length > 1e-6f ? side * (point.Width * 0.5f / length) : Vector3(0);
        const float u = static_cast<float>(i) / static_cast<float>(sections - 1);
        const std::uint32_t color = point.Tint.Packed();
        frame.LooseVertices.push_back({point.Position - side, point.Facing, {u, 0}, color});
        frame.LooseVertices.push_back({point.Position + side, point.Facing, {u, 1}, color});
    }
    for (std::uint32_t i = 0; i + 1 < sections; ++i) {
        const std::uint32_t at = first + i * 2;
        frame.LooseIndices.insert(frame.LooseIndices.end(), {at, at + 1, at + 3, at, at + 3, at + 2});
    }
}

}  // namespace Ordovan::Engine
