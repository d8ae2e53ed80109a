#include "Bootstrap/Online/RoomWindow.h"

#include <algorithm>
#include <array>
#include <iterator>

#include "Base/Text.h"
#include "Base/Tokens.h"
#include "Definitions/FactionDefinitions.h"

namespace Ordovan::Bootstrap {

using namespace Engine;
using Networking::PrivateRoom;
using Networking::Room;
using Networking::RoomMode;
using Networking::RoomPlayer;
using UI::Look;
namespace Palette = UI::Palette;
using UI::Text;
using UI::Type;

namespace {

/// A code, and the blanks that were copied with it.
constexpr int MaxCode = 64;
/// Troubles that no other answer of the server ends: the player has to do something else.
constexpr std::array<std::string_view, 5> Final{"room_closed", "room_invalid", "room_lost", "room_oldInvitation",
                                                "room_noWayBack"};

std::string NameOf(Faction side) {
    return std::string(FactionDefinitions::FactionName(side, UI::CurrentLanguage()));
}

std::string Listed(const std::vector<std::string>& names) {
    std::string text;
    for (const std::string& name : names) {
        text += (text.empty() ? "" : ", ") + name;
    }
    return text;
}

}  // namespace

RoomWindow::RoomWindow(const Look& look, Networking::Online& online, RoomMode wanted, Faction& side, Actions actions)
    : look_(look), online_(online), chosen_(side), actions_(std::move(actions)), window_(look, "room_title", 480) {
    AddEntrance(wanted);
    AddRoom();
    Element& body = window_.Body();
    look.AddDivider(body);
    state_ = &look.AddLabel(window_.Foot(), Type::Body);
    refresh_ = &look.AddButton(window_.Foot(), "room_refresh", [this] { online_.Room()->Refresh(); });
    Element& row = look.AddRow(body);
    look.AddButton(row, "room_account", [this] { actions_.OpenAccount(); }).Share();
    look.AddButton(row, "room_progress", [this] { actions_.OpenProgress(); }).Share();
    // Far from what is pressed to play.
    leave_ = &look.AddButton(
        body, "room_leave", [this] { AskToLeave(); }, UI::ButtonKind::Quiet);
    // Of something else that the player wanted.
    online.Room()->ForgetTrouble();
    Update();
    window_.Open();
}

void RoomWindow::AddEntrance(RoomMode wanted) {
    entrance_ = &look_.AddColumn(window_.Body());
    look_.AddPhrase(*entrance_, Type::Body, "room_intro");
    again_ = &look_.AddButton(
        *entrance_, "room_again", [this] { online_.Room()->MeetAgain(); }, UI::ButtonKind::Primary);
    const auto addOpening = [this](RoomMode mode) -> UI::PushButton& {
        return look_.AddButton(*entrance_, mode == RoomMode::Pvp ? "room_openPvp" : "room_openCoop",
                               [this, mode] { online_.Room()->Open(mode); });
    };
    open_ = &addOpening(wanted);
    addOpening(wanted == RoomMode::Pvp ? RoomMode::Coop : RoomMode::Pvp);
    look_.AddDivider(*entrance_);
    typedCode_ = &look_.AddField(*entrance_, "room_code");
    typedCode_->SetCharacterLimit(MaxCode);
    const auto join = [this] {
        isJoining_ = true;
        online_.Room()->Join(typedCode_->GetText());
    };
    typedCode_->OnSubmit = [join](const std::string&) { join(); };
    look_.AddButton(*entrance_, "room_join", join);
}

void RoomWindow::AddRoom() {
    inside_ = &look_.AddColumn(window_.Body());
    kind_ = &look_.AddPhrase(*inside_, Type::Heading, "");
    invitation_ = &look_.AddColumn(*inside_);
    look_.AddPhrase(*invitation_, Type::Caption, "room_invitation");
    code_ = &look_.AddLabel(look_.AddBox(*invitation_), Type::SmallFigure);
    code_->SetSizeHint({.PreferredWidth = 0, .FlexibleWidth = 1});
    Engine::TextStyle style = code_->Style();
    style.Color = look_.Accent;
    // All of it is seen on a phone, too.
    style.SmallestSize = 9;
    code_->SetStyle(style);
    look_.AddButton(*invitation_, "room_copy", [this] {
        const bool isCopied = look_.Ui.Clipboard.Write(code_->GetText());
        copiedAmong_ = isCopied ? online_.Room()->Current()->Players.size() : 0;
    });
    for (Row& row : rows_) {
        row.Line = &look_.AddBox(*inside_);
        row.Sign = &look_.AddGlyph(*row.Line, UI::Glyph::Vanguard);
        row.Name = &look_.AddLabel(*row.Line, Type::Body);
        // All that the state leaves.
        row.Name->SetSizeHint({.PreferredWidth = 0, .FlexibleWidth = 1});
        if (!look_.Touch) {
            // In two lines, a long one would move all that is below.
            Engine::TextStyle small = row.Name->Style();
            small.Wrap = false;
            small.SmallestSize = 9;
            row.Name->SetStyle(small);
        }
        row.State = &look_.AddLabel(*row.Line, Type::Caption);
        row.State->SetAlign(Anchor::Right);
    }
    turnedAway_ = &look_.AddLabel(*inside_, Type::Body);
    turnedAway_->SetColor(Palette::Warning);
    side_ =
        &UI::ChoiceRow::AddTo(*inside_, look_, {"", ""}, [this](int side) { chosen_ = static_cast<Faction>(side); });
    for (const Faction side : {Faction::Vanguard, Faction::Syndicate}) {
        UI::PushButton& button = side_->ButtonOf(static_cast<int>(side));
        button.SetGlyph(UI::SignOf(side));
        button.SetCaption(NameOf(side));
    }
    ready_ = &look_.AddButton(
        *inside_, "hub_ready",
        [this] {
            copiedAmong_ = 0;
            PrivateRoom& room = *online_.Room();
            const RoomPlayer* own = room.Current()->Find(online_.Account()->Who().Owner);
            room.SetReady(!own->IsReady, chosen_);
        },
        UI::ButtonKind::Primary);
    start_ = &look_.AddButton(
        *inside_, "room_start", [this] { online_.Room()->Start(); }, UI::ButtonKind::Primary);
    play_ = &look_.AddButton(
        *inside_, "room_play", [this] { actions_.Play(); }, UI::ButtonKind::Primary);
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

void RoomWindow::ShowRow(Row& row, Sign sign, std::string_view name, std::string_view state, Color tone) {
    const Faction* side = std::get_if<Faction>(&sign);
    row.Line->SetActive(true);
    row.Sign->SetSprite(UI::SpriteOf(side ? UI::SignOf(*side) : std::get<UI::Glyph>(sign)));
    row.Sign->SetColor(side ? Palette::Accent(*side) : Palette::Muted);
    row.Name->SetText(name);
    row.State->SetText(state);
    row.State->SetColor(tone);
}

void RoomWindow::Show(const Room& room) {
    const std::int64_t own = online_.Account()->Who().Owner;
    const bool isLobby = room.Now == Room::Phase::Lobby;
    const bool isHost = room.Host == own;
    kind_->SetKey(room.Mode == RoomMode::Coop ? "room_coop" : "room_pvp");
    // Also before the launch: three play two against one.
    const std::vector<Match::RosterEntry> roster = RosterOf(room, {});
    // An upright phone has room for names only.
    const std::string separator = window_.IsNarrow() ? "\n" : " · ";
    std::size_t count = 0;
    for (const RoomPlayer& player : room.Players) {
        const std::string team = Text("room_team", {ToText(roster[count].Team)});
        std::string name = player.Name + (player.Owner == own ? " " + Text("room_you") : "") +
                           (player.Owner == room.Host ? " · " + Text("room_host") : "");
        Sign sign = UI::Glyph::Help;
        if (player.IsReady || player.Owner == own) {
            // Others tell theirs with "Ready".
            const Faction side = player.IsReady ? player.Faction : chosen_;
            name += " · " + NameOf(side);
            sign = side;
        }
        if (isLobby) {
            ShowRow(rows_[count++], sign, name, team + separator + Text(player.IsReady ? "hub_ready" : "hub_not_ready"),
                    player.IsReady ? Palette::Good : Palette::Muted);
        } else {
            ShowRow(rows_[count++], sign, name, team, look_.Accent);
        }
    }
    // What is below must not move under the pointer when somebody comes or goes. Phones have no room for that.
    for (; isLobby && !look_.Touch && count < Room::MaxPlayers; ++count) {
        ShowRow(rows_[count], UI::Glyph::Plus, Text("room_free"), "", Palette::Muted);
    }
    if (room.Mode == RoomMode::Coop) {
        ShowRow(rows_[count++], UI::Glyph::Settings, Text("room_computer"), Text("room_team", {"2"}), Palette::Muted);
    }
    for (; count < rows_.size(); ++count) {
        rows_[count].Line->SetActive(false);
    }
    turnedAway_->SetActive(isLobby && !room.TurnedAway.empty());
    turnedAway_->SetText(Text("room_turnedAway", {Listed(room.TurnedAway)}));
    const bool isReady = room.Find(own)->IsReady;
    // It keeps its place: what is below must not move under the pointer that has just pressed "Ready".
    side_->SetActive(isLobby);
    side_->SetInteractable(!isReady);
    side_->SetChosen(static_cast<int>(chosen_));
    ready_->SetActive(isLobby);
    ready_->SetKey(isReady ? "room_notReady" : "hub_ready");
    ready_->SetKind(isReady ? UI::ButtonKind::Plain : UI::ButtonKind::Primary);
    start_->SetActive(isLobby && isHost);
    start_->SetInteractable(room.AllReady());
    play_->SetActive(room.Now == Room::Phase::Running);
    leave_->SetKey(room.Now == Room::Phase::Running ? "room_forfeit" : "room_leave");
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
    if (!current && inside_->IsSelfActive() && room.WayBack().IsEmpty()) {
        typedCode_->SetText("");
    }
    entrance_->SetActive(!current);
    const std::vector<std::string>& partners = room.Partners();
    again_->SetActive(!partners.empty());
    again_->SetCaption(Text("room_again", {Listed(partners)}));
    open_->SetKind(partners.empty() ? UI::ButtonKind::Primary : UI::ButtonKind::Plain);
    inside_->SetActive(current.has_value());
    leave_->SetActive(current.has_value());
    leave_->SetInteractable(!room.IsBusy());
    entrance_->SetInteractable(!room.IsBusy());
    inside_->SetInteractable(!room.IsBusy());
    invitation_->SetActive(!room.Invitation().IsEmpty());
    code_->SetText(room.Invitation().View());
    if (current) {
        typedCode_->SetText(current->Match || room.IsBusy() ? std::string_view() : room.WayBack().View());
        Show(*current);
    }
    NoteDepartures(current);
    const std::string state = StateOf(room);
    state_->SetActive(!state.empty());
    state_->SetText(state);
    state_->SetColor(room.Trouble().empty() ? Palette::Soft : Palette::Bad);
    refresh_->SetActive(!room.Trouble().empty() && std::ranges::find(Final, room.Trouble()) == Final.end());
    window_.Fit();
    if (isJoining_ && !room.IsBusy()) {
        isJoining_ = false;
        if (!current && !look_.Touch && !look_.Ui.GamepadInUse()) {
            // For another one.
            look_.Ui.Focus(*typedCode_);
        }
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
        return hasMissedEnd_ ? Text("room_ended") : "";
    }
    if (copiedAmong_ == current->Players.size() && !room.Invitation().IsEmpty()) {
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
        return Text("room_waitingAll");
    }
    return room.Partners().empty() ? Text("room_waiting") : Text("room_waitingAgain", {Listed(room.Partners())});
}

}  // namespace Ordovan::Bootstrap
