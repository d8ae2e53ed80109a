#include "Bootstrap/Online/UsageReport.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <cmath>

#include "Base/Enums.h"
#include "Engine/System/DeviceFacts.h"
#include "Engine/System/Host.h"
#include "UI/Screens/SettingsWindow.h"

namespace Ordovan::Bootstrap {

using namespace Match;

namespace {

/// How long a player waits for the last reports after the game has gone.
constexpr std::chrono::seconds LongestGoodbye{1};

const auto ProgramStart = std::chrono::steady_clock::now();

double SecondsSinceStart() {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - ProgramStart).count();
}

double Round(double value, double steps) {
    return std::nearbyint(value * steps) / steps;
}

/// As far as frames tell of it, all matches on servers are one kind.
constexpr const char* OnlineMode = "online";

std::string ModeOf(const PlayerPicture& picture) {
    constexpr EnumTable<MatchKind, const char*> kinds{{"normal", "training", "sandbox", "blitz"}};
    return kinds[picture.Kind];
}

std::string ModeOf(Networking::PrivateRoom* room) {
    return room && room->Current() ? std::string(ToWire(room->Current()->Mode)) : OnlineMode;
}

}  // namespace

UsageReport::UsageReport(const Stage& stage, const UI::InterfaceKit& kit,
                         const Presentation::RenderQualityController& quality, Networking::Online& online)
    : stage_(stage),
      kit_(kit),
      quality_(quality),
      online_(online),
      telemetry_(ORDOVAN_VERSION, stage.Window ? Engine::DeviceFacts::Read().Platform : "test") {
    if (stage.Window) {
        pausing_ = stage.Window->PauseChanged.Subscribe([this](bool paused) {
            if (paused) {
                telemetry_.Hurry();
            }
        });
    }
}

std::string UsageReport::Tier() const {
    constexpr EnumTable<Engine::RenderQuality, std::string_view> Tiers{{"low", "medium", "high"}};
    return std::string(Tiers[quality_.Effective()]);
}

void UsageReport::Update(const Engine::Clock& time, const Battle* battle,
                         const std::optional<Hosting::MatchRequest>& terms) {
    readyAt_ = readyAt_ ? readyAt_ : SecondsSinceStart();
    telemetry_.SetAllowed(stage_.Window && stage_.MayReport &&
                          stage_.Graphics.Stored.GetInt(UI::SettingsWindow::ReportsKey, 0) == 1);
    if (!telemetry_.IsAllowed()) {
        match_.reset();
        return;
    }
    if (!hasGreeted_) {
        Greet();
    }
    const auto picture = battle ? battle->Match().Picture() : nullptr;
    if (match_ && (!picture || picture->View->Stamp != match_->Stamp)) {
        Leave();
    }
    if (picture && !match_) {
        Begin(*picture, terms);
    }
    if (picture && !match_->IsOver) {
        if (time.Scale > 0) {
            telemetry_.SampleFrame(time.UnscaledNow, time.UnscaledDelta, match_->Terms ? match_->Mode : OnlineMode,
                                   Tier());
        }
        Follow(*picture, battle->Match().Lesson());
    }
    telemetry_.Update(time.UnscaledNow, online_.Http());
}

void UsageReport::Finish(double now) {
    Leave();
    // A page that closes can't wait, but its browser sends what has begun.
    const auto end = std::chrono::steady_clock::now() +
                     (Engine::Host::Kind() == Engine::PlatformKind::Browser ? std::chrono::seconds(0) : LongestGoodbye);
    do {
        telemetry_.Hurry();
        telemetry_.Update(now, online_.Http());
        Engine::Host::SleepUntil(std::min(end, std::chrono::steady_clock::now() + std::chrono::milliseconds(5)));
    } while (telemetry_.IsSending() && std::chrono::steady_clock::now() < end);
}

void UsageReport::Greet() {
    hasGreeted_ = true;
    const Engine::DeviceFacts device = Engine::DeviceFacts::Read();
    telemetry_.Track("session_start", {{"os", device.System},
                                       {"device", device.Model},
                                       {"gpu", device.Graphics},
                                       {"gapi", device.GraphicsInterface},
                                       {"mem", std::int64_t{device.MemoryMegabytes}},
                                       {"gmem", std::int64_t{device.GraphicsMemoryMegabytes}},
                                       {"cores", std::int64_t{device.Cores}},
                                       {"sw", std::int64_t{stage_.Window->Width()}},
                                       {"sh", std::int64_t{stage_.Window->Height()}},
                                       {"lang", UI::CurrentLanguage() == UiLocale::Ro ? "ro" : "en"},
                                       {"tier", Tier()},
                                       {"touch", kit_.Touch},
                                       {"mobile", device.Kind == Engine::PlatformKind::Mobile}});
    telemetry_.Track("load_done", {{"secs", Round(*readyAt_, 100)}});
}

void UsageReport::Begin(const PlayerPicture& picture, const std::optional<Hosting::MatchRequest>& terms) {
    match_ =
        Course{.Stamp = picture.View->Stamp, .Terms = terms, .Mode = terms ? ModeOf(picture) : ModeOf(online_.Room())};
    telemetry_.ResetFrames();
    Networking::Telemetry::Facts facts{{"mode", match_->Mode}, {"online", !terms}};
    if (terms) {
        facts.insert(facts.end(), {{"biome", terms->Biome},
                                   {"diff", terms->Difficulty},
                                   {"fac", std::string(ToWire(terms->HumanFaction))},
                                   {"aifac", std::string(ToWire(terms->AiFaction))}});
    }
    facts.insert(facts.end(), {{"tier", Tier()}, {"touch", kit_.Touch}});
    telemetry_.Track("match_start", facts);
}

void UsageReport::Follow(const PlayerPicture& picture, const TrainingLesson* lesson) {
    match_->Seconds = picture.ElapsedSeconds;
    match_->Verdict = picture.Verdict;
    match_->IsOver = picture.Phase == MatchPhase::Ended || (lesson && lesson->IsOver());
    const int step = lesson ? lesson->Snapshot().Step : -1;
    if (step >= 0 && step != match_->Step) {
        match_->Step = step;
        telemetry_.Track("training_step", {{"step", std::int64_t{step}}, {"secs", Round(match_->Seconds, 10)}});
    }
    if (match_->IsOver) {
        End();
    }
}

void UsageReport::Leave() {
    if (match_ && !match_->IsOver) {
        End();
    }
    match_.reset();
}

void UsageReport::End() {
    constexpr EnumTable<MatchOutcome, const char*> outcomes{{"win", "loss", "draw"}};
    const auto& verdict = match_->Verdict;
    const bool isOnline = !match_->Terms;
    // Who leaves their friends early is told apart from who loses.
    const bool hasLeft = !match_->IsOver || (isOnline && verdict == MatchVerdict{MatchOutcome::Defeat, "abandon"});
    const std::string result = hasLeft ? "quit" : verdict ? outcomes[verdict->Outcome] : "none";
    const std::string reason = hasLeft ? "left" : isOnline ? "ended" : verdict ? verdict->Reason : "";
    Networking::Telemetry::Facts facts{{"mode", match_->Mode},
                                       {"online", isOnline},
                                       {"result", result},
                                       {"reason", reason},
                                       {"dur", Round(match_->Seconds, 10)}};
    if (!isOnline) {
        facts.insert(facts.end(), {{"biome", match_->Terms->Biome}, {"tstep", std::int64_t{match_->Step}}});
    }
    telemetry_.Track("match_end", facts);
    telemetry_.ResetFrames();
    telemetry_.Hurry();
}

}  // namespace Ordovan::Bootstrap
