#pragma once

// One match, from its first base to its last. It builds the rules, advances them frame by frame and tells how it ended.
// A restart is a new session. Humans take part through a HumanSeat.
//
//     MatchSession match(setup);
//     match.Start();
//     while (!match.Referee().Result()) match.Advance(1.0 / 30);

#include "Hosting/Computers/ComputerPlayers.h"
#include "Hosting/MatchReferee.h"
#include "Hosting/Modes/SandboxSupervisor.h"
#include "Hosting/Modes/TrainingCoach.h"
#include "Hosting/Players/MatchViews.h"
#include "Hosting/RuleTimes.h"
#include "Rules/MatchRules.h"
#include "Rules/Time/SimulationScheduler.h"

namespace Ordovan::Hosting {

class MatchSession final : private Rules::ISimulationJobs {
public:
    /// Throws what the rules throw when they can't be built from it.
    explicit MatchSession(Rules::MatchSetup setup);

    /// From the lobby into the running match; once.
    bool Start();
    /// Everything that happens in a match happens in here. `skipped` seconds pass on the match clock alone: nothing
    /// moves in them.
    void Advance(double dt, double skipped = 0);
    bool IsAdvancing() const { return isAdvancing_; }
    /// At the end of each advance.
    Event<> Advanced;
    /// The player is out, for this reason: all that is theirs goes at once, and nothing more comes. Not during an
    /// advance.
    void EliminateOwner(std::int64_t owner, std::string_view reason);

    Rules::MatchRules& Rules() { return rules_; }
    const Rules::MatchRules& Rules() const { return rules_; }
    MatchReferee& Referee() { return referee_; }
    const MatchReferee& Referee() const { return referee_; }
    const MatchViews& Views() const { return views_; }
    const ComputerPlayers& Computers() const { return computers_; }
    const RuleTimes& Times() const { return times_; }
    /// Null unless this is a match of that kind.
    Hosting::TrainingCoach* Lesson() { return coach_ ? &*coach_ : nullptr; }
    Hosting::SandboxSupervisor* Sandbox() { return sandbox_ ? &*sandbox_ : nullptr; }

private:
    void Run(Rules::SimulationJob job, double dt) override;

    Rules::MatchSetup setup_;
    Rules::MatchRules rules_;
    std::uint32_t fightShare_ = 0;
    MatchReferee referee_{rules_};
    MatchViews views_{rules_};
    Rules::SimulationScheduler scheduler_;
    ComputerPlayers computers_;
    std::optional<Hosting::TrainingCoach> coach_;
    std::optional<Hosting::SandboxSupervisor> sandbox_;
    bool isAdvancing_ = false;
    RuleTimes times_;
};

}  // namespace Ordovan::Hosting
