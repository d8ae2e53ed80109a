#include "Presentation/Field/StructureView.h"

#include "Content/ModelLibrary.h"
#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Units/TeamColors.h"
#include "Presentation/World/MapView.h"
#include "Presentation/World/Structures.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::BridgeSnapshot;
using Match::GarrisonStructureSnapshot;
using Match::StructureState;

namespace {

/// One lamp below the banner for each place, lit where it is taken.
void ShowPlaces(Node& flag, int places, int taken) {
    Node* known = flag.FindChild("Places");
    Node& row = known ? *known : flag.AddChild("Places");
    while (static_cast<int>(row.Children().size()) < places) {
        row.AddChild("Place").Add<MeshRenderer>(Mesh::Cube(), Material::Default(MaterialRole::Unlit));
    }
    for (int i = 0; i < places; ++i) {
        Node& lamp = *row.Children()[static_cast<std::size_t>(i)];
        lamp.SetLocalPosition({(static_cast<float>(i) - static_cast<float>(places - 1) / 2) * 0.6f, -0.85f, 0});
        lamp.SetLocalScale(Vector3(0.45f));
        lamp.Find<MeshRenderer>()->SetTint(i < taken ? Color{1, 0.85f, 0.3f} : Color{0.2f, 0.2f, 0.2f});
    }
}

bool IsBelow(float share, double hitPoints, double most) {
    return hitPoints > 0 && hitPoints < share * most;
}

}  // namespace

StructureView::StructureView(Node& node, const MapView& map, EffectKit& kit)
    : Component(node), map_(map), kit_(kit), flags_(node) {}

void StructureView::Present(const Match::ViewProjection& view) {
    const bool isOtherTeam = view.ViewerTeam != viewerTeam_;
    viewerTeam_ = view.ViewerTeam;
    if (view.Garrisons != buildings_ || isOtherTeam) {
        buildings_ = view.Garrisons;
        ShowBuildings();
    }
    if (view.Bridges != bridges_) {
        const bool isFirst = std::exchange(bridges_, view.Bridges)->empty();
        ShowBridges(isFirst);
    }
}

void StructureView::ShowBuildings() {
    flags_.Begin();
    for (const GarrisonStructureSnapshot& building : *buildings_) {
        const bool isRuin = building.State == StructureState::Ruin;
        if (const Structure* house = map_.LandmarkObject(building.Index)) {
            house->ShowRuin(isRuin);
        }
        if (!isRuin && !building.Occupants.empty()) {
            RaiseFlag(building);
        }
    }
    flags_.Finish();
}

void StructureView::RaiseFlag(const GarrisonStructureSnapshot& building) {
    Node& flag = flags_.Next(building.Index, *Content::FindModel("Flag"));
    flag.SetLocalPosition({building.Center.X, building.Height + 2.5, building.Center.Z});
    Content::PaintTeam(flag, PaintOfTeam(building.OccupantTeam, viewerTeam_));
    ShowPlaces(flag, building.Slots, static_cast<int>(building.Occupants.size()));
}

void StructureView::ShowBridges(bool isFirst) {
    for (const BridgeSnapshot& bridge : *bridges_) {
        const Structure* shown = map_.BridgeObject(bridge.Index);
        // One that fell before the match was joined lies still.
        if (shown && shown->ShowRuin(bridge.Destroyed) && bridge.Destroyed && !isFirst) {
            kit_.Explode(Blast::Fuel, Vector3(bridge.Center.X, 1, bridge.Center.Z), 1.3f);
        }
    }
}

void StructureView::Update() {
    if (const Camera* camera = Camera::Main(GetScene())) {
        const Vector3 ahead = camera->GetNode().Forward();
        const Quaternion turn = Rotation({0, glm::degrees(std::atan2(ahead.x, ahead.z)), 0});
        for (const GarrisonStructureSnapshot& building : *buildings_) {
            if (Node* flag = flags_.Find(building.Index)) {
                flag->SetLocalRotation(turn);
            }
        }
    }
    if (!rhythm_.Beats(GetScene().Time().Now)) {
        return;
    }
    for (const GarrisonStructureSnapshot& building : *buildings_) {
        if (IsBelow(EffectKit::SmokesBelow, building.HitPoints, building.MaxHitPoints)) {
            const Vector3 roof(building.Center.X, 0.8 * building.Height, building.Center.Z);
            const bool burns = IsBelow(EffectKit::BurnsBelow, building.HitPoints, building.MaxHitPoints);
            kit_.Burn(roof, 0.9f, burns ? 0.8f : 0, rhythm_.Round() + building.Index);
        }
    }
    for (const BridgeSnapshot& bridge : *bridges_) {
        if (IsBelow(EffectKit::SmokesBelow, bridge.HitPoints, bridge.MaxHitPoints)) {
            kit_.Burn(Vector3(bridge.Center.X, 1, bridge.Center.Z), 0.8f, 0, rhythm_.Round());
        }
    }
}

}  // namespace Ordovan::Presentation
