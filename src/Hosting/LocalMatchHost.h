#pragma once

// The match that is played at this machine. The application starts it, advances it every frame and asks it for all
// that the player may see; the player's orders go in through Ingress.
//
//     LocalMatchHost host(blueprint, {{1001, 1, ActorNamespace::Human}, {2001, 2, ActorNamespace::Ai}});
//     host.Start();
//     host.Advance(secondsSinceLastFrame);
//
// A restart plays the same map anew: whoever holds something of the old match takes it again when Rebound is raised.

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Core/Profile/LocalMatchResult.h"
#include "Hosting/AdvanceReport.h"
#include "Hosting/BaseSteward.h"
#include "Hosting/LocalCommandIngress.h"
#include "Hosting/MatchSession.h"
#include "Hosting/PlayerReadModels.h"

namespace Ordovan::Hosting {

using namespace Core;

/// What to play again after a Blitz match: the same country and opponents, on another map.
struct BlitzReplayMetadata {
    std::string Biome;
    std::string Difficulty;

    bool operator==(const BlitzReplayMetadata&) const = default;
};

/// What the steered unit can do besides, and how many seconds more that lasts, and until it can do it again.
struct PossessedAbility {
    UnitAbilityKind Kind{};
    double ActiveSeconds = 0;
    double CooldownSeconds = 0;
};

class LocalMatchHost {
public:
    /// Throws ArgumentError when map, players and options don't go together, and InvalidOperationError when the map
    /// has no room for a base: try another one then.
    LocalMatchHost(std::shared_ptr<const MapBlueprint> blueprint, std::vector<RosterEntry> roster,
                   MatchKind kind = MatchKind::Normal, LocalMatchOptions options = {});

    bool Start();
    AdvanceReport Advance(double dt);
    /// The same map from the beginning. During an advance, it waits until that is done.
    bool Restart(bool autoStart = true);
    bool CanRestart() const { return Phase() == MatchPhase::Ended; }
    /// A sandbox match may start anew every few seconds.
    bool TrySandboxReset();
    /// The human gives up.
    bool Forfeit();
    /// The player has left. The last state can still be read. During an advance, it waits until that is done.
    void Retire();
    /// Raised when another match has taken the place of the old one.
    Event<> Rebound;

    const MapBlueprint& Blueprint() const { return *setup_.Blueprint; }
    MatchKind Kind() const { return setup_.Kind; }
    std::int64_t HumanOwner() const { return setup_.HumanOwner; }
    int HumanTeam() const { return State().TeamOf(HumanOwner()); }
    Faction FactionOf(std::int64_t owner) const;
    /// How many matches there were, this one included.
    std::int64_t Generation() const { return generation_; }

    const MatchState& State() const { return session_->Rules().State(); }
    const MatchStamp& Stamp() const { return State().Stamp(); }
    MatchPhase Phase() const { return State().Phase(); }
    /// The match clock.
    double ServerTime() const { return session_->Rules().Clock.Now; }
    /// Rises whenever a new picture is due.
    std::int64_t FeedSequence() const { return session_->Views().Sequence(); }
    /// What the human and his team see now; with what just happened, or only how things stand. Null once retired.
    std::shared_ptr<const ViewProjection> CreateView(bool withEvents = true);

    LocalCommandIngress& Ingress() { return ingress_; }
    HumanFeedback& Feedback() { return session_->Feedback(); }
    /// Null unless this is a match of that kind. They go with their match.
    LocalTrainingControl* Training() { return session_->Training(); }
    LocalSandboxControl* Sandbox() { return session_->Sandbox(); }

    // The human steers one of his units in first person: see PossessionDrivers

    bool IsPossessed(const EntityKey& unit) const { return session_->Rules().Possession.IsPossessed(unit); }
    /// None when he steers it now, else why not.
    PossessionRefusal TryBeginPossession(const EntityKey& unit);
    std::optional<EntityKey> TryEndPossession();
    bool SubmitPossessionInput(const PossessionInput& input);
    std::optional<PossessedTurret> TryGetPossessedTurret() const;
    /// None when the unit has none.
    std::optional<PossessedAbility> TryGetPossessedAbility() const;
    /// False when it has none, or the order is refused at once.
    bool TryUsePossessedAbility();

    LocalMatchOutcome Outcome() const { return session_->Referee().OutcomeFor(HumanTeam()); }
    /// None until the match is decided.
    const std::optional<MatchResult>& Result() const { return session_->Referee().Result(); }
    /// As the result screen has it; see MatchReferee.
    std::string ResultCode() const { return session_->Referee().ResultCodeFor(HumanTeam()); }
    /// 0 unless this is a Blitz match.
    double BlitzRemainingSeconds() const;
    /// None unless this is a Blitz match that has ended.
    std::optional<BlitzReplayMetadata> CaptureBlitzReplay() const;
    double ElapsedSeconds() const { return session_->Referee().ElapsedSeconds(); }
    /// None when the match earns nothing whatever its end: lessons, sandboxes and matches that broke down or go on.
    std::optional<LocalMatchResult> TryCreateAwardResult(std::int64_t utcDay) const;

    /// What the human may know of his own affairs. Take it anew whenever you ask.
    PlayerReadModels Own() const { return {session_->Rules(), HumanOwner()}; }

private:
    /// Asked for during an advance.
    enum class Pending { Nothing, Restart, RestartAndStart, Retirement };

    void CatchUp();
    void AppointSteward();

    MatchSetup setup_;
    std::unique_ptr<MatchSession> session_;
    LocalCommandIngress ingress_;
    std::optional<BaseSteward> steward_;
    std::int64_t generation_ = 1;
    std::shared_ptr<const ViewProjection> lastView_;
    bool advancing_ = false;
    Pending pending_ = Pending::Nothing;
    /// Seconds advanced in all matches together.
    double hostTime_ = 0;
    std::optional<double> lastSandboxReset_;
};

}  // namespace Ordovan::Hosting
