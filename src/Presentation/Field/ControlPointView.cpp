#include "Presentation/Field/ControlPointView.h"

#include <array>
#include <numbers>

#include "Base/Enums.h"
#include "Content/ModelLibrary.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Scene.h"
#include "Match/Map/MapControlConfig.h"
#include "Presentation/Units/TeamColors.h"
#include "Presentation/World/Fog/FogView.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::ControlPointSnapshot;

namespace {

constexpr EnumTable<Match::ControlPointKind, const char*> Models{{"RadioTower", "FuelDepot", "FieldHospital"}};
/// Two for each point, of which a map has a few.
constexpr int MaxLines = 32;
constexpr Color Contested{1, 0.85f, 0.3f};

Color RingColor(int team, int viewerTeam) {
    if (team < 1) {
        return {0.86f, 0.86f, 0.8f};
    }
    return team == viewerTeam ? Color{0.3f, 0.78f, 1} : Color{1, 0.3f, 0.25f};
}

/// As all models, but seen in unknown land too.
Material& KnownToAll() {
    static Material& material = *[] {
        auto* made = new Material("Control point", Content::ModelMaterial());
        made->Queue = RenderQueue::Transparent + 1;
        return made;
    }();
    return material;
}

/// Part of a circle on the ground; 1 is all of it.
std::vector<Vector3> Arc(const Match::WorldPosition& center, double radius, double share) {
    constexpr int Corners = 40;
    std::vector<Vector3> points;
    for (int corner = 0; corner <= Corners; ++corner) {
        const double angle = share * corner / Corners * 2 * std::numbers::pi;
        points.emplace_back(center.X + std::sin(angle) * radius, GroundLevels::Markers,
                            center.Z + std::cos(angle) * radius);
    }
    return points;
}

}  // namespace

ControlPointView::ControlPointView(Node& node, const FogView& fog)
    : Component(node), fog_(fog), models_(node), lines_(node, "Capture line", MaxLines) {}

void ControlPointView::Present(const Match::ViewProjection& view) {
    if (view.ControlPoints == points_ && view.ViewerTeam == viewerTeam_) {
        return;
    }
    points_ = view.ControlPoints;
    viewerTeam_ = view.ViewerTeam;
    models_.Begin();
    for (const ControlPointSnapshot& point : *points_) {
        const char* name = Models[point.Kind];
        Node& model = models_.Next(point.Index, *Content::FindModel(name));
        model.SetLocalPosition({point.Center.X, 0, point.Center.Z});
        model.FindBelow<MeshRenderer>()->Surface = KnownToAll();
        Content::PaintTeam(model, PaintOfTeam(point.OwnerTeam, viewerTeam_));
    }
    models_.Finish();
}

void ControlPointView::LateUpdate() {
    constexpr double Radius = Match::MapControlConfig::CaptureRadius;
    const bool blinks = std::sin(8 * GetScene().Time().UnscaledNow) > 0;
    lines_.Begin();
    for (const ControlPointSnapshot& point : *points_) {
        const bool isHidden = fog_.IsSeenFromWithin() && fog_.Hides(point.Center);
        models_.Find(point.Index)->SetActive(!isHidden);
        if (isHidden) {
            continue;
        }
        const Color ring = point.Contested && blinks ? Contested : RingColor(point.OwnerTeam, viewerTeam_);
        lines_.Draw(Arc(point.Center, Radius, 1), 0.45f, ring);
        if (point.Progress > 0.001 && (point.Progress < 0.999 || point.OwnerTeam < 1)) {
            lines_.Draw(Arc(point.Center, 0.9 * Radius, point.Progress), 0.9f,
                        RingColor(point.ProgressTeam, viewerTeam_));
        }
    }
    lines_.Finish();
}

}  // namespace Ordovan::Presentation
