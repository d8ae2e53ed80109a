#include "Rules/Possession/PossessionDrivers.h"

#include <algorithm>

namespace Ordovan::Rules {

PossessionRefusal PossessionDrivers::Begin(std::int64_t owner, const EntityKey& key) {
    auto unit = rules_.State().TryGetEntity(key);
    if (!unit) {
        // The same answer as for an enemy's unit: else players could find out which units exist.
        return PossessionRefusal::NotOwned;
    }
    const PossessionRefusal refusal =
        possession_.TryBeginPossession(owner, *unit, rules_.Garrisons.IsGarrisoned(key), rules_.Authority.Now());
    if (refusal != PossessionRefusal::None) {
        return refusal;
    }
    const UnitDefinition* definition = UnitDefinitions::TryGet(unit->DefinitionId);
    if (definition && definition->IsAir) {
        unit->Position.Y = rules_.Combat.AirAimHeight();
        rules_.Authority.TryUpdateEntity(*unit);
    }
    drivers_[owner] = std::make_unique<PossessionDriver>(rules_, key);
    return PossessionRefusal::None;
}

std::optional<EntityKey> PossessionDrivers::End(std::int64_t owner) {
    const auto released = possession_.TryEndPossession(owner, rules_.Authority.Now());
    if (released) {
        rules_.Faults.Guard("end of a possession", [&] { drivers_.at(owner)->Leave(); });
        drivers_.erase(owner);
    }
    return released;
}

void PossessionDrivers::Step(double dt) {
    if (rules_.State().Phase() != MatchPhase::Running) {
        return;
    }
    DismissLost();
    for (const auto& [owner, driver] : drivers_) {
        rules_.Faults.Guard("possession", [&] { driver->Step(dt); });
    }
}

void PossessionDrivers::DismissLost() {
    std::erase_if(drivers_, [this](const auto& seat) {
        const auto& [owner, driver] = seat;
        const auto unit = rules_.State().TryGetLiving(driver->Unit());
        const bool isLost = !unit || unit->Owner != owner;
        if (isLost) {
            possession_.TryEndPossession(owner, rules_.Authority.Now());
        }
        return isLost;
    });
}

PossessionDriver* PossessionDrivers::Find(std::int64_t owner) const {
    const auto driver = drivers_.find(owner);
    return driver != drivers_.end() ? driver->second.get() : nullptr;
}

const PossessionDriver* PossessionDrivers::DriverOf(const EntityKey& unit) const {
    const auto seat = std::ranges::find_if(drivers_, [&unit](const auto& each) { return each.second->Unit() == unit; });
    return seat != drivers_.end() ? seat->second.get() : nullptr;
}

}  // namespace Ordovan::Rules
