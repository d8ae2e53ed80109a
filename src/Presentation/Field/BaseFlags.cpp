#include "Presentation/Field/BaseFlags.h"

#include <numbers>

#include "Content/ModelLibrary.h"
#include "Engine/Geometry.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/Units/TeamColors.h"
#include "Presentation/World/Fieldworks.h"
#include "Presentation/World/Fog/FogView.h"
#include "Presentation/World/MapView.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::BaseSite;

namespace {

constexpr int Corners = 4;
constexpr float FromCorner = 9 / std::numbers::sqrt2_v<float>;
constexpr float FromRoad = 6.5f;

}  // namespace

BaseFlags::BaseFlags(Node& node, std::shared_ptr<const Match::MapBlueprint> map, const MapView& land,
                     const FogView& fog)
    : Component(node), map_(std::move(map)), land_(land), fog_(fog), flags_(node) {}

void BaseFlags::Present(const Match::ViewProjection& view) {
    int number = 0;
    for (const BaseSite& base : map_->BaseSites()) {
        const float away = WallDistanceOf(base) - FromCorner;
        for (int corner = 0; corner < Corners; ++corner, ++number) {
            const Vector2 at =
                Vector2(base.Position.X, base.Position.Z) + away * Vector2(corner % 2 ? 1 : -1, corner / 2 ? 1 : -1);
            if (Node* flag = flags_.Find(number)) {
                // Whoever builds there takes it down for good.
                flag->SetActive(flag->IsSelfActive() && !land_.IsBuiltOn(at.x, at.y));
                continue;
            }
            if (fog_.Hides({at.x, 0, at.y}) || !HasRoom(at)) {
                continue;
            }
            Node& flag = flags_.Next(number, *Content::FindModel("BaseFlag"));
            flag.SetLocalPosition({at.x, 0, at.y});
            Content::PaintTeam(flag, PaintOfTeam(base.TeamId, view.ViewerTeam));
        }
    }
}

bool BaseFlags::HasRoom(const Vector2& at) const {
    const auto isOnRoad = [&](const std::vector<Vector2>& road) {
        for (std::size_t i = 1; i < road.size(); ++i) {
            if (DistanceToLine(at, road[i - 1], road[i]) < FromRoad) {
                return true;
            }
        }
        return false;
    };
    return land_.HeightAt(at.x, at.y) == 0 && std::ranges::none_of(land_.Roads(), isOnRoad);
}

void BaseFlags::Update() {
    if (CurrentTier(GetScene()) == RenderQuality::Low) {
        return;
    }
    const double now = GetScene().Time().Now;
    const int count = Corners * static_cast<int>(map_->BaseSites().size());
    for (int number = 0; number < count; ++number) {
        if (Node* flag = flags_.Find(number)) {
            const double swing = std::sin(1.3 * now + 1.7 * number);
            flag->FindChild("Banner")->SetLocalRotation(Rotation({0, 20 * static_cast<float>(swing), 0}));
        }
    }
}

}  // namespace Ordovan::Presentation
