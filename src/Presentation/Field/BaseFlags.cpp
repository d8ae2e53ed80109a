#include "Presentation/Field/BaseFlags.h"

#include "Content/ModelLibrary.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/Units/TeamPaint.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Core::BaseSite;
using Core::ViewProjection;

namespace {

constexpr int Corners = 4;
/// From the middle of a base, where its old walls are.
constexpr float CornerDistance = 47;
constexpr float BaseRadius = 75;
/// To the middle of a building that leaves no room for a flag.
constexpr float BuildingRadius = 18;

bool IsBuildingNear(const ViewProjection& view, const Vector2& place, float radius, std::optional<int> team = {}) {
    return std::ranges::any_of(*view.Entities, [&](const auto& entity) {
        return entity->Key.Kind == Core::EntityKind::Building && entity->IsAlive && (!team || entity->Team == *team) &&
               glm::distance(Vector2(entity->Position.X, entity->Position.Z), place) < radius;
    });
}

}  // namespace

BaseFlags::BaseFlags(Node& node, std::shared_ptr<const Core::MapBlueprint> map)
    : Component(node), map_(std::move(map)), flags_(node) {}

void BaseFlags::Present(const ViewProjection& view) {
    const Content::Model& model = *Content::FindModel("BaseFlag");
    flags_.Begin();
    int number = 0;
    for (const BaseSite& base : map_->BaseSites()) {
        const Vector2 middle(base.Position.X, base.Position.Z);
        const bool stands = IsBuildingNear(view, middle, BaseRadius, base.TeamId);
        for (int corner = 0; corner < Corners; ++corner, ++number) {
            const Vector2 at = middle + CornerDistance * Vector2(corner % 2 ? 1 : -1, corner / 2 ? 1 : -1);
            if (!stands || IsBuildingNear(view, at, BuildingRadius)) {
                continue;
            }
            const bool isNew = !flags_.Find(number);
            Node& flag = flags_.Next(number, model);
            flag.SetLocalPosition({at.x, 0, at.y});
            if (isNew) {
                Content::PaintTeam(flag, PaintOfTeam(base.TeamId, view.ViewerTeam));
            }
        }
    }
    flags_.Finish();
}

void BaseFlags::Update() {
    if (flags_.Count() == 0 || CurrentTier(GetScene()) == RenderQuality::Low) {
        return;
    }
    const double now = GetScene().Time().Now;
    const int count = Corners * static_cast<int>(map_->BaseSites().size());
    for (int number = 0; number < count; ++number) {
        if (const Node* flag = flags_.Find(number)) {
            const double swing = std::sin(1.3 * now + 1.7 * number);
            flag->FindChild("Banner")->SetLocalRotation(Rotation({0, 20 * static_cast<float>(swing) - 25, 0}));
        }
    }
}

}  // namespace Ordovan::Presentation
