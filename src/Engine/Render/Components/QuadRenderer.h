#pragma once

#include <array>
#include <optional>
#include <vector>

#include "Engine/Render/Components/LooseDrawable.h"

namespace Ordovan::Engine {

/// A picture on four corners, clockwise as it is seen.
struct Quad {
    std::array<Vector3, 4> Corners{};
    Color Tint{};
    /// The part of the material's picture that it shows, from 0 to 1.
    Rectangle Part{0, 0, 1, 1};
    /// What is to be read keeps its shape on a slope: it goes up and down with the ground here, and not corner by
    /// corner.
    std::optional<Vector3> HeldAt{};

    /// Around a middle, along two half axes.
    static Quad Around(const Vector3& middle, const Vector3& x, const Vector3& y, const Color& tint = {},
                       const Rectangle& part = {0, 0, 1, 1}) {
        return {
            .Corners = {middle - x - y, middle - x + y, middle + x + y, middle + x - y}, .Tint = tint, .Part = part};
    }
};

/// Draws hundreds of pictures of one material in a single call: marks on the ground, lights, badges. Without any it
/// costs nothing.
///
///     auto& lights = node.Add<QuadRenderer>(glow);
///     lights.Clear();                                        // each frame, or only when they change
///     lights.Add(Quad::Around(lamp, right, up, tint));
class QuadRenderer : public LooseDrawable {
public:
    QuadRenderer(Node& node, const Handle<Material>& material);

    Handle<Material> Surface;

    void Add(const Quad& quad);
    void Clear() { quads_.clear(); }
    /// To change them in place.
    std::vector<Quad>& Quads() { return quads_; }

    Bounds WorldBounds() const override;
    bool Advance(float) override { return !quads_.empty(); }
    void AppendTriangles(RenderFrame& frame) const override;
    const Material* Paint() const override { return Surface.Get(); }

private:
    std::vector<Quad> quads_;
};

}  // namespace Ordovan::Engine
