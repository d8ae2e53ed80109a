/*
 * Runs a match for the human at this machine and puts a fresh one in its place on a restart. The
 * constructor checks the setup and builds the session; each Advance moves it by a capped time,
 * gives the steward its turn and then carries out what was asked for meanwhile. Session, ingress
 * and steward belong together, so Restart renews or rebinds all three. While advancing_ is set,
 * Start, Forfeit and a nested Advance are refused, and Restart and Retire wait in pending_.
 */
#include "Hosting/LocalMatchHost.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Errors.h"
#include "Core/Economy/FactionCatalog.h"
#include "Definitions/ModeDefinitions.h"

namespace Ordovan::Hosting {
namespace {

/// The one participating human, or the one that the options name.
std::int64_t FindHuman(const std::vector<RosterEntry>& roster, std::optional<std::int64_t> wanted) {
    std::optional<std::int64_t> human;
    for (const RosterEntry& player : roster) {
        // With a wanted owner, everybody else is passed over. Given humans 1001 and 1002, no wish
        // throws at 1002, a wish for 1002 returns it, and a wish for a computer player finds
        // nobody and throws below.
        if (!player.Participating || player.Namespace != ActorNamespace::Human || (wanted && player.Owner != *wanted)) {
            continue;
        }
        if (human) {
            throw ArgumentError("Ambiguous local human; set LocalHumanOwner.", "roster");
        }
        human = player.Owner;
    }
    if (!human) {
        throw ArgumentError("A participating local human is required.", "roster");
    }
    return *human;
}

/// A Blitz match is one human against computers.
void CheckBlitzRoster(const std::vector<RosterEntry>& roster) {
    const auto count = [&](ActorNamespace wanted) {
        return std::ranges::count_if(
            roster, [&](const RosterEntry& player) { return player.Participating && player.Namespace == wanted; });
    };
    // Counts the whole roster, so a second participating human is refused here even when the
    // options name one of them.
    if (count(ActorNamespace::Human) != 1) {
        throw ArgumentError("Blitz requires exactly one participating Human roster member.", "roster");
    }
    if (count(ActorNamespace::Ai) == 0) {
        throw ArgumentError("Blitz requires at least one participating Ai roster member.", "roster");
    }
}

// Runs while the members are being initialised, so a bad setup throws before a session is built
// from it.
MatchSetup CheckedSetup(MatchSetup setup) {
    setup.Check();
    setup.HumanOwner = FindHuman(setup.Roster, setup.Options.LocalHumanOwner);
    if (setup.Kind == MatchKind::Blitz) {
        CheckBlitzRoster(setup.Roster);
    }
    return setup;
}

}  // namespace

// The members are built in the order of their declaration: the session needs the checked setup,
// and the ingress needs the session. The setup is kept because every restart builds its match from
// it.
LocalMatchHost::LocalMatchHost(std::shared_ptr<const MapBlueprint> blueprint, std::vector<RosterEntry> roster,
                               MatchKind kind, LocalMatchOptions options)
    : setup_(CheckedSetup({.Blueprint = std::move(blueprint),
                           .Roster = std::move(roster),
                           .Kind = kind,
                           .Options = std::move(options)})),
      session_(std::make_unique<MatchSession>(setup_)),
      ingress_(*session_) {
    AppointSteward();
}

void LocalMatchHost::AppointSteward() {
    // A steward is made with the rules of one session, so the former one has to go before another
    // is appointed.
    steward_.reset();
    if (setup_.Options.HumanHasSteward) {
        steward_.emplace(session_->Rules(), HumanOwner(), ingress_);
    }
}

bool LocalMatchHost::Start() {
    return !advancing_ && session_->Start();
}

AdvanceReport LocalMatchHost::Advance(double dt) {
    if (advancing_) {
        return {FrameStatus::Reentrant, dt, 0};
    }
    // Written as a negation so that NaN is refused too: every comparison with it is false. Zero
    // passes.
    if (!(dt >= 0 && std::isfinite(dt))) {
        return {FrameStatus::InvalidElapsedTime, dt, 0};
    }
    // With MaxFrameSeconds at 0.25, a dt of 2 accepts 0.25; the other 1.75 seconds are not made up
    // for later.
    AdvanceReport report{FrameStatus::Advanced, dt, std::min(dt, setup_.Options.MaxFrameSeconds)};
    {
        // The flag has to be down again before CatchUp runs, else Restart and Retire would only
        // put the request back into pending_.
        const ScopedFlag advancing(advancing_);
        report.Status = session_->Advance(report.AcceptedSeconds);
        if (steward_) {
            steward_->Tick(ServerTime());
        }
    }
    hostTime_ += report.AcceptedSeconds;
    CatchUp();
    return report;
}

void LocalMatchHost::CatchUp() {
    // Taken out before it is acted on, since Restart does not clear it: left in place, it would
    // start the match anew after every frame.
    const Pending pending = std::exchange(pending_, Pending::Nothing);
    if (pending == Pending::Retirement) {
        Retire();
    } else if (pending != Pending::Nothing) {
        Restart(pending == Pending::RestartAndStart);
    }
}

bool LocalMatchHost::Restart(bool autoStart) {
    // Retirement is final. A restart asked for after it is refused, while a retirement asked for
    // after a restart replaces it.
    if (session_->IsRetired() || pending_ == Pending::Retirement) {
        return false;
    }
    if (advancing_) {
        // True means here that the wish is noted; a later one in the same advance replaces it.
        pending_ = autoStart ? Pending::RestartAndStart : Pending::Restart;
        return true;
    }
    // When the new match can't be built, the old one stays. It is kept until all have let go of it.
    const auto old = std::exchange(session_, std::make_unique<MatchSession>(setup_));
    old->Retire();
    ingress_.Bind(*session_);
    AppointSteward();
    ++generation_;
    if (autoStart) {
        session_->Start();
    }
    // Raised last, so that listeners find the new session, ingress, steward and generation in
    // place.
    session_->Rules().Faults.Guard("restart", [this] { Rebound.Raise(); });
    return true;
}

bool LocalMatchHost::TrySandboxReset() {
    // Measured in host time, which runs on through restarts, while the match clock belongs to the
    // session that is replaced. Were the cooldown 5, a reset at 12 would allow the next at 17.
    if (Kind() != MatchKind::Sandbox ||
        (lastSandboxReset_ && hostTime_ - *lastSandboxReset_ < ModeDefinitions::Sandbox.ResetCooldown)) {
        return false;
    }
    lastSandboxReset_ = hostTime_;
    return Restart();
}

bool LocalMatchHost::Forfeit() {
    return !advancing_ && session_->Referee().Forfeit(HumanTeam());
}

void LocalMatchHost::Retire() {
    if (advancing_) {
        pending_ = Pending::Retirement;
        return;
    }
    pending_ = Pending::Nothing;
    session_->Retire();
}

Faction LocalMatchHost::FactionOf(std::int64_t owner) const {
    return FactionCatalog::FactionOf(State(), owner);
}

std::shared_ptr<const ViewProjection> LocalMatchHost::CreateView(bool withEvents) {
    // Each call replaces lastView_, which the following call hands to Take; a retired session sets
    // it to null.
    lastView_ = session_->IsRetired() ? nullptr : session_->Views().Take(HumanOwner(), lastView_, withEvents);
    return lastView_;
}

double LocalMatchHost::BlitzRemainingSeconds() const {
    if (Kind() != MatchKind::Blitz || session_->IsRetired()) {
        return 0;
    }
    const auto deadline = State().Deadline();
    // Without a deadline in the state, the full duration is shown. A deadline of 605 with the
    // clock at 200 leaves 405, and a passed one leaves 0.
    return deadline ? std::max(0.0, *deadline - ServerTime()) : ModeDefinitions::Blitz.Duration;
}

std::optional<BlitzReplayMetadata> LocalMatchHost::CaptureBlitzReplay() const {
    if (Kind() != MatchKind::Blitz || Phase() != MatchPhase::Ended) {
        return std::nullopt;
    }
    return BlitzReplayMetadata{Blueprint().Biome(), setup_.Options.AiDifficulty};
}

std::optional<LocalMatchResult> LocalMatchHost::TryCreateAwardResult(std::int64_t utcDay) const {
    const auto& result = Result();
    // The outcome is asked first because there may be no result yet, and the short circuit then
    // skips the dereference.
    if (Outcome() == LocalMatchOutcome::None || result->Reason == "integrity") {
        return std::nullopt;
    }
    const auto outcome = [&] {
        // Tested before the outcome, so an abandoned match counts as Forfeit whichever side it
        // went to.
        if (result->Reason == "abandon") {
            return LocalAwardOutcome::Forfeit;
        }
        switch (Outcome()) {
            case LocalMatchOutcome::Victory:
                return LocalAwardOutcome::Win;
            case LocalMatchOutcome::Defeat:
                return LocalAwardOutcome::Loss;
            // None was ruled out above, so this is the draw.
            default:
                return LocalAwardOutcome::Draw;
        }
    };
    return LocalMatchResult{.MatchKey = "local:" + Stamp().MatchUid.ToString(),
                            .Kind = Kind(),
                            .Difficulty = setup_.Options.AiDifficulty,
                            .Outcome = outcome(),
                            .Ended = Phase() == MatchPhase::Ended,
                            .Acted = session_->Feedback().HasActed(),
                            .ElapsedSeconds = ElapsedSeconds(),
                            .UtcDay = utcDay};
}

}  // namespace Ordovan::Hosting
