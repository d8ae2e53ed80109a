#include "Bootstrap/Online/RoomWindow.h"

#include <algorithm>
#include <iterator>
#include <utility>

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

RoomWindow::RoomWindow(const Look& look, Networking::Online& online, RoomMode wanted, Faction& side, Actions actions)
    : look_(look),
      online_(online),
      actions_(std::move(actions)),
      window_(look, "room_title", 480),
      entrance_(look, window_.Body(), online, wanted),
      page_(look, window_.Body(), online, side, [this] { actions_.Play(); }) {
    state_ = &look.AddLabel(window_.Body(), Type::Body);
    Element& foot = look.AddRow(window_.Foot());
    refresh_ = &look.AddButton(foot, "room_refresh", [this] { online_.Room()->Refresh(); });
    refresh_->Share();
    look.AddButton(foot, "room_close", [this] { window_.Close(); }).Share();
    Element& progress = look.AddRow(window_.Body());
    look.AddButton(progress, "room_progress", [this] { actions_.OpenProgress(0); }).Share();
    look.AddButton(progress, "room_top", [this] { actions_.OpenProgress(1); }).Share();
    Element& account = look.AddRow(window_.Body());
    look.AddButton(account, "room_account", [this] { actions_.OpenAccount(); }).Share();
    // Far from what is pressed to play.
    leave_ = &look.AddButton(
        account, "room_leave", [this] { AskToLeave(); }, UI::ButtonKind::Quiet);
    leave_->Share();
    window_.OnClose = [this] {
        if (PrivateRoom* room = online_.Room()) {
            room->Cancel();
        }
    };
    online.Room()->ForgetTrouble();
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
    refresh_->SetInteractable(!room.IsBusy());
    window_.Fit();
    // A phone has room for a part of all this only.
    const Element* due = room.Trouble().empty() && !page_.IsInvitationCopied() ? page_.Next() : state_;
    if (std::exchange(due_, due) != due && due) {
        look_.Ui.Show(*due);
    }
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
        return Text("room_keeps");
    }
    if (page_.IsInvitationCopied()) {
        return Text("room_copied");
    }
    if (current->Now != Room::Phase::Lobby) {
        return Text("room_state");
    }
    const std::string departures = departed_.empty() ? "" : Text("room_left", {Listed(departed_)});
    if (current->AllReady()) {
        const bool isHost = current->Host == online_.Account()->Who().Owner;
        return departures + (departures.empty() ? "" : " ") + Text(isHost ? "room_allReady" : "room_waitingHost");
    }
    if (!departures.empty()) {
        return departures;
    }
    if (current->Players.size() > 1) {
        return Text(current->Players.size() > 2 ? "room_waitingAll" : "room_waitingTwo");
    }
    return Text(room.Partners().empty() ? "room_waiting" : "room_waitingAgain");
}

}  // namespace Ordovan::Bootstrap
