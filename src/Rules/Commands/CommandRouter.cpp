#include "Rules/Commands/CommandRouter.h"

#include <algorithm>
#include <utility>

#include "Match/Commands/CommandTable.h"
#include "Rules/Commands/CommandChecks.h"
#include "Rules/Commands/CommandSession.h"

namespace Ordovan::Rules {
namespace {

CommandResult ResultOf(const CommandRequest& request, CommandStatus status, std::int64_t ordinal = 0) {
    return {.Status = status,
            .Sequence = request.Sequence,
            .MatchUid = request.MatchUid,
            .Epoch = request.Epoch,
            .ReceiveOrdinal = ordinal};
}

/// A player who has lost the picture may ask for it in every phase; all else needs a running match.
bool IsPhaseRight(const MatchState& state, CommandKind kind) {
    return state.Phase() == MatchPhase::Running || kind == CommandKind::RequestFullSnapshot;
}

}  // namespace

CommandRouter::CommandRouter(MatchAuthority& authority, ICommandPolicy& policy, Faults& faults)
    : authority_(authority), policy_(policy), faults_(faults) {}

CommandRouter::~CommandRouter() = default;

CommandResult CommandRouter::Submit(const ActorHandle& actor, const CommandRequest& request) {
    const auto refuse = [&](CommandStatus status) { return ResultOf(request, status); };
    if (!HasValidEnvelope(request)) {
        return refuse(CommandStatus::Malformed);
    }
    if (!authority_.Admitted(actor)) {
        return refuse(CommandStatus::Unauthorized);
    }
    const auto session = SessionOf(actor);
    if (!session->TrySpend(request.Kind, authority_.Now())) {
        return refuse(CommandStatus::RateLimited);
    }
    const MatchState& state = authority_.State();
    if (request.MatchUid != state.MatchUid() || request.Epoch != state.Epoch()) {
        return refuse(CommandStatus::StaleMatch);
    }
    if (!IsPhaseRight(state, request.Kind)) {
        return refuse(CommandStatus::WrongPhase);
    }
    return Admit(session, request);
}

std::shared_ptr<CommandSession> CommandRouter::SessionOf(const ActorHandle& actor) {
    std::erase_if(sessions_, [&](const auto& session) { return !authority_.Admitted(session->Actor()); });
    const auto known = std::ranges::find(sessions_, actor, [](const auto& session) { return session->Actor(); });
    if (known != sessions_.end()) {
        return *known;
    }
    return sessions_.emplace_back(std::make_shared<CommandSession>(actor));
}

CommandResult CommandRouter::Admit(const std::shared_ptr<CommandSession>& session, const CommandRequest& request) {
    const auto normal = TryNormalize(request, authority_.State(), policy_);
    if (!normal) {
        return ResultOf(request, CommandStatus::Malformed);
    }
    session->Trim(authority_.Now());
    if (const auto* answer = session->Find(request.Sequence)) {
        return answer->Request == *normal ? answer->Result : ResultOf(request, CommandStatus::SequenceConflict);
    }
    if (request.Sequence <= session->LastSequence()) {
        return ResultOf(request, CommandStatus::OldSequence);
    }
    if (!handlers_[static_cast<std::size_t>(request.Kind)]) {
        return ResultOf(request, CommandStatus::Unregistered);
    }
    if (queue_.size() >= CoreLimits::MaxPendingCommands || session->IsFull()) {
        return ResultOf(request, CommandStatus::QueueFull);
    }
    std::vector<EntityKey> selection;
    const CommandStatus ownership = CheckOwnership(authority_.State(), *session->Actor(), *normal, policy_, selection);
    if (ownership != CommandStatus::Accepted) {
        return ResultOf(request, ownership);
    }
    const CommandResult queued = ResultOf(request, CommandStatus::Queued, ++lastOrdinal_);
    session->Admit(*normal, queued, authority_.Now());
    queue_.push_back({session, *normal, lastOrdinal_});
    return queued;
}

void CommandRouter::Refill() {
    for (const auto& session : sessions_) {
        session->Refill();
    }
}

std::vector<CommandResult> CommandRouter::Drain() {
    std::vector<CommandResult> results;
    for (std::size_t waiting = queue_.size(); waiting > 0; --waiting) {
        const PendingCommand command = std::move(queue_.front());
        queue_.pop_front();
        results.push_back(Execute(command));
        command.Session->Finish(results.back(), authority_.Now());
        faults_.Guard("answer to a command",
                      [&] { Completed.Raise(*command.Session->Actor(), command.Request, results.back()); });
    }
    return results;
}

CommandResult CommandRouter::Execute(const PendingCommand& command) {
    CommandResult result = ResultOf(command.Request, CommandStatus::HandlerFailure, command.Ordinal);
    std::vector<EntityKey> selection;
    const CommandExecution execution{authority_.State(), command.Session->Actor(), command.Request, selection};
    ICommandHandler& handler = *handlers_[static_cast<std::size_t>(command.Request.Kind)];

    const auto run = [&] {
        if (const auto status = CheckAgain(command, selection); status != CommandStatus::Accepted) {
            return status;
        }
        result.Reason = handler.Validate(execution);
        if (result.Reason != SafeRefusal::None) {
            return CommandStatus::Refused;
        }
        handler.Commit(execution);
        return CommandStatus::Accepted;
    };
    faults_.Guard("command", [&] { result.Status = run(); });
    return result;
}

CommandStatus CommandRouter::CheckAgain(const PendingCommand& command, std::vector<EntityKey>& selection) {
    const MatchState& state = authority_.State();
    if (!authority_.Admitted(command.Session->Actor())) {
        return CommandStatus::Unauthorized;
    }
    if (!IsPhaseRight(state, command.Request.Kind)) {
        return CommandStatus::WrongPhase;
    }
    return CheckOwnership(state, *command.Session->Actor(), command.Request, policy_, selection);
}

}  // namespace Ordovan::Rules
