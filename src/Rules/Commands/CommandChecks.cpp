#include "Rules/Commands/CommandChecks.h"

#include <algorithm>
#include <utility>
#include <variant>

#include "Base/Enums.h"
#include "Definitions/AbilityDefinitions.h"
#include "Match/Commands/CommandTable.h"
#include "Rules/State/MatchState.h"

namespace Ordovan::Rules {
namespace {

constexpr int LastQueueIndex = 64;

/// Judges what each shape of payload holds, and pulls positions onto the map's ground.
class PayloadCheck {
public:
    PayloadCheck(const CommandRequest& request, const MatchState& state, ICommandPolicy& policy)
        : request_(request), state_(state), policy_(policy) {}

    bool operator()(Payload::Units& units) const { return IsSelection(units.Selection); }
    bool operator()(Payload::UnitsAt& order) const { return IsSelection(order.Selection) && TryGround(order.Position); }
    bool operator()(Payload::UnitsTarget& order) const {
        return IsSelection(order.Selection) && IsTarget(order.Target);
    }
    bool operator()(Payload::UnitsStance& order) const {
        return IsSelection(order.Selection) && IsDefined(order.Stance);
    }
    bool operator()(Payload::UnitsAbility& order) const {
        return IsSelection(order.Selection) && (order.Ability.empty() || AbilityDefinitions::TryGet(order.Ability));
    }
    bool operator()(Payload::Entity& order) const { return IsTarget(order.Target); }
    bool operator()(Payload::BuildingAt& order) const { return IsTarget(order.Building) && TryGround(order.Position); }
    bool operator()(Payload::Production& order) const {
        return IsTarget(order.Building) && IsKnown(EntityKind::Unit, order.UnitType);
    }
    bool operator()(Payload::Cancellation& order) const {
        return IsTarget(order.Building) && (order.UnitType.empty() || IsKnown(EntityKind::Unit, order.UnitType)) &&
               (!order.QueueIndex || (*order.QueueIndex >= 1 && *order.QueueIndex <= LastQueueIndex));
    }
    bool operator()(Payload::Placement& order) const {
        return order.GridX >= 0 && order.GridX < state_.GridWidth() && order.GridZ >= 0 &&
               order.GridZ < state_.GridHeight() && IsKnown(EntityKind::Building, order.BuildingType);
    }
    bool operator()(Payload::At& order) const {
        if (request_.Kind == CommandKind::IonStrike && order.Strike.empty()) {
            order.Strike = "ion";
        }
        const bool isStrike = order.Strike == "ion" || order.Strike == "nuke";
        return (request_.Kind == CommandKind::IonStrike ? isStrike : order.Strike.empty()) && TryGround(order.Position);
    }
    bool operator()(Payload::Snapshot& order) const {
        return !order.KnownRevision || *order.KnownRevision == 0 || CoreLimits::PositiveId(*order.KnownRevision);
    }

private:
    static bool IsSelection(const std::vector<std::int64_t>& ids) {
        return !ids.empty() && ids.size() <= CoreLimits::MaxSelection &&
               std::ranges::all_of(ids, CoreLimits::PositiveId);
    }
    bool IsTarget(const EntityKey& target) const {
        const auto required = RowOf(request_.Kind).Target;
        return target.IsValid() && target.MatchUid == request_.MatchUid && target.Kind != EntityKind::Resource &&
               (!required || target.Kind == *required);
    }
    bool IsKnown(EntityKind kind, std::string_view definition) const {
        return CoreLimits::DefinitionId(definition) && policy_.HasDefinition(kind, definition);
    }
    bool TryGround(WorldPosition& place) const {
        if (!place.IsFinite()) {
            return false;
        }
        place = {Clamp(place.X, 0, state_.MapWidth()), 0, Clamp(place.Z, 0, state_.MapHeight())};
        return true;
    }

    const CommandRequest& request_;
    const MatchState& state_;
    ICommandPolicy& policy_;
};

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

CommandStatus CheckTarget(const MatchState& state, const ActorContext& actor, CommandKind kind, const EntityKey& key,
                          ICommandPolicy& policy) {
    const auto target = state.TryGetEntity(key);
    if (!target || !target->IsAlive()) {
        return CommandStatus::NoOp;
    }
    const bool isAttack = kind == CommandKind::AttackTarget;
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
           CoreLimits::PositiveId(request.Sequence) && IsDefined(request.Kind);
}

std::optional<CommandRequest> TryNormalize(CommandRequest request, const MatchState& state, ICommandPolicy& policy) {
    const bool fits = request.Payload.index() == RowOf(request.Kind).Shape &&
                      std::visit(PayloadCheck(request, state, policy), request.Payload);
    return fits ? std::optional(std::move(request)) : std::nullopt;
}

CommandStatus CheckOwnership(const MatchState& state, const ActorContext& actor, const CommandRequest& request,
                             ICommandPolicy& policy, std::vector<EntityKey>& selection) {
    selection.clear();
    if (const auto* ids = SelectionOf(request.Payload)) {
        selection = OwnedUnits(state, actor.Owner(), *ids);
        if (selection.empty()) {
            return CommandStatus::NoOp;
        }
    }
    const EntityKey* target = TargetOf(request.Payload);
    return target ? CheckTarget(state, actor, request.Kind, *target, policy) : CommandStatus::Accepted;
}

}  // namespace Ordovan::Rules
