#include <fstream>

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
        EXPECT_EQ(server.Status(request.Path, request.Body, ana), request.Status) << request.Path << request.Body;
    }
    EXPECT_EQ(server.Status("/v1/me", {}, ana), 200) << "what is refused changes nothing";
}

TEST(RoutesTests, ARoomFollowsItsPlayers) {
    RunningServer server;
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
    EXPECT_EQ(server.Status("/v1/matches/rooms/join", invitation, ana.Access), 200);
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
}

TEST(RoutesTests, LimitsHowOftenSomebodyTriesToSignIn) {
    RunningServer server({.Limits = {.SignInsPerAddress = 2}});
    const std::string body = R"({"username":"Ana","password":"guess1"})";
    EXPECT_EQ(server.Status("/v1/sessions", body), 401);
    EXPECT_EQ(server.Status("/v1/sessions", body), 401);
    EXPECT_EQ(server.Status("/v1/sessions", body), 429);
}

TEST(AllowancesTests, NobodyTakesTheWholeServer) {
    Allowances allowances({.Connections = 3, .ConnectionsPerAddress = 2, .WaitingPerAddress = 1});
    auto waiting = allowances.TryWait("a");
    EXPECT_TRUE(waiting);
    EXPECT_FALSE(allowances.TryWait("a"));
    EXPECT_TRUE(allowances.TryWait("b"));
    waiting.reset();
    EXPECT_TRUE(allowances.TryWait("a"));

    const auto first = allowances.TryConnect("a");
    auto second = allowances.TryConnect("a");
    EXPECT_FALSE(allowances.TryConnect("a"));
    const auto third = allowances.TryConnect("b");
    EXPECT_TRUE(third);
    EXPECT_FALSE(allowances.TryConnect("c"));
    second.reset();
    EXPECT_TRUE(allowances.TryConnect("c"));
}

TEST(PagesTests, HandsOutWhatLiesInTheFolderAndNothingElse) {
    const TemporaryFolder folder;
    const auto pages = folder.Path() / "pages";
    std::filesystem::create_directories(pages / "assets");
    for (const char* name :
         {"index.html", "game.wasm", "game.wasm.gz", "assets/song.ogg", "notes.txt", "../secret.html"}) {
        std::ofstream(pages / name) << name;
    }
    const Pages found(pages);
    EXPECT_EQ(found.Find("/"), found.Find("/index.html"));
    EXPECT_EQ(found.Find("/game.wasm")->Type, "application/wasm");
    EXPECT_EQ(found.Find("/game.wasm")->Packed, pages / "game.wasm.gz");
    EXPECT_TRUE(found.Find("/index.html")->Packed.empty());
    EXPECT_TRUE(found.Find("/assets/song.ogg"));
    for (const char* path : {"", "/notes.txt", "/game.wasm.gz", "/../secret.html", "/assets/../index.html",
                             "//index.html", "/assets", "index.html", "/%69ndex.html"}) {
        EXPECT_FALSE(found.Find(path)) << path;
    }
    EXPECT_FALSE(Pages(folder.Path() / "missing").Find("/"));
}

}  // namespace
}  // namespace Ordovan::Server
