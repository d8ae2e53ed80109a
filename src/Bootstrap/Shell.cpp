#include "Bootstrap/Shell.h"

#include <chrono>
#include <random>

#include "Base/Log.h"
#include "Bootstrap/PerformanceOverlay.h"
#include "Engine/Scene/Scene.h"
#include "Engine/System/Folders.h"
#include "Networking/Match/OnlineMatch.h"
#include "UI/Screens/LoadingScreen.h"
#include "UI/Screens/LobbyScreen.h"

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

std::int64_t UtcDay() {
    using namespace std::chrono;
    return floor<days>(system_clock::now()).time_since_epoch().count();
}

std::int32_t NewSeed() {
    return static_cast<std::int32_t>(std::random_device{}() >> 1);
}

Hosting::MatchRequest RequestOf(const UI::MatchChoice& choice) {
    const std::int32_t seed = NewSeed();
    const bool isLesson = choice.Kind == Core::MatchKind::Training;
    Hosting::MatchRequest request =
        Hosting::MatchRequest::TryNormalize(choice.Kind, isLesson ? "temperate" : choice.Biome, seed, choice.Difficulty)
            .value();
    if (!isLesson) {
        request.HumanFaction = choice.Own;
        request.AiFaction = choice.Opponent.value_or(static_cast<Faction>(seed % 2));
    }
    if (Core::IsContest(choice.Kind)) {
        request.IonStorms = choice.IonStorms;
    }
    return request;
}

/// The text on how the player's progress is kept.
std::string_view StateOf(const Platform::LocalStore& store) {
    constexpr std::string_view troubles[] = {
        "profilePersistence_saved", "save_recovered",  "save_damaged", "save_foreign", "save_unread",
        "save_unwritten",           "save_unavailable"};
    return troubles[static_cast<std::size_t>(store.LastTrouble())];
}

}  // namespace

Shell::Shell(Engine::Node& node, const Stage& stage)
    : Component(node),
      stage_(stage),
      kit_(stage.Ui, stage.Backend, stage.Graphics.Stored, stage.Graphics.Platform),
      look_(kit_.LookOf(Faction::Vanguard)),
      quality_(node.AddChild("Quality").Add<Presentation::RenderQualityController>(stage.Graphics)),
      audio_(node.AddChild("Sound").Add<Presentation::AudioManager>(Engine::AssetFolder())),
      store_(stage_.Folder),
      preferences_(stage_, audio_, store_),
      usage_(stage_, quality_, *online_) {
    node.AddChild("Performance").Add<PerformanceOverlay>(stage_, [this] { preferences_.Note(Now()); });
    clicks_ = stage.Ui.ButtonPressed.Subscribe([this] { audio_.PlayCue("UiClick"); });
    const Core::LocalProgress& progress = store_.Progress();
    if (!progress.TrainingCompleted && progress.Ai.Matches == 0) {
        choice_.Kind = Core::MatchKind::Training;
    }
}

void Shell::Play(const Hosting::MatchRequest& request) {
    const auto coming =
        std::make_shared<Coming<std::unique_ptr<Hosting::LocalMatch>>>(Beside(Hosting::CreateMatch, request));
    Play([coming] { return IsReady(*coming) ? coming->get() : nullptr; });
    request_ = request;
}

void Shell::Play(MatchSource match) {
    request_.reset();
    next_ = std::move(match);
}

void Shell::Repeat() {
    if (request_) {
        Play(Hosting::MatchRequest(*request_));
    }
}

void Shell::PlayOnline() {
    Play(Networking::JoinMatch(online_));
}

OnlineLobby& Shell::Friends() {
    if (!friends_) {
        friends_.emplace(look_, *online_, stage_.Graphics.Stored, [this] { PlayOnline(); });
    }
    return *friends_;
}

void Shell::PlayChoice() {
    Play(RequestOf(choice_));
}

void Shell::PlayAgain() {
    if (request_) {
        request_->Seed = NewSeed();
        Repeat();
    }
}

void Shell::Update() {
    if (stage_.Window) {
        kit_.Update(*stage_.Window, static_cast<float>(GetScene().Time().UnscaledDelta));
    }
    preferences_.Update(Now());
    if (!kit_.Touch && stage_.Input.InUse == Engine::Device::Touchscreen && stage_.Input.Touches.empty()) {
        UseTouch();
    }
    if (lobbyWanted_) {
        OpenLobby();
    }
    if (next_) {
        Begin(std::exchange(next_, nullptr));
    }
    online_->Update(Now());
    usage_.Update(GetScene().Time(), CurrentBattle());
    if (loading_) {
        ContinueLoading();
    } else if (battle_ && !screen_) {
        KeepLesson();
        if (IsOver(battle_->Match())) {
            HandleEnd();
        }
    }
    if (diorama_) {
        diorama_->ShowSide(choice_.Own);
    }
    if (screen_) {
        screen_->Update();
    }
    if (friends_) {
        friends_->Update();
    }
    if (settings_) {
        settings_->Update();
    }
}

void Shell::UseTouch() {
    kit_.UseTouch(look_);
    if (Battle* battle = CurrentBattle()) {
        battle->UseTouch(kit_);
    } else if (screen_ && !loading_) {
        lobbyWanted_ = true;
    }
}

void Shell::Clear() {
    loading_.reset();
    question_.reset();
    settings_.reset();
    profile_.reset();
    friends_.reset();
    screen_.reset();
    resultAt_.reset();
    reward_.reset();
    if (battle_) {
        battle_->GetNode().Destroy();
    }
    if (diorama_) {
        diorama_->GetNode().Destroy();
    }
}

