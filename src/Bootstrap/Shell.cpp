#include "Bootstrap/Shell.h"

#include <limits>

#include "Base/Log.h"
#include "Engine/Scene/Scene.h"
#include "Engine/System/Folders.h"
#include "UI/Screens/LoadingScreen.h"
#include "UI/Screens/ResultScreen.h"

namespace Ordovan::Bootstrap {

namespace {

/// The player sees the last building fall before they are told what it means.
constexpr double ResultDelay = 2.5;
/// Of all loading, what the match itself takes.
constexpr float MatchShare = 0.3f;

bool IsOver(Core::PlayedMatch& match) {
    const Core::TrainingLesson* lesson = match.Lesson();
    return match.Picture()->Phase == Core::MatchPhase::Ended || (lesson && lesson->IsOver());
}

}  // namespace

Shell::Shell(Engine::Node& node, const Stage& stage)
    : Component(node),
      stage_(stage),
      kit_(stage.Ui, stage.Backend, stage.Graphics.Stored, stage.Graphics.Platform),
      look_(kit_.LookOf(Faction::Vanguard)),
      quality_(node.AddChild("Quality").Add<Presentation::RenderQualityController>(stage.Graphics)),
      audio_(node.AddChild("Sound").Add<Presentation::AudioManager>(Engine::AssetFolder())) {}

void Shell::Play(const MatchRequest& request) {
    request_ = request;
    Play(std::async(std::launch::async,
                    [request]() -> std::unique_ptr<Core::PlayedMatch> { return CreateMatch(request, true); }));
}

void Shell::Play(ComingMatch match) {
    next_ = std::move(match);
}

void Shell::Update() {
    if (stage_.Window) {
        kit_.Update(*stage_.Window, static_cast<float>(GetScene().Time().UnscaledDelta));
    }
    if (next_) {
        Begin(std::move(*next_));
        next_.reset();
    }
    if (loading_) {
        ContinueLoading();
    } else if (battle_ && !screen_ && IsOver(battle_->Match())) {
        HandleEnd();
    }
    if (screen_) {
        screen_->Update();
    }
}

void Shell::Begin(ComingMatch match) {
    loading_.reset();
    question_.reset();
    resultAt_.reset();
    if (battle_) {
        battle_->GetNode().Destroy();
    }
    loading_ = Load(std::move(match));
}

Gradual Shell::Load(ComingMatch match) {
    auto screen = std::make_unique<UI::LoadingScreen>(look_);
    UI::LoadingScreen& progress = *screen;
    screen_ = std::move(screen);
    while (!IsReady(match)) {
        co_yield 0.0f;
    }
    Engine::Node& node = GetNode().AddChild("Battle");
    node.SetActive(false);
    battle_ = node.Add<Battle>(stage_, kit_, audio_, match.get());
    restarting_ = battle_->RestartWanted.Subscribe([this] {
        if (request_) {
            Play(*request_);
        }
    });
    for (Gradual building = battle_->Build(); !building.Advance();) {
        progress.SetShare(MatchShare + (1 - MatchShare) * building.Share());
        co_yield building.Share();
    }
    node.SetActive(true);
    screen_.reset();
}

void Shell::ContinueLoading() {
    try {
        if (loading_->Advance()) {
            loading_.reset();
        }
    } catch (const std::exception& error) {
        Log::Warning("OV Shell", std::string("No battle could be started: ") + error.what());
        HandleFailure();
    }
}

void Shell::HandleFailure() {
    loading_.reset();
    if (battle_) {
        battle_->GetNode().Destroy();
    }
    question_.emplace(look_, "tps_failed", std::vector<UI::Question::Answer>{{"hub_retry", [this] {
                                                                                  if (request_) {
                                                                                      Play(*request_);
                                                                                  }
                                                                              }}});
}

void Shell::HandleEnd() {
    if (!resultAt_) {
        resultAt_ = Now() + ResultDelay;
        battle_->SetPaused(false);
    } else if (Now() >= *resultAt_) {
        screen_ = std::make_unique<UI::ResultScreen>(look_, battle_->Match().Picture()->Verdict, [this] {
            if (request_) {
                request_->Seed = request_->Seed % std::numeric_limits<std::int32_t>::max() + 1;
                Play(*request_);
            }
        });
    }
}

}  // namespace Ordovan::Bootstrap
