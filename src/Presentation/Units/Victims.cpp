#include "Presentation/Units/Victims.h"

namespace Ordovan::Presentation {

using namespace Match;

std::shared_ptr<const ViewEntity> FindVictim(const ProjectedReadout& event, const ViewProjection& view,
                                             const ViewProjection& before) {
    if (!event.Target || event.Kind == CombatReadoutKind::Shot) {
        return nullptr;
    }
    auto victim = before.Find(*event.Target);
    return victim ? victim : view.Find(*event.Target);
}

}  // namespace Ordovan::Presentation
