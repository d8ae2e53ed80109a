#pragma once

#include "Core/AI/AiBlackboard.h"
#include "Core/AI/AiWorldView.h"
#include "Core/AI/BaseNodes.h"
#include "Core/View/PlayedMatch.h"

namespace Ordovan::Hosting {

using namespace Core;

struct MatchRules;

/// Builds a human's base and trains units, as a computer commander would, while the human leads the army. It orders in
/// the human's name, through the same door.
class BaseSteward {
public:
    /// All must outlive it.
    BaseSteward(MatchRules& rules, const ActorHandle& human, PlayedMatch& match);
    BaseSteward(const BaseSteward&) = delete;
    BaseSteward& operator=(const BaseSteward&) = delete;

    /// Decides once a second. `now` is the match clock.
    void Tick(double now);

private:
    struct Door final : ICommandIngress {
        explicit Door(PlayedMatch& match) : Match(match) {}
        CommandResult Submit(const ActorHandle&, const CommandRequest& request) override {
            return Match.Submit(request.Kind, request.Payload);
        }
        PlayedMatch& Match;
    };

    bool Build();
    /// Vehicles first: it saves for them while a factory waits, and fills the barracks with the rest.
    void Train();

    AiWorldView world_;
    Door door_;
    AiOrders orders_;
    AiBlackboard board_;
    std::size_t infantry_ = 0;
    std::size_t vehicles_ = 0;
    double nextDecision_ = 0;
};

}  // namespace Ordovan::Hosting
