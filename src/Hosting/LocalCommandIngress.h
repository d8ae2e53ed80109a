#pragma once

// How the human at this machine gives orders. One lives as long as its host and follows it into every new match.
//
//     ingress.Submit(CommandKind::Move, CommandPayload::UnitsAt({7, 8}, {120, 0, 300}));

#include "Core/Match/Commands.h"

namespace Ordovan::Hosting {

using namespace Core;

class MatchSession;

class LocalCommandIngress final : public ICommandIngress {
public:
    explicit LocalCommandIngress(MatchSession& match) { Bind(match); }

    /// From now on, orders go to this match.
    void Bind(MatchSession& match);

    const ActorHandle& Actor() const;
    const MatchStamp& Stamp() const;

    CommandResult Submit(CommandKind kind, CommandPayload payload);
    /// The request gets the next sequence, whatever it carried. Anybody but the human is refused.
    CommandResult Submit(const ActorHandle& actor, const CommandRequest& request) override;

private:
    MatchSession* match_ = nullptr;
    std::int64_t lastSequence_ = 0;
};

}  // namespace Ordovan::Hosting
