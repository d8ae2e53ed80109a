#include "Presentation/Markers/SelectionRingRenderer.h"

#include <algorithm>
#include <numbers>

#include "Definitions/BuildingDefinitions.h"
#include "Definitions/GameDefinition.h"
#include "Match/Entities/SupplyConfig.h"
#include "Presentation/Markers/RingMesh.h"
#include "Presentation/Units/EntityView.h"
#include "Presentation/Units/EntityVisual.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::EntityKey;
using Match::ViewEntity;

namespace {

constexpr Color Own{80 / 255.0f, 1, 120 / 255.0f, 0.9f};
constexpr Color Allied{80 / 255.0f, 200 / 255.0f, 1, 0.9f};
constexpr Color Foreign{1, 100 / 255.0f, 100 / 255.0f, 0.9f};
constexpr Color Supplies{1, 0.72f, 0.2f, 0.55f};

constexpr float SmallRadius = 2.2f;
constexpr int MaxAuras = 8;

Color ColorFor(const ViewEntity& entity, const PlayerSelection& player) {
    if (entity.Owner == player.Owner) {
        return Own;
    }
    return player.Team > 0 && entity.Team == player.Team ? Allied : Foreign;
}

/// Half the sides of a building's ground, with a little air around it.
Vector2 GroundOf(const ViewEntity& entity) {
    const BuildingDefinition* building = BuildingDefinitions::TryGet(entity.DefinitionId);
    const Vector2 cells = building ? Vector2(building->FootprintX, building->FootprintZ) : Vector2(1);
    return cells * static_cast<float>(GameDefinition::Default.GridSize) / 2.0f + 0.6f;
}

}  // namespace

SelectionRingRenderer::SelectionRingRenderer(Node& node)
    : Component(node),
      paint_("Selection ring", MaterialRole::Unlit),
      rings_{Mesh("Selection ring", RingMesh(32, 0.88f))},
      smallRings_{Mesh("Selection ring", RingMesh(24, 0.76f))},
      frames_{Mesh("Selection frame", RingMesh(4, 0.95f))},
      auras_{Mesh("Supply aura", RingMesh(96, 0.975f))} {
    paint_.SetBlend(BlendMode::Alpha);
    // Below the ghost of a building that is placed.
    paint_.Queue = RenderQueue::Transparent + 7;
}

void SelectionRingRenderer::Bind(SelectionSource selection, const EntityView& entities) {
    selection_ = std::move(selection);
    entities_ = &entities;
}

void SelectionRingRenderer::LateUpdate() {
    rings_.Used = smallRings_.Used = frames_.Used = auras_.Used = 0;
    if (const auto selection = selection_ ? selection_() : std::nullopt) {
        Show(*selection);
    }
    for (Pool* pool : {&rings_, &smallRings_, &frames_, &auras_}) {
        for (std::size_t i = static_cast<std::size_t>(pool->Used); i < pool->Rings.size(); ++i) {
            pool->Rings[i]->SetEnabled(false);
        }
    }
}

void SelectionRingRenderer::Show(const PlayerSelection& selection) {
    const auto show = [&](const EntityKey& key) {
        const auto entity = entities_->LastSeen(key);
        if (!entity || !entity->IsAlive) {
            return;
        }
        const EntityVisual& visual = *entities_->Find(key);
        const Color color = ColorFor(*entity, selection);
        if (key == selection.Building) {
            Place(frames_, visual.Place(), GroundOf(*entity) * std::numbers::sqrt2_v<float>, color);
        } else if (entity->IsGarrisoned) {
            ShowHouse(key, color);
        } else {
            ShowUnit(*entity, visual, color);
        }
    };
    if (selection.Building) {
        show(*selection.Building);
    }
    std::ranges::for_each(selection.Units, show);
}

void SelectionRingRenderer::ShowUnit(const ViewEntity& unit, const EntityVisual& visual, const Color& color) {
    const float radius = std::max({static_cast<float>(unit.SelectionRadius), visual.Radius(), 1.0f});
    Place(radius < SmallRadius ? smallRings_ : rings_, visual.Place(), Vector2(radius), color);
    if (UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsSupplyTruck) && auras_.Used < MaxAuras) {
        const double reach = SupplyRadius ? SupplyRadius(unit.Key) : 0;
        Place(auras_, visual.Place(), Vector2(reach > 0 ? reach : Match::SupplyConfig::MobileRadius), Supplies);
    }
}

void SelectionRingRenderer::ShowHouse(const EntityKey& soldier, const Color& color) {
    const auto house = HouseOf ? HouseOf(soldier) : std::nullopt;
    if (!house) {
        return;
    }
    const Vector3 at = house->Center();
    const bool isShown =
        std::any_of(frames_.Rings.begin(), frames_.Rings.begin() + frames_.Used, [&](const auto* frame) {
            const Vector3 place = frame->GetNode().LocalPosition();
            return place.x == at.x && place.z == at.z;
        });
    if (!isShown) {
        const Vector2 half = Vector2(house->Size().x, house->Size().z) / 2.0f + 0.6f;
        Place(frames_, at, half * std::numbers::sqrt2_v<float>, color);
    }
}

void SelectionRingRenderer::Place(Pool& pool, const Vector3& at, const Vector2& reach, const Color& color) {
    const auto index = static_cast<std::size_t>(pool.Used++);
    if (index == pool.Rings.size()) {
        auto& ring = GetNode().AddChild(pool.Shape.Name()).Add<MeshRenderer>(pool.Shape, paint_);
        ring.Shadows = ShadowCasting::Off;
        pool.Rings.push_back(&ring);
    }
    MeshRenderer& ring = *pool.Rings[index];
    ring.SetTint(color);
    ring.SetEnabled(true);
    ring.GetNode().SetLocalPosition(at + Vector3(0, GroundLevels::Markers, 0));
    ring.GetNode().SetLocalScale({reach.x, 1, reach.y});
}

}  // namespace Ordovan::Presentation
