// The unit that the player steers in first person.

#include "Hosting/LocalMatch.h"

namespace Ordovan::Hosting {

using namespace Core;

// Starts, feeds and ends first-person steering through the driver that the rules keep for the
// human's owner number. A refused start is queued in steeringRefusals_, and input or an ability
// without a current driver is dropped silently.
void LocalMatch::BeginSteering(const EntityKey& unit) {
    const PossessionRefusal refusal = session_.Rules().Drivers.Begin(setup_.HumanOwner, unit);
    if (refusal != PossessionRefusal::None) {
        steeringRefusals_.push_back(refusal);
    }
}

void LocalMatch::EndSteering() {
    session_.Rules().Drivers.End(setup_.HumanOwner);
}

void LocalMatch::Steer(const PossessionInput& input) {
    if (PossessionDriver* driver = session_.Rules().Drivers.Find(setup_.HumanOwner)) {
        driver->Submit(input);
    }
}

void LocalMatch::UseSteeredAbility() {
    if (const PossessionDriver* driver = session_.Rules().Drivers.Find(setup_.HumanOwner)) {
        // Goes through Submit like any other order, for the steered unit alone.
        Submit(CommandKind::UseUnitAbility, Payload::UnitsAbility{{driver->Unit().Id}, ""});
    }
}

}  // namespace Ordovan::Hosting
