#include "UI/Battle/ConnectionNotice.h"

#include <algorithm>
#include <utility>

#include "UI/Language/Players.h"

namespace Ordovan::UI {

using Match::ConnectionState;

namespace {

constexpr double DepartureSeconds = 12;
constexpr double ReturnSeconds = 5;

}  // namespace

ConnectionNotice::ConnectionNotice(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Connection", Layer::Alarms)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), {})),
      own_(desk.Look.AddLabel(panel_, Type::Heading)),
      others_(desk.Look.AddLabel(panel_, Type::Caption)),
      choice_(desk.Look.AddRow(panel_)) {
    own_.SetAlign(Engine::Anchor::Center);
    others_.SetAlign(Engine::Anchor::Center);
    others_.SetColor(Palette::Bright);
    desk.Look
        .AddButton(
            choice_, "connectionHere", [this] { desk_.Match.TakeBack(); }, ButtonKind::Primary)
        .Share();
    desk.Look.AddButton(choice_, "hub_return", [this] { desk_.Leave(); }).Share();
    panel_.SetFit(false, true);
    panel_.SetActive(false);
    canvas_->KeepPlaced([this] { panel_.SetPlacement(desk_.LayoutOn(*canvas_).Connection(isBesideMenu_)); });
}

std::string ConnectionNotice::OwnText(ConnectionState state) const {
    switch (state) {
        case ConnectionState::Silent:
            return Text("connectionSilent");
        case ConnectionState::Reconnecting:
            return Text("connectionReconnecting", {MinutesText(desk_.Match.SecondsToReturn())});
        case ConnectionState::Elsewhere:
            return Text("connectionElsewhere");
        case ConnectionState::Lost:
            return Text("connectionLost");
        default:
            return {};
    }
}

void ConnectionNotice::HearReturns(const Match::PlayerPicture& picture, double now) {
    std::erase_if(away_, [&](std::int64_t owner) {
        const auto missing = std::ranges::find(*picture.Missing, owner, &Match::MissingPlayer::Owner);
        if (missing != picture.Missing->end()) {
            return !missing->Reason.empty();
        }
        backUntil_[owner] = now + ReturnSeconds;
        return true;
    });
    std::erase_if(backUntil_, [now](const auto& back) { return back.second < now; });
}

std::string ConnectionNotice::OthersText() {
    const Match::PlayerPicture& picture = *desk_.Match.Picture();
    const double now = desk_.Now();
    HearReturns(picture, now);
    std::string text;
    const auto add = [&text](const std::string& line) { text += (text.empty() ? "" : "\n") + line; };
    for (const auto& [owner, until] : backUntil_) {
        add(Text("missing_back", {NameOf(picture, owner)}));
    }
    for (const Match::MissingPlayer& missing : *picture.Missing) {
        if (missing.SecondsLeft) {
            away_.insert(missing.Owner);
        }
        const bool isOut = !missing.Reason.empty();
        const bool isTold = !isOut || now < toldUntil_.try_emplace(missing.Owner, now + DepartureSeconds).first->second;
        if (isTold && missing.Owner != picture.Player.Owner) {
            add(AbsenceText(picture, missing));
        }
    }
    return text;
}

void ConnectionNotice::Update() {
    const ConnectionState state = desk_.Match.Connection();
    if (state >= ConnectionState::Reconnecting) {
        // Nothing can be built now.
        desk_.Controls.DropTool();
    }
    const bool isRunning = desk_.Match.Picture()->Phase != Match::MatchPhase::Ended;
    const std::string own = OwnText(state);
    // What is known of others is as old as the connection. How they left a match that is over, its result tells.
    const std::string others = isRunning && state == ConnectionState::Connected ? OthersText() : std::string();
    // Windows need all of a phone, as does its menu.
    canvas_->SetActive(!desk_.Look.Ui.HasModal() && !(desk_.Look.Touch && desk_.IsMenuOpen()));
    panel_.SetActive(!own.empty() || !others.empty());
    if (!panel_.IsSelfActive()) {
        return;
    }
    const bool isBesideMenu = desk_.IsMenuOpen();
    if (std::exchange(isBesideMenu_, isBesideMenu) != isBesideMenu) {
        panel_.SetPlacement(desk_.LayoutOn(*canvas_).Connection(isBesideMenu_));
    }
    own_.SetText(own);
    own_.SetActive(!own.empty());
    others_.SetText(others);
    others_.SetActive(!others.empty());
    choice_.SetActive(state == ConnectionState::Elsewhere);
    const Engine::Color tone = own.empty()                      ? Palette::StrongLine
                               : state == ConnectionState::Lost ? Palette::Bad
                                                                : Palette::Warning;
    panel_.SetShape({.Radius = 6, .Line = tone, .Shadow = 10});
}

}  // namespace Ordovan::UI
