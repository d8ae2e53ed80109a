/*
 * Sifts a command in three steps before a rule is asked. HasValidEnvelope looks at version, ids
 * and kind; TryNormalize holds the payload against the row of its kind and hands back a tidied
 * copy; CheckOwnership weighs the named units and the target against the match and the sender. The
 * order counts: TryNormalize reads the table without a bounds check on the kind, and
 * CheckOwnership trusts the shape to fit the kind. The match itself is only read.
 */
#include "Core/Match/CommandChecks.h"

#include <algorithm>
#include <array>

#include "Core/Match/CommandTable.h"
#include "Core/Match/MatchState.h"

namespace Ordovan::Core {
namespace {

constexpr int LastQueueIndex = 64;
constexpr std::array<std::string_view, 6> UnitAbilities{"Sprint",    "TurboEscape", "SupplyDeploy",
                                                        "LoadDecoy", "Reclaim",     "DeployMcv"};

// Relies on the order of PayloadShape: Units to UnitsAbility are 1 to 5. A new shape put between
// them would count as naming units too.
constexpr bool NamesUnits(PayloadShape shape) {
    return shape >= PayloadShape::Units && shape <= PayloadShape::UnitsAbility;
}

constexpr bool NamesPosition(PayloadShape shape) {
    return shape == PayloadShape::UnitsAt || shape == PayloadShape::BuildingAt || shape == PayloadShape::At;
}

// Entity to Cancellation are 6 to 9, which takes in BuildingAt and Production; UnitsTarget, 3,
// stands apart.
constexpr bool NamesTarget(PayloadShape shape) {
    return shape == PayloadShape::UnitsTarget || (shape >= PayloadShape::Entity && shape <= PayloadShape::Cancellation);
}

// Ids are checked even for shapes that name no units. Duplicates pass here, and OwnedUnits drops
// them.
bool IsSelectionValid(const CommandPayload& payload) {
    return payload.Selection.size() <= CoreLimits::MaxSelection &&
           (!payload.Selection.empty() || !NamesUnits(payload.Shape)) &&
           std::ranges::all_of(payload.Selection, CoreLimits::PositiveId);
}

// The key must belong to the match that the request names. Where the row leaves the kind open, as
// for AttackTarget, a Resource is still turned away.
bool IsTargetValid(const CommandRequest& request) {
    const EntityKey& target = request.Payload.Target;
    const auto required = RowOf(request.Kind).Target;
    return target.IsValid() && target.MatchUid == request.MatchUid && target.Kind != EntityKind::Resource &&
           (!required || target.Kind == *required);
}

// UseUnitAbility may leave the name empty. IonStrike may not, but TryNormalize has filled in "ion"
// by then. For other kinds a stray name spoils the whole command.
bool IsAbilityValid(const CommandRequest& request) {
    const std::string& ability = request.Payload.Ability;
    switch (request.Kind) {
        case CommandKind::UseUnitAbility:
            return ability.empty() || std::ranges::find(UnitAbilities, ability) != UnitAbilities.end();
        case CommandKind::IonStrike:
            return ability == "ion" || ability == "nuke";
        default:
            return ability.empty();
    }
}

bool IsDefinitionValid(const CommandPayload& payload, ICommandPolicy& policy) {
    const auto isKnown = [&](EntityKind kind) {
        // The form of the id is checked first, so the policy is never asked about a malformed one.
        return CoreLimits::DefinitionId(payload.Definition) && policy.HasDefinition(kind, payload.Definition);
    };
    switch (payload.Shape) {
        case PayloadShape::Placement:
            return isKnown(EntityKind::Building);
        case PayloadShape::Production:
            return isKnown(EntityKind::Unit);
        case PayloadShape::Cancellation:
            return payload.Definition.empty() || isKnown(EntityKind::Unit);
        default:
            return true;
    }
}

bool AreNumbersValid(const CommandPayload& payload, const MatchState& state) {
    switch (payload.Shape) {
        case PayloadShape::UnitsStance:
            return payload.Stance >= UnitStance::Aggressive && payload.Stance <= UnitStance::Standground;
        case PayloadShape::Cancellation:
            return !payload.QueueIndex || (*payload.QueueIndex >= 1 && *payload.QueueIndex <= LastQueueIndex);
        case PayloadShape::Placement:
            // Cells count from 0: a grid 64 wide takes 0 to 63.
            return payload.GridX >= 0 && payload.GridX < state.GridWidth() && payload.GridZ >= 0 &&
                   payload.GridZ < state.GridHeight();
        case PayloadShape::Snapshot:
            return !payload.KnownRevision || *payload.KnownRevision == 0 ||
                   CoreLimits::PositiveId(*payload.KnownRevision);
        default:
            return true;
    }
}

// Drops unknown, dead and foreign units without complaint and keeps the order of the rest. If 9
// belongs to somebody else, {7, 9, 7} gives just 7. The search through the result is linear, which
// the cap on selections keeps short.
std::vector<EntityKey> OwnedUnits(const MatchState& state, std::int64_t owner, const std::vector<std::int64_t>& ids) {
    std::vector<EntityKey> units;
    units.reserve(ids.size());
    for (const std::int64_t id : ids) {
        const EntityKey key{state.MatchUid(), EntityKind::Unit, id};
        const auto unit = state.TryGetEntity(key);
        if (unit && unit->IsAlive() && unit->Owner == owner && std::ranges::find(units, key) == units.end()) {
            units.push_back(key);
        }
    }
    return units;
}

// One's own target suits everything but an attack, an ally's suits nothing, an enemy's only an
// attack. Teams are compared before sight, so an ally's target is Unauthorized whether it is
// visible or not.
CommandStatus CheckTarget(const MatchState& state, const ActorContext& actor, const CommandRequest& request,
                          ICommandPolicy& policy) {
    const auto target = state.TryGetEntity(request.Payload.Target);
    if (!target || !target->IsAlive()) {
        return CommandStatus::NoOp;
    }
    const bool isAttack = request.Kind == CommandKind::AttackTarget;
    if (target->Owner == actor.Owner()) {
        return isAttack ? CommandStatus::Unauthorized : CommandStatus::Accepted;
    }
    if (state.TeamOf(target->Owner) == actor.Team()) {
        return CommandStatus::Unauthorized;
    }
    // What the player can't see must not be told from what isn't there.
    if (!policy.IsTargetVisible(actor, *target)) {
        return CommandStatus::NoOp;
    }
    return isAttack ? CommandStatus::Accepted : CommandStatus::Unauthorized;
}

}  // namespace

bool HasValidEnvelope(const CommandRequest& request) {
    return request.ProtocolVersion == 1 && !request.MatchUid.IsNone() && CoreLimits::PositiveId(request.Epoch) &&
           CoreLimits::PositiveId(request.Sequence) && IsCommandKind(request.Kind);
}

std::optional<CommandRequest> TryNormalize(CommandRequest request, const MatchState& state, ICommandPolicy& policy) {
    CommandPayload& payload = request.Payload;
    if (request.Kind == CommandKind::IonStrike && payload.Ability.empty()) {
        payload.Ability = "ion";
    }
    // The shape comes first because the later checks choose by it what to test. Positions must be
    // finite before they are clamped below, since not-a-number has no nearest edge.
    if (payload.Shape != RowOf(request.Kind).Shape || !IsSelectionValid(payload) ||
        (NamesPosition(payload.Shape) && !payload.Position.IsFinite()) ||
        (NamesTarget(payload.Shape) && !IsTargetValid(request)) || !IsAbilityValid(request) ||
        !AreNumbersValid(payload, state) || !IsDefinitionValid(payload, policy)) {
        return std::nullopt;
    }
    // A point off the map is pulled to the edge, not refused: on a map 200 wide, X = 250 becomes
    // 200. Y is set to 0.
    if (NamesPosition(payload.Shape)) {
        payload.Position = {Clamp(payload.Position.X, 0, state.MapWidth()), 0,
                            Clamp(payload.Position.Z, 0, state.MapHeight())};
    }
    return request;
}

// Replaces whatever `selection` held, also when the answer is a refusal. One living unit of the
// sender is enough to go on; with none left, the target is not looked at.
CommandStatus CheckOwnership(const MatchState& state, const ActorContext& actor, const CommandRequest& request,
                             ICommandPolicy& policy, std::vector<EntityKey>& selection) {
    selection = OwnedUnits(state, actor.Owner(), request.Payload.Selection);
    if (NamesUnits(request.Payload.Shape) && selection.empty()) {
        return CommandStatus::NoOp;
    }
    return NamesTarget(request.Payload.Shape) ? CheckTarget(state, actor, request, policy) : CommandStatus::Accepted;
}

}  // namespace Ordovan::Core
