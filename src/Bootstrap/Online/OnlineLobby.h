#pragma once

#include <functional>
#include <optional>

#include "Bootstrap/Online/AccountWindow.h"
#include "Bootstrap/Online/ProgressWindow.h"
#include "Bootstrap/Online/RoomWindow.h"
#include "Engine/System/StoredSettings.h"

namespace Ordovan::Bootstrap {

/// The way from the lobby into a match with friends: account, room, match. One window is open at a time.
///
///     friends_.emplace(look, online, stored, [this] { PlayOnline(); });
///     friends_->Open(RoomMode::Coop);
///     ...each frame: friends_->Update();
class OnlineLobby {
public:
    /// What is set in `stored`, others write. `side` is the player's choice. `play` is called once the room's match
    /// runs and the player is to be in it.
    OnlineLobby(const UI::Look& look, Networking::Online& online, Engine::StoredSettings& stored, Faction& side,
                std::function<void()> play);
    OnlineLobby(const OnlineLobby&) = delete;
    OnlineLobby& operator=(const OnlineLobby&) = delete;

    /// The one that the player was on last, or that the page comes from.
    static void FindServer(Networking::Online& online, const Engine::StoredSettings& stored);

    /// Once the player knows how it ended.
    static void ForgetMatch(Engine::StoredSettings& stored);
    /// The game closes, perhaps in the middle of it.
    static void LeaveMatchBehind(Engine::StoredSettings& stored);

    /// The game closes: nobody in a lobby should wait for the player.
    static void SayGoodbye(Networking::Online& online);

    /// First of all, the player must be signed in.
    void Open(Networking::RoomMode mode);
    /// For another match with those of the last one.
    void MeetAgain();
    /// As ProgressWindow does.
    void OpenProgress(std::optional<Match::MatchStamp> ended, int page = 0);
    void Update();
    /// How it stands in a room of this mode, or how to get back to its match; empty when the player is in none.
    std::string RoomText(bool asAllies) const;

    bool IsAtAccount() const { return account_ && account_->IsOpen(); }
    bool IsInRoom() const { return room_ && room_->IsOpen(); }

private:
    void OpenAccount();
    void OpenRoom();
    void Close();
    void Play();
    /// Where the player is in a room, they learn that its match begins whatever they look at.
    void FollowRoom(Networking::PrivateRoom& room);

    const UI::Look& look_;
    Networking::Online& online_;
    Engine::StoredSettings& stored_;
    Faction& side_;
    std::function<void()> play_;
    std::optional<AccountWindow> account_;
    std::optional<RoomWindow> room_;
    std::optional<ProgressWindow> progress_;
    /// A window asked for the next one, and can't go before it has answered.
    std::function<void()> next_;
    Networking::RoomMode mode_{};
    bool wantsRoom_ = false;
    /// The room's match ran before anybody looked: the player decides whether to go back to it.
    bool ranBefore_;
};

}  // namespace Ordovan::Bootstrap
