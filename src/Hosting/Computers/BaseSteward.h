#pragma once

#include "Core/AI/AiBlackboard.h"
#include "Core/AI/AiWorldView.h"
#include "Core/AI/BaseNodes.h"
#include "Core/View/PlayedMatch.h"

namespace Ordovan::Hosting {

struct MatchRules;

/// Builds a human's base and trains units, as a computer commander would, while the human leads the army. It orders in
/// the human's name, through the same door.
class BaseSteward {
public:
    /// All must outlive it.
    BaseSteward(MatchRules& rules, const Core::ActorHandle& human, Core::PlayedMatch& match);
    BaseSteward(const BaseSteward&) = delete;
    BaseSteward& operator=(const BaseSteward&) = delete;

    /// Decides once a second. `now` is the match clock.
    void Tick(double now);

private:
    struct Door final : Core::ICommandIngress {
        explicit Door(Core::PlayedMatch& match) : Match(match) {}
        Core::CommandResult Submit(const Core::ActorHandle&, const Core::CommandRequest& request) override {
            return Match.Submit(request.Kind, request.Payload);
        }
        Core::PlayedMatch& Match;
    };

    bool Build();
    /// Vehicles first: it saves for them while a factory waits, and fills the barracks with the rest.
    void Train();

    Core::AiWorldView world_;
    Door door_;
    Core::AiOrders orders_;
    Core::AiBlackboard board_;
    std::size_t infantry_ = 0;
    std::size_t vehicles_ = 0;
    double nextDecision_ = 0;
};

}  // namespace Ordovan::Hosting
