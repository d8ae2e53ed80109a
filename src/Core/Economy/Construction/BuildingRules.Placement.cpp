/*
 * Checks building sites against map, economy and owner, and carries out the placement. Survey
 * collects definition, footprint and displaced units into a Site, or gives a refusal; the
 * questions go by that refusal, and TryPlace carries out an accepted Site. Orders by players also
 * need prerequisites, credits and the right distance to other buildings, while granted ones need
 * only the ground and the building limit. The checks come before the changes, so TryPlace expects
 * a Site surveyed in the present state.
 */
#include "Core/Economy/Construction/BuildingRules.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Core/Economy/Construction/BuildReach.h"
#include "Core/Economy/Construction/McvConfig.h"
#include "Core/Match/FactionCatalog.h"

namespace Ordovan::Core {
namespace {

/// Whether `test` holds for something that stands in the rectangle.
template <typename Test>
bool AnyOccupant(const OccupancyGrid& grid, const CellRectangle& cells, Test&& test) {
    for (int z = cells.Z; z < cells.Z + cells.Height; ++z) {
        for (int x = cells.X; x < cells.X + cells.Width; ++x) {
            const auto occupant = grid.TryGetOccupant(x, z);
            if (occupant && test(*occupant)) {
                return true;
            }
        }
    }
    return false;
}

}  // namespace

SafeRefusal BuildingRules::Validate(const CommandExecution& execution) {
    const auto& order = std::get<Payload::Placement>(execution.Request.Payload);
    return CheckPlacement(execution.Actor->Owner(), order.BuildingType, {order.GridX, order.GridZ});
}

void BuildingRules::Commit(const CommandExecution& execution) {
    const auto& order = std::get<Payload::Placement>(execution.Request.Payload);
    const std::int64_t owner = execution.Actor->Owner();
    // The refusal is not looked at again: Validate must have accepted the order in this same
    // state, because a refused Site carries no Building.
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

// Empty for a refused site as well as for a match without room for the entity.
std::optional<EntityKey> BuildingRules::TryCreateStartingBuilding(std::int64_t owner, std::string_view buildingType,
                                                                  CellCoordinate cell) {
    if (!MayOwnBuildings(owner)) {
        return std::nullopt;
    }
    const Site site = Survey(owner, buildingType, cell, Placement::Granted);
    return site.Refusal == SafeRefusal::None ? TryPlace(owner, site, Placement::Granted) : std::nullopt;
}

// Owner 0 passes without a team; anyone else needs one, or can neither order nor be granted a
// building.
bool BuildingRules::MayOwnBuildings(std::int64_t owner) const {
    return owner == 0 || authority_.State().TeamOf(owner) != 0;
}

// The first failing check decides the refusal: an owner who lacks both a prerequisite and free
// ground hears of the prerequisite.
BuildingRules::Site BuildingRules::Survey(std::int64_t owner, std::string_view buildingType, CellCoordinate cell,
                                          Placement placement) const {
    const BuildingDefinition* building = FactionCatalog::TryBuildingFor(authority_.State(), owner, buildingType);
    if (!building) {
        return {};
    }
    // Reaching the limit already refuses: with a limit of 5 and a count of 5 there is no sixth.
    if (options_.BuildingLimit && BuildingCount() >= static_cast<std::size_t>(*options_.BuildingLimit)) {
        return {.Refusal = SafeRefusal::BuildingLimit};
    }
    if (placement == Placement::Ordered) {
        if (const SafeRefusal refusal = CheckRequirements(owner, *building); refusal != SafeRefusal::None) {
            return {.Refusal = refusal};
        }
    }
    const CellRectangle footprint{cell.X, cell.Z, building->FootprintX, building->FootprintZ};
    if (!grid_.IsFootprintFree(footprint)) {
        return {};
    }
    if (IsCrystal(footprint)) {
        return {.Refusal = SafeRefusal::OnCrystal};
    }
    // Granted buildings may stand alone or wall to wall, as neither distance rule applies to them.
    if (placement == Placement::Ordered) {
        if (!IsNearBase(owner, footprint)) {
            return {.Refusal = SafeRefusal::TooFarFromBase};
        }
        if (buildingType != "Wall" && HasNeighbours(footprint)) {
            return {.Refusal = SafeRefusal::TooCloseToBuilding};
        }
    }
    // Asked only for a site that passed everything else; a missing plan still refuses it.
    auto displaced = PlanDisplacement(authority_.State(), grid_, footprint);
    if (!displaced) {
        return {};
    }
    return {SafeRefusal::None, building, footprint, std::move(*displaced)};
}

// PlayerCanBuild binds even those with unlocked tech; the unlock spares them yard and
// prerequisites, not the price.
SafeRefusal BuildingRules::CheckRequirements(std::int64_t owner, const BuildingDefinition& building) const {
    if (!building.PlayerCanBuild) {
        return SafeRefusal::MissingPrerequisites;
    }
    const auto has = [&](std::string_view needed) { return HasFinished(owner, needed); };
    if (!HasTechUnlockFor(owner) && !(has(McvConfig::YardId) && std::ranges::all_of(building.Prerequisites, has))) {
        return SafeRefusal::MissingPrerequisites;
    }
    return economy_.HasCredits(owner, building.Cost) ? SafeRefusal::None : SafeRefusal::InsufficientCredits;
}

bool BuildingRules::HasFinished(std::int64_t owner, std::string_view buildingType) const {
    return std::ranges::any_of(tracked_, [&](const auto& entry) {
        const auto& [key, building] = entry;
        return building.IsBuilt() && building.DefinitionId == buildingType && IsOwnBuilding(owner, key);
    });
}

bool BuildingRules::HasBuildings(std::int64_t owner) const {
    return std::ranges::any_of(tracked_, [&](const auto& entry) { return IsOwnBuilding(owner, entry.first); });
}

// Both owner and life are asked of the match, so tracked_ entries of dead or transferred buildings
// don't count for the old owner.
bool BuildingRules::IsOwnBuilding(std::int64_t owner, const EntityKey& key) const {
    const auto entity = authority_.State().TryGetLiving(key);
    return entity && entity->Owner == owner;
}

// A single crystal cell is enough to refuse: a 3 by 2 footprint asks up to 6 cells.
bool BuildingRules::IsCrystal(const CellRectangle& footprint) const {
    for (int z = footprint.Z; z < footprint.Z + footprint.Height; ++z) {
        for (int x = footprint.X; x < footprint.X + footprint.Width; ++x) {
            if (economy_.HasCrystal({x, z})) {
                return true;
            }
        }
    }
    return false;
}

bool BuildingRules::HasNeighbours(const CellRectangle& footprint) const {
    return AnyOccupant(grid_, BuildGapOf(footprint), [](std::int64_t) { return true; });
}

bool BuildingRules::IsNearBase(std::int64_t owner, const CellRectangle& footprint) const {
    const auto isOwn = [&](std::int64_t occupant) {
        // The grid gives a bare id; only with the match and the kind does it become a key to look
        // up.
        const EntityKey key{authority_.State().MatchUid(), EntityKind::Building, occupant};
        return tracked_.Contains(key) && IsOwnBuilding(owner, key);
    };
    // The second half lets an owner without any living building start anywhere.
    return AnyOccupant(grid_, BuildReachOf(footprint), isOwn) || !HasBuildings(owner);
}

// The entity comes first, as it supplies the id for the grid and is the one step whose failure is
// answered, before anything else has changed. Later steps rely on the survey having found the
// cells free and the credits sufficient.
std::optional<EntityKey> BuildingRules::TryPlace(std::int64_t owner, const Site& site, Placement placement) {
    const BuildingDefinition& building = *site.Building;
    const auto key = authority_.TryAddEntity(EntityKind::Building, building.Id, owner,
                                             site.Footprint.Centre(grid_.GridSize()), building.Hp, building.Hp);
    if (!key) {
        return std::nullopt;
    }
    grid_.TryReserveFootprint(site.Footprint, key->Id);
    for (const Displacement& plan : site.Displaced) {
        EntityState moved = plan.Unit;
        moved.Position = plan.Destination;
        authority_.TryUpdateEntity(moved);
    }
    // Whoever is granted a building pays nothing, and gets nothing that comes with a finished one.
    const bool isGranted = placement == Placement::Granted;
    const bool isInstant = IsInstantFor(owner) || building.BuildTime <= 0;
    tracked_.Set(*key, {building.Id, site.Footprint, isInstant || isGranted ? 1.0 : 0.0});
    if (!isGranted) {
        // The price is charged in full at placement, even when the building still has to grow.
        economy_.RemoveCredits(owner, building.Cost);
        if (isInstant) {
            completed_.push_back(*key);
        }
    }
    return key;
}

}  // namespace Ordovan::Core
