#include "Networking/Services/PrivateRoom.h"

#include "Base/Errors.h"
#include "Base/Json.h"
#include "Base/Text.h"
#include "Base/Tokens.h"

namespace Ordovan::Networking {

namespace {

/// Friends see each other's choices about as soon.
constexpr double RefreshSeconds = 5;
/// Only on another machine does somebody without a room get into one unasked.
constexpr double SeldomSeconds = 60;
constexpr std::int64_t MaxTicketSeconds = 35;
/// The text for who finds no way back to the others.
constexpr std::string_view NoWayBack = "room_noWayBack";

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

void PrivateRoom::MeetAgain() {
    Leave();
    meetsAgain_ = true;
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
    Send("/v1/matches/room/ready",
         WriteJson([&](JsonWriter& json) { json.Add("ready", ready).Add("faction", ToWire(side)); }),
         {.Fulfil = [this, ready](const HttpAnswer& answer) {
             Replace(answer);
             isReadyHere_ = ready;
         }});
}

void PrivateRoom::Start() {
    Send("/v1/matches/room/start", "{}",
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
    }
}

void PrivateRoom::Cancel() {
    if (IsBusy() && !leaves_) {
        call_ = {};
        meetsAgain_ = false;
        trouble_ = "room_canceled";
    }
}

void PrivateRoom::ForgetTrouble() {
    if (trouble_ != "room_lost" && trouble_ != "room_canceled") {
        trouble_ = {};
    }
}

void PrivateRoom::AskForTicket() {
    if (!room_ || !room_->Match) {
        return;
    }
    ticket_.reset();
    // Without a match, whoever wants to play it tells what that means.
    Send("/v1/matches/room/ticket", "{}",
         {.Fulfil =
              [this](const HttpAnswer& answer) {
                  MatchTicket ticket = ReadTicket(answer.Body.View(), *room_);
                  const std::int64_t left = ticket.ExpiresAt - TimeOf(answer);
                  if (left <= 0 || left > MaxTicketSeconds || ticket.Match.Stamp != room_->Match->Stamp) {
                      throw FormatError("The ticket is for another time or match.");
                  }
                  ticket_ = std::move(ticket);
              },
          .Gone = "",
          .Refused = ""});
}

void PrivateRoom::Refresh() {
    Send("/v1/matches/room", std::nullopt, Look());
}

PrivateRoom::Wish PrivateRoom::Look() {
    // Whoever has none finds out that they can open or join one.
    return {.Fulfil = [this](const HttpAnswer& answer) { Replace(answer); },
            .Gone = !room_         ? ""
                    : room_->Match ? "room_gone"
                                   : "room_lost"};
}

void PrivateRoom::Send(std::string path, std::optional<std::string> body, Wish wish) {
    if (!IsBusy()) {
        trouble_ = networkTrouble_ = {};
        isByItself_ = false;
        Ask(std::move(path), std::move(body), std::move(wish));
    }
}

void PrivateRoom::Ask(std::string path, std::optional<std::string> body, Wish wish) {
    wish_ = std::move(wish);
    call_ = account_.Ask(std::move(path), std::move(body));
}

void PrivateRoom::AskAgain() {
    isByItself_ = !leaves_;
    if (leaves_) {
        Ask("/v1/matches/room/leave", "{}",
            {.Expected = 204, .Fulfil = [this](const HttpAnswer&) { Forget(); }, .Gone = ""});
    } else {
        Ask("/v1/matches/room", std::nullopt, Look());
    }
}

std::string_view PrivateRoom::TroubleOf(const HttpAnswer& answer) const {
    switch (answer.Status) {
        case 400:
            return "room_invalid";
        case 403:
            return "room_notHost";
        case 404:
            // The server knows neither the room nor those who were in it.
            return room_ && !wish_.Gone.empty() ? NoWayBack : wish_.Gone;
        case 410:
            return wish_.Gone;
        case 409:
            return wish_.Refused;
        case 423:
            return "room_serverCloses";
        default:
            return "room_unavailable";
    }
}

void PrivateRoom::TakeRefusal(const HttpAnswer& answer, double now) {
    const bool isGone = answer.Status == 404 || answer.Status == 410;
    if (!isByItself_ || (isGone && !wish_.Gone.empty())) {
        trouble_ = TroubleOf(answer);
    }
    if (isGone) {
        refreshAt_ = now + SeldomSeconds;
        if (wish_.Gone == NoWayBack) {
            partners_.clear();
        }
        if (room_ && answer.Status == 404) {
            wayBack_ = {};
        }
        Forget();
    }
}

void PrivateRoom::Update(double now) {
    if (const auto answer = account_.Take(call_)) {
        refreshAt_ = now + RefreshSeconds;
        networkTrouble_ = NetworkTroubleOf(*answer);
        if (!networkTrouble_.empty()) {
            return;
        }
        try {
            if (answer->Status == wish_.Expected) {
                wish_.Fulfil(*answer);
                trouble_ = isByItself_ ? trouble_ : std::string_view();
                return;
            }
            TakeRefusal(*answer, now);
        } catch (const VersionError&) {
            trouble_ = "room_otherVersion";
        } catch (const FormatError&) {
            trouble_ = "room_rejected";
        }
    } else if (meetsAgain_ && !leaves_ && !call_.IsOpen()) {
        meetsAgain_ = false;
        if (wayBack_.IsEmpty()) {
            // The server has told so already, when the match was gone.
            trouble_ = NoWayBack;
        } else {
            Join(wayBack_.View(), NoWayBack);
        }
    } else if (!call_.IsOpen() && now >= refreshAt_) {
        const RoomPlayer* own =
            standsBack_ && !IsBusy() && room_ && !room_->Match ? room_->Find(account_.Who().Owner) : nullptr;
        if (own && own->IsReady) {
            SetReady(false, own->Faction);
        } else if (isWatched_ || (standsBack_ && room_) || leaves_) {
            AskAgain();
        }
    }
    isWatched_ = standsBack_ = false;
}

void PrivateRoom::Replace(const HttpAnswer& answer) {
    Room room = ReadRoom(answer.Body.View(), account_.Who().Owner);
    if (room_ && (room.Id != room_->Id || (room_->Match && room.Match != room_->Match))) {
        throw FormatError("Another room answers.");
    }
    SecretText told = ReadInvitation(answer.Body.View());
    if (!room_ || !told.IsEmpty()) {
        wayBack_ = told.Copy();
    }
    if (!room_) {
        // It was about another one.
        trouble_ = {};
    }
    invitation_ = room.Match ? SecretText() : std::move(told);
    isReadyHere_ = isReadyHere_ && room.Find(account_.Who().Owner)->IsReady;
    room_ = std::move(room);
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
    isReadyHere_ = false;
    leaves_ = false;
    ticket_.reset();
    invitation_ = {};
}

}  // namespace Ordovan::Networking
