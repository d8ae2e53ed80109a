#include "Presentation/FirstPerson/FpsHiddenBody.h"

namespace Ordovan::Presentation {

using namespace Engine;

FpsHiddenBody::FpsHiddenBody(const Node& body) {
    for (Drawable* part : body.FindAll<Drawable>()) {
        parts_.emplace_back(*part, part->Shadows);
        part->Shadows = ShadowCasting::Only;
    }
}

FpsHiddenBody::~FpsHiddenBody() {
    for (const auto& [part, shadows] : parts_) {
        if (part) {
            part->Shadows = shadows;
        }
    }
}

}  // namespace Ordovan::Presentation
