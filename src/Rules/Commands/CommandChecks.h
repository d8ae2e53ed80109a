#pragma once

// The two questions that the router asks of every command: is it well made, and may this player give it?

#include <optional>
#include <vector>

#include "Rules/Commands/CommandHandler.h"

namespace Ordovan::Rules {

using namespace Match;

class MatchState;

/// The envelope alone: version, identity, numbers and kind.
bool HasValidEnvelope(const CommandRequest& request);

/// The request as rules may rely on it: the payload fits its kind, definitions are known, positions lie on the map's
/// ground. None when it can't be brought there. Needs a valid envelope.
std::optional<CommandRequest> TryNormalize(CommandRequest request, const MatchState& state, ICommandPolicy& policy);

/// Accepted when the actor may give this order now, else NoOp or Unauthorized. `selection` receives the units that
/// obey: those of the payload that live and are the actor's, each once.
CommandStatus CheckOwnership(const MatchState& state, const ActorContext& actor, const CommandRequest& request,
                             ICommandPolicy& policy, std::vector<EntityKey>& selection);

}  // namespace Ordovan::Rules
