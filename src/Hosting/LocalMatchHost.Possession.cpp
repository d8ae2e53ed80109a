// The unit that the human steers in first person.

#include "Hosting/LocalMatchHost.h"

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::Hosting {

PossessionRefusal LocalMatchHost::TryBeginPossession(const EntityKey& unit) {
    return session_->Rules().Drivers.Begin(HumanOwner(), unit);
}

std::optional<EntityKey> LocalMatchHost::TryEndPossession() {
    return session_->Rules().Drivers.End(HumanOwner());
}

bool LocalMatchHost::SubmitPossessionInput(const PossessionInput& input) {
    PossessionDriver* driver = session_->Rules().Drivers.Find(HumanOwner());
    return driver && driver->Submit(input);
}

std::optional<PossessedTurret> LocalMatchHost::TryGetPossessedTurret() const {
    const PossessionDriver* driver = session_->Rules().Drivers.Find(HumanOwner());
    return driver ? driver->TryGetTurret() : std::nullopt;
}

}  // namespace Ordovan::Hosting
