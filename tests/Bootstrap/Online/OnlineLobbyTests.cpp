#include <gtest/gtest.h>

#include "Base/UtcTime.h"
#include "Bootstrap/Online/OnlineLobby.h"
#include "Engine/Render/GraphicsBackend.h"
#include "Engine/Ui/Says.h"
#include "Networking/RoughRoad.h"
#include "Server/RunningServer.h"
#include "UI/Look/InterfaceKit.h"

namespace Ordovan::Bootstrap {
namespace {

using Engine::Key;
using Networking::Account;

/// A player before the lobby's windows, with keyboard and mouse.
struct Friend {
    explicit Friend(const std::string& server) { EXPECT_TRUE(Link.TrySetServer(server)); }

    void Frame() {
        Ui.Update(Devices, Screen, 0.02f);
        Devices.Typed.clear();
        Link.Update(now += 0.02);
        Lobby.Update();
    }
    template <typename Condition>
    void Until(const Condition& holds) {
        ASSERT_TRUE(WaitUntil(holds, [this] { Frame(); }));
    }
    bool IsTold(const std::string& text) const { return Says(Ui, text); }
    void UntilTold(std::string_view key, std::initializer_list<std::string_view> names = {}) {
        Until([&] { return IsTold(UI::Text(key, names)); });
    }

    /// From the lobby on, into the room's window. Nobody has played on this device before.
    void SignIn(const std::string& name, const std::string& password) {
        Lobby.Open(Networking::RoomMode::Coop);
        for (const std::string& word : {name, password}) {
            Type(word);
            Press(Key::Enter);
        }
        UntilTold("account_welcome", {name});
        Click("account_close");
        EXPECT_TRUE(Lobby.IsInRoom());
    }

    std::string TextIn(std::string_view field) const {
        return dynamic_cast<const Engine::InputField&>(*Ui.FindControl(field)).GetText();
    }
    void Type(const std::string& text) {
        Devices.Typed.push_back({.Text = text});
        Frame();
    }
    void Press(Key key) {
        Devices.Typed.push_back({.Text = "", .Pressed = key});
        Frame();
    }
    void Click(std::string_view name) {
        Until([&] { return Ui.FindControl(name) && Ui.FindControl(name)->IsInteractable(); });
        Ui.Focus(*Ui.FindControl(name));
        Ui.Submit();
        Frame();
    }

    Engine::Vector2 Screen{1280, 720};
    TemporaryFolder Folder;
    Engine::StoredSettings Stored{Folder.Path()};
    Engine::InputDevices Devices;
    Engine::UserInterface Ui;
    Engine::RecordingBackend Backend;
    UI::InterfaceKit Kit{Ui, Backend, Stored, Engine::PlatformKind::Desktop, false};
    UI::Look Look = Kit.LookOf(Faction::Vanguard);
    Faction Side{};
    Networking::Online Link;
    bool IsPlaying = false;
    OnlineLobby Lobby{Look, Link, Stored, Side, [this] { IsPlaying = true; }};
    double now = 0;
};

class OnlineLobbyTests : public testing::Test {
protected:
    /// As ./serve remove and another device do it.
    Server::AccountStore Accounts() const { return Server::AccountStore(server.Folder()); }

    /// Both have an account and are signed in; Anna has opened a room.
    void WaitFor(Friend& ben, const char* name) {
        for (const auto& [player, account] : {std::pair(&anna, "anna"), std::pair(&ben, name)}) {
            Accounts().Register(account, "secret word");
            player->SignIn(account, "secret word");
        }
        anna.Click("room_openCoop");
        anna.UntilTold("room_waiting");
    }

