#include "Bootstrap/Online/UsageReport.h"

#include <array>
#include <cmath>

#include "Base/Enums.h"
#include "Engine/System/DeviceFacts.h"
#include "UI/Screens/SettingsWindow.h"

namespace Ordovan::Bootstrap {

using namespace Match;

namespace {

std::string ModeOf(const PlayerPicture& picture, bool isOnline) {
    constexpr EnumTable<MatchKind, const char*> kinds{{"normal", "training", "sandbox", "blitz"}};
    return isOnline ? "online" : kinds[picture.Kind];
}

std::string ResultOf(const std::optional<MatchVerdict>& verdict) {
    constexpr EnumTable<MatchOutcome, const char*> outcomes{{"win", "loss", "draw"}};
    return verdict ? outcomes[verdict->Outcome] : "quit";
}

}  // namespace

UsageReport::UsageReport(const Stage& stage, const Presentation::RenderQualityController& quality,
                         Networking::Online& online)
    : stage_(stage),
      quality_(quality),
      online_(online),
      telemetry_(ORDOVAN_VERSION, stage.Window ? Engine::DeviceFacts::Read().Platform : "test") {}

std::string UsageReport::Tier() const {
    constexpr std::array<const char*, 3> tiers{"low", "medium", "high"};
    return tiers[static_cast<std::size_t>(quality_.Effective())];
}

void UsageReport::Update(const Engine::Clock& time, const Battle* battle) {
    readyAt_ = readyAt_.value_or(time.UnscaledNow);
    telemetry_.SetAllowed(stage_.Window && stage_.Graphics.Stored.GetInt(UI::SettingsWindow::ReportsKey, 0) == 1);
    if (!telemetry_.IsAllowed()) {
        match_.reset();
        return;
    }
    if (!hasGreeted_) {
        Greet();
    }
    const auto picture = battle ? battle->Match().Picture() : nullptr;
    if (match_ && (!picture || picture->View->Stamp != match_->Stamp)) {
        End();
    }
    if (picture) {
        if (!match_) {
            Begin(*picture, !battle->Match().CanPause());
        }
        Follow(*picture, battle->Match().Lesson());
        if (time.Scale > 0) {
            telemetry_.SampleFrame(time.UnscaledNow, time.UnscaledDelta, match_->Mode, Tier());
        }
    }
    telemetry_.Update(time.UnscaledNow, online_.Http());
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
                                       {"mobile", device.Kind == Engine::PlatformKind::Mobile}});
    telemetry_.Track("load_done", {{"secs", std::nearbyint(100 * *readyAt_) / 100}});
}

void UsageReport::Begin(const PlayerPicture& picture, bool isOnline) {
    match_ = Course{.Stamp = picture.View->Stamp, .Mode = ModeOf(picture, isOnline), .IsOnline = isOnline};
    telemetry_.ResetFrames();
    telemetry_.Track("match_start", {{"mode", match_->Mode}, {"online", isOnline}, {"tier", Tier()}});
}

void UsageReport::Follow(const PlayerPicture& picture, const TrainingLesson* lesson) {
    match_->Seconds = picture.ElapsedSeconds;
    match_->Verdict = picture.Verdict;
    const int step = lesson ? lesson->Snapshot().Step : -1;
    if (step >= 0 && step != match_->Step) {
        match_->Step = step;
        telemetry_.Track("training_step",
                         {{"step", std::int64_t{step}}, {"secs", std::nearbyint(10 * match_->Seconds) / 10}});
    }
}

void UsageReport::End() {
    telemetry_.Track("match_end", {{"mode", match_->Mode},
                                   {"online", match_->IsOnline},
                                   {"result", ResultOf(match_->Verdict)},
                                   {"reason", match_->Verdict ? match_->Verdict->Reason : "left"},
                                   {"dur", match_->Seconds},
                                   {"tstep", std::int64_t{match_->Step}}});
    telemetry_.ResetFrames();
    match_.reset();
}

}  // namespace Ordovan::Bootstrap
