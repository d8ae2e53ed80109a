// Plays one match without a picture, as fast as it can, and reports how it went: a line a match minute on standard
// error, and a line of JSON on standard output at the end.

#include <algorithm>
#include <chrono>
#include <iostream>
#include <memory>

#include "Base/Enums.h"
#include "Base/Errors.h"
#include "Base/Json.h"
#include "Base/Text.h"
#include "BattleRecord.h"
#include "Beginner.h"
#include "Commanders/ComputerCommanders.h"
#include "Hosting/MatchDigest.h"
#include "Hosting/MatchSession.h"
#include "Hosting/Start/NewMap.h"
#include "MatchArguments.h"
#include "Rules/Maps/MapGenerator.h"
#include "Rules/Maps/SliceBlueprintFactory.h"
#include "Rusher.h"

using namespace Ordovan;
using namespace Match;
using namespace Rules;
using namespace Commanders;
using namespace Ordovan::Hosting;
using namespace Ordovan::Tools;

namespace {

constexpr std::string_view Usage =
    "usage: ordovan-match --biome temperate --seed 12 [--kind normal|blitz] [--opponents 1..3]\n"
    "                     [--difficulty easy|normal|hard] [--commanders-only [--first easy|normal|hard]]\n"
    "                     [--minutes 30] [--map-only] [--repeatable] [--side 1|2] [--fixed-map]\n"
    "                     [--beginner | --rush flamethrowers|grenadiers|carriers|gunships|engineers]\n"
    "\n"
    "The log of a game names each new match in words that are understood here, too:\n"
    "\n"
    "    ordovan-match temperate 12 hard blitz vanguard against=syndicate\n";

constexpr double StepSeconds = 1.0 / 30;
// The player that a script plays, that the first difficulty applies to, and whose first lost
// building is reported.
constexpr std::int64_t FirstOwner = 1001;

using Stopwatch = std::chrono::steady_clock;

// Taken from the steady clock, so a change of the system time does not disturb it.
double SecondsSince(Stopwatch::time_point start) {
    return std::chrono::duration<double>(Stopwatch::now() - start).count();
}

/// What the map is made from.
std::uint32_t NumberOf(const MatchArguments& arguments) {
    return static_cast<std::uint32_t>(arguments.Match.Seed);
}

// Wraps the usual commanders to give the first player a difficulty of its own; all others keep
// that of their seat. The value is captured by copy, so the factory does not depend on how long
// the arguments live.
HostAiFactory CommandersOf(const MatchArguments& arguments) {
    return [first = arguments.First](const HostAiContext& seat) {
        return ComputerCommanders()({.Actor = seat.Actor,
                                     .Commands = seat.Commands,
                                     .World = seat.World,
                                     .Difficulty = seat.World.Owner() == FirstOwner ? first : seat.Difficulty,
                                     .Personality = seat.Personality});
    };
}

MatchSetup SetupOf(const MatchArguments& arguments) {
    MatchSetup setup = Hosting::SetupOf(arguments.Match);
    setup.Roster.front().Team = arguments.Side;
    // Turns team 1 into 2 and 2 into 1.
    setup.Roster.back().Team = 3 - arguments.Side;
    // Each further opponent is a copy of the last one with the next owner number. This comes after
    // the teams are set, so that all of them share the opponents' team. If the last owner is 1002,
    // three opponents are 1002, 1003 and 1004.
    for (int i = 1; i < arguments.Opponents; ++i) {
        setup.Roster.push_back(setup.Roster.back());
        ++setup.Roster.back().Owner;
    }
    // With commanders only, the first seat goes to a computer as well, and no human owner is set.
    if (arguments.CommandersOnly) {
        setup.Roster.front().Namespace = ActorNamespace::Ai;
    } else {
        setup.HumanOwner = FirstOwner;
    }
    setup.Options.DeadlineSeconds = arguments.Minutes * 60;
    setup.Options.AiFactory = CommandersOf(arguments);
    if (arguments.Repeatable) {
        // Uses the same number as the map, so that one seed settles both.
        setup.Options.Ids = SeededIds(NumberOf(arguments));
    }
    return setup;
}

void ReportMinute(const MatchSession& match, BattleRecord& record) {
    // Rounded rather than cut off, since the sum of many steps can fall just short: 119.97 seconds
    // still count as minute 2.
    std::cerr << "minute " << static_cast<int>(match.Referee().ElapsedSeconds() / 60 + 0.5);
    for (const RosterEntry& player : match.Rules().State().Roster()) {
        const SideRecord& side = record.Of(player.Owner);
        std::cerr << "  |  " << player.Owner << ": " << static_cast<int>(match.Rules().Economy.GetCredits(player.Owner))
                  << " credits, " << side.Buildings << " buildings, " << side.Units << " units, " << side.UnitsLost
                  << " lost";
    }
    std::cerr << std::endl;
}

// Takes the times by value because it sorts them, the most costly in total first.
void ReportSlowRules(std::vector<RuleTime> times) {
    constexpr std::size_t Most = 8;
    std::ranges::sort(times, std::ranges::greater(), &RuleTime::Seconds);
    std::cerr << "slowest rules, in ms of all and at once:";
    // Bounded by the size, as a span must not be asked for more elements than it has.
    for (const RuleTime& time : std::span(times).first(std::min(times.size(), Most))) {
        std::cerr << "  |  " << time.Rule << ' ' << ToText(1000 * time.Seconds, 0) << ", "
                  << ToText(1000 * time.Longest, 1);
    }
    std::cerr << std::endl;
}

std::string_view NameOf(const std::optional<MatchVerdict>& verdict) {
    // In the order of MatchOutcome, which picks the name. A match without a verdict is called
    // "none" below.
    constexpr EnumTable<MatchOutcome, std::string_view> Names{{"victory", "defeat", "draw"}};
    return verdict ? Names[verdict->Outcome] : "none";
}

/// Plays until the match is decided or the time is up. Answers how many seconds each step took.
std::vector<double> Play(MatchSession& match, ScriptedPlayer* player, BattleRecord& record, double seconds) {
    std::vector<double> steps;
    // The half rounds to 30, where the bare division could come out just under it and be cut to
    // 29.
    const auto stepsPerSecond = static_cast<std::size_t>(1 / StepSeconds + 0.5);
    while (!match.Referee().Result() && match.Referee().ElapsedSeconds() < seconds) {
        const auto start = Stopwatch::now();
        match.Advance(StepSeconds);
        // Inside the measured time, so the script's own work counts as part of the step. Without a
        // script the match just advances.
        if (player) {
            player->Play();
        }
        steps.push_back(SecondsSince(start));
        // Looks once every 30 steps, which is a second of the match. Looking costs a snapshot of
        // all entities, and it stays outside the measured step.
        if (steps.size() % stepsPerSecond == 0) {
            record.Observe(*match.Rules().State().SnapshotEntities(), match.Referee().ElapsedSeconds());
        }
        // Every 1800 steps. That is also a multiple of 30, so the record has just been brought up
        // to date for the report.
        if (steps.size() % (60 * stepsPerSecond) == 0) {
            ReportMinute(match, record);
        }
    }
    // The match may end between two looks; this one catches the losses of the last part of a
    // second.
    record.Observe(*match.Rules().State().SnapshotEntities(), match.Referee().ElapsedSeconds());
    return steps;
}

void AddMap(JsonWriter& json, const MapBlueprint& map) {
    json.Add("map", map.BlueprintHash())
        .Add("obstacles", map.Obstacles().size())
        .Add("cells", map.ResourceFields().size());
}

// The mask keeps the lower 31 bits, so the signed seed is never negative: 0x80000005 becomes 5.
MapBlueprint FixedMap(const MatchArguments& arguments) {
    return SliceBlueprintFactory::CreateTemperate(static_cast<std::int32_t>(NumberOf(arguments) & 0x7fffffff));
}

std::unique_ptr<MatchSession> MakeMatch(const MatchArguments& arguments) {
    Announce(arguments.Match);
    MatchSetup setup = SetupOf(arguments);
    // Both ways to a map end here, so the blueprint is in the setup before the session is made
    // from it.
    const auto make = [&](std::shared_ptr<const MapBlueprint> map) {
        setup.Blueprint = std::move(map);
        return std::make_unique<MatchSession>(setup);
    };
    return arguments.FixedMap ? make(std::make_shared<const MapBlueprint>(FixedMap(arguments)))
                              : OnNewMap(arguments.Match.Biome, NumberOf(arguments), make);
}

// Plays a whole match and writes its figures into the same object as those of the map.
void AddMatch(JsonWriter& json, const MatchArguments& arguments) {
    const auto made = MakeMatch(arguments);
    MatchSession& match = *made;
    AddMap(json, *match.Rules().Setup.Blueprint);
    match.Start();
    // Taken after Start and before the first step, so that the starting units and buildings do not
    // count as built.
    BattleRecord record(*match.Rules().State().SnapshotEntities());

    // Leaves out the making of the map and the session.
    const auto start = Stopwatch::now();
    // Declared after the session, so it is destroyed before the match it plays in. It stays null
    // when neither script was asked for, and Beginner wins if both were.
    std::unique_ptr<ScriptedPlayer> player;
    if (arguments.Beginner) {
        player = std::make_unique<Beginner>(match, FirstOwner);
    } else if (arguments.Rush) {
        player = std::make_unique<Rusher>(match, FirstOwner, *arguments.Rush);
    }
    // One second more than the deadline in SetupOf, which leaves the referee time to decide at the
    // deadline before the loop gives up.
    std::vector<double> steps = Play(match, player.get(), record, arguments.Minutes * 60 + 1);
    const double wallSeconds = SecondsSince(start);
    // Sorted for the two figures below: the last is the slowest, and the middle one is the median.
    // Of an even number, the upper of the two middle ones is taken, so of 4 steps the third.
    std::ranges::sort(steps);
    ReportSlowRules(match.Times().All());

    const auto& result = match.Referee().Result();
    // The verdict is that of the chosen side, while the winner is given by team. Without a result,
    // the reason is empty and the winner is 0.
    json.Add("outcome", NameOf(match.Referee().VerdictFor(arguments.Side)))
        .Add("reason", result ? result->Reason : "")
        .Add("winnerTeam", result ? result->WinnerTeam : 0)
        .Add("matchSeconds", match.Referee().ElapsedSeconds())
        .Add("wallSeconds", wallSeconds)
        .Add("entities", match.Rules().State().EntityCount())
        .Add("unitsBuilt", record.Total().UnitsBuilt)
        .Add("unitsLost", record.Total().UnitsLost)
        .Add("refineriesBuilt", record.Total().RefineriesBuilt)
        .Add("kinds", record.Kinds())
        .Add("firstBuildingLost", record.Of(FirstOwner).FirstBuildingLostAt)
        .Add("faults", Faults::Total())
        .Add("slowestStepMs", 1000 * steps.back())
        .Add("medianStepMs", 1000 * steps[steps.size() / 2])
        .Add("digest", DigestOf(match.Rules()));
}

// Writes the JSON once, at the end, and keeps it the only thing that this code prints to standard
// output in a run; the progress goes to standard error.
void Run(const MatchArguments& arguments) {
    std::cout << WriteJson([&](JsonWriter& json) {
        // Only generates the map and describes it, without making a session.
        if (arguments.MapOnly) {
            AddMap(json, arguments.FixedMap
                             ? FixedMap(arguments)
                             : MapGenerator::Generate(arguments.Match.Biome,
                                                      MapGenerator::SeedFromNumber(NumberOf(arguments))));
        } else {
            AddMatch(json, arguments);
        }
    }) << std::endl;
}

}  // namespace

int main(int count, char** words) {
    // Looked for before anything is parsed, so that help comes even beside arguments that would be
    // refused.
    if (std::any_of(words + 1, words + count, [](std::string_view word) { return word == "--help"; })) {
        std::cout << Usage;
        return 0;
    }
    MatchArguments arguments;
    // Parsed apart from the run, so that a wrong argument gets the usage and exit code 2, while a
    // failure in the match itself gives 1.
    try {
        arguments = MatchArguments::Parse({words + 1, words + count});
    } catch (const ArgumentError& error) {
        std::cerr << "ordovan-match: " << error.what() << "\n\n" << Usage;
        return 2;
    }
    try {
        // The JSON is written even if there were faults; they only turn the exit code into 1.
        Run(arguments);
        // What went wrong in it stands in the log.
        return Faults::Total() > 0 ? 1 : 0;
    } catch (const std::exception& error) {
        std::cerr << "ordovan-match: " << error.what() << std::endl;
        return 1;
    }
}
