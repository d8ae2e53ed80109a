#include "Presentation/Units/Recruits.h"

#include <algorithm>

namespace Ordovan::Presentation {

using namespace Match;

namespace {

std::size_t PassengersIn(const ViewProjection& view) {
    std::size_t count = 0;
    for (const TransportSnapshot& transport : *view.OwnTransports) {
        count += transport.Passengers.size();
    }
    return count;
}

}  // namespace

std::vector<std::shared_ptr<const ViewEntity>> FindRecruits(const ViewProjection& view, const ViewProjection& before,
                                                            std::int64_t owner) {
    std::vector<std::shared_ptr<const ViewEntity>> recruits;
    const bool hasLanded = PassengersIn(view) < PassengersIn(before) ||
                           std::ranges::any_of(*view.AbilityReadouts, [&](const AbilityReadout& strike) {
                               return strike.Event == StrikeEvent::AirdropLanded && strike.Owner == owner;
                           });
    if (!hasLanded && view.Entities != before.Entities) {
        std::ranges::copy_if(*view.Entities, std::back_inserter(recruits), [&](const auto& entity) {
            return entity->Owner == owner && entity->IsAlive && entity->Key.Kind == EntityKind::Unit &&
                   !before.Find(entity->Key);
        });
    }
    return recruits;
}

}  // namespace Ordovan::Presentation
