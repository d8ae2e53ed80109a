/*
 * Hosts a match for one human at this machine. The setup is checked and its human found before the
 * session exists; then each Advance runs the session, takes a new picture for the player and
 * raises events for what the player's feedback has gathered. Once there is a verdict or the match
 * has ended, results for awards and replays can be read from its state.
 */
#include "Hosting/LocalMatch.h"

#include <algorithm>
#include <utility>

#include "Base/Errors.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

/// The only human who takes part, or the one who is wanted.
std::int64_t FindHuman(const std::vector<RosterEntry>& roster, std::int64_t wanted) {
    // A wanted owner of 0 means no choice. With humans 1 and 2 taking part, 0 throws as ambiguous,
    // 2 returns 2, and 3 throws because nobody matches.
    std::optional<std::int64_t> human;
    for (const RosterEntry& player : roster) {
        if (!player.Participating || player.Namespace != ActorNamespace::Human ||
            (wanted != 0 && player.Owner != wanted)) {
            continue;
        }
        if (human) {
            throw ArgumentError("Ambiguous local human; set HumanOwner.", "roster");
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
    // Checked apart from FindHuman, which accepts a second human as long as HumanOwner picks one
    // of them; Blitz does not.
    if (count(ActorNamespace::Human) != 1) {
        throw ArgumentError("Blitz requires exactly one participating Human roster member.", "roster");
    }
    if (count(ActorNamespace::Ai) == 0) {
        throw ArgumentError("Blitz requires at least one participating Ai roster member.", "roster");
    }
}

MatchSetup CheckedSetup(MatchSetup setup) {
    // Check comes first, so the roster is searched only after it has passed. From here on
    // HumanOwner names a participating human.
    setup.Check();
    setup.HumanOwner = FindHuman(setup.Roster, setup.HumanOwner);
    if (setup.Kind == MatchKind::Blitz) {
        CheckBlitzRoster(setup.Roster);
    }
    return setup;
}

LocalAwardOutcome AwardOutcomeOf(const MatchVerdict& verdict) {
    // Asked before the outcome: an abandoned match is a forfeit, whatever outcome the verdict
    // carries.
    if (verdict.Reason == "abandon") {
        return LocalAwardOutcome::Forfeit;
    }
    switch (verdict.Outcome) {
        case MatchOutcome::Victory:
            return LocalAwardOutcome::Win;
        case MatchOutcome::Defeat:
            return LocalAwardOutcome::Loss;
        // Whatever is neither victory nor defeat counts as a draw.
        default:
            return LocalAwardOutcome::Draw;
    }
}

}  // namespace

// The setup has been moved away by the time player_ is built, so HumanOwner is read from the
// rules, where CheckedSetup has already filled it in. The first picture is taken here, so there is
// one before the first Advance.
LocalMatch::LocalMatch(MatchSetup setup)
    : session_(CheckedSetup(std::move(setup))), player_(session_, Rules().Setup.HumanOwner) {
    session_.Start();
    player_.TakePicture();
}

void LocalMatch::Advance(double seconds) {
    if (seconds == 0) {
        // Paused: whoever plays alone may take their time to order a lot.
        session_.Rules().Router.Refill();
    }
    // A long frame is cut, not caught up: with a limit of 0.25, a frame of 2 seconds moves the
    // match by 0.25 and the rest is lost.
    session_.Advance(std::min(seconds, Rules().Setup.Options.MaxFrameSeconds));
    player_.TakePicture();
    // Raised last, so that listeners find the session advanced and the picture already new.
    RaiseEvents();
}

// Takes the gathered feedback kind by kind: all answers first, then salvages, then steering
// refusals. The order in which entries of different kinds came about is not kept.
void LocalMatch::RaiseEvents() {
    for (const CommandAnswer& answer : player_.Feedback().TakeAnswers()) {
        Answered.Raise(answer);
    }
    for (const double credits : player_.Feedback().TakeSalvages()) {
        Salvaged.Raise(credits);
    }
    for (const PossessionRefusal refusal : player_.Feedback().TakeSteeringRefusals()) {
        SteeringRefused.Raise(refusal);
    }
}

std::optional<LocalMatchResult> LocalMatch::TryCreateAwardResult(std::int64_t utcDay) const {
    const MatchState& state = Rules().State();
    // The verdict is that of the player's team, and without one there is no result.
    const auto verdict = session_.Referee().VerdictFor(player_.Team());
    if (!verdict) {
        return std::nullopt;
    }
    return LocalMatchResult{.MatchKey = "local:" + state.MatchUid().ToString(),
                            .Kind = state.Kind(),
                            .Difficulty = Rules().Setup.Options.AiDifficulty,
                            .Outcome = AwardOutcomeOf(*verdict),
                            .Ended = state.Phase() == MatchPhase::Ended,
                            .Acted = player_.Feedback().HasActed(),
                            .ElapsedSeconds = session_.Referee().ElapsedSeconds(),
                            .UtcDay = utcDay};
}

std::optional<BlitzReplayMetadata> LocalMatch::CaptureBlitzReplay() const {
    const MatchState& state = Rules().State();
    const MatchSetup& setup = Rules().Setup;
    // Only a Blitz match that has ended gives metadata; before that, and for any other kind, the
    // answer is empty.
    if (state.Kind() != MatchKind::Blitz || state.Phase() != MatchPhase::Ended) {
        return std::nullopt;
    }
    return BlitzReplayMetadata{.Biome = setup.Blueprint->Biome(),
                               .Difficulty = setup.Options.AiDifficulty,
                               .IonStorms = setup.Options.IonStorms,
                               .HumanFaction = FactionCatalog::FactionOf(state, setup.HumanOwner),
                               .AiFaction = FactionCatalog::FactionOf(state, setup.FindOpponent())};
}

}  // namespace Ordovan::Hosting