void Shell::Begin(MatchSource match) {
    Clear();
    loading_ = Load(std::move(match));
}

void Shell::OpenLobby() {
    lobbyWanted_ = false;
    Clear();
    audio_.Music.Play(Presentation::MusicMood::Peace);
    diorama_ = GetNode().AddChild("Diorama").Add<Diorama>(stage_);
    auto lobby = std::make_unique<UI::LobbyScreen>(
        look_, choice_,
        UI::LobbyScreen::Actions{
            .Play = [this] { PlayChoice(); },
            .MeetFriends =
                [this](bool asAllies) {
                    Friends().Open(asAllies ? Networking::RoomMode::Coop : Networking::RoomMode::Pvp);
                },
            .OpenProfile = [this] { OpenProfile(); },
            .OpenSettings = [this] { OpenSettings(); },
            .Quit = stage_.Quit,
            .Trouble =
                [this] {
                    return store_.LastTrouble() == Platform::LocalStore::Trouble::None ? std::string_view()
                                                                                       : StateOf(store_);
                }});
    lobby->SetLevel(store_.Progress().Level());
    screen_ = std::move(lobby);
}

void Shell::OpenSettings() {
    settings_.emplace(look_, UI::SettingsDesk{.Quality = quality_,
                                              .Scale = kit_.Scale,
                                              .Edges = kit_.Edges,
                                              .Audio = audio_,
                                              .Window = stage_.OwnWindow(),
                                              .Stored = stage_.Graphics.Stored,
                                              .Website = stage_.Website,
                                              .Changed = [this] { preferences_.Note(Now()); }});
    settings_->Open();
}

void Shell::OpenProfile() {
    profile_.emplace(look_, store_.Progress(), StateOf(store_));
}

Gradual Shell::Load(MatchSource source) {
    auto screen = request_ ? std::make_unique<UI::LoadingScreen>(look_)
                           : std::make_unique<UI::LoadingScreen>(look_, [this] { ShowLobby(); });
    UI::LoadingScreen& progress = *screen;
    screen_ = std::move(screen);
    std::unique_ptr<Core::PlayedMatch> match;
    while (!(match = source())) {
        co_yield 0.0f;
    }
    Engine::Node& node = GetNode().AddChild("Battle");
    node.SetActive(false);
    battle_ = node.Add<Battle>(stage_, kit_, audio_, std::move(match));
    battle_->CanRestart = request_.has_value();
    listening_ = {battle_->RestartWanted.Subscribe([this] { Repeat(); }),
                  battle_->SettingsWanted.Subscribe([this] { OpenSettings(); }),
                  battle_->LeaveWanted.Subscribe([this] { LeaveBattle(); })};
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
    OpenLobby();
    question_.emplace(look_, "tps_failed",
                      std::vector<UI::Question::Answer>{{"hub_retry",
                                                         [this] {
                                                             if (request_) {
                                                                 Repeat();
                                                             } else {
                                                                 PlayOnline();
                                                             }
                                                         }},
                                                        {"hub_close", {}}});
}

void Shell::HandleEnd() {
    if (!reward_) {
        // At once: the player may close the game before they are told.
        reward_ = CollectReward();
        battle_->OpenMenu(false);
    }
    if (!resultAt_) {
        resultAt_ = Now() + (battle_->Match().Lesson() ? 0 : ResultDelay);
    }
    if (Now() >= *resultAt_) {
        ShowResult();
    }
}

void Shell::KeepLesson() {
    const Core::TrainingLesson* lesson = battle_->Match().Lesson();
    if (lesson && lesson->Snapshot().Completed() && !store_.Progress().TrainingCompleted) {
        store_.CompleteTraining();
        choice_.Kind = Core::MatchKind::Normal;
    }
}

void Shell::ShowResult() {
    const auto picture = battle_->Match().Picture();
    screen_ = std::make_unique<UI::ResultScreen>(
        look_,
        UI::MatchReport{.Kind = picture->Kind,
                        .Verdict = picture->Verdict,
                        .Seconds = picture->ElapsedSeconds,
                        .Score = picture->Score,
                        .Earned = *reward_,
                        .Trouble = store_.IsSaved() ? "" : StateOf(store_)},
        UI::ResultScreen::Actions{
            .PlayAgain = request_ ? [this] { PlayAgain(); } : std::function<void()>(),
            .OpenProgress = [this, stamp = picture->View->Stamp] { Friends().OpenProgress(stamp); },
            .PlayOn =
                [this] {
                    UI::MatchChoice next = choice_;
                    next.Difficulty = "easy";
                    Play(RequestOf(next));
                },
            .Leave = [this] { ShowLobby(); }});
}

void Shell::LeaveBattle() {
    const Core::TrainingLesson* lesson = battle_->Match().Lesson();
    if (lesson && lesson->Snapshot().Completed()) {
        HandleEnd();
    } else if (Core::IsContest(battle_->Match().Picture()->Kind)) {
        battle_->Match().Forfeit();
        battle_->OpenMenu(false);
        resultAt_ = Now();
    } else {
        ShowLobby();
    }
}

std::optional<UI::MatchReport::Reward> Shell::CollectReward() {
    const auto result = battle_->Match().TryCreateAwardResult(UtcDay());
    if (!result) {
        return std::nullopt;
    }
    UI::MatchReport::Reward reward{.LevelBefore = store_.Progress().Level()};
    reward.Status = store_.Award(*result, reward.Xp);
    reward.LevelAfter = store_.Progress().Level();
    return reward;
}

}  // namespace Ordovan::Bootstrap
