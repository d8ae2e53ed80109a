/*
 * Decides whether a building may stand on a spot, and puts it there. Orders come through Validate
 * and Commit, grants through TryCreateStartingBuilding; both run Survey, which changes nothing and
 * returns a Site, and then TryPlace, which carries the Site out. A Site shows the match as it was
 * at the survey, so nothing may change between the two. Builder gives the shared placement checks
 * a view of these rules for one owner.
 */
#include "Rules/Construction/BuildingRules.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Match/Economy/BuildReach.h"
#include "Match/Economy/PlacementChecks.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
/// Somebody who plays, with all that the match knows.
class BuildingRules::Builder final : public IBuilder {
public:
    Builder(const BuildingRules& buildings, std::int64_t owner) : buildings_(buildings), owner_(owner) {}

    bool HasTechUnlock() const override { return buildings_.HasTechUnlockFor(owner_); }
    bool HasFinished(std::string_view buildingType) const override {
        return buildings_.HasFinished(owner_, buildingType);
    }
    bool HasCredits(double amount) const override { return buildings_.economy_.HasCredits(owner_, amount); }
    bool HasBase() const override {
        return std::ranges::any_of(buildings_.tracked_,
                                   [this](const auto& entry) { return buildings_.IsBase(owner_, entry.first); });
    }

    const OccupancyGrid& Ground() const override { return buildings_.Occupancy(); }
    bool HasCrystal(CellCoordinate cell) const override { return buildings_.economy_.HasCrystal(cell); }
    bool IsBase(std::int64_t occupant) const override {
        // The grid knows occupants by bare id, the one that TryPlace reserves the footprint with.
        // An id that is no tracked building's finds nothing, and so is no base.
        return buildings_.IsBase(owner_, {buildings_.authority_.State().MatchUid(), EntityKind::Building, occupant});
    }

private:
    const BuildingRules& buildings_;
    std::int64_t owner_;
};

SafeRefusal BuildingRules::Validate(const CommandExecution& execution) {
    const auto& order = std::get<Payload::Placement>(execution.Request.Payload);
    return CheckPlacement(execution.Actor->Owner(), order.BuildingType, {order.GridX, order.GridZ});
}

// Surveys again, since Validate hands nothing over, but doesn't look at the refusal. The order
// must have passed Validate against the same state: a refused Site has a null Building, which
// TryPlace dereferences.
void BuildingRules::Commit(const CommandExecution& execution) {
    const auto& order = std::get<Payload::Placement>(execution.Request.Payload);
    const std::int64_t owner = execution.Actor->Owner();
    const Site site = Survey(owner, order.BuildingType, {order.GridX, order.GridZ}, Placement::Ordered);
    if (!TryPlace(owner, site, Placement::Ordered)) {
        throw InvalidOperationError("The match holds no more entities.");
    }
}

SafeRefusal BuildingRules::CheckPlacement(std::int64_t owner, std::string_view buildingType,
                                          CellCoordinate cell) const {
    return MayOwnBuildings(owner) ? Survey(owner, buildingType, cell, Placement::Ordered).Refusal
                                  : SafeRefusal::InvalidPlacement;
}

bool BuildingRules::CanPlaceStartingAt(std::int64_t owner, std::string_view buildingType, CellCoordinate cell) const {
    return MayOwnBuildings(owner) && Survey(owner, buildingType, cell, Placement::Granted).Refusal == SafeRefusal::None;
}

std::optional<EntityKey> BuildingRules::TryCreateStartingBuilding(std::int64_t owner, std::string_view buildingType,
                                                                  CellCoordinate cell) {
    if (!MayOwnBuildings(owner)) {
        return std::nullopt;
    }
    const Site site = Survey(owner, buildingType, cell, Placement::Granted);
    return site.Refusal == SafeRefusal::None ? TryPlace(owner, site, Placement::Granted) : std::nullopt;
}

bool BuildingRules::MayOwnBuildings(std::int64_t owner) const {
    return owner == 0 || authority_.State().TeamOf(owner) != 0;
}

