#pragma once

// The single door through which commands reach the rules of a match.
//
//     CommandRouter router(authority, policy, faults);
//     router.RegisterHandler(CommandKind::SellBuilding, sellRules);
//     router.Submit(actor, request);   // Queued, or why not
//     router.Drain();                  // judges and carries out, in the order of admission
//
// A command is checked when it comes in and once more when it runs, for much may have changed in between. So handlers
// get only what belongs to this match, comes from an admitted player, fits its kind and names units of theirs.

#include <array>
#include <cstdint>
#include <deque>
#include <memory>
#include <vector>

#include "Base/Enums.h"
#include "Base/Event.h"
#include "Base/Faults.h"
#include "Rules/Commands/CommandHandler.h"
#include "Rules/State/MatchAuthority.h"

namespace Ordovan::Rules {

using namespace Match;

class CommandSession;

class CommandRouter final : public ICommandIngress {
public:
    CommandRouter(MatchAuthority& authority, ICommandPolicy& policy, Faults& faults);
    ~CommandRouter() override;

    /// The rule that carries out commands of this kind, for as long as there are any.
    void RegisterHandler(CommandKind kind, ICommandHandler& handler) {
        handlers_.at(static_cast<std::size_t>(kind)) = &handler;
    }

    /// A request sent again gets the answer that it has by now.
    CommandResult Submit(const ActorHandle& actor, const CommandRequest& request) override;

    /// Everybody may send commands as if none had come. For a match that is paused: only time that passes refills what
    /// they may send.
    void Refill();

    /// Runs all commands that wait, and answers one result for each. Those that come meanwhile wait for the next time.
    std::vector<CommandResult> Drain();

    /// Told of every command that was run or refused on the way, whoever drained it.
    Event<const ActorContext&, const CommandRequest&, const CommandResult&> Completed;

private:
    struct PendingCommand {
        std::shared_ptr<CommandSession> Session;
        CommandRequest Request;
        std::int64_t Ordinal;
    };

    /// The actor's session, new if need be. Sessions of those who lost admission go, so there are never more of them
    /// than players.
    std::shared_ptr<CommandSession> SessionOf(const ActorHandle& actor);
    /// Judges a request whose sender, match and rate are in order; queues it when all is well.
    CommandResult Admit(const std::shared_ptr<CommandSession>& session, const CommandRequest& request);
    CommandResult Execute(const PendingCommand& command);
    /// Accepted when nothing has come in the command's way since it was admitted.
    CommandStatus CheckAgain(const PendingCommand& command, std::vector<EntityKey>& selection);

    MatchAuthority& authority_;
    ICommandPolicy& policy_;
    Faults& faults_;
    std::array<ICommandHandler*, CountOf<CommandKind>> handlers_{};
    std::vector<std::shared_ptr<CommandSession>> sessions_;
    std::deque<PendingCommand> queue_;
    std::int64_t lastOrdinal_ = 0;
};

}  // namespace Ordovan::Rules
