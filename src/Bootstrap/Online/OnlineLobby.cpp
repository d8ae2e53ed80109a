#include "Bootstrap/Online/OnlineLobby.h"

#include <algorithm>
#include <chrono>
#include <utility>

#include "Base/Text.h"
#include "Base/UtcTime.h"
#include "Engine/System/Host.h"
#include "Networking/Match/OnlineMatch.h"

namespace Ordovan::Bootstrap {

using Networking::PrivateRoom;

namespace {

constexpr const char* ServerKey = "ov.server";
constexpr const char* NameKey = "ov.playerName";
/// The mode of a match that the player is in: if the game is closed meanwhile, they learn how to get back.
constexpr const char* MatchKey = "ov.onlineMatch";
/// When it is over for them at the latest, in seconds since 1970.
constexpr const char* MatchEndKey = "ov.onlineMatchEnd";
/// Until a match begins without those who are missing.
constexpr double LongestStart = 60;

void KeepMatchFor(double seconds, Engine::StoredSettings& stored) {
    stored.SetText(MatchEndKey, ToText(UtcNow() + static_cast<std::int64_t>(seconds)));
}

bool IsRunning(const PrivateRoom* room) {
    return room && room->Current() && room->Current()->Now == Networking::Room::Phase::Running;
}

}  // namespace

OnlineLobby::OnlineLobby(const UI::Look& look, Networking::Online& online, Engine::StoredSettings& stored,
                         Faction& side, std::function<void()> play)
    : look_(look),
      online_(online),
      stored_(stored),
      side_(side),
      play_(std::move(play)),
      ranBefore_(IsRunning(online.Room())) {}

void OnlineLobby::FindServer(Networking::Online& online, const Engine::StoredSettings& stored) {
    // A page plays only on the server that it comes from, and its address may bring a newer secret.
    if (!online.TrySetServer(Engine::Host::PageServer())) {
        online.TrySetServer(stored.GetText(ServerKey));
    }
}

void OnlineLobby::Open(Networking::RoomMode mode) {
    mode_ = mode;
    if (online_.IsSignedIn()) {
        OpenRoom();
    } else {
        OpenAccount();
    }
}

void OnlineLobby::MeetAgain() {
    Open(mode_);
    if (PrivateRoom* room = online_.Room()) {
        room->MeetAgain();
    }
}

void OnlineLobby::Close() {
    account_.reset();
    room_.reset();
    progress_.reset();
}

void OnlineLobby::OpenAccount() {
    Close();
    wantsRoom_ = true;
    if (!online_.IsSignedIn()) {
        // The link may have been pasted over the address of a page that was open already.
        FindServer(online_, stored_);
    }
    account_.emplace(look_, online_, stored_.GetText(NameKey),
                     [this] { stored_.SetText(ServerKey, online_.Server()->ToString()); });
}

void OnlineLobby::OpenRoom() {
    Close();
    wantsRoom_ = false;
    ranBefore_ = IsRunning(online_.Room());
    room_.emplace(
        look_, online_, mode_, side_,
        RoomWindow::Actions{.Play = [this] { next_ = [this] { Play(); }; },
                            .OpenAccount = [this] { next_ = [this] { OpenAccount(); }; },
                            .OpenProgress = [this](int page) { next_ = [this, page] { OpenProgress({}, page); }; }});
}

void OnlineLobby::OpenProgress(std::optional<Match::MatchStamp> ended, int page) {
    Close();
    progress_.emplace(look_, online_, ended, page);
}

void OnlineLobby::Update() {
    if (room_ && !online_.IsSignedIn()) {
        // The server has ended the session: the account's window says so, and leads back.
        if (room_->IsOpen()) {
            OpenAccount();
        } else {
            Close();
        }
    }
    if (account_) {
        account_->Update();
        if (online_.IsSignedIn()) {
            stored_.SetText(NameKey, online_.Account()->Who().Name);
        }
    }
    const auto matchEnd = ParseNumber<std::int64_t>(stored_.GetText(MatchEndKey));
    if ((online_.IsSignedIn() && !IsRunning(online_.Room())) || UtcNow() >= matchEnd.value_or(0)) {
        // It has ended without the player.
        ForgetMatch(stored_);
    }
    if (room_) {
        room_->Update();
    }
    if (progress_) {
        progress_->Update();
    }
    if (const auto next = std::exchange(next_, nullptr)) {
        next();
    } else if (wantsRoom_ && account_ && !account_->IsOpen()) {
        wantsRoom_ = false;
        if (online_.IsSignedIn()) {
            OpenRoom();
        }
    } else if (PrivateRoom* room = online_.Room(); room && room->Current()) {
        room->Watch();
        FollowRoom(*room);
    }
}

void OnlineLobby::Play() {
    play_();
    stored_.SetText(MatchKey, ToWire(online_.Room()->Current()->Mode));
    KeepMatchFor(LongestStart + Networking::MatchDescriptor::DeadlineSeconds, stored_);
}

void OnlineLobby::ForgetMatch(Engine::StoredSettings& stored) {
    if (!stored.GetText(MatchKey).empty()) {
        stored.SetText(MatchKey, "");
    }
}

void OnlineLobby::LeaveMatchBehind(Engine::StoredSettings& stored) {
    KeepMatchFor(Networking::OnlineMatch::MaxAwaySeconds, stored);
}

void OnlineLobby::SayGoodbye(Networking::Online& online) {
    using std::chrono::steady_clock;
    const PrivateRoom* room = online.Room();
    if (!room || !room->Current() || room->Current()->Now != Networking::Room::Phase::Lobby) {
        return;
    }
    // Not only out of the room: whoever leaves that one turns away from their friends.
    Networking::HttpCall goodbye = online.Account()->Ask("/v1/sessions/logout", "");
    const auto end = steady_clock::now() + std::chrono::seconds(1);
    while (!goodbye.Take() && steady_clock::now() < end) {
        Engine::Host::SleepUntil(std::min(end, steady_clock::now() + std::chrono::milliseconds(5)));
    }
}

std::string OnlineLobby::RoomText(bool asAllies) const {
    const PrivateRoom* room = online_.Room();
    const auto mode = asAllies ? Networking::RoomMode::Coop : Networking::RoomMode::Pvp;
    if (!online_.IsSignedIn() && stored_.GetText(MatchKey) == ToWire(mode)) {
        return UI::Text("room_return");
    }
    // Whoever is busy is on their way out.
    if (!room || !room->Current() || room->IsBusy() || room->Current()->Mode != mode) {
        return {};
    }
    const auto& players = room->Current()->Players;
    switch (room->Current()->Now) {
        case Networking::Room::Phase::Lobby:
            return UI::Text("room_open", {ToText(std::ranges::count_if(players, &Networking::RoomPlayer::IsReady)),
                                          ToText(players.size())});
        case Networking::Room::Phase::Running:
            return UI::Text("room_play");
        default:
            return {};
    }
}

void OnlineLobby::FollowRoom(PrivateRoom& room) {
    const bool isSeen = room_ && room_->IsOpen();
    if (std::exchange(ranBefore_, IsRunning(&room)) || !IsRunning(&room)) {
        return;
    }
    if (isSeen && room.IsReadyHere()) {
        Play();
    } else if (!isSeen) {
        // They may have closed it to wait, or to play no more: it is for them to say.
        OpenRoom();
    }
}

}  // namespace Ordovan::Bootstrap
