#include "Presentation/Markers/GroundLines.h"

#include "Engine/Geometry.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

Material& Paint() {
    static auto& paint = *[] {
        auto* made = new Material("Ground line", MaterialRole::Unlit);
        made->SetBlend(BlendMode::Alpha);
        made->Queue = RenderQueue::Transparent + 12;
        return made;
    }();
    return paint;
}

}  // namespace

GroundLines::GroundLines(Node& node, std::string name, int limit)
    : node_(node), name_(std::move(name)), limit_(limit) {}

LineRenderer* GroundLines::Next(float width, const Color& color) {
    if (used_ == limit_) {
        return nullptr;
    }
    if (static_cast<std::size_t>(used_) == lines_.size()) {
        Node& flat = node_.AddChild(name_);
        flat.SetLocalRotation(Rotation({-90, 0, 0}));
        lines_.push_back(&flat.Add<LineRenderer>(LineSettings{.Facing = RibbonFacing::Node, .Surface = Paint()}));
    }
    LineRenderer& line = *lines_[static_cast<std::size_t>(used_++)];
    line.StartWidth = line.EndWidth = width;
    line.Tint = color;
    line.SetEnabled(true);
    return &line;
}

void GroundLines::Draw(std::vector<Vector3> points, float width, const Color& color) {
    if (LineRenderer* line = Next(width, color)) {
        line->Points = std::move(points);
        line->Closed = false;
        line->RoundEnds = true;
    }
}

void GroundLines::Circle(const Vector3& center, float radius, float width, const Color& color) {
    if (LineRenderer* line = Next(width, color)) {
        const int corners = std::clamp(static_cast<int>(5 * radius), 24, 120);
        line->Points.clear();
        for (int corner = 0; corner < corners; ++corner) {
            const float angle = static_cast<float>(corner) / static_cast<float>(corners) * FullTurn;
            line->Points.push_back(center + Vector3(std::cos(angle), 0, std::sin(angle)) * radius);
        }
        line->Closed = true;
    }
}

void GroundLines::Finish() {
    for (std::size_t i = static_cast<std::size_t>(used_); i < lines_.size(); ++i) {
        lines_[i]->SetEnabled(false);
    }
}

}  // namespace Ordovan::Presentation
