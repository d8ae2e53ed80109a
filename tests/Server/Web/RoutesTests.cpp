#include <atomic>
#include <fstream>

#include "Base/Log.h"
#include "ExpectFaults.h"
#include "Server/Accounts/Database.h"
#include "Server/RunningServer.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;

struct Request {
    int Status;
    const char* Path;
    std::string Body = {};
};

TEST(RoutesTests, RefusesWhatCantBe) {
    RunningServer server;
    const SecretText ana = server.Register("Ana").Access.Copy();
    const std::string token(FreshToken().View());

    // Who asks for one of these must have signed in.
    for (const Request& request : std::vector<Request>{
             {401, "/v1/me"},
             {401, "/v1/sessions/logout", "{}"},
             {401, "/v1/account/delete", R"({"password":"secret"})"},
             {401, "/v1/matches/rooms", R"({"mode":"pvp"})"},
             {401, "/v1/matches/rooms/join", R"({"inviteCode":")" + token + "\"}"},
             {401, "/v1/matches/room"},
             {401, "/v1/matches/room/ready", R"({"ready":true})"},
             {401, "/v1/matches/room/start", "{}"},
             {401, "/v1/matches/room/ticket", "{}"},
             {401, "/v1/matches/room/leave", "{}"},
             {401, "/v1/profile"},
             {401, "/v1/leaderboard?page=1"},
         }) {
        EXPECT_EQ(server.Status(request.Path, request.Body), request.Status) << request.Path;
        EXPECT_EQ(server.Status(request.Path, request.Body, FreshToken()), request.Status) << request.Path;
    }
    // Only who has no session shows the line for friends.
    const SecretText nobody;
    for (const Request& request : std::vector<Request>{
             {409, "/v1/accounts", R"({"username":"aNA","password":"secret"})"},
             {400, "/v1/accounts", R"({"username":"a","password":"secret"})"},
             {400, "/v1/accounts", R"({"username":"Bob","password":"short"})"},
             {400, "/v1/accounts", R"({"username":"Bob","password":"secret","admin":true})"},
             {400, "/v1/accounts", R"({"username":"Bob","username":"Eve","password":"secret"})"},
             {400, "/v1/accounts", "{"},
             {400, "/v1/accounts", std::string(4097, ' ')},
             {401, "/v1/sessions", R"({"username":"Ana","password":"Secret"})"},
             {401, "/v1/sessions", R"({"username":"Eve","password":"secret"})"},
             {401, "/v1/sessions/refresh", R"({"refreshToken":")" + token + "\"}"},
             {401, "/v1/recovery/redeem",
              R"({"username":"Ana","recoveryCode":")" + token + R"(","newPassword":"another"})"},
             {401, "/v1/account/delete", R"({"password":"Secret"})"},
             {400, "/v1/matches/rooms", R"({"mode":"ffa"})"},
             {404, "/v1/matches/rooms/join", R"({"inviteCode":")" + token + "\"}"},
             {404, "/v1/matches/room"},
             {404, "/v1/matches/room/ready", R"({"ready":true})"},
             {404, "/v1/matches/room/start", "{}"},
             {404, "/v1/matches/room/ticket", "{}"},
             {204, "/v1/matches/room/leave", "{}"},
             {404, "/v1/leaderboard?page=3"},
             {404, "/v1/nothing"},
             {404, "/"},
             {204, "/v1/telemetry", R"({"s":"1","events":[]})"},
             {400, "/v1/telemetry", "no report"},
         }) {
        const SecretText& who = request.Path == std::string_view("/v1/accounts") ? nobody : ana;
        EXPECT_EQ(server.Status(request.Path, request.Body, who), request.Status) << request.Path << request.Body;
    }
    EXPECT_EQ(server.Status("/v1/me", {}, ana), 200) << "what is refused changes nothing";
}

