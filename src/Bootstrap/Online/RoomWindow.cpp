#include "Bootstrap/Online/RoomWindow.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "UI/Language/Players.h"

namespace Ordovan::Bootstrap {

using namespace Engine;
using Networking::PrivateRoom;
using Networking::Room;
using Networking::RoomMode;
using Networking::RoomPlayer;
using UI::Look;
namespace Palette = UI::Palette;
using UI::Listed;
using UI::Text;
using UI::Type;

namespace {

/// Troubles that no other answer of the server ends: the player has to do something else.
constexpr std::array<std::string_view, 5> Final{"room_closed", "room_invalid", "room_lost", "room_oldInvitation",
                                                "room_noWayBack"};

}  // namespace

RoomWindow::RoomWindow(const Look& look, Networking::Online& online, RoomMode wanted, Faction& side, Actions actions)
    : look_(look),
      online_(online),
      actions_(std::move(actions)),
      window_(look, "room_title", 480),
      entrance_(look, window_.Body(), online, wanted),
      page_(look, window_.Body(), online, side, [this] { actions_.Play(); }) {
    Element& body = window_.Body();
    look.AddDivider(body);
    state_ = &look.AddLabel(window_.Foot(), Type::Body);
    refresh_ = &look.AddButton(window_.Foot(), "room_refresh", [this] { online_.Room()->Refresh(); });
    look.AddButton(body, "room_account", [this] { actions_.OpenAccount(); });
    Element& row = look.AddRow(body);
    look.AddButton(row, "room_progress", [this] { actions_.OpenProgress(0); }).Share();
    look.AddButton(row, "room_top", [this] { actions_.OpenProgress(1); }).Share();
    // Far from what is pressed to play.
    leave_ = &look.AddButton(
        body, "room_leave", [this] { AskToLeave(); }, UI::ButtonKind::Quiet);
    if (online.Room()->Trouble() != "room_lost") {
        // Of something else that the player wanted.
        online.Room()->ForgetTrouble();
    }
    Update();
    window_.Open();
}

void RoomWindow::AskToLeave() {
    const bool isRunning = online_.Room()->Current()->Now == Room::Phase::Running;
    question_.emplace(
        look_, isRunning ? "hub_leave_confirm_forfeit" : "room_leaveConfirm",
        std::vector<UI::Question::Answer>{{"training_confirm_no", {}}, {"training_confirm_yes", [this] {
                                                                            if (PrivateRoom* room = online_.Room()) {
                                                                                room->Leave();
                                                                            }
                                                                        }}});
}

void RoomWindow::Update() {
    PrivateRoom& room = *online_.Room();
    if (IsOpen()) {
        room.Watch();
    }
    const auto& current = room.Current();
    if (current && current->Now == Room::Phase::Ended && !room.IsBusy()) {
        // Nobody needs it any more: the next match takes a new one.
        room.Leave();
        hasMissedEnd_ = true;
    }
    entrance_.Update();
    page_.Update(window_.IsNarrow());
    leave_->SetActive(current.has_value());
    leave_->SetInteractable(!room.IsBusy());
    leave_->SetKey(current && current->Now == Room::Phase::Running ? "room_forfeit" : "room_leave");
    NoteDepartures(current);
    const std::string state = StateOf(room);
    state_->SetActive(!state.empty());
    state_->SetText(state);
    state_->SetColor(room.Trouble().empty() ? Palette::Soft : Palette::Bad);
    refresh_->SetActive(!room.Trouble().empty() && std::ranges::find(Final, room.Trouble()) == Final.end());
    window_.Fit();
}

void RoomWindow::NoteDepartures(const std::optional<Room>& room) {
    std::vector<std::string> present;
    if (room) {
        std::ranges::transform(room->Players, std::back_inserter(present), &RoomPlayer::Name);
    }
    if (present != present_) {
        departed_.clear();
        std::ranges::copy_if(present_, std::back_inserter(departed_), [&](const std::string& name) {
            return room && std::ranges::find(present, name) == present.end();
        });
        present_ = std::move(present);
    }
}

std::string RoomWindow::StateOf(const PrivateRoom& room) const {
    const auto& current = room.Current();
    if (!room.Trouble().empty()) {
        return Text(room.Trouble());
    }
    if (room.IsBusy()) {
        return Text("room_busy");
    }
    if (!current) {
        return hasMissedEnd_ ? Text("room_ended") : "";
    }
    if (page_.IsInvitationCopied()) {
        return Text("room_copied");
    }
    if (current->Now != Room::Phase::Lobby) {
        return Text("room_state");
    }
    if (current->AllReady()) {
        return Text(current->Host == online_.Account()->Who().Owner ? "room_allReady" : "room_waitingHost");
    }
    if (!departed_.empty()) {
        return Text("room_left", {Listed(departed_)});
    }
    if (current->Players.size() > 1) {
        return Text(current->Players.size() > 2 ? "room_waitingAll" : "room_waitingTwo");
    }
    return room.Partners().empty() ? Text("room_waiting") : Text("room_waitingAgain", {Listed(room.Partners())});
}

}  // namespace Ordovan::Bootstrap
