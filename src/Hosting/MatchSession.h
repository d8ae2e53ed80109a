#pragma once

// One match, from its first base to its last. It builds the rules, advances them frame by frame and tells how it ended.
// A restart is a new session.
//
//     MatchSession match(setup);
//     match.Start();
//     while (!match.Referee().Result()) match.Advance(1.0 / 30);

#include "Core/Match/Time/SimulationScheduler.h"
#include "Core/Modes/SandboxSupervisor.h"
#include "Core/Modes/TrainingCoach.h"
#include "Core/Rules/MatchRules.h"
#include "Hosting/Computers/ComputerPlayers.h"
#include "Hosting/MatchReferee.h"
#include "Hosting/Players/HumanFeedback.h"
#include "Hosting/Players/MatchViews.h"

namespace Ordovan::Hosting {

class MatchSession final : private Core::ISimulationJobs {
public:
    /// `setup` must outlive the match. Throws what the rules throw when they can't be built from it.
    explicit MatchSession(const Core::MatchSetup& setup);

    /// From the lobby into the running match; once.
    bool Start();
    /// Everything that happens in a match happens in here. `skipped` seconds pass on the match clock alone: nothing
    /// moves in them.
    void Advance(double dt, double skipped = 0);
    bool IsAdvancing() const { return isAdvancing_; }
    /// Everything of one player is removed at once. Not during an advance.
    void EliminateOwner(std::int64_t owner);
    /// Nobody plays it any more: it stands still from now on.
    void Retire();
    bool IsRetired() const { return isRetired_; }

    /// What has gone wrong since this match was built, in any part of the program.
    std::int64_t FaultCount() const { return Faults::Total() - faultsBefore_; }

    Core::MatchRules& Rules() { return rules_; }
    const Core::MatchRules& Rules() const { return rules_; }
    MatchReferee& Referee() { return referee_; }
    const MatchReferee& Referee() const { return referee_; }
    HumanFeedback& Feedback() { return feedback_; }
    const HumanFeedback& Feedback() const { return feedback_; }
    const MatchViews& Views() const { return views_; }
    /// Null unless this is a match of that kind.
    Core::TrainingCoach* Lesson() { return coach_ ? &*coach_ : nullptr; }
    Core::SandboxSupervisor* Sandbox() { return sandbox_ ? &*sandbox_ : nullptr; }
    /// The right of the human at this machine to command; null when only computers play.
    const Core::ActorHandle& Human() const { return human_; }

private:
    void Run(Core::SimulationJob job, double dt) override;

    std::int64_t faultsBefore_ = Faults::Total();
    Core::MatchRules rules_;
    MatchReferee referee_{rules_};
    MatchViews views_{rules_};
    Core::SimulationScheduler scheduler_;
    Core::ActorHandle human_;
    HumanFeedback feedback_{rules_, human_};
    ComputerPlayers computers_;
    std::optional<Core::TrainingCoach> coach_;
    std::optional<Core::SandboxSupervisor> sandbox_;
    bool isAdvancing_ = false;
    bool isRetired_ = false;
};

}  // namespace Ordovan::Hosting
