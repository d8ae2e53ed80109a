#include "Presentation/Field/SupplyTruckView.h"

#include "Content/ModelLibrary.h"
#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Units/EntityView.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Match::SupplyDeployState;

namespace {

constexpr Color Amber{1, 0.7f, 0.15f};

}  // namespace

void SupplyTruckView::Update() {
    stands_.Begin();
    for (const Match::SupplyTruckSnapshot& truck : *trucks_) {
        const Node* body = entities_.VisualRoot(truck.Truck);
        if (truck.State != SupplyDeployState::Mobile && body) {
            Node& stand = stands_.Next(truck.Truck.Id, *Content::FindModel("SupplyStand"));
            stand.SetLocalPose(body->Position(), body->Rotation());
            Flash(stand, truck.State);
        }
    }
    stands_.Finish();
}

void SupplyTruckView::Flash(Node& stand, SupplyDeployState state) {
    const double now = GetScene().Time().Now;
    const bool isDeployed = state == SupplyDeployState::Deployed;
    const float light = isDeployed ? 0.55f + 0.45f * static_cast<float>(std::sin(4 * now))
                                   : (std::fmod(6 * now, 1) < 0.5 ? 1.0f : 0.15f);
    stand.FindBelow<MeshRenderer>()->SetGlow({2 * light * Amber.R, 2 * light * Amber.G, 2 * light * Amber.B});
}

}  // namespace Ordovan::Presentation
