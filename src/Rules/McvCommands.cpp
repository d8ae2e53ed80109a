#include "Rules/McvCommands.h"

#include "Match/Map/FindAround.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Rules {
namespace {

/// Cells that a vehicle drives for want of room. A third of all open ground has none, and nearly all of that some so
/// near.
constexpr int SiteReach = 4;

}  // namespace

std::optional<EntityState> McvCommands::TryPick(const CommandExecution& execution) const {
    for (const EntityKey& key : execution.OwnedSelection) {
        const auto unit = execution.State.TryGetEntity(key);
        if (UnitDefinitions::Has(unit->DefinitionId, &UnitDefinition::IsMcv)) {
            return unit;
        }
    }
    return std::nullopt;
}

std::optional<WorldPosition> McvCommands::FindSite(const EntityState& vehicle) const {
    const auto hasRoom = [&](const WorldPosition& place) {
        return rules_.Mcv.CheckSite(vehicle.Owner, place) == SafeRefusal::None;
    };
    if (hasRoom(vehicle.Position)) {
        return vehicle.Position;
    }
    const Hull body = UnitGround::HullOf(UnitDefinitions::Get(vehicle.DefinitionId));
    const auto isSite = [&](CellCoordinate cell) {
        const auto place = rules_.Grid.CellToWorld(cell);
        return place && hasRoom(*place) && rules_.Navigation.AreJoined(vehicle.Position, *place, body).value_or(true);
    };
    const auto here = rules_.Grid.WorldToCell(vehicle.Position);
    const auto site = here ? FindAround(*here, 1, SiteReach, isSite) : std::nullopt;
    return site ? rules_.Grid.CellToWorld(*site) : std::nullopt;
}

SafeRefusal McvCommands::Validate(const CommandExecution& execution) {
    const auto vehicle = TryPick(execution);
    if (!vehicle) {
        return SafeRefusal::MissingPrerequisites;
    }
    return FindSite(*vehicle) ? SafeRefusal::None : SafeRefusal::InvalidPlacement;
}

void McvCommands::Commit(const CommandExecution& execution) {
    const EntityState vehicle = TryPick(execution).value();
    const WorldPosition site = FindSite(vehicle).value();
    if (site == vehicle.Position) {
        return rules_.Orders.Book.Retarget(vehicle.Key, rules_.Mcv.Unfold(vehicle));
    }
    rules_.Orders.Book.Give(vehicle.Key, {Task::Move{site}, site});
    CommandRequest then = execution.Request;
    std::get<Payload::UnitsAbility>(then.Payload).AfterRest = true;
    const std::vector selection{vehicle.Key};
    rules_.UsingAbilities.Commit({execution.State, execution.Actor, then, selection});
}

}  // namespace Ordovan::Rules