    Server::RunningServer server{{.Patience = {.Goodbye = 0.1}}};
    Friend anna{server.Address().ToString()};
};

TEST_F(OnlineLobbyTests, WhoIsNewMakesAnAccountAndWhoHasOneSignsIn) {
    anna.Lobby.Open(Networking::RoomMode::Coop);
    anna.Click("account_toRegister");
    // With the blank that a phone adds.
    for (const char* word : {"anna ", "secret word", "secret word"}) {
        anna.Type(word);
        anna.Press(Key::Enter);
    }
    anna.UntilTold("account_created", {"anna"});

    Friend later{server.Address().ToString()};
    later.Stored.SetText("ov.playerName", anna.Stored.GetText("ov.playerName"));
    later.Lobby.Open(Networking::RoomMode::Coop);
    later.Type("secret word");
    later.Press(Key::Enter);
    later.UntilTold("account_welcome", {"anna"});
}

TEST_F(OnlineLobbyTests, AfterARefusalTheKeyboardGoesOnWhereItMust) {
    Accounts().Register("anna", "secret word");
    anna.Lobby.Open(Networking::RoomMode::Coop);
    anna.Type("anna");
    anna.Press(Key::Enter);
    for (const auto& [password, refusal] :
         {std::pair("short", "account_badPassword"), std::pair("not this one", "account_refused")}) {
        anna.Type(password);
        anna.Press(Key::Enter);
        anna.UntilTold(refusal);
        EXPECT_EQ(anna.TextIn("account_password"), "");
    }
    anna.Type("secret word");
    anna.Press(Key::Enter);
    anna.Until([&] { return anna.Link.IsSignedIn(); });
}

TEST_F(OnlineLobbyTests, AfterAnotherServerHasAnsweredTheKeyboardIsAtItsLine) {
    Networking::ServerAddress other = server.Address();
    other.Key.front() = other.Key.front() == 'A' ? 'B' : 'A';
    Friend ben{other.ToString()};
    ben.Lobby.Open(Networking::RoomMode::Coop);
    for (const char* word : {"ben", "secret word"}) {
        ben.Type(word);
        ben.Press(Key::Enter);
    }
    ben.UntilTold("online_untrusted");
    EXPECT_EQ(ben.Ui.Focused(), ben.Ui.FindControl("account_server"));
}

TEST_F(OnlineLobbyTests, WhatIsMissingInAFormIsNamed) {
    Accounts().Register("anna", "secret word");
    anna.Lobby.Open(Networking::RoomMode::Coop);
    anna.Click("account_signIn");
    EXPECT_TRUE(anna.IsTold(UI::Text("account_fillSignIn")));
    anna.Click("account_useCode");
    anna.Click("account_reset");
    EXPECT_TRUE(anna.IsTold(UI::Text("account_fillRecovery")));
    anna.Click("account_back");
    anna.Click("account_toRegister");
    anna.Click("account_register");
    EXPECT_TRUE(anna.IsTold(UI::Text("account_fillRegister")));
    anna.Click("account_name");
    for (const char* word : {"bella", "secret word", "another word"}) {
        anna.Type(word);
        anna.Press(Key::Enter);
    }
    EXPECT_TRUE(anna.IsTold(UI::Text("account_differ")));
    EXPECT_EQ(anna.TextIn("account_name"), "bella");
    EXPECT_EQ(anna.TextIn("account_password"), "");
}

TEST_F(OnlineLobbyTests, WhoSignsOutMayMakeAnotherAccount) {
    Accounts().Register("anna", "secret word");
    anna.SignIn("anna", "secret word");
    anna.Click("room_account");
    anna.Click("account_signOut");
    anna.UntilTold("account_goodbye");
    anna.Click("account_tabRegister");
    anna.Click("account_name");
    for (int letter = 0; letter < 4; ++letter) {
        anna.Press(Key::Backspace);
    }
    EXPECT_EQ(anna.TextIn("account_name"), "") << "her former name was taken along";
    for (const char* word : {"bella", "secret word", "secret word"}) {
        anna.Type(word);
        anna.Press(Key::Enter);
    }
    anna.Until([&] { return anna.Link.IsSignedIn(); });
    EXPECT_EQ(anna.Link.Account()->Who().Name, "bella");
}

TEST_F(OnlineLobbyTests, WhomTheServerSignsOutIsToldAndComesBackToTheirRoom) {
    const auto made = std::get<Networking::NewAccount>(Accounts().Register("anna", "secret word"));
    anna.SignIn("anna", "secret word");
    anna.Click("room_openCoop");
    anna.UntilTold("room_waiting");

    Accounts().Recover("anna", made.RecoveryCodes.front().View(), "another word");
    anna.UntilTold("account_dismissed");
    EXPECT_EQ(anna.Link.Account()->Now(), Account::State::Dismissed);
    anna.Type("another word");
    anna.Press(Key::Enter);
    anna.UntilTold("account_welcome", {"anna"});
    anna.Click("account_close");
    anna.UntilTold("room_waiting");
}

TEST_F(OnlineLobbyTests, AnOldInvitationIsNamedAsTheCause) {
    Accounts().Register("anna", "secret word");
    anna.SignIn("anna", "secret word");
    anna.Click("room_code");
    anna.Type(std::string(FreshToken().View()));
    anna.Press(Key::Enter);
    anna.UntilTold("room_oldInvitation");
    EXPECT_EQ(anna.Ui.Focused(), anna.Ui.FindControl("room_code")) << "for another one";
    EXPECT_EQ(anna.TextIn("room_code"), "");
}

TEST_F(OnlineLobbyTests, AfterAMatchFriendsMeetAgainWithOneClick) {
    Friend ben{server.Address().ToString()};
    for (Friend* each : {&anna, &ben}) {
        const std::string name = each == &anna ? "anna" : "ben";
        Accounts().Register(name, "secret word");
        each->SignIn(name, "secret word");
    }
    anna.Click("room_openPvp");
    anna.Until([&] { return !anna.Link.Room()->Invitation().IsEmpty(); });
    anna.Ui.Clipboard.Write = [](const std::string&) { return true; };
    anna.Click("room_copy");
    anna.UntilTold("room_copied");
    ben.Link.Room()->Join(anna.Link.Room()->Invitation().View());
    ben.Until([&] { return ben.Link.Room()->Current().has_value(); });
    anna.UntilTold("room_waitingTwo");
    const auto play = [](Friend& host, Friend& guest) {
        guest.Click("hub_ready");
        host.Click("hub_ready");
        host.Click("room_start");
        for (Friend* each : {&host, &guest}) {
            each->Until([&] { return each->Link.Room()->Current() && each->Link.Room()->Current()->Match; });
            each->Link.Room()->Leave();
        }
    };
    play(anna, ben);
    ben.Devices.Gamepad.Present = true;
    ben.Devices.InUse = Engine::Device::Gamepad;
    ben.Click("room_again");
    ben.UntilTold("room_waitingAgain");
    ben.Frame();
    EXPECT_EQ(ben.Ui.GamepadFocused(), ben.Ui.FindControl("hub_ready"));
    anna.Click("room_again");
    anna.Until([this] { return anna.Link.Room()->Current().has_value(); });
    EXPECT_EQ(anna.Link.Room()->Current()->Players.size(), 2u);
    EXPECT_EQ(anna.Link.Room()->Current()->Mode, Networking::RoomMode::Pvp);

    // After a reload in the match, too.
    ben.Click("hub_ready");
    anna.Click("hub_ready");
    ben.Click("room_start");
    Friend reloaded{server.Address().ToString()};
    reloaded.SignIn("anna", "secret word");
    reloaded.Until([&] { return reloaded.Link.Room()->Current() && reloaded.Link.Room()->Current()->Match; });
    for (Friend* each : {&ben, &reloaded}) {
        each->Link.Room()->Leave();
        each->Until([&] { return !each->Link.Room()->IsBusy(); });
        each->Lobby.MeetAgain();
        each->Until([&] { return !each->Link.Room()->IsBusy() && each->Link.Room()->Current().has_value(); });
    }
    EXPECT_EQ(reloaded.Link.Room()->Current()->Players.size(), 2u);

    play(ben, reloaded);
    ben.Click("room_again");
    ben.UntilTold("room_waitingAgain");
    reloaded.Click("room_openCoop");
    reloaded.UntilTold("room_waitingTwo");
    ben.UntilTold("room_coop");

    OnlineLobby::SayGoodbye(reloaded.Link);
    ben.UntilTold("room_left", {"anna"});
    Friend back{server.Address().ToString()};
    back.SignIn("anna", "secret word");
    back.Click("room_openCoop");
    back.UntilTold("room_waitingTwo");
}

TEST_F(OnlineLobbyTests, WhoOpensARoomByGamepadInvitesFriendsFirst) {
    Friend ben{server.Address().ToString()};
    for (const auto& [host, name, kind] : {std::tuple(&anna, "anna", "room_openCoop"), {&ben, "ben", "room_openPvp"}}) {
        Accounts().Register(name, "secret word");
        host->SignIn(name, "secret word");
        host->Devices.Gamepad.Present = true;
        host->Devices.InUse = Engine::Device::Gamepad;
        host->Click(kind);
        host->UntilTold("room_waiting");
        host->Frame();
        EXPECT_EQ(host->Ui.GamepadFocused(), host->Ui.FindControl("room_copy")) << kind;
    }
}

TEST_F(OnlineLobbyTests, OnAPhoneEachFindsWhatTheyPressNext) {
    Friend ben{server.Address().ToString()};
    const auto sees = [](const Friend& player, std::string_view name) {
        const Engine::Selectable* control = player.Ui.FindControl(name);
        const auto hits = control ? player.Ui.HitsAt(control->ScreenMiddle()) : std::vector<Engine::Element*>();
        return !hits.empty() && hits.front()->IsWithin(*control);
    };
    WaitFor(ben, "ben");
    for (Friend* each : {&anna, &ben}) {
        each->Screen = {667, 375};
        each->Kit.UseTouch(each->Look);
        each->Lobby.Open(Networking::RoomMode::Coop);
        each->Frame();
    }
    EXPECT_TRUE(sees(anna, "room_copy"));
    EXPECT_TRUE(sees(ben, "room_code"));
    ben.Link.Room()->Join(anna.Link.Room()->Invitation().View());
    ben.Until([&] { return sees(ben, "hub_ready"); });
    anna.Until([&] { return sees(anna, "hub_ready"); });
    ben.Click("hub_ready");
    anna.Click("hub_ready");
    anna.Until([&] { return sees(anna, "room_start"); });
}

TEST_F(OnlineLobbyTests, NobodyIsReadyWhileTheyPlaySomethingElse) {
    Accounts().Register("anna", "secret word");
    anna.SignIn("anna", "secret word");
    anna.Click("room_openCoop");
    anna.Click("hub_ready");
    const auto isReady = [this] { return anna.Link.Room()->Current()->Players.front().IsReady; };
    anna.Until(isReady);
    Friend phone{server.Address().ToString()};
    phone.SignIn("anna", "secret word");
    phone.Until([&] { return phone.Link.Room()->Current().has_value(); });
    phone.Link.Room()->StandBack();
    EXPECT_FALSE(phone.Link.Room()->IsBusy()) << "on this device, she isn't";
    // At once: the host may launch the match any moment.
    EXPECT_TRUE(WaitUntil([&] {
        anna.Link.Room()->StandBack();
        anna.Link.Update(anna.now);
        return !isReady();
    }));
}

TEST_F(OnlineLobbyTests, WhoPlaysSomethingElseWhileTheyWaitIsStillHeard) {
    Friend ben{server.Address().ToString()};
    WaitFor(ben, "ben");
    ben.Link.Room()->Join(anna.Link.Room()->Invitation().View());
    ben.Until([&] { return ben.Link.Room()->Current().has_value(); });
    EXPECT_TRUE(WaitUntil([this] {
        anna.Link.Room()->StandBack();
        anna.Link.Update(anna.now += 0.02);
        return anna.Link.Room()->Current()->Players.size() == 2;
    }));
}

TEST_F(OnlineLobbyTests, ARoomTellsWhatAFriendHasChosenAndWhoHasLeft) {
    Friend ben{server.Address().ToString()};
    WaitFor(ben, "ben");
    ben.Side = Faction::Syndicate;
    ben.Link.Room()->Join(anna.Link.Room()->Invitation().View());
    ben.Until([&] { return ben.Link.Room()->Current().has_value(); });
    anna.UntilTold("room_waitingTwo");
    EXPECT_TRUE(anna.IsTold("ben")) << "and no side, which the server doesn't know yet";
    ben.Click("hub_ready");
    anna.Until([this] { return anna.IsTold("ben · Scorpion Coalition"); });
    ben.Link.Room()->Leave();
    ben.Until([&] { return !ben.Link.Room()->IsBusy(); });
    anna.UntilTold("room_left", {"ben"});
}

TEST_F(OnlineLobbyTests, WhoLeavesIsNamedAlsoWhenAllOthersAreReady) {
    Friend ben{server.Address().ToString()};
    WaitFor(ben, "ben");
    Friend cleo{server.Address().ToString()};
    Accounts().Register("cleo", "secret word");
    cleo.SignIn("cleo", "secret word");
    for (Friend* guest : {&ben, &cleo}) {
        guest->Link.Room()->Join(anna.Link.Room()->Invitation().View());
        guest->Click("hub_ready");
    }
    anna.Click("hub_ready");
    anna.UntilTold("room_allReady");
    cleo.Link.Room()->Leave();
    cleo.Until([&] { return !cleo.Link.Room()->IsBusy(); });
    anna.Until([this] { return anna.IsTold(UI::Text("room_left", {"cleo"}) + " " + UI::Text("room_allReady")); });
}

TEST_F(OnlineLobbyTests, AMatchBeginsOnTheDeviceOnWhichThePlayerIsReady) {
    Friend phone{server.Address().ToString()};
    WaitFor(phone, "ben");
    phone.Link.Room()->Join(anna.Link.Room()->Invitation().View());
    phone.Until([&] { return phone.Link.Room()->Current().has_value(); });
    Friend forgotten{server.Address().ToString()};
    forgotten.SignIn("ben", "secret word");
    forgotten.Click("hub_ready");
    forgotten.Click("hub_ready");
    forgotten.Until([&] { return !forgotten.Link.Room()->IsBusy(); });
    phone.Click("hub_ready");
    anna.Click("hub_ready");
    anna.Click("room_start");
    phone.Until([&] { return phone.IsPlaying; });
    forgotten.UntilTold("room_state");
    EXPECT_FALSE(forgotten.IsPlaying);
    forgotten.Click("room_play");
    EXPECT_TRUE(forgotten.IsPlaying) << "they may go on there";
}

TEST_F(OnlineLobbyTests, ARoomTellsThatItsServerIsGoneForAsLongAsItIs) {
    Networking::RoughRoad road(server.Address().Port);
    Networking::ServerAddress far = server.Address();
    far.Port = road.Port();
    Friend ben{far.ToString()};
    Accounts().Register("ben", "secret word");
    ben.SignIn("ben", "secret word");
    ben.Click("room_openCoop");
    ben.UntilTold("room_waiting");
    road.Cut();
    ben.UntilTold("online_unreachable");
    road.Mend();
    ben.UntilTold("room_waiting");

    // Whoever doesn't want to wait for an answer stays in the room.
    road.Delay = std::chrono::seconds(1);
    ben.Click("hub_ready");
    ben.Click("room_close");
    ben.Lobby.Open(Networking::RoomMode::Coop);
    EXPECT_TRUE(ben.IsTold(UI::Text("room_canceled")));
}

TEST_F(OnlineLobbyTests, WhatAMatchHasBroughtIsUnknownWhileTheServerIsGone) {
    Networking::RoughRoad road(server.Address().Port);
    Networking::ServerAddress far = server.Address();
    far.Port = road.Port();
    Friend ben{far.ToString()};
    Accounts().Register("ben", "secret word");
    ben.SignIn("ben", "secret word");
    road.Cut();
    ben.Lobby.OpenProgress(Match::MatchStamp{FreshUid(), 1, 1});
    ben.UntilTold("progress_unavailable");
    EXPECT_TRUE(ben.IsTold(UI::Text("progress_awardUnknown")));
    road.Mend();
    ben.Click("progress_top25");
    ben.UntilTold("progress_page", {"1", "0"});
    EXPECT_FALSE(ben.Ui.FindControl("progress_top50")->IsInteractable()) << "nobody is there";
}

TEST_F(OnlineLobbyTests, AfterARecoveryCodeTheSameNameSignsIn) {
    const auto made = std::get<Networking::NewAccount>(Accounts().Register("ben", "secret word"));
    anna.Stored.SetText("ov.playerName", "anna");
    anna.Lobby.Open(Networking::RoomMode::Coop);
    anna.Click("account_useCode");
    anna.Click("account_knownName");
    for (int letter = 0; letter < 4; ++letter) {
        anna.Press(Key::Backspace);
    }
    for (const std::string_view word :
         {std::string_view("ben"), made.RecoveryCodes.front().View(), std::string_view("another word")}) {
        anna.Type(std::string(word));
        anna.Press(Key::Enter);
    }
    anna.UntilTold("account_resetDone");
    EXPECT_EQ(anna.TextIn("account_name"), "ben");
}

TEST_F(OnlineLobbyTests, NoButtonMovesUnderThePointerWhileFriendsComeAndGo) {
    Friend ben{server.Address().ToString()};
    WaitFor(ben, "WWWWW-ben-the-great-WWWW");
    const auto top = [this](const char* button) { return anna.Ui.FindControl(button)->ScreenBounds().Y; };
    const float ready = top("hub_ready");
    const float leave = top("room_leave");
    ben.Link.Room()->Join(anna.Link.Room()->Invitation().View());
    ben.Until([&] { return ben.Link.Room()->Current().has_value(); });
    anna.UntilTold("room_waitingTwo");
    anna.Frame();
    EXPECT_EQ(top("hub_ready"), ready);
    EXPECT_EQ(top("room_leave"), leave);
    ben.Click("hub_ready");
    anna.Until([this] { return anna.Link.Room()->Current()->Players.back().IsReady; });
    anna.Frame();
    EXPECT_EQ(top("hub_ready"), ready) << "however long his name";
}

TEST(SilentFriendTests, WhoWasAwayForLongComesBackWithOneClick) {
    Server::RunningServer server({.Patience = {.Silence = 2}});
    Friend anna{server.Address().ToString()};
    Friend ben{server.Address().ToString()};
    for (const auto& [player, name] : {std::pair(&anna, "anna"), std::pair(&ben, "ben")}) {
        Server::AccountStore(server.Folder()).Register(name, "secret word");
        player->SignIn(name, "secret word");
    }
    anna.Click("room_openPvp");
    anna.UntilTold("room_waiting");
    ben.Link.Room()->Join(anna.Link.Room()->Invitation().View());
    ben.Until([&] { return ben.Link.Room()->Current() && !ben.Link.Room()->Invitation().IsEmpty(); });
    EXPECT_EQ(ben.Link.Room()->Current()->Players.size(), 1u) << "now he is the host";

    anna.UntilTold("room_lost");
    anna.Click("room_join");
    anna.Until([&] { return anna.Link.Room()->Current().has_value(); });
    EXPECT_TRUE(anna.Link.Room()->Invitation().IsEmpty()) << "it is his room";
}

TEST_F(OnlineLobbyTests, TheNewerRoomOfAnotherDeviceTakesThePlaceOfTheOlderOne) {
    Accounts().Register("anna", "secret word");
    anna.SignIn("anna", "secret word");
    anna.Click("room_openPvp");
    anna.UntilTold("room_pvp");
    Friend phone{server.Address().ToString()};
    phone.SignIn("anna", "secret word");
    phone.UntilTold("room_pvp");
    phone.Link.Room()->Leave();
    phone.Until([&] { return !phone.Link.Room()->IsBusy(); });
    phone.Click("room_openCoop");
    phone.UntilTold("room_coop");
    // What she does to the room that she still sees here doesn't reach the other one.
    anna.Link.Room()->Leave();
    anna.UntilTold("room_coop");
    EXPECT_TRUE(phone.Link.Room()->Current());
}

TEST_F(OnlineLobbyTests, NoMessageHidesThatAMatchIsOn) {
    Friend ben{server.Address().ToString()};
    WaitFor(ben, "ben");
    ben.Link.Room()->Join(anna.Link.Room()->Invitation().View());
    ben.Click("hub_ready");
    anna.Click("hub_ready");
    // Each closes the window before the server has answered.
    anna.Click("room_start");
    anna.Click("room_close");
    anna.UntilTold("room_state");
    EXPECT_FALSE(anna.IsTold(UI::Text("room_canceled")));
}

TEST_F(OnlineLobbyTests, WhoFindsNoWayBackToTheOthersIsOfferedANewRoom) {
    Accounts().Register("anna", "secret word");
    anna.SignIn("anna", "secret word");
    anna.Click("room_openPvp");
    anna.UntilTold("room_waiting");
    // As after a restart of the server, the way back leads nowhere.
    anna.Link.Room()->Leave();
    anna.Until([this] { return !anna.Link.Room()->IsBusy(); });
    anna.Lobby.MeetAgain();
    anna.UntilTold("room_noWayBack");
    anna.Click("room_openPvp");
    anna.UntilTold("room_waiting");
}

TEST_F(OnlineLobbyTests, AnInvitationToARoomThatIsGoneIsNotOfferedAgain) {
    Accounts().Register("anna", "secret word");
    anna.SignIn("anna", "secret word");
    anna.Click("room_openPvp");
    anna.UntilTold("room_waiting");
    // As after a restart of the server, nobody is left there.
    Friend elsewhere{server.Address().ToString()};
    elsewhere.SignIn("anna", "secret word");
    elsewhere.UntilTold("room_waiting");
    elsewhere.Link.Room()->Leave();
    elsewhere.Until([&] { return !elsewhere.Link.Room()->IsBusy(); });
    anna.UntilTold("room_noWayBack");
    EXPECT_EQ(anna.TextIn("room_code"), "");
    // "Play again" doesn't blame them for a code that they never typed.
    anna.Lobby.MeetAgain();
    anna.UntilTold("room_noWayBack");
}

TEST_F(OnlineLobbyTests, WhoClosesTheGameLeavesTheLobby) {
    Accounts().Register("anna", "secret word");
    anna.SignIn("anna", "secret word");
    anna.Click("room_openPvp");
    anna.UntilTold("room_waiting");
    OnlineLobby::SayGoodbye(anna.Link);
    Friend next{server.Address().ToString()};
    next.SignIn("anna", "secret word");
    next.Until([&] { return !next.Link.Room()->IsBusy(); });
    next.Click("room_openCoop");
    next.UntilTold("room_waiting");
}

TEST_F(OnlineLobbyTests, ALineWithoutItsEndIsNamedAsTheCause) {
    Friend ben("localhost:" + ToText(server.Address().Port));
    ben.Link.Account()->SignIn("ben", SecretText("secret word"));
    ben.Until([&] { return !ben.Link.Account()->IsBusy(); });
    EXPECT_EQ(ben.Link.Account()->Trouble(), "account_cutServer");
}

TEST_F(OnlineLobbyTests, NobodyIsCalledBackToAMatchThatIsOver) {
    for (const auto& [left, isCalled] : {std::pair(60, true), std::pair(-1, false)}) {
        anna.Stored.SetText("ov.onlineMatch", "coop");
        anna.Stored.SetText("ov.onlineMatchEnd", ToText(UtcNow() + left));
        anna.Frame();
        EXPECT_EQ(!anna.Lobby.RoomText(true).empty(), isCalled) << left;
    }
}

}  // namespace
}  // namespace Ordovan::Bootstrap
