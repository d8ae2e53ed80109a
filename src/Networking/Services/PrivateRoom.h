#pragma once

// The room where a player meets their friends before a match, as the server has it. It belongs to one session of their
// account.
//
//     room.Open(RoomMode::Coop);
//     ...once a frame:
//     room.Update(now);
//     if (room.Current()) List(room.Current()->Players);
//     if (auto ticket = room.TakeTicket()) Play(*std::move(ticket));
//
// On another device, the player may have gone on to the next room. So whatever is asked about a room names it; only the
// question how it stands brings the one in which they are.

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "Networking/Services/Account.h"
#include "Networking/Wire/RoomText.h"

namespace Ordovan::Networking {

class PrivateRoom {
public:
    explicit PrivateRoom(Account& account) : account_(account) {}
    PrivateRoom(const PrivateRoom&) = delete;
    PrivateRoom& operator=(const PrivateRoom&) = delete;

    // One at a time: while IsBusy, these do nothing.

    void Open(RoomMode mode);
    void Join(std::string_view invitation);
    /// Here, its match is over. The server is asked until it has said whether that is so: it may only have been away.
    void PutAside();
    /// Into the next room of those who played the last match, whoever of them opens it.
    void MeetAgain();
    void SetReady(bool ready, Faction side);
    /// Only the host, once all are ready.
    void Start();
    /// From a running match, this gives up. It is asked again until the server has answered.
    void Leave();
    /// The player no longer waits for what they asked, but to leave. They stay in their room.
    void Cancel();
    /// For the match that the room plays.
    void AskForTicket();
    /// Asks how it stands, in place of whatever failed before.
    void Refresh();

    /// Takes answers. At first it asks whether there is a room already.
    void Update(double now);
    /// Somebody looks at the room in this frame: it is asked again and again how it stands.
    void Watch() { isWatched_ = true; }
    /// In this frame, the player has something else to do here: the others must not begin with them.
    void StandBack();

    /// The player waits for an answer.
    bool IsBusy() const { return leaves_ || wish_; }
    /// None once its match is over: the next one takes another room.
    const std::optional<Room>& Current() const { return room_; }
    /// The player wants its match on this device, and not on another one of theirs.
    bool IsReadyHere() const { return isReadyHere_; }
    /// Only for the room's host, until it plays.
    const SecretText& Invitation() const { return invitation_; }
    /// What let the player in, or lets in others: with it they come back into a lobby that went on without them.
    const SecretText& WayBack() const { return wayBack_; }
    /// Once the player has left the room of a match: the names of the others. Empty when there is no way to them.
    const std::vector<std::string>& Partners() const { return partners_; }
    /// Once. It must be used within seconds.
    std::optional<MatchTicket> TakeTicket() { return std::exchange(ticket_, std::nullopt); }
    /// The text on why the server can't be asked, why the last wish failed, or that the room is gone; empty when all is
    /// well.
    std::string_view Trouble() const { return networkTrouble_.empty() ? trouble_ : networkTrouble_; }
    /// But for what came about while nobody looked.
    void ForgetTrouble();

private:
    struct Wish {
        int Expected = 200;
        std::function<void(const HttpAnswer&)> Fulfil;
        /// The texts on what it means that there is no such room, and that its state doesn't allow this.
        std::string_view Gone = "room_gone";
        std::string_view Refused = "room_gone";
    };

    /// `ifGone` is the text for who finds no room.
    void Join(std::string_view invitation, std::string_view ifGone);
    /// Without a body it only reads.
    void Send(std::string path, std::optional<std::string> body, Wish wish);
    /// What is asked until there is an answer, or for as long as somebody looks: that the player leaves, or how it
    /// stands.
    Wish Again();
    void AskAgain();
    std::string_view TroubleOf(const Wish& wish, int status) const;
    /// The wish isn't fulfilled, and the room may be gone.
    void TakeRefusal(const Wish& wish, int status);
    /// By the one that an answer describes.
    void Replace(const HttpAnswer& answer);
    void Forget();

    Account& account_;
    HttpCall call_;
    /// None while the call only asks again.
    std::optional<Wish> wish_;
    bool leaves_ = false;
    std::optional<Room> room_;
    bool isReadyHere_ = false;
    SecretText invitation_;
    /// The invitation to this room or the last one, as far as the player knows it. After a match, it brings its players
    /// together again.
    SecretText wayBack_;
    std::vector<std::string> partners_;
    std::optional<MatchTicket> ticket_;
    std::string_view trouble_;
    /// Until the server answers again.
    std::string_view networkTrouble_;
    bool isWatched_ = true;
    /// The server hasn't said yet what became of the match that was put aside.
    bool isUncertain_ = false;
    double refreshAt_ = 0;
};

}  // namespace Ordovan::Networking
