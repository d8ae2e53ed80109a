#pragma once

// One match, from its first base to its last. It builds the rules, advances them frame by frame and tells how it ended.
// A restart is a new session. Humans take part through a HumanSeat.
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
#include "Hosting/Players/MatchViews.h"

namespace Ordovan::Hosting {

class MatchSession final : private Core::ISimulationJobs {
public:
    /// Throws what the rules throw when they can't be built from it.
    explicit MatchSession(Core::MatchSetup setup);

    /// From the lobby into the running match; once.
    bool Start();
    /// Everything that happens in a match happens in here. `skipped` seconds pass on the match clock alone: nothing
    /// moves in them.
    void Advance(double dt, double skipped = 0);
    bool IsAdvancing() const { return isAdvancing_; }
    /// At the end of each advance.
    Event<> Advanced;
    /// The player gives up: all that is theirs goes at once, and nothing more comes. Not during an advance.
    void EliminateOwner(std::int64_t owner);

    Core::MatchRules& Rules() { return rules_; }
    const Core::MatchRules& Rules() const { return rules_; }
    MatchReferee& Referee() { return referee_; }
    const MatchReferee& Referee() const { return referee_; }
    const MatchViews& Views() const { return views_; }
    /// Null unless this is a match of that kind.
    Core::TrainingCoach* Lesson() { return coach_ ? &*coach_ : nullptr; }
    Core::SandboxSupervisor* Sandbox() { return sandbox_ ? &*sandbox_ : nullptr; }

private:
    void Run(Core::SimulationJob job, double dt) override;

    Core::MatchSetup setup_;
    Core::MatchRules rules_;
    int fightShare_ = 0;
    MatchReferee referee_{rules_};
    MatchViews views_{rules_};
    Core::SimulationScheduler scheduler_;
    ComputerPlayers computers_;
    std::optional<Core::TrainingCoach> coach_;
    std::optional<Core::SandboxSupervisor> sandbox_;
    bool isAdvancing_ = false;
};

}  // namespace Ordovan::Hosting
