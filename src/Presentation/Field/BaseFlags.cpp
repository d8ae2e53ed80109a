#include "Presentation/Field/BaseFlags.h"

#include "Content/ModelLibrary.h"
#include "Definitions/BuildingDefinitions.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/Units/PlayerColors.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::BaseSite;
using Match::ViewProjection;

namespace {

constexpr int Corners = 4;
/// From the middle of a base, where its old walls are.
constexpr float CornerDistance = 47;
constexpr float BaseRadius = 75;
/// From a foundation to the nearest flag.
constexpr float FlagDistance = 2.5f;
/// Nearer to the eye, a flag would fill the view.
constexpr float NearestToEye = 5;
constexpr float TallestFlag = 20;

template <typename Test>
bool HasBuilding(const ViewProjection& view, const Test& test) {
    return std::ranges::any_of(*view.Entities, [&](const auto& entity) {
        return entity->Key.Kind == Match::EntityKind::Building && entity->IsAlive && test(*entity);
    });
}

bool IsBuiltOver(const ViewProjection& view, const Vector2& place, float cellSize) {
    return HasBuilding(view, [&](const Match::ViewEntity& entity) {
        const BuildingDefinition* building = BuildingDefinitions::TryGet(entity.DefinitionId);
        const Vector2 cells = building ? Vector2(building->FootprintX, building->FootprintZ) : Vector2(1);
        const Vector2 off = glm::abs(place - Vector2(entity.Position.X, entity.Position.Z)) - cells * cellSize / 2.0f;
        return std::max(off.x, off.y) < FlagDistance;
    });
}

}  // namespace

BaseFlags::BaseFlags(Node& node, std::shared_ptr<const Match::MapBlueprint> map)
    : Component(node), map_(std::move(map)), flags_(node) {}

void BaseFlags::Present(const ViewProjection& view) {
    const Content::Model& model = *Content::FindModel("BaseFlag");
    flags_.Begin();
    int number = 0;
    for (const BaseSite& base : map_->BaseSites()) {
        const Vector2 middle(base.Position.X, base.Position.Z);
        const bool stands = HasBuilding(view, [&](const Match::ViewEntity& entity) {
            return entity.Team == base.TeamId &&
                   glm::distance(Vector2(entity.Position.X, entity.Position.Z), middle) < BaseRadius;
        });
        for (int corner = 0; corner < Corners; ++corner, ++number) {
            const Vector2 at = middle + CornerDistance * Vector2(corner % 2 ? 1 : -1, corner / 2 ? 1 : -1);
            if (!stands || IsBuiltOver(view, at, static_cast<float>(map_->GridSize()))) {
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
    const Camera* eye = Camera::Main(GetScene());
    if (flags_.Count() == 0 || !eye) {
        return;
    }
    const bool wave = CurrentTier(GetScene()) != RenderQuality::Low;
    const double now = GetScene().Time().Now;
    const int count = Corners * static_cast<int>(map_->BaseSites().size());
    for (int number = 0; number < count; ++number) {
        if (Node* flag = flags_.Find(number)) {
            const Vector3 away = eye->GetNode().Position() - flag->Position();
            flag->SetActive(away.y > TallestFlag || glm::length(Vector2(away.x, away.z)) > NearestToEye);
            if (wave) {
                const double swing = std::sin(1.3 * now + 1.7 * number);
                flag->FindChild("Banner")->SetLocalRotation(Rotation({0, 20 * static_cast<float>(swing) - 25, 0}));
            }
        }
    }
}

}  // namespace Ordovan::Presentation
