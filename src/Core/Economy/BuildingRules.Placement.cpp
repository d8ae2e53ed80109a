/*
 * Decides whether a building may stand on given cells, and puts it there. Survey runs the checks
 * and returns a Site, which holds either a refusal or the definition, footprint and units to move;
 * the questions read only its refusal, while Commit and TryCreateStartingBuilding hand it to
 * Place. Ordered buildings go through prerequisites, price and distance rules, granted ones skip
 * them. Place changes entities, grid, credits and tracked_ together, so a Site must be used before
 * the match changes again.
 */
#include "Core/Economy/BuildingRules.h"

#include <algorithm>

#include "Base/Errors.h"
#include "Base/Rollback.h"
#include "Core/Economy/FactionCatalog.h"
#include "Core/Economy/McvConfig.h"

namespace Ordovan::Core {
namespace {

/// Cells by which a new building may lie away from its owner's others.
constexpr int MaxBuildDistance = 3;

// Grows by the same number of cells on all four sides: X 10 with width 2, grown by 3, becomes X 7
// with width 8, which is cells 7 to 14.
CellRectangle Grown(const CellRectangle& cells, int by) {
    return {cells.X - by, cells.Z - by, cells.Width + 2 * by, cells.Height + 2 * by};
}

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

// Counts on Validate having accepted this order in the same state: the new survey's refusal is not
// looked at, and a refused Site has no Building for Place to use.
void BuildingRules::Commit(const CommandExecution& execution) {
    const auto& order = std::get<Payload::Placement>(execution.Request.Payload);
    const std::int64_t owner = execution.Actor->Owner();
    Place(owner, Survey(owner, order.BuildingType, {order.GridX, order.GridZ}, Placement::Ordered), Placement::Ordered);
}

SafeRefusal BuildingRules::CheckPlacement(std::int64_t owner, std::string_view buildingType,
                                          CellCoordinate cell) const {
    return IsValid() && MayOwnBuildings(owner) ? Survey(owner, buildingType, cell, Placement::Ordered).Refusal
                                               : SafeRefusal::InvalidPlacement;
}

bool BuildingRules::CanPlaceStartingAt(std::int64_t owner, std::string_view buildingType, CellCoordinate cell) const {
    return !match_.IsChanging() && IsValid() && match_.IsCurrent() && MayOwnBuildings(owner) &&
           Survey(owner, buildingType, cell, Placement::Granted).Refusal == SafeRefusal::None;
}

std::optional<EntityKey> BuildingRules::TryCreateStartingBuilding(std::int64_t owner, std::string_view buildingType,
                                                                  CellCoordinate cell) {
    if (match_.IsChanging() || !IsValid() || !MayOwnBuildings(owner)) {
        return std::nullopt;
    }
    const Site site = Survey(owner, buildingType, cell, Placement::Granted);
    return site.Refusal == SafeRefusal::None ? std::optional(Place(owner, site, Placement::Granted)) : std::nullopt;
}

bool BuildingRules::MayOwnBuildings(std::int64_t owner) const {
    return owner == 0 || match_.State().TeamOf(owner) != 0;
}

// The first rule that fails names the refusal, so the order decides what a player is told. A bare
// `{}` is InvalidPlacement, the default of Site.
BuildingRules::Site BuildingRules::Survey(std::int64_t owner, std::string_view buildingType, CellCoordinate cell,
                                          Placement placement) const {
    const BuildingDefinition* building = FactionCatalog::TryBuildingFor(match_.State(), owner, buildingType);
    if (!building) {
        return {};
    }
    // Counts the tracked buildings of all owners, finished or not: with a limit of 5, five tracked
    // ones refuse the sixth.
    if (options_.BuildingLimit && BuildingCount() >= static_cast<std::size_t>(*options_.BuildingLimit)) {
        return {.Refusal = SafeRefusal::BuildingLimit};
    }
    if (placement == Placement::Ordered) {
        if (const SafeRefusal refusal = CheckRequirements(owner, *building); refusal != SafeRefusal::None) {
            return {.Refusal = refusal};
        }
    }
    const CellRectangle footprint{cell.X, cell.Z, building->FootprintX, building->FootprintZ};
    if (!occupancy_.IsFootprintFree(footprint)) {
        return {};
    }
    if (IsCrystal(footprint)) {
        return {.Refusal = SafeRefusal::OnCrystal};
    }
    if (placement == Placement::Ordered) {
        if (!IsNearBase(owner, footprint)) {
            return {.Refusal = SafeRefusal::TooFarFromBase};
        }
        // Walls may touch other buildings, but still have to be near the base.
        if (buildingType != "Wall" && HasNeighbours(footprint)) {
            return {.Refusal = SafeRefusal::TooCloseToBuilding};
        }
    }
    // Planned last, once the ground is known to be usable. Without a plan for the units in the way
    // the site is refused.
    auto displaced = PlanDisplacement(match_.State(), occupancy_, footprint);
    if (!displaced) {
        return {};
    }
    return {SafeRefusal::None, building, footprint, std::move(*displaced)};
}

// Unlocked tech waives the yard and the prerequisites, but neither PlayerCanBuild nor the price.
SafeRefusal BuildingRules::CheckRequirements(std::int64_t owner, const BuildingDefinition& building) const {
    if (!building.PlayerCanBuild) {
        return SafeRefusal::MissingPrerequisites;
    }
    const auto has = [&](std::string_view needed) { return HasFinished(owner, needed); };
    if (!HasTechUnlockFor(owner) && !(has(McvConfig::YardId) && std::ranges::all_of(building.Prerequisites, has))) {
        return SafeRefusal::MissingPrerequisites;
    }
    return budget_.HasCredits(owner, building.Cost) ? SafeRefusal::None : SafeRefusal::InsufficientCredits;
}

// Asks the match about owner and life, as a dead building stays in tracked_ until Reconcile.
bool BuildingRules::HasFinished(std::int64_t owner, std::string_view buildingType) const {
    return std::ranges::any_of(tracked_, [&](const auto& entry) {
        const auto& [key, building] = entry;
        return building.IsBuilt() && building.DefinitionId == buildingType && IsOwnBuilding(owner, key);
    });
}

bool BuildingRules::HasBuildings(std::int64_t owner) const {
    return std::ranges::any_of(tracked_, [&](const auto& entry) { return IsOwnBuilding(owner, entry.first); });
}

bool BuildingRules::IsOwnBuilding(std::int64_t owner, const EntityKey& key) const {
    const auto entity = match_.State().TryGetLiving(key);
    return entity && entity->Owner == owner;
}

bool BuildingRules::IsCrystal(const CellRectangle& footprint) const {
    if (!isResourceCell_) {
        return false;
    }
    bool found = false;
    // A test that gives no answer counts as crystal, so that a fault refuses the site instead of
    // building on it. Once `found` is true, the test is not called again.
    const bool answered = faults_.Guard("crystal test", [&] {
        for (int z = footprint.Z; z < footprint.Z + footprint.Height; ++z) {
            for (int x = footprint.X; x < footprint.X + footprint.Width; ++x) {
                found = found || isResourceCell_(x, z);
            }
        }
    });
    return !answered || found;
}

// The ring includes the corners, so touching diagonally counts. Survey has found the footprint
// itself free, which leaves only others to be met here.
bool BuildingRules::HasNeighbours(const CellRectangle& footprint) const {
    return AnyOccupant(occupancy_, Grown(footprint, 1), [](std::int64_t) { return true; });
}

// An owner without living buildings may start anywhere. Otherwise one cell of an own building must
// lie in the grown rectangle: for a footprint starting at X 10 a building ending at X 7 is near
// enough, one ending at X 6 is not.
bool BuildingRules::IsNearBase(std::int64_t owner, const CellRectangle& footprint) const {
    const auto isOwn = [&](std::int64_t occupant) {
        // The grid knows only ids, so the full key is put together here; tracked_ then tells
        // whether it is one of these buildings.
        const EntityKey key{Stamp().MatchUid, EntityKind::Building, occupant};
        return tracked_.Contains(key) && IsOwnBuilding(owner, key);
    };
    return AnyOccupant(occupancy_, Grown(footprint, MaxBuildDistance), isOwn) || !HasBuildings(owner);
}

// Entity, footprint, payment and moved units each add their undo once done, and an exception
// before Dismiss takes them back. The credits are held first but taken only after entity and
// footprint are secured. tracked_ is written last, so it needs no undo.
EntityKey BuildingRules::Place(std::int64_t owner, const Site& site, Placement placement) {
    const auto change = match_.Change();
    const BuildingDefinition& building = *site.Building;
    const CellRectangle& cells = site.Footprint;
    MatchAuthority& authority = Authority();

    // Declared before the rollback, whose undo uses it: locals are destroyed in reverse order. If
    // nothing was committed, letting go of it releases the credits.
    std::unique_ptr<IBuildingReservation> payment;
    Rollback rollback;
    if (placement == Placement::Ordered && building.Cost > 0) {
        payment = Reserve(owner, building.Cost);
    }

    const WorldPosition centre = cells.Centre(occupancy_.GridSize());
    const auto key = authority.TryAddEntity(EntityKind::Building, building.Id, owner, centre, building.Hp, building.Hp);
    if (!key) {
        throw InvalidOperationError("Entity capacity exhausted or authority rejected building addition.");
    }
    rollback.Add([&] { authority.RemoveEntity(*key); });

    if (!occupancy_.TryReserveFootprint(Stamp(), cells, key->Id)) {
        throw InvalidOperationError("OccupancyGrid rejected footprint reservation.");
    }
    rollback.Add([&] { occupancy_.TryReleaseFootprint(Stamp(), cells, key->Id); });

    if (payment) {
        if (!payment->TryCommit()) {
            throw InvalidOperationError("Budget reservation commit failed.");
        }
        rollback.Add([&] { payment->Rollback(); });
    }

    for (const Displacement& plan : site.Displaced) {
        EntityState moved = plan.Unit;
        moved.Position = plan.Destination;
        if (!authority.TryUpdateEntity(moved)) {
            throw InvalidOperationError("Failed to update displaced unit position on authority.");
        }
        rollback.Add([&] { authority.TryUpdateEntity(plan.Unit); });
    }

    // Whoever is granted a building gets nothing that comes with a finished one.
    const bool isInstant = IsInstantFor(owner) || building.BuildTime <= 0;
    tracked_.Set(*key, {building.Id, cells, isInstant || placement == Placement::Granted ? 1.0 : 0.0});
    // Queued here because ConstructionTick passes over buildings that already stand at 1.
    if (isInstant && placement == Placement::Ordered) {
        completions_.push_back(*key);
    }
    rollback.Dismiss();
    return *key;
}

/// The budget is somebody else's code: what it answers, and what it did meanwhile, is checked.
std::unique_ptr<IBuildingReservation> BuildingRules::Reserve(std::int64_t owner, double cost) {
    // The survey was made before this call, so a revision that moved means that its free cells may
    // be taken by now.
    const std::int64_t revision = occupancy_.Revision();
    auto payment = budget_.TryReserve(Stamp(), owner, cost);
    if (!payment) {
        throw InvalidOperationError("Budget rejected reservation.");
    }
    if (!payment->IsActive() || payment->IsCommitted() || payment->Stamp() != Stamp() || payment->Owner() != owner ||
        !ApproximatelyEqual(payment->Amount(), cost, 1e-6)) {
        throw InvalidOperationError("Invalid or foreign reservation token returned by budget.");
    }
    if (!match_.IsCurrent() || occupancy_.Revision() != revision) {
        throw InvalidOperationError("State or occupancy grid modified during budget callback.");
    }
    return payment;
}

}  // namespace Ordovan::Core
