#include "Presentation/Markers/TrainingBeacon.h"

#include <cmath>

#include "Content/ModelLibrary.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Presentation {

TrainingBeacon::TrainingBeacon(Engine::Node& node)
    : Component(node), arrow_(Content::FindModel("TrainingBeacon")->Place(node)) {
    arrow_.SetActive(false);
}

void TrainingBeacon::Show(const std::optional<Match::WorldPosition>& place) {
    arrow_.SetActive(place.has_value());
    if (place) {
        arrow_.SetLocalPosition({place->X, 1 + 0.6 * std::sin(3 * GetScene().Time().UnscaledNow), place->Z});
    }
}

}  // namespace Ordovan::Presentation
