#pragma once

// A command as its units carry it out.

#include <memory>

#include "Match/Ground/UnitGround.h"
#include "Rules/Commands/CommandHandler.h"
#include "Rules/Orders/Marching/Company.h"

namespace Ordovan::Rules {

using namespace Match;

/// A unit that obeys.
struct Member {
    EntityState Unit;
    const UnitDefinition& Definition;
    Hull Body;
    /// The unit's own place in the group, and where its player is shown that it goes.
    WorldPosition Goal{};
    WorldPosition Shown{};
};

/// What they all do together.
struct Mission {
    const CommandExecution& Command;
    /// Those of them who can fight.
    std::shared_ptr<Rules::Company> Company;
    /// Where they meet, if they are sent to a place.
    WorldPosition Meeting{};

    CommandKind Kind() const { return Command.Request.Kind; }
    bool IsAfterRest() const { return Match::IsAfterRest(Command.Request.Payload); }
    int Team() const { return Command.Actor->Team(); }
    /// What their player has clicked on.
    const WorldPosition& Place() const { return std::get<Payload::UnitsAt>(Command.Request.Payload).Position; }
};

}  // namespace Ordovan::Rules
