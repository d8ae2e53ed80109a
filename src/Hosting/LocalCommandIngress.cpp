/*
 * Numbers the human's commands and passes them to the router of the bound match. Bind starts the
 * numbering anew for each match.
 */
#include "Hosting/LocalCommandIngress.h"

#include "Hosting/MatchSession.h"

namespace Ordovan::Hosting {

void LocalCommandIngress::Bind(MatchSession& match) {
    match_ = &match;
    lastSequence_ = 0;
}

const ActorHandle& LocalCommandIngress::Actor() const {
    return match_->Human();
}

const MatchStamp& LocalCommandIngress::Stamp() const {
    return match_->Rules().Stamp();
}

CommandResult LocalCommandIngress::Submit(CommandKind kind, CommandPayload payload) {
    // The 0 is only a placeholder: the other overload puts the next sequence in its place.
    return Submit(Actor(), {Stamp().MatchUid, Stamp().Epoch, 0, kind, std::move(payload)});
}

CommandResult LocalCommandIngress::Submit(const ActorHandle& actor, const CommandRequest& request) {
    CommandRouter& router = match_->Rules().Router;
    if (actor != Actor()) {
        // A null actor takes the place of the foreign one, and no sequence is used up, so the
        // human's numbering keeps its order.
        return router.Submit(nullptr, request);
    }
    lastSequence_ = NextCounter(lastSequence_);
    CommandRequest numbered = request;
    numbered.Sequence = lastSequence_;
    return router.Submit(actor, numbered);
}

}  // namespace Ordovan::Hosting
