#include "Bootstrap/Online/RoomPage.h"

#include "Base/Text.h"
#include "Definitions/FactionDefinitions.h"
#include "UI/Language/Players.h"

namespace Ordovan::Bootstrap {

using namespace Engine;
using Networking::PrivateRoom;
using Networking::Room;
using Networking::RoomMode;
using Networking::RoomPlayer;
namespace Palette = UI::Palette;
using UI::Text;
using UI::Type;

namespace {

std::string NameOf(Faction side) {
    return std::string(FactionDefinitions::FactionName(side, UI::CurrentLanguage()));
}

}  // namespace

RoomPage::RoomPage(const UI::Look& look, Element& parent, Networking::Online& online, Faction& side,
                   std::function<void()> play)
    : look_(look), online_(online), chosen_(side), column_(look.AddColumn(parent)) {
    Element& summary = look.AddRow(column_);
    kind_ = &look.AddPhrase(summary, Type::Heading, "");
    host_ = &look.AddPhrase(summary, Type::Caption, "");
    host_->SetSizeHint({.PreferredWidth = 0, .FlexibleWidth = 1});
    host_->SetAlign(Anchor::Right);
    AddInvitation();
    AddRows();
    turnedAway_ = &look.AddLabel(column_, Type::Body);
    turnedAway_->SetColor(Palette::Warning);
    AddChoices(std::move(play));
}

void RoomPage::AddInvitation() {
    invitation_ = &look_.AddColumn(column_);
    look_.AddPhrase(*invitation_, Type::Caption, "room_invitation");
    code_ = &look_.AddLabel(look_.AddBox(*invitation_), Type::SmallFigure);
    code_->SetSizeHint({.PreferredWidth = 0, .FlexibleWidth = 1});
    Engine::TextStyle style = code_->Style();
    style.Color = look_.Accent;
    // All of it is seen on a phone, too.
    style.SmallestSize = 9;
    code_->SetStyle(style);
    copy_ = &look_.AddButton(*invitation_, "room_copy", [this] {
        const bool isCopied = look_.Ui.Clipboard.Write(code_->GetText());
        copiedAmong_ = isCopied ? online_.Room()->Current()->Players.size() : 0;
    });
}

void RoomPage::AddRows() {
    for (Row& row : rows_) {
        row.Line = &look_.AddBox(column_);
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
}

void RoomPage::AddChoices(std::function<void()> play) {
    side_ = &UI::ChoiceRow::AddTo(column_, look_, {"", ""}, [this](int side) { chosen_ = static_cast<Faction>(side); });
    for (const Faction side : {Faction::Vanguard, Faction::Syndicate}) {
        UI::PushButton& button = side_->ButtonOf(static_cast<int>(side));
        button.SetGlyph(UI::SignOf(side));
        button.SetCaption(NameOf(side));
    }
    ready_ = &look_.AddButton(
        column_, "hub_ready",
        [this] {
            copiedAmong_ = 0;
            PrivateRoom& room = *online_.Room();
            const RoomPlayer* own = room.Current()->Find(online_.Account()->Who().Owner);
            room.SetReady(!own->IsReady, chosen_);
        },
        UI::ButtonKind::Primary);
    start_ = &look_.AddButton(
        column_, "room_start", [this] { online_.Room()->Start(); }, UI::ButtonKind::Primary);
    play_ = &look_.AddButton(column_, "room_play", std::move(play), UI::ButtonKind::Primary);
}

void RoomPage::Update(bool narrow) {
    const PrivateRoom& room = *online_.Room();
    const bool isNew = room.Current() && !column_.IsSelfActive();
    column_.SetActive(room.Current().has_value());
    column_.SetInteractable(!room.IsBusy());
    invitation_->SetActive(!room.Invitation().IsEmpty());
    code_->SetText(room.Invitation().View());
    if (room.Current()) {
        Show(*room.Current(), narrow);
    }
    if (isNew) {
        // Whoever waits for nobody yet sends the invitation first.
        const bool invites =
            invitation_->IsSelfActive() && room.Current()->Players.size() == 1 && room.Partners().empty();
        look_.Ui.BringGamepad(*(invites ? copy_ : ready_->IsSelfActive() ? ready_ : play_));
    }
}

bool RoomPage::IsInvitationCopied() const {
    const PrivateRoom& room = *online_.Room();
    return room.Current() && copiedAmong_ == room.Current()->Players.size() && !room.Invitation().IsEmpty();
}

const Element* RoomPage::Next() const {
    const auto& room = online_.Room()->Current();
    if (!room) {
        return nullptr;
    }
    if (room->Players.size() == 1) {
        // The invitation stands below it.
        return kind_;
    }
    const bool isHost = room->Host == online_.Account()->Who().Owner;
    return room->Now != Room::Phase::Lobby ? play_ : isHost && room->AllReady() ? start_ : ready_;
}

void RoomPage::Show(const Room& room, bool narrow) {
    const std::int64_t own = online_.Account()->Who().Owner;
    const bool isLobby = room.Now == Room::Phase::Lobby;
    kind_->SetKey(room.Mode == RoomMode::Coop ? "room_coop" : "room_pvp");
    host_->SetKey(room.Host == own ? "room_youHost" : "room_otherHosts");
    ShowPlayers(room, narrow);
    turnedAway_->SetActive(isLobby && !room.TurnedAway.empty());
    turnedAway_->SetText(Text("room_turnedAway", {UI::Listed(room.TurnedAway)}));
    const bool isReady = room.Find(own)->IsReady;
    // It keeps its place: what is below must not move under the pointer that has just pressed "Ready".
    side_->SetActive(isLobby);
    side_->SetInteractable(!isReady);
    side_->SetChosen(static_cast<int>(chosen_));
    ready_->SetActive(isLobby);
    ready_->SetKey(isReady ? "hub_not_ready" : "hub_ready");
    ready_->SetKind(isReady ? UI::ButtonKind::Plain : UI::ButtonKind::Primary);
    start_->SetActive(isLobby && room.Host == own);
    start_->SetInteractable(room.AllReady());
    play_->SetActive(room.Now == Room::Phase::Running);
}

void RoomPage::ShowPlayers(const Room& room, bool narrow) {
    const std::int64_t own = online_.Account()->Who().Owner;
    const bool isLobby = room.Now == Room::Phase::Lobby;
    // Also before the launch: three play two against one.
    const std::vector<Match::RosterEntry> roster = RosterOf(room, {});
    const std::string separator = narrow ? "\n" : " · ";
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
        ShowRow(rows_[count++], UI::Glyph::Settings, Text("score_computer"), Text("room_team", {"2"}), Palette::Muted);
    }
    for (; count < rows_.size(); ++count) {
        rows_[count].Line->SetActive(false);
    }
}

void RoomPage::ShowRow(Row& row, Sign sign, std::string_view name, std::string_view state, Color tone) {
    const Faction* side = std::get_if<Faction>(&sign);
    row.Line->SetActive(true);
    row.Sign->SetSprite(UI::SpriteOf(side ? UI::SignOf(*side) : std::get<UI::Glyph>(sign)));
    row.Sign->SetColor(side ? Palette::Accent(*side) : Palette::Muted);
    row.Name->SetText(name);
    row.State->SetText(state);
    row.State->SetColor(tone);
}

}  // namespace Ordovan::Bootstrap