TEST(RoutesTests, ARoomFollowsItsPlayers) {
    RunningServer server({.Patience = {.Goodbye = 0.1}});
    const SessionGrant ana = server.Register("Ana");
    const SessionGrant bob = server.Register("Bob");
    const SessionGrant eve = server.Register("Eve");
    const auto invitationOf = [&](const SessionGrant& host, const char* mode) {
        const auto answer = server.Ask("/v1/matches/rooms", std::string(R"({"mode":")") + mode + "\"}", host.Access);
        return R"({"inviteCode":")" + std::string(ReadNewRoom(answer.Body.View(), host.Who.Owner).Invitation.View()) +
               "\"}";
    };
    const auto roomOf = [&](const SessionGrant& who) {
        return ReadRoom(server.Ask("/v1/matches/room", {}, who.Access).Body.View(), who.Who.Owner);
    };
    const std::string invitation = invitationOf(ana, "coop");
    EXPECT_EQ(server.Status("/v1/matches/rooms", R"({"mode":"pvp"})", ana.Access), 409);
    EXPECT_EQ(server.Status("/v1/matches/rooms/join", invitation, bob.Access), 200);
    EXPECT_EQ(server.Status("/v1/matches/rooms/join", invitation, bob.Access), 409);
    EXPECT_EQ(server.Status("/v1/matches/room/start", "{}", bob.Access), 403);
    EXPECT_EQ(server.Status("/v1/matches/room/start", "{}", ana.Access), 409) << "nobody is ready";
    EXPECT_EQ(server.Status("/v1/matches/room", {}, eve.Access), 404) << "it isn't hers to see";

    EXPECT_EQ(server.Status("/v1/matches/room/leave", "{}", ana.Access), 204);
    EXPECT_EQ(roomOf(bob).Host, bob.Who.Owner);
    const auto sees = [&](const SessionGrant& who) {
        const SecretText shown = ReadInvitation(server.Ask("/v1/matches/room", {}, who.Access).Body.View());
        return R"({"inviteCode":")" + std::string(shown.View()) + "\"}" == invitation;
    };
    EXPECT_TRUE(sees(bob)) << "now he invites";
    EXPECT_EQ(server.Status("/v1/matches/rooms/join", invitation, ana.Access), 200);
    EXPECT_FALSE(sees(ana));
    for (const SessionGrant* player : {&ana, &bob}) {
        EXPECT_EQ(server.Status("/v1/matches/room/ready", R"({"ready":true,"faction":"syndicate"})", player->Access),
                  200);
    }
    EXPECT_EQ(server.Status("/v1/matches/room/ticket", "{}", ana.Access), 409);
    EXPECT_EQ(server.Status("/v1/matches/room/start", "{}", bob.Access), 200);
    EXPECT_EQ(server.Status("/v1/matches/rooms/join", invitation, eve.Access), 409);
    EXPECT_EQ(server.Status("/v1/matches/room/ticket", "{}", eve.Access), 404);
    EXPECT_EQ(server.Status("/v1/matches/room/ticket", "{}", ana.Access), 200);
    const Room room = roomOf(ana);
    EXPECT_EQ(room.Now, Room::Phase::Running);
    EXPECT_EQ(room.Match->Roster.size(), 3u);
    EXPECT_EQ(server.Status("/v1/matches/room/leave", "{}", ana.Access), 204);
    EXPECT_EQ(roomOf(bob).Players.size(), 2u) << "who leaves a match stays listed";

    // The same invitation leads those who played into their next room, whoever is first, and nobody else.
    EXPECT_TRUE(sees(bob)) << "though he may have forgotten it";
    EXPECT_EQ(server.Status("/v1/matches/room/leave", "{}", bob.Access), 204);
    EXPECT_NE(server.Status("/v1/matches/rooms/join", invitation, eve.Access), 200);
    EXPECT_EQ(server.Status("/v1/matches/rooms/join", invitation, bob.Access), 200);
    EXPECT_FALSE(sees(bob)) << "the next room has another";
    EXPECT_NE(server.Status("/v1/matches/rooms/join", invitation, eve.Access), 200);
    EXPECT_EQ(server.Status("/v1/matches/rooms/join", invitation, ana.Access), 200);
    EXPECT_EQ(roomOf(ana).Players.size(), 2u);
    EXPECT_EQ(roomOf(ana).Host, bob.Who.Owner);
    EXPECT_EQ(roomOf(ana).Mode, RoomMode::Coop);
    EXPECT_EQ(server.Status("/v1/sessions/logout", "{}", bob.Access), 204);
    EXPECT_TRUE(WaitUntil([&] { return roomOf(ana).Host == ana.Who.Owner; })) << "who signs out is gone";
}

