#include "Presentation/Units/ConstructionSite.h"

#include <cmath>
#include <utility>

#include "Presentation/Units/Angles.h"

namespace Ordovan::Presentation {

using namespace Engine;

bool ConstructionSite::Show(const Match::ViewEntity& entity) {
    constexpr int Stages = Content::ConstructionStages;
    const double progress = std::clamp(entity.BuildProgress, 0.0, 1.0);
    const int stage = entity.IsBuilt ? Stages : std::min(static_cast<int>(progress * Stages), Stages - 1);
    if (std::exchange(stage_, stage) == stage) {
        return false;
    }
    if (site_) {
        site_->Destroy();
    }
    for (const auto& part : building_.Children()) {
        part->SetActive(entity.IsBuilt);
    }
    if (!entity.IsBuilt) {
        site_ = Content::UnderConstruction(finished_, stage).Place(building_);
        crane_ = site_->FindChild(Content::CraneJib);
    }
    return true;
}

void ConstructionSite::TurnCrane(double now) {
    if (crane_) {
        const float swing = std::sin(1.5f * std::sin(static_cast<float>(0.6 * now)));
        crane_->SetLocalRotation(Rotation({0, 45 + 40 * swing, 0}));
    }
}

}  // namespace Ordovan::Presentation
