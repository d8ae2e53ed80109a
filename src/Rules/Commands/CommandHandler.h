#pragma once

// How rules and command router deal with each other: the router checks a command and hands it to the rule that carries
// it out.

#include "Match/Commands/Commands.h"
#include "Rules/State/ActorContext.h"

namespace Ordovan::Rules {

using namespace Match;

class MatchState;

/// What a rule is given to judge and to carry out. Lives only for the call.
struct CommandExecution {
    const MatchState& State;
    const ActorHandle& Actor;
    const CommandRequest& Request;
    /// The payload's units that live and belong to the actor, each once, in its order.
    const std::vector<EntityKey>& OwnedSelection;
};

/// A rule that carries out commands. Match, sender, phase, shape, ranges, known definitions and the ownership of what
/// is named are checked before it is asked: it judges only by its own rules.
class ICommandHandler {
public:
    virtual ~ICommandHandler() = default;
    /// Judges without changing anything.
    virtual SafeRefusal Validate(const CommandExecution& execution) = 0;
    /// Called right after a Validate without refusal: nothing has changed since.
    virtual void Commit(const CommandExecution& execution) = 0;
};

class ICommandIngress {
public:
    virtual ~ICommandIngress() = default;
    /// Answers at once: Queued, or why not.
    virtual CommandResult Submit(const ActorHandle& actor, const CommandRequest& request) = 0;
};

/// What the command router asks of its host.
class ICommandPolicy {
public:
    virtual ~ICommandPolicy() = default;
    virtual bool HasDefinition(EntityKind kind, std::string_view definitionId) = 0;
    virtual bool IsTargetVisible(const ActorContext& actor, const EntityState& target) = 0;
};

}  // namespace Ordovan::Rules