TEST(RoutesTests, AnotherRoomThanTheOneThatIsMeantStaysAsItIs) {
    RunningServer server;
    const SessionGrant ana = server.Register("Ana");
    const auto open = [&] {
        const auto answer = server.Ask("/v1/matches/rooms", R"({"mode":"coop"})", ana.Access);
        return ReadNewRoom(answer.Body.View(), ana.Who.Owner).Opened.Id.ToString();
    };
    const auto statusOf = [&](const std::string& path, const std::string& rest, const std::string& room) {
        return server.Status("/v1/matches/room/" + path, "{" + rest + R"("roomId":")" + room + "\"}", ana.Access);
    };
    const std::string former = open();
    EXPECT_EQ(statusOf("leave", "", former), 204);
    const std::string room = open();
    for (const char* path : {"leave", "start", "ticket"}) {
        EXPECT_EQ(statusOf(path, "", former), 404) << path;
    }
    EXPECT_EQ(statusOf("ready", R"("ready":true,)", former), 404);
    const auto now = ReadRoom(server.Ask("/v1/matches/room", {}, ana.Access).Body.View(), ana.Who.Owner);
    EXPECT_EQ(now.Id.ToString(), room);
    EXPECT_FALSE(now.Players.front().IsReady);
    EXPECT_EQ(statusOf("ready", R"("ready":true,)", room), 200);
}

TEST(RoutesTests, WhoHasMissedAMatchMeetsTheOthersAfterIt) {
    RunningServer server;
    const SessionGrant ana = server.Register("Ana");
    const SessionGrant bob = server.Register("Bob");
    const SessionGrant eve = server.Register("Eve");
    const auto ask = [&](const SessionGrant& who, const std::string& path, const std::string& body) {
        server.Ask("/v1/matches/" + path, body, who.Access);
    };
    const auto play = [&](std::initializer_list<const SessionGrant*> players) {
        for (const SessionGrant* player : players) {
            ask(*player, "room/ready", R"({"ready":true})");
        }
        ask(**players.begin(), "room/start", "{}");
    };
    const auto leave = [&](std::initializer_list<const SessionGrant*> players) {
        for (const SessionGrant* player : players) {
            ask(*player, "room/leave", "{}");
        }
    };
    const auto count = [&](const SessionGrant& who) {
        return ReadRoom(server.Ask("/v1/matches/room", {}, who.Access).Body.View(), who.Who.Owner).Players.size();
    };
    const std::string open = R"({"mode":"coop"})";
    const auto first = server.Ask("/v1/matches/rooms", open, ana.Access);
    const std::string invitation =
        R"({"inviteCode":")" + std::string(ReadNewRoom(first.Body.View(), ana.Who.Owner).Invitation.View()) + "\"}";
    ask(bob, "rooms/join", invitation);
    ask(eve, "rooms/join", invitation);
    play({&ana, &bob, &eve});
    leave({&ana, &bob, &eve});

    ask(ana, "rooms", open);
    ask(bob, "rooms", open);
    play({&ana, &bob});
    ask(eve, "rooms/join", invitation);
    EXPECT_EQ(count(eve), 1u) << "she waits for the end of their match";
    leave({&ana, &bob});
    ask(bob, "rooms", open);
    EXPECT_EQ(count(eve), 2u);
    leave({&eve, &bob});

    // Whoever comes first.
    ask(bob, "rooms", open);
    ask(ana, "rooms", open);
    EXPECT_EQ(count(bob), 2u);
}

TEST(RoutesTests, WhoIsSilentInALobbyKeepsNobodyFromPlaying) {
    RunningServer server({.Patience = {.Silence = 0.5}});
    const SessionGrant ana = server.Register("Ana");
    const SessionGrant bob = server.Register("Bob");
    const auto opened = server.Ask("/v1/matches/rooms", R"({"mode":"coop"})", ana.Access);
    const SecretText invitation = ReadNewRoom(opened.Body.View(), ana.Who.Owner).Invitation.Copy();
    std::this_thread::sleep_for(std::chrono::seconds(1));
    ASSERT_EQ(server.Status("/v1/matches/rooms/join", R"({"inviteCode":")" + std::string(invitation.View()) + "\"}",
                            bob.Access),
              200)
        << "alone she was in nobody's way";
    EXPECT_TRUE(WaitUntil([&] {
        const auto room = ReadRoom(server.Ask("/v1/matches/room", {}, bob.Access).Body.View(), bob.Who.Owner);
        return room.Players.size() == 1 && room.Host == bob.Who.Owner;
    }));
    EXPECT_EQ(server.Status("/v1/matches/room", {}, ana.Access), 410) << "she can come back";
}

