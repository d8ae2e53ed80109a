/*
 * Takes the whole price at the start and gives the hit points back over time. Commit relies on a
 * Validate that has just passed, and enters the repair in `repairs_`. Tick then moves each one on
 * by the time that has gone by on the match clock, until it is done or the building falls or
 * changes hands.
 */
#include "Rules/Support/PaidRepairs.h"

#include <algorithm>
#include <iterator>

#include "Definitions/GameDefinition.h"
#include "Match/Economy/BuildingPrices.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Hit points that are too few to count.
constexpr double Grace = 1e-6;

double MissingHitPoints(const EntityState& building) {
    return building.MaxHitPoints - building.HitPoints;
}

}  // namespace

// The price depends on the share of health that is left, such as 0.75 for 300 of 400. TryAddEntity
// refuses a building whose maximum is 0, so there is something to divide by.
double PaidRepairs::PriceFor(const EntityState& building) const {
    return RepairPriceFor(FactionCatalog::FactionOf(authority_.State(), building.Owner), building.DefinitionId,
                          building.HitPoints / building.MaxHitPoints);
}

SafeRefusal PaidRepairs::Validate(const CommandExecution& execution) {
    const EntityKey& target = std::get<Payload::Entity>(execution.Request.Payload).Target;
    const EntityState building = *authority_.State().TryGetEntity(target);
    if (MissingHitPoints(building) <= 0 || !buildings_.IsFinished(target)) {
        return SafeRefusal::InvalidPlacement;
    }
    if (repairs_.contains(target)) {
        return SafeRefusal::ProducerUnavailable;
    }
    return economy_.HasCredits(building.Owner, PriceFor(building)) ? SafeRefusal::None
                                                                   : SafeRefusal::InsufficientCredits;
}

void PaidRepairs::Commit(const CommandExecution& execution) {
    const EntityState building =
        *authority_.State().TryGetEntity(std::get<Payload::Entity>(execution.Request.Payload).Target);
    economy_.RemoveCredits(building.Owner, PriceFor(building));
    const double missing = MissingHitPoints(building);
    // The rate follows from the damage, so each repair takes equally long: over 10 seconds, 200
    // missing hit points come back at 20 a second. Damage done later adds nothing to what is owed.
    repairs_[building.Key] = {building.Owner, missing, missing / GameDefinition::Default.BuildingRepairDuration,
                              authority_.Now()};
}

void PaidRepairs::Tick() {
    for (auto entry = repairs_.begin(); entry != repairs_.end();) {
        // Erasing gives the next entry; the erased one can't be stepped on from.
        entry = Advance(entry->first, entry->second, authority_.Now()) ? std::next(entry) : repairs_.erase(entry);
    }
}

bool PaidRepairs::Advance(const EntityKey& key, Repair& repair, double now) {
    auto building = authority_.State().TryGetLiving(key);
    if (!building || building->Owner != repair.Owner) {
        return false;
    }
    const double due = repair.Rate * (now - repair.AdvancedAt);
    // Never more than time allows, than was paid for or than is missing. At 20 a second, half a
    // second is due 10, but a building that lacks 4 gets 4.
    const double amount = std::min({due, repair.Remaining, MissingHitPoints(*building)});
    // Many small steps don't add up to exactly what was missing.
    building->HitPoints =
        amount > MissingHitPoints(*building) - Grace ? building->MaxHitPoints : building->HitPoints + amount;
    authority_.TryUpdateEntity(*building);
    repair.Remaining -= amount;
    repair.AdvancedAt = now;
    return repair.Remaining > Grace && MissingHitPoints(*building) > 0;
}

std::vector<SupportSnapshot> PaidRepairs::Snapshot() const {
    std::vector<SupportSnapshot> snapshots;
    for (const auto& [building, repair] : repairs_) {
        snapshots.push_back(
            {.Recipient = building, .Owner = repair.Owner, .RemainingSeconds = repair.Remaining / repair.Rate});
    }
    return snapshots;
}

}  // namespace Ordovan::Rules
