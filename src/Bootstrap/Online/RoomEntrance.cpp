#include "Bootstrap/Online/RoomEntrance.h"

#include "UI/Language/Players.h"

namespace Ordovan::Bootstrap {

using Networking::PrivateRoom;
using Networking::RoomMode;
using UI::Type;

namespace {

/// A code, and the blanks that were copied with it.
constexpr int MaxCode = 64;

}  // namespace

RoomEntrance::RoomEntrance(const UI::Look& look, Engine::Element& parent, Networking::Online& online, RoomMode wanted)
    : look_(look), online_(online), column_(look.AddColumn(parent)) {
    look.AddPhrase(column_, Type::Body, "room_intro");
    again_ = &look.AddButton(
        column_, "room_again", [this] { online_.Room()->MeetAgain(); }, UI::ButtonKind::Primary);
    // Beside each other, so that a phone shows guests where their code goes.
    Engine::Element& openings = look.AddRow(column_);
    open_ = &AddOpening(openings, wanted);
    AddOpening(openings, wanted == RoomMode::Pvp ? RoomMode::Coop : RoomMode::Pvp);
    look.AddDivider(column_);
    typedCode_ = &look.AddField(column_, "room_code");
    typedCode_->SetCharacterLimit(MaxCode);
    const auto join = [this] {
        sentCode_.emplace(typedCode_->GetText());
        typedCode_->SetText("");
        online_.Room()->Join(sentCode_->View());
    };
    typedCode_->OnSubmit = [join](const std::string&) { join(); };
    look.AddButton(column_, "room_join", join);
    if (online.Room()->Trouble() == "room_lost") {
        typedCode_->SetText(online.Room()->WayBack().View());
    }
}

UI::PushButton& RoomEntrance::AddOpening(Engine::Element& row, RoomMode mode) {
    UI::PushButton& button = look_.AddButton(row, mode == RoomMode::Pvp ? "room_openPvp" : "room_openCoop",
                                             [this, mode] { online_.Room()->Open(mode); });
    button.Share();
    return button;
}

void RoomEntrance::Update() {
    const PrivateRoom& room = *online_.Room();
    const auto& current = room.Current();
    const bool isBack = !current && !column_.IsSelfActive();
    column_.SetActive(!current);
    column_.SetInteractable(!room.IsBusy());
    const std::vector<std::string>& partners = room.Partners();
    again_->SetActive(!partners.empty());
    again_->SetCaption(UI::Text("room_again", {UI::Listed(partners)}));
    open_->SetKind(partners.empty() ? UI::ButtonKind::Primary : UI::ButtonKind::Plain);
    if (current) {
        // Whoever loses the lobby comes back with it.
        typedCode_->SetText(current->Match || room.IsBusy() ? std::string_view() : room.WayBack().View());
    } else if (isBack && room.WayBack().IsEmpty()) {
        typedCode_->SetText("");
    }
    if (sentCode_ && !room.IsBusy()) {
        if (room.Trouble().starts_with("online_")) {
            // The server has not heard it.
            typedCode_->SetText(sentCode_->View());
        }
        sentCode_.reset();
        if (!current && !look_.Touch && !look_.Ui.GamepadInUse()) {
            // For another one.
            look_.Ui.Focus(*typedCode_);
        }
    }
}

}  // namespace Ordovan::Bootstrap