TEST(RoutesTests, LimitsHowOftenSomebodyTriesToSignIn) {
    RunningServer server({.Limits = {.SignInsPerAddress = 2}});
    const std::string body = R"({"username":"Ana","password":"guess1"})";
    EXPECT_EQ(server.Status("/v1/sessions", body), 401);
    EXPECT_EQ(server.Status("/v1/sessions", body), 401);
    EXPECT_EQ(server.Status("/v1/sessions", body), 429);
}

TEST(RoutesTests, OnlyWhoHasTheLineMakesAnAccount) {
    RunningServer server;
    server.Register("Ana");
    const std::string bob = R"({"username":"Bob","password":"secret"})";
    ServerAddress line = server.Address();
    const auto statusWith = [&](const std::string& secret) {
        line.Secret = secret;
        return server.Status("/v1/accounts", bob, {}, &line);
    };
    EXPECT_EQ(statusWith(""), 403);
    EXPECT_EQ(statusWith(std::string(FreshToken().View())), 403);
    EXPECT_EQ(statusWith(server.Address().Secret.substr(1)), 403);
    EXPECT_EQ(server.Status("/v1/sessions", R"({"username":"Ana","password":"secret"})", {}, &line), 200)
        << "who has an account needs no more";

    AccountStore beside(server.Folder());
    beside.RenewSecret();
    EXPECT_EQ(statusWith(server.Address().Secret), 403) << "this line is no longer good";
    line.Port = LastAddress(server.Folder()).Port;
    EXPECT_EQ(statusWith(std::string(beside.Secret().View())), 201);
}

TEST(AllowancesTests, NobodyTakesTheWholeServer) {
    Allowances allowances({.WaitingPerAddress = 1});
    auto waiting = allowances.TryWait("a");
    EXPECT_TRUE(waiting);
    EXPECT_FALSE(allowances.TryWait("a"));
    EXPECT_TRUE(allowances.TryWait("b"));
    waiting.reset();
    EXPECT_TRUE(allowances.TryWait("a"));
}

TEST(RoutesTests, FriendsFindEachOtherHoweverTheyComeToTheNextRoom) {
    RunningServer server;
    const SessionGrant ana = server.Register("ana");
    const SessionGrant bob = server.Register("bob");
    const auto post = [&](const SessionGrant& who, const std::string& path, const std::string& body) {
        server.Ask("/v1/matches/" + path, body, who.Access);
    };
    struct Case {
        /// The mode in which a player opens a room; empty for "Play again".
        std::vector<std::string> Ana;
        std::string Bob;
        RoomMode Together;
        bool IsAnaStillReady;
    };
    for (const Case& each : {Case{{""}, "coop", RoomMode::Coop, false}, Case{{"coop"}, "coop", RoomMode::Coop, true},
                             Case{{"coop"}, "", RoomMode::Coop, true}, Case{{"", "coop"}, "", RoomMode::Coop, true}}) {
        server.StartMatch("pvp", ana, bob);
        const auto told = server.Ask("/v1/matches/room", {}, ana.Access);
        const std::string again = R"({"inviteCode":")" + std::string(ReadInvitation(told.Body.View()).View()) + "\"}";
        const auto come = [&](const SessionGrant& who, const std::string& mode) {
            post(who, "room/leave", "{}");
            post(who, mode.empty() ? "rooms/join" : "rooms", mode.empty() ? again : R"({"mode":")" + mode + "\"}");
        };
        for (const std::string& mode : each.Ana) {
            come(ana, mode);
        }
        post(ana, "room/ready", R"({"ready":true})");
        come(bob, each.Bob);
        const Room room = ReadRoom(server.Ask("/v1/matches/room", {}, ana.Access).Body.View(), ana.Who.Owner);
        ASSERT_TRUE(room.Find(bob.Who.Owner)) << each.Ana.back() << ", " << each.Bob;
        EXPECT_EQ(room.Mode, each.Together);
        EXPECT_EQ(room.Host, ana.Who.Owner) << "no button leaves her";
        EXPECT_EQ(room.Find(ana.Who.Owner)->IsReady, each.IsAnaStillReady) << each.Ana.back() << ", " << each.Bob;
        post(bob, "room/leave", "{}");
        post(ana, "room/leave", "{}");
    }
}

