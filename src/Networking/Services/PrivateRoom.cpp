#include "Networking/Services/PrivateRoom.h"

#include "Base/Errors.h"
#include "Base/Json.h"
#include "Base/Text.h"
#include "Base/Tokens.h"

namespace Ordovan::Networking {

namespace {

/// Friends see each other's choices about as soon.
constexpr double RefreshSeconds = 5;
constexpr std::int64_t MaxTicketSeconds = 35;
/// The text for who finds no way back to the others.
constexpr std::string_view NoWayBack = "room_noWayBack";

template <typename... Members>
std::string WriteBody(const Room& room, const Members&... members) {
    return WriteJson([&](JsonWriter& json) {
        (json.Add(members.first, members.second), ...);
        json.Add("roomId", room.Id.ToString());
    });
}

}  // namespace

void PrivateRoom::Open(RoomMode mode) {
    Send("/v1/matches/rooms", WriteJson([&](JsonWriter& json) { json.Add("mode", ToWire(mode)); }),
         {.Expected = 201, .Fulfil = [this](const HttpAnswer& answer) {
              NewRoom made = ReadNewRoom(answer.Body.View(), account_.Who().Owner);
              room_ = std::move(made.Opened);
              // They may have met in another one.
              partners_.clear();
              wayBack_ = made.Invitation.Copy();
              // Friends may have been waiting there.
              invitation_ = room_->Host == account_.Who().Owner ? std::move(made.Invitation) : SecretText();
          }});
}

void PrivateRoom::PutAside() {
    if (!leaves_) {
        // Whatever was asked before is about this room.
        Cancel();
        Forget();
        isUncertain_ = true;
        Refresh();
    }
}

void PrivateRoom::MeetAgain() {
    // Whatever was asked before is of no interest any more.
    Cancel();
    if (wayBack_.IsEmpty()) {
        // The server has told so already, when the match was gone.
        trouble_ = NoWayBack;
    } else {
        Join(wayBack_.View(), NoWayBack);
    }
}

void PrivateRoom::Join(std::string_view invitation) {
    Join(invitation, "room_oldInvitation");
}

void PrivateRoom::Join(std::string_view invitation, std::string_view ifGone) {
    invitation = Trim(invitation);
    if (!IsToken(invitation)) {
        trouble_ = "room_invalid";
        return;
    }
    Send("/v1/matches/rooms/join", WriteJson([&](JsonWriter& json) { json.Add("inviteCode", invitation); }),
         {.Fulfil =
              [this, way = std::make_shared<SecretText>(invitation)](const HttpAnswer& answer) {
                  Replace(answer);
                  if (wayBack_.IsEmpty()) {
                      wayBack_ = std::move(*way);
                  }
              },
          .Gone = ifGone,
          .Refused = "room_closed"});
}

void PrivateRoom::SetReady(bool ready, Faction side) {
    // Also for who doesn't wait for the answer.
    isReadyHere_ |= ready;
    Send("/v1/matches/room/ready", WriteBody(*room_, std::pair("ready", ready), std::pair("faction", ToWire(side))),
         {.Fulfil = [this](const HttpAnswer& answer) { Replace(answer); }});
}

void PrivateRoom::Start() {
    Send("/v1/matches/room/start", WriteBody(*room_),
         {.Fulfil =
              [this](const HttpAnswer& answer) {
                  room_->Match = ReadDescriptor(answer.Body.View(), *room_);
                  room_->Now = Room::Phase::Running;
                  isReadyHere_ = true;
                  invitation_ = {};
              },
          .Refused = "room_waitingAll"});
}

void PrivateRoom::Leave() {
    if (room_ && !leaves_) {
        leaves_ = true;
        trouble_ = {};
        refreshAt_ = 0;
        // Whatever was asked before is of no interest any more.
        call_ = {};
        wish_.reset();
    }
}

void PrivateRoom::Cancel() {
    if (wish_) {
        call_ = {};
        wish_.reset();
        trouble_ = "room_canceled";
        // The server may have done it.
        refreshAt_ = 0;
    }
}

void PrivateRoom::ForgetTrouble() {
    if (trouble_ != "room_lost" && trouble_ != "room_ended" && trouble_ != "room_canceled") {
        trouble_ = {};
    }
}

void PrivateRoom::AskForTicket() {
    if (!room_ || !room_->Match) {
        return;
    }
    ticket_.reset();
    Send("/v1/matches/room/ticket", WriteBody(*room_),
         {.Fulfil =
              [this](const HttpAnswer& answer) {
                  MatchTicket ticket = ReadTicket(answer.Body.View(), *room_);
                  const std::int64_t left = ticket.ExpiresAt - TimeOf(answer);
                  if (left <= 0 || left > MaxTicketSeconds || ticket.Match.Stamp != room_->Match->Stamp) {
                      throw FormatError("The ticket is for another time or match.");
                  }
                  ticket_ = std::move(ticket);
              },
          .Gone = "room_ended"});
}

void PrivateRoom::Refresh() {
    Send("/v1/matches/room", std::nullopt, Again());
}

PrivateRoom::Wish PrivateRoom::Again() {
    if (leaves_) {
        return {.Expected = 204, .Fulfil = [this](const HttpAnswer&) { Forget(); }, .Gone = ""};
    }
    // Whoever has none finds out that they can open or join one.
    return {.Fulfil = [this](const HttpAnswer& answer) { Replace(answer); },
            .Gone = !room_         ? ""
                    : room_->Match ? "room_ended"
                                   : "room_lost"};
}

void PrivateRoom::Send(std::string path, std::optional<std::string> body, Wish wish) {
    if (!IsBusy()) {
        trouble_ = networkTrouble_ = {};
        wish_ = std::move(wish);
        call_ = account_.Ask(std::move(path), std::move(body));
    }
}

void PrivateRoom::AskAgain() {
    call_ = leaves_ ? account_.Ask("/v1/matches/room/leave", WriteBody(*room_)) : account_.Ask("/v1/matches/room");
}

std::string_view PrivateRoom::TroubleOf(const Wish& wish, int status) const {
    switch (status) {
        case 400:
            return "room_invalid";
        case 403:
            return "room_notHost";
        case 404:
            // The server knows neither the room nor those who were in it.
            return room_ && !wish.Gone.empty() ? NoWayBack : wish.Gone;
        case 410:
            return wish.Gone;
        case 409:
            return wish.Refused;
        case 423:
            return "room_serverCloses";
        default:
            return "room_unavailable";
    }
}

void PrivateRoom::TakeRefusal(const Wish& wish, int status) {
    const bool isGone = status == 404 || status == 410;
    if (IsBusy() || (isGone && !wish.Gone.empty())) {
        trouble_ = TroubleOf(wish, status);
    }
    if (isGone) {
        if (wish.Gone == NoWayBack) {
            partners_.clear();
        }
        if (room_ && status == 404) {
            wayBack_ = {};
        }
        Forget();
    }
    if (wish_) {
        // It stands otherwise than the player thought.
        isReadyHere_ = false;
        AskAgain();
    }
}

void PrivateRoom::Update(double now) {
    if (const auto answer = account_.Take(call_)) {
        refreshAt_ = now + RefreshSeconds;
        networkTrouble_ = NetworkTroubleOf(*answer);
        const Wish wish = wish_ ? *wish_ : Again();
        try {
            if (answer->Status == wish.Expected) {
                wish.Fulfil(*answer);
            } else if (networkTrouble_.empty()) {
                TakeRefusal(wish, answer->Status);
            }
        } catch (const VersionError&) {
            trouble_ = "room_otherVersion";
        } catch (const FormatError&) {
            trouble_ = "room_rejected";
        }
        wish_.reset();
    } else if (!call_.IsOpen() && now >= refreshAt_ && (isWatched_ || leaves_ || isUncertain_)) {
        AskAgain();
    }
    isWatched_ = false;
}

void PrivateRoom::StandBack() {
    isWatched_ = room_.has_value();
    const RoomPlayer* own = room_ && !room_->Match ? room_->Find(account_.Who().Owner) : nullptr;
    if (own && isReadyHere_ && !call_.IsOpen() && networkTrouble_.empty()) {
        SetReady(false, own->Faction);
    }
}

void PrivateRoom::Replace(const HttpAnswer& answer) {
    Room room = ReadRoom(answer.Body.View(), account_.Who().Owner);
    const bool isKnown = room_ && room.Id == room_->Id;
    if (isKnown && room_->Match && room.Match != room_->Match) {
        throw FormatError("Another match answers.");
    }
    SecretText told = ReadInvitation(answer.Body.View());
    const bool isOver = room.Now == Room::Phase::Ended;
    if (isOver) {
        // Unless the player has put it aside.
        trouble_ = isKnown || told.View() != wayBack_.View() ? "room_ended" : trouble_;
    } else if (room.Match || room_ != room) {
        // It was about how it stood before, and must not hide that a match is on.
        trouble_ = {};
    }
    if (!isKnown || !told.IsEmpty()) {
        wayBack_ = told.Copy();
    }
    invitation_ = room.Match ? SecretText() : std::move(told);
    isReadyHere_ = isReadyHere_ && isKnown && room.Find(account_.Who().Owner)->IsReady;
    room_ = std::move(room);
    isUncertain_ = false;
    if (isOver) {
        Forget();
    }
}

void PrivateRoom::Forget() {
    if (room_) {
        partners_.clear();
        for (const RoomPlayer& player : room_->Players) {
            // Whoever leaves before the match needs an invitation to come back.
            if (room_->Match && !wayBack_.IsEmpty() && player.Owner != account_.Who().Owner) {
                partners_.push_back(player.Name);
            }
        }
    }
    room_.reset();
    isUncertain_ = false;
    isReadyHere_ = false;
    leaves_ = false;
    ticket_.reset();
    invitation_ = {};
}

}  // namespace Ordovan::Networking