BuildingRules::Site BuildingRules::Survey(std::int64_t owner, std::string_view buildingType, CellCoordinate cell,
                                          Placement placement) const {
    const BuildingDefinition* building = FactionCatalog::TryBuildingFor(authority_.State(), owner, buildingType);
    // An empty Site means InvalidPlacement, its default refusal.
    if (!building) {
        return {};
    }
    // Counts all tracked buildings, finished or not, and holds for grants too. With a limit of 40,
    // the 41st is refused.
    if (options_.BuildingLimit && BuildingCount() >= static_cast<std::size_t>(*options_.BuildingLimit)) {
        return {.Refusal = SafeRefusal::BuildingLimit};
    }
    const CellRectangle footprint{cell.X, cell.Z, building->FootprintX, building->FootprintZ};
    const Builder builder(*this, owner);
    if (placement == Placement::Ordered) {
        // Qualified, because the member of the same name would hide the shared check.
        if (const auto refusal = Match::CheckPlacement(builder, *building, footprint); refusal != SafeRefusal::None) {
            return {.Refusal = refusal};
        }
    } else if (!IsGroundFree(builder, footprint)) {
        return {};
    }
    auto displaced = PlanDisplacement(authority_.State(), grid_, footprint);
    // Walls would else shove attackers out of their range.
    const auto isEnemy = [&, team = authority_.State().TeamOf(owner)](const Displacement& plan) {
        return authority_.State().TeamOf(plan.Unit.Owner) != team;
    };
    // Without a plan for the units in the way, nothing is built. An order is also refused when a
    // unit of another team would have to move: for an owner of team 1, a unit of team 2 blocks it,
    // while one of team 1 steps aside. A grant moves either.
    if (!displaced || (placement == Placement::Ordered && std::ranges::any_of(*displaced, isEnemy))) {
        return {};
    }
    return {SafeRefusal::None, building, footprint, std::move(*displaced)};
}

bool BuildingRules::HasFinished(std::int64_t owner, std::string_view buildingType) const {
    return std::ranges::any_of(tracked_, [&](const auto& entry) {
        const auto& [key, building] = entry;
        return building.IsBuilt() && building.DefinitionId == buildingType && IsOwnBuilding(owner, key);
    });
}

bool BuildingRules::IsBase(std::int64_t owner, const EntityKey& key) const {
    const TrackedBuilding* building = tracked_.Find(key);
    return building && WidensBase(building->DefinitionId, building->IsBuilt()) && IsOwnBuilding(owner, key);
}

// Ownership comes from the living entity, not from the tracked record, so a captured building
// counts for its new owner at once, and a dead one for nobody, even before Reconcile.
bool BuildingRules::IsOwnBuilding(std::int64_t owner, const EntityKey& key) const {
    const auto entity = authority_.State().TryGetLiving(key);
    return entity && entity->Owner == owner;
}

std::optional<EntityKey> BuildingRules::TryPlace(std::int64_t owner, const Site& site, Placement placement) {
    const BuildingDefinition& building = *site.Building;
    // Comes before all other changes: when the match is full, nothing has been reserved, moved or
    // paid yet. The key also gives the id that the footprint is reserved under.
    const auto key = authority_.TryAddEntity(EntityKind::Building, building.Id, owner,
                                             site.Footprint.Centre(grid_.GridSize()), building.Hp, building.Hp);
    if (!key) {
        return std::nullopt;
    }
    grid_.TryReserveFootprint(site.Footprint, key->Id);
    for (const Displacement& plan : site.Displaced) {
        // Writes back the unit as the survey saw it, so whatever changed in it since then would be
        // undone.
        EntityState moved = plan.Unit;
        moved.Position = plan.Destination;
        authority_.TryUpdateEntity(moved);
    }
    // Whoever is granted a building pays nothing, and gets nothing that comes with a finished one.
    const bool isGranted = placement == Placement::Granted;
    const bool isInstant = IsInstantFor(owner) || building.BuildTime <= 0;
    tracked_.Set(*key, {building.Id, site.Footprint, isInstant || isGranted ? 1.0 : 0.0});
    if (!isGranted) {
        economy_.RemoveCredits(owner, building.Cost);
        // ConstructionTick skips buildings that are already built, so an instant one must be noted
        // here, or TakeCompleted would never hand it out.
        if (isInstant) {
            completed_.push_back(*key);
        }
    }
    return key;
}

}  // namespace Ordovan::Rules
