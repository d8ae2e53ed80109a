#include "Bootstrap/Shell.h"

#include "Base/Enums.h"
#include "Bootstrap/MatchTerms.h"
#include "Bootstrap/PerformanceOverlay.h"
#include "Engine/Scene/Scene.h"
#include "Engine/System/Folders.h"

namespace Ordovan::Bootstrap {
namespace {

/// The text on what is wrong with what the player has saved; empty when all is well.
std::string_view TroubleOf(const Platform::LocalStore& store) {
    constexpr EnumTable<Platform::LocalStore::Trouble, std::string_view> Troubles{
        {"", "save_recovered", "save_damaged", "save_foreign", "save_unread", "save_unwritten", "save_unavailable"}};
    return Engine::Host::KeepsFiles() ? Troubles[store.LastTrouble()] : "save_unwritten";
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
    node.AddChild("Performance").Add<PerformanceOverlay>(stage_, [this] { preferences_.Note(Now()); });
    clicks_ = stage.Ui.ButtonPressed.Subscribe([this] { audio_.PlayCue("UiClick"); });
    keys_ = look_.AddCanvas("Keys", UI::Layer::Windows);
    keys_->OnKey = [this](Engine::Key key) {
        const bool isMeant = key == Engine::Key::O;
        if (isMeant) {
            OpenSettings();
        }
        return isMeant;
    };
}

Shell::Lobby::Lobby(Shell& shell)
    : View(shell.GetNode().AddChild("Diorama").Add<Diorama>(shell.stage_)),
      Screen(shell.look_, shell.choice_, shell.LobbyActions()) {
    Screen.SetLevel(shell.store_.Progress().Level());
    if (AccountWindow::IsInvited()) {
        Screen.RevealFriends();
    }
}

void Shell::MeetFriendsAgain() {
    next_ = [this] {
        OpenLobby();
        Friends().MeetAgain();
    };
}

void Shell::ReturnToFriends(Networking::RoomMode mode) {
    next_ = [this, mode] {
        OpenLobby();
        Friends().Open(mode);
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

bool Shell::IsSaved() const {
    return store_.IsSaved() && Engine::Host::KeepsFiles();
}

std::string_view Shell::SaveTrouble() const {
    return IsSaved() ? std::string_view() : TroubleOf(store_);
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
    if (next_) {
        std::exchange(next_, nullptr)();
    }
    online_->Update(Now());
    const auto* fight = std::get_if<Fight>(&shown_);
    usage_.Update(GetScene().Time(), CurrentBattle(), fight ? fight->Again : std::nullopt);
    std::visit([this](auto& shown) { Follow(shown); }, shown_);
    TellWhatIsOn();
    if (friends_) {
        friends_->Update();
    }
    if (settings_) {
        settings_->Update();
    }
    if (!kit_.Touch && stage_.Input.InUse == Engine::Device::Touchscreen && stage_.Input.Touches.empty() &&
        !IsLobbyCovered()) {
        UseTouch();
    }
}

void Shell::TellWhatIsOn() {
    const auto* fight = std::get_if<Fight>(&shown_);
    const bool isFighting = fight && !fight->Over;
    Engine::Host::GuardBattle(isFighting);
    const Battle* battle = CurrentBattle();
    if (Engine::Window* window = stage_.OwnWindow()) {
        // Whoever opens a menu or a window may be on their way to another screen.
        window->HoldCursor(isFighting && !battle->IsMenuOpen() && !battle->FirstPerson.IsPointerFree() &&
                           !stage_.Ui.HasModal());
    }
    Networking::PrivateRoom* room = online_->Room();
    // A battle against the computer waits for them.
    Engine::Host::GoOnUnseen(room && room->Current() && (!battle || battle->Match().IsOnline()));
    const auto* loading = std::get_if<Loading>(&shown_);
    if (room && ((loading && loading->Again) || (fight && fight->Again))) {
        // Without their friends.
        room->StandBack();
    }
}

void Shell::Destroyed() {
    if (const Battle* battle = CurrentBattle(); battle && battle->Match().IsOnline()) {
        OnlineLobby::LeaveMatchBehind(stage_.Graphics.Stored);
    }
    preferences_.Flush();
    OnlineLobby::SayGoodbye(*online_);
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

bool Shell::IsLobbyCovered() const {
    const auto canvases = stage_.Ui.Canvases();
    return std::holds_alternative<Lobby>(shown_) && std::ranges::any_of(canvases, [](const Engine::Canvas* canvas) {
               return canvas->IsSelfActive() && canvas->IsModal() &&
                      canvas->Order() > static_cast<int>(UI::Layer::Screens);
           });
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
            .OpenProgress = [this] { Friends().OpenProgress(std::get<Lobby>(shown_).Left); },
            .OpenSettings = [this] { OpenSettings(); },
            .Quit = stage_.Quit,
            .Trouble =
                [this] {
                    const std::string_view trouble = TroubleOf(store_);
                    return trouble.empty() && !preferences_.AreKept() ? "save_unwritten" : trouble;
                }};
}

void Shell::OpenProfile() {
    profile_.emplace(look_, store_.Progress(), IsSaved(), TroubleOf(store_));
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

}  // namespace Ordovan::Bootstrap
