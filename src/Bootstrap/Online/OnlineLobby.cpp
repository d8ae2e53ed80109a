#include "Bootstrap/Online/OnlineLobby.h"

#include <utility>

#include "Engine/System/Host.h"

namespace Ordovan::Bootstrap {

namespace {

constexpr const char* ServerKey = "ov.server";

bool IsRunning(const Networking::PrivateRoom* room) {
    return room && room->Current() && room->Current()->Now == Networking::Room::Phase::Running;
}

}  // namespace

OnlineLobby::OnlineLobby(const UI::Look& look, Networking::Online& online, Engine::StoredSettings& stored,
                         std::function<void()> play)
    : look_(look), online_(online), stored_(stored), play_(std::move(play)) {}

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

void OnlineLobby::Close() {
    account_.reset();
    room_.reset();
    progress_.reset();
}

void OnlineLobby::OpenAccount() {
    Close();
    wantsRoom_ = true;
    isOnTheWay_ = !online_.IsSignedIn();
    account_.emplace(look_, online_, [this] {
        stored_.SetText(ServerKey, online_.Server()->ToString());
        stored_.Flush();
    });
}

void OnlineLobby::OpenRoom() {
    Close();
    wantsRoom_ = false;
    ranBefore_ = IsRunning(online_.Room());
    room_.emplace(look_, online_, mode_,
                  RoomWindow::Actions{.Play = [this] { next_ = play_; },
                                      .OpenAccount = [this] { next_ = [this] { OpenAccount(); }; },
                                      .OpenProgress = [this] { next_ = [this] { OpenProgress(); }; }});
}

void OnlineLobby::OpenProgress(std::optional<Match::MatchStamp> ended) {
    Close();
    progress_.emplace(look_, online_, ended);
}

void OnlineLobby::Update() {
    if (account_) {
        account_->Update();
    }
    if (room_) {
        room_->Update();
    }
    if (progress_) {
        progress_->Update();
    }
    if (const auto next = std::exchange(next_, nullptr)) {
        next();
    } else if (wantsRoom_ && account_ && (!account_->IsOpen() || (isOnTheWay_ && account_->IsSettled()))) {
        wantsRoom_ = false;
        if (online_.IsSignedIn()) {
            OpenRoom();
        }
    } else if (room_ && room_->IsOpen() && !ranBefore_ && IsRunning(online_.Room())) {
        // Everybody follows the host.
        ranBefore_ = true;
        play_();
    }
}

}  // namespace Ordovan::Bootstrap
