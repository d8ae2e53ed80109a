#include "Bootstrap/Shell.h"

#include <chrono>
#include <random>

#include "Base/Enums.h"
#include "Base/Log.h"
#include "Base/ThrownFrom.h"
#include "Bootstrap/PerformanceOverlay.h"
#include "Engine/Scene/Scene.h"
#include "Engine/System/Folders.h"
#include "Networking/Match/OnlineMatch.h"
#include "UI/Language/Language.h"
#include "UI/Language/Players.h"

namespace Ordovan::Bootstrap {

namespace {

/// The player sees the last building fall before they are told what it means.
constexpr double ResultDelay = 2.5;
/// Of all loading, what the match itself takes.
constexpr float MatchShare = 0.3f;

bool IsOver(Match::PlayedMatch& match) {
    const Match::TrainingLesson* lesson = match.Lesson();
    return match.Picture()->Phase == Match::MatchPhase::Ended || (lesson && lesson->IsOver());
}

std::int64_t UtcDay() {
    using namespace std::chrono;
    return floor<days>(system_clock::now()).time_since_epoch().count();
}

std::int32_t NewSeed() {
    return static_cast<std::int32_t>(std::random_device{}() >> 1);
}

/// What the player leaves open, the seed decides.
Hosting::MatchRequest RequestOf(const UI::MatchChoice& choice, std::int32_t seed = NewSeed()) {
    const bool isLesson = choice.Kind == Match::MatchKind::Training;
    Hosting::MatchRequest request =
        Hosting::MatchRequest::TryNormalize(choice.Kind, isLesson ? "random" : choice.Biome, seed, choice.Difficulty)
            .value();
    if (!isLesson) {
        request.HumanFaction = choice.Own;
        request.AiFaction = choice.Opponent.value_or(static_cast<Faction>(seed % 2));
    }
    request.IonStorms = choice.IonStorms;
    return request;
}

UI::LoadingScreen::Subject SubjectOf(const std::optional<Hosting::MatchRequest>& request) {
    if (!request) {
        return {.Biome = Networking::MatchDescriptor::Biome};
    }
    UI::LoadingScreen::Subject subject{.Biome = request->Biome};
    if (Match::IsContest(request->Kind)) {
        subject.Sides = {request->HumanFaction, request->AiFaction};
    }
    return subject;
}

/// The text on what is wrong with the player's profile; empty when all is well.
std::string_view TroubleOf(const Platform::LocalStore& store) {
    constexpr EnumTable<Platform::LocalStore::Trouble, std::string_view> Troubles{
        {"", "save_recovered", "save_damaged", "save_foreign", "save_unread", "save_unwritten", "save_unavailable"}};
    return Troubles[store.LastTrouble()];
}

}  // namespace

Shell::Shell(Engine::Node& node, const Stage& stage)
    : Component(node),
      stage_(stage),
      kit_(stage.Ui, stage.Backend, stage.Graphics.Stored, stage.Graphics.Platform,
           stage.Input.InUse == Engine::Device::Touchscreen),
      look_(kit_.LookOf(Faction::Vanguard)),
      quality_(node.AddChild("Quality").Add<Presentation::RenderQualityController>(stage.Graphics)),
      audio_(node.AddChild("Sound").Add<Presentation::AudioManager>(Engine::AssetFolder())),
      store_(stage_.Folder),
      preferences_(stage_, audio_, store_),
      usage_(stage_, kit_, quality_, *online_) {
    OnlineLobby::FindServer(*online_, stage_.Graphics.Stored);
    node.AddChild("Performance")
        .Add<PerformanceOverlay>(
            stage_, [this] { preferences_.Note(Now()); },
            [this] {
                // On a server, the rules are no business of this machine.
                const Battle* battle = CurrentBattle();
                const auto* match = battle ? dynamic_cast<const Hosting::LocalMatch*>(&battle->Match()) : nullptr;
                return match ? match->Times() : std::vector<Hosting::RuleTime>();
            });
    clicks_ = stage.Ui.ButtonPressed.Subscribe([this] { audio_.PlayCue("UiClick"); });
    keys_ = look_.AddCanvas("Keys", UI::Layer::Windows);
    keys_->OnKey = [this](Engine::Key key) {
        const bool isMeant = key == Engine::Key::O;
        if (isMeant) {
            OpenSettings();
        }
        return isMeant;
    };
    const Match::LocalProgress& progress = store_.Progress();
    if (!progress.TrainingCompleted && progress.Ai.Matches == 0) {
        choice_.Kind = Match::MatchKind::Training;
    }
    if (progress.Ai.Wins == 0) {
        // A normal opponent is at the gates before a newcomer knows the menus.
        choice_.Difficulty = "easy";
    }
}

Shell::Lobby::Lobby(Shell& shell)
    : View(shell.GetNode().AddChild("Diorama").Add<Diorama>(shell.stage_)),
      Screen(shell.look_, shell.choice_, shell.LobbyActions()) {
    Screen.SetLevel(shell.store_.Progress().Level());
    if (AccountWindow::IsInvited()) {
        Screen.RevealFriends();
    }
}

Shell::Loading::Loading(Shell& shell, MatchSource match, const Recipe& recipe)
    : Again(recipe),
      Screen(
          shell.look_, SubjectOf(recipe), recipe ? std::function<void()>() : [&shell] { shell.ShowLobby(); }),
      Work(shell.Load(*this, std::move(match))) {}

Shell::Fight::Fight(Shell& shell, Owned<Bootstrap::Battle> battle, const Recipe& recipe)
    : Again(recipe),
      Battle(std::move(battle)),
      Listening{Battle->RestartWanted.Subscribe([this, &shell] { shell.Play(*Again); }),
                Battle->SettingsWanted.Subscribe([&shell] { shell.OpenSettings(); }),
                Battle->LeaveWanted.Subscribe([this, &shell] { shell.Leave(*this); }),
                UI::LanguageChanged().Subscribe([this, &shell] {
                    if (Result) {
                        shell.ShowResult(*this);
                    }
                })} {
    Battle->CanRestart = Again.has_value();
    Battle->SaveTrouble = [&shell] { return shell.SaveTrouble(); };
    Battle->AreSettingsOpen = [&shell] { return shell.settings_ && shell.settings_->IsOpen(); };
}

void Shell::Play(const Hosting::MatchRequest& request) {
    const auto coming =
        std::make_shared<Coming<std::unique_ptr<Hosting::LocalMatch>>>(Beside(Hosting::CreateMatch, request));
    Play([coming] { return IsReady(*coming) ? coming->get() : nullptr; }, request);
}

void Shell::Play(MatchSource match, const Recipe& recipe) {
    next_ = [this, match = std::move(match), recipe] {
        Clear();
        shown_.emplace<Loading>(*this, match, recipe);
    };
}

void Shell::PlayElsewhere(Hosting::MatchRequest request) {
    if (request == RequestOf(choice_, request.Seed)) {
        // What was left to chance is drawn again.
        request = RequestOf(choice_);
    } else {
        request.Seed = NewSeed();
    }
    Play(request);
}

void Shell::PlayOnline() {
    Play(Networking::JoinMatch(online_, [this](const Match::PlayerPicture& lobby) {
        if (auto* loading = std::get_if<Loading>(&shown_)) {
            loading->Screen.ShowMissing(lobby);
        }
    }));
}

void Shell::MeetFriendsAgain() {
    next_ = [this] {
        OpenLobby();
        Friends().MeetAgain();
    };
}

void Shell::ShowLobby() {
    next_ = [this] { OpenLobby(); };
}

OnlineLobby& Shell::Friends() {
    if (!friends_) {
        friends_.emplace(look_, *online_, stage_.Graphics.Stored, choice_.Own, [this] { PlayOnline(); });
    }
    return *friends_;
}

std::string_view Shell::SaveTrouble() const {
    return store_.IsSaved() ? std::string_view() : TroubleOf(store_);
}

Battle* Shell::CurrentBattle() const {
    const auto* fight = std::get_if<Fight>(&shown_);
    return fight ? fight->Battle.get().Get() : nullptr;
}

void Shell::Update() {
    if (stage_.Window) {
        kit_.Update(*stage_.Window, static_cast<float>(GetScene().Time().UnscaledDelta));
    }
    preferences_.Update(Now());
    if (!kit_.Touch && stage_.Input.InUse == Engine::Device::Touchscreen && stage_.Input.Touches.empty()) {
        UseTouch();
    }
    if (next_) {
        std::exchange(next_, nullptr)();
    }
    online_->Update(Now());
    const auto* fight = std::get_if<Fight>(&shown_);
    usage_.Update(GetScene().Time(), CurrentBattle(), fight ? fight->Again : std::nullopt);
    std::visit([this](auto& shown) { Follow(shown); }, shown_);
    fight = std::get_if<Fight>(&shown_);
    Engine::Host::GuardBattle(fight && !fight->Over);
    const Battle* battle = CurrentBattle();
    Networking::PrivateRoom* room = online_->Room();
    // A battle against the computer waits for them.
    Engine::Host::GoOnUnseen(room && room->Current() && (!battle || battle->Match().IsOnline()));
    const auto* loading = std::get_if<Loading>(&shown_);
    if (room && ((loading && loading->Again) || (fight && fight->Again))) {
        // Without their friends.
        room->StandBack();
    }
    if (friends_) {
        friends_->Update();
    }
    if (settings_) {
        settings_->Update();
    }
}

void Shell::Destroyed() {
    if (const Battle* battle = CurrentBattle(); battle && battle->Match().IsOnline()) {
        OnlineLobby::LeaveMatchBehind(stage_.Graphics.Stored);
    }
    preferences_.Flush();
    OnlineLobby::SayGoodbye(*online_, Now());
    usage_.Finish(Now());
}

void Shell::UseTouch() {
    kit_.UseTouch(look_);
    const auto* loading = std::get_if<Loading>(&shown_);
    if (const Engine::Handle<Battle> battle = loading ? loading->Battle.get() : CurrentBattle()) {
        battle->UseTouch(kit_);
    } else if (std::holds_alternative<Lobby>(shown_) && !next_) {
        ShowLobby();
    }
}

void Shell::Clear() {
    settings_.reset();
    profile_.reset();
    friends_.reset();
    shown_.emplace<std::monostate>();
}

void Shell::OpenLobby() {
    Clear();
    audio_.Music.Play(Presentation::MusicMood::Peace);
    shown_.emplace<Lobby>(*this);
    Friends();
}

UI::LobbyScreen::Actions Shell::LobbyActions() {
    return {.Play = [this] { Play(RequestOf(choice_)); },
            .MeetFriends =
                [this](bool asAllies) {
                    Friends().Open(asAllies ? Networking::RoomMode::Coop : Networking::RoomMode::Pvp);
                },
            .RoomOfFriends = [this](bool asAllies) { return friends_ ? friends_->RoomText(asAllies) : ""; },
            .OpenProfile = [this] { OpenProfile(); },
            .OpenSettings = [this] { OpenSettings(); },
            .Quit = stage_.Quit,
            .Trouble =
                [this] {
                    const std::string_view trouble = TroubleOf(store_);
                    return trouble.empty() && !preferences_.AreKept() ? "save_unwritten" : trouble;
                }};
}

void Shell::OpenProfile() {
    profile_.emplace(look_, store_.Progress(), store_.IsSaved(), TroubleOf(store_));
}

void Shell::OpenSettings() {
    settings_.emplace(look_, UI::SettingsDesk{.Quality = quality_,
                                              .Scale = kit_.Scale,
                                              .Edges = kit_.Edges,
                                              .Audio = audio_,
                                              .Window = stage_.Window,
                                              .ChoosesSize = stage_.OwnWindow() != nullptr,
                                              .Stored = stage_.Graphics.Stored,
                                              .Website = stage_.Website,
                                              .IsPausing =
                                                  [this] {
                                                      const Battle* battle = CurrentBattle();
                                                      return battle && battle->CanWait();
                                                  },
                                              .Changed = [this] { preferences_.Note(Now()); }});
    settings_->Open();
}

void Shell::Follow(Lobby& lobby) {
    if (lobby.View) {
        lobby.View->ShowSide(choice_.Own);
        lobby.View->Frame(friends_ && friends_->IsAtAccount() ? Diorama::Framing::High
                          : friends_ && friends_->IsInRoom()  ? Diorama::Framing::Near
                                                              : Diorama::Framing::Around);
    }
    lobby.Screen.ShowView(lobby.View && lobby.View->IsShown(), static_cast<float>(GetScene().Time().UnscaledDelta));
    lobby.Screen.Update();
}

Gradual Shell::Load(Loading& loading, MatchSource source) {
    std::unique_ptr<Match::PlayedMatch> match;
    while (!(match = source())) {
        co_yield 0.0f;
    }
    loading.Screen.ShowMissing(*match->Picture());
    Engine::Node& node = GetNode().AddChild("Battle");
    node.SetActive(false);
    loading.Battle.reset(node.Add<Battle>(stage_, kit_, audio_, std::move(match)));
    for (Gradual building = loading.Battle->Build(); !building.Advance();) {
        loading.Screen.SetShare(MatchShare + (1 - MatchShare) * building.Share());
        if (loading.Battle->Match().IsOnline()) {
            // Others must not think that the player is gone.
            loading.Battle->Match().Advance(0);
        }
        co_yield building.Share();
    }
    node.SetActive(true);
    // Nobody sees it before its first picture is on all of it, the LightRehearsal is over, and models on its cards.
    co_yield 1.0f;
    co_yield 1.0f;
    do {
        co_yield 1.0f;
    } while (stage_.Window && kit_.Pictures.AreComing());
}

void Shell::Follow(Loading& loading) {
    const Recipe recipe = loading.Again;
    try {
        if (loading.Work.Advance()) {
            Owned<Battle> battle = std::move(loading.Battle);
            shown_.emplace<Fight>(*this, std::move(battle), recipe);
        }
    } catch (const Networking::NoMatchError& error) {
        HandleFailure(recipe, error.what());
    } catch (const std::exception& error) {
        Log::Exception("OV Shell", std::string("No battle could be started: ") + error.what() + ThrownFrom(error));
        HandleFailure(recipe, "tps_failed");
    }
}

void Shell::HandleFailure(const Recipe& recipe, std::string_view reason) {
    OpenLobby();
    const auto retry = [this, recipe] {
        if (recipe) {
            Play(*recipe);
        } else {
            PlayOnline();
        }
    };
    std::get<Lobby>(shown_).Failure.emplace(look_, reason,
                                            std::vector<UI::Question::Answer>{{"hub_retry", retry}, {"hub_close", {}}});
}

void Shell::Follow(Fight& fight) {
    Match::PlayedMatch& match = fight.Battle->Match();
    if (fight.Result) {
        fight.Result->SetShown(!profile_ || !profile_->IsOpen());
        fight.Result->Update(static_cast<float>(GetScene().Time().UnscaledDelta));
    } else {
        KeepLesson(match.Lesson());
        if (IsOver(match)) {
            HandleEnd(fight);
        }
    }
}

void Shell::HandleEnd(Fight& fight) {
    if (!fight.Over) {
        // At once: the player may close the game before they are told.
        Match::PlayedMatch& match = fight.Battle->Match();
        fight.Over = {.Earned = CollectReward(match), .ResultAt = Now() + (match.Lesson() ? 0 : ResultDelay)};
        fight.Battle->OpenMenu(false);
        if (match.IsOnline()) {
            OnlineLobby::ForgetMatch(stage_.Graphics.Stored);
            if (choice_.Kind == Match::MatchKind::Training) {
                // It was offered to a beginner, who is none any more.
                choice_.Kind = Match::MatchKind::Normal;
            }
            if (Networking::PrivateRoom* room = online_->Room()) {
                // Whom the server has thrown out learns that before the result.
                room->Refresh();
            }
        }
    }
    if (fight.IsGivenUp || Now() >= fight.Over->ResultAt) {
        ShowResult(fight);
    }
}

void Shell::KeepLesson(const Match::TrainingLesson* lesson) {
    if (lesson && lesson->Snapshot().Completed()) {
        store_.CompleteTraining();
        choice_.Kind = Match::MatchKind::Normal;
    }
}

void Shell::ShowResult(Fight& fight) {
    const auto picture = fight.Battle->Match().Picture();
    const bool isOnline = fight.Battle->Match().IsOnline();
    const bool isDismissed = isOnline && !online_->IsSignedIn();
    fight.Battle->ShowsPanels = false;
    std::function<void()> playAgain;
    if (fight.Again) {
        playAgain = [this, request = *fight.Again] { PlayElsewhere(request); };
    } else if (online_->IsSignedIn()) {
        playAgain = [this] { MeetFriendsAgain(); };
    }
    fight.Result.emplace(look_,
                         UI::MatchReport{.Kind = picture->Kind,
                                         .Verdict = picture->Verdict,
                                         .Seconds = picture->ElapsedSeconds,
                                         .Score = picture->Score,
                                         .Earned = fight.Over->Earned,
                                         .Trouble = isDismissed ? "account_dismissed" : SaveTrouble(),
                                         .IsOnline = isOnline,
                                         .Departures = UI::AbsenceTexts(*picture),
                                         .OwnYard = UI::NameOf(picture->Player.Faction, "ConstructionYard"),
                                         .EnemyYards = UI::YardsOfEnemies(*picture)},
                         UI::ResultScreen::Actions{
                             .PlayAgain = std::move(playAgain),
                             .OpenProfile = [this] { OpenProfile(); },
                             .OpenProgress = [this, stamp = picture->View->Stamp] { Friends().OpenProgress(stamp); },
                             .PlayOn =
                                 [this] {
                                     choice_.Kind = Match::MatchKind::Normal;
                                     choice_.Difficulty = "easy";
                                     Play(RequestOf(choice_));
                                 },
                             .Leave = [this] { ShowLobby(); }});
}

void Shell::Leave(Fight& fight) {
    Match::PlayedMatch& match = fight.Battle->Match();
    const Match::TrainingLesson* lesson = match.Lesson();
    if (lesson && lesson->Snapshot().Completed()) {
        HandleEnd(fight);
    } else if (Match::IsContest(match.Picture()->Kind) && match.Connection() != Match::ConnectionState::Elsewhere) {
        match.Forfeit();
        fight.Battle->OpenMenu(false);
        fight.IsGivenUp = true;
    } else {
        ShowLobby();
    }
}

std::optional<UI::MatchReport::Reward> Shell::CollectReward(Match::PlayedMatch& match) {
    const auto result = match.TryCreateAwardResult(UtcDay());
    if (!result) {
        return std::nullopt;
    }
    UI::MatchReport::Reward reward{.LevelBefore = store_.Progress().Level()};
    reward.Status = store_.Award(*result, reward.Xp);
    reward.LevelAfter = store_.Progress().Level();
    return reward;
}

}  // namespace Ordovan::Bootstrap