TEST(RoutesTests, WhatIsBrokenIsLoggedOnceHoweverManyAsk) {
    ExpectFaults(3);
    RunningServer server;
    Database(server.Folder() / "accounts.db").Execute("DROP TABLE sessions");
    std::atomic<int> lines = 0;
    const Log::Sink former = Log::Redirect([&](LogLevel, std::string_view) { ++lines; });
    for (int i = 0; i < 3; ++i) {
        EXPECT_EQ(
            server.Status("/v1/sessions/refresh", R"({"refreshToken":")" + std::string(FreshToken().View()) + "\"}"),
            503);
    }
    Log::Redirect(former);
    EXPECT_EQ(lines, 1);
}

/// Whoever must go again writes their address.
std::shared_ptr<Place> Connect(Allowances& allowances, const std::string& address, std::string& cut) {
    auto place = allowances.TryConnect(address);
    if (place) {
        place->Cut = [&cut, address] { cut += address; };
    }
    return place;
}

TEST(AllowancesTests, WhoHoldsTheMostPlacesMakesRoom) {
    Allowances allowances({.Connections = 4, .ConnectionsPerAddress = 3});
    std::string cut;
    const auto connect = [&](const std::string& address) { return Connect(allowances, address, cut); };
    const auto player = connect("a");
    player->IsKept = true;
    auto first = connect("b");
    const auto second = connect("b");
    const auto third = connect("b");
    EXPECT_FALSE(connect("b")) << "that's all for one address";
    const auto friends = connect("c");
    EXPECT_TRUE(friends);
    EXPECT_EQ(cut, "b");
    EXPECT_FALSE(connect("b")) << "it doesn't come back at once";
    first = nullptr;
    EXPECT_TRUE(connect("d"));
    EXPECT_EQ(cut, "bb") << "two are more than one, and none the player's";
}

TEST(AllowancesTests, StrangersMakeRoomForFriends) {
    Allowances allowances({.Connections = 4, .ConnectionsPerAddress = 4});
    std::string cut;
    const auto connect = [&](const std::string& address) { return Connect(allowances, address, cut); };
    allowances.Befriend("a");
    const std::vector friends{connect("a"), connect("a"), connect("a")};
    const auto stranger = connect("s");
    const auto another = connect("t");
    EXPECT_EQ(cut, "s") << "though the friend has more";
    EXPECT_TRUE(connect("a"));
    EXPECT_EQ(cut, "st");
}

TEST(ReportsTests, OneVisitorLeavesRoomForOthers) {
    const TemporaryFolder folder;
    Reports reports(folder.Path());
    const std::string report = "{\n\"s\":\"" + std::string(15'000, 'x') + "\"}";
    for (int i = 0; i < 1000; ++i) {
        reports.Keep(report, "a");
    }
    reports.Keep("{}", "b");
    std::ifstream file(folder.Path() / "reports.jsonl");
    std::vector<std::string> lines;
    for (std::string line; std::getline(file, line);) {
        lines.push_back(line);
    }
    EXPECT_GT(lines.size(), 50u);
    EXPECT_LT(lines.size(), 100u);
    EXPECT_EQ(lines.back(), "{}");
}

TEST(PagesTests, HandsOutWhatLiesInTheFolderAndNothingElse) {
    const TemporaryFolder folder;
    const auto pages = folder.Path() / "pages";
    std::filesystem::create_directories(pages / "assets");
    for (const char* name :
         {"index.html", "game.wasm", "game.wasm.gz", "assets/song.ogg", "notices.txt", "notes.md", "../secret.html"}) {
        std::ofstream(pages / name) << name;
    }
    const Pages found(pages);
    EXPECT_EQ(found.Find("/"), found.Find("/index.html"));
    EXPECT_EQ(found.Find("/game.wasm")->Type, "application/wasm");
    EXPECT_EQ(found.Find("/game.wasm")->Packed, pages / "game.wasm.gz");
    EXPECT_TRUE(found.Find("/index.html")->Packed.empty());
    EXPECT_TRUE(found.Find("/assets/song.ogg"));
    EXPECT_TRUE(found.Find("/notices.txt")) << "the licences of what is in the game";
    for (const char* path : {"", "/notes.md", "/game.wasm.gz", "/../secret.html", "/assets/../index.html",
                             "//index.html", "/assets", "index.html", "/%69ndex.html"}) {
        EXPECT_FALSE(found.Find(path)) << path;
    }
    EXPECT_FALSE(Pages(folder.Path() / "missing").Find("/"));
}

}  // namespace
}  // namespace Ordovan::Server
