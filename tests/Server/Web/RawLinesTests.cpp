#include <fstream>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <openssl/ssl.h>

#include "Server/RunningServer.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;

using Line = std::unique_ptr<BIO, decltype(&BIO_free_all)>;
using Security = std::unique_ptr<SSL_CTX, decltype(&SSL_CTX_free)>;

void Write(BIO* line, std::string_view bytes) {
    BIO_write(line, bytes.data(), static_cast<int>(bytes.size()));
}

Line Connect(const Security& security, const RunningServer& server) {
    Line line(BIO_new_ssl_connect(security.get()), BIO_free_all);
    BIO_set_conn_hostname(line.get(), ("localhost:" + ToText(server.Address().Port)).c_str());
    return line;
}

TEST(RawLinesTests, AnswersTheGameOnAPageOfAnotherServer) {
    const RunningServer server;
    const Security security(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
    const Line line = Connect(security, server);
    std::array<char, 1024> answer;
    const auto ask = [&](std::string_view what) {
        Write(line.get(), std::string(what) + " HTTP/1.1\r\nHost: localhost\r\nOrigin: https://example.org\r\n\r\n");
        return std::string(answer.data(), std::max(0, BIO_read(line.get(), answer.data(), answer.size())));
    };
    const std::string permission = ask("OPTIONS /v1/me");
    EXPECT_TRUE(permission.starts_with("HTTP/1.1 204")) << permission;
    EXPECT_NE(permission.find("Access-Control-Allow-Headers: Authorization, Content-Type, Ordovan-Version\r\n"),
              std::string::npos);
    const std::string refusal = ask("GET /v1/me");
    EXPECT_TRUE(refusal.starts_with("HTTP/1.1 401")) << refusal;
    EXPECT_NE(refusal.find("Access-Control-Allow-Origin: *\r\n"), std::string::npos);
    EXPECT_TRUE(ask("OPTIONS /").starts_with("HTTP/1.1 405"));
}

TEST(RawLinesTests, WhoHasThePageKeepsIt) {
    const TemporaryFolder pages;
    std::ofstream(pages.Path() / "index.html") << "the game";
    const RunningServer server({.Pages = pages.Path()});
    const Security security(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
    const Line line = Connect(security, server);
    std::array<char, 1024> answer;
    const auto ask = [&](const std::string& known) {
        Write(line.get(), "GET / HTTP/1.1\r\nHost: localhost\r\nIf-None-Match: " + known + "\r\n\r\n");
        return std::string(answer.data(), std::max(0, BIO_read(line.get(), answer.data(), answer.size())));
    };
    const std::string page = ask("");
    const std::size_t version = page.find("W/\"");
    ASSERT_NE(version, std::string::npos) << page;
    const std::string same = ask(page.substr(version, page.find('\r', version) - version));
    EXPECT_TRUE(same.starts_with("HTTP/1.1 304")) << same;
    EXPECT_EQ(same.find("no-store"), std::string::npos) << same;
}

TEST(RawLinesTests, WhatIsSentFitsThroughEveryLine) {
    const RunningServer server;
    const Security security(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
    const Line line = Connect(security, server);
    ASSERT_EQ(BIO_do_handshake(line.get()), 1);
    int longest;
    socklen_t size = sizeof longest;
    const int socket = static_cast<int>(BIO_get_fd(line.get(), nullptr));
    ASSERT_EQ(getsockopt(socket, IPPROTO_TCP, TCP_MAXSEG, &longest, &size), 0);
    EXPECT_LE(longest, 1220) << "with its headers, 1280 bytes";
}

TEST(RawLinesTests, WhoHasAnotherVersionIsTurnedAwayAndTheHostLearnsIt) {
    RunningServer server;
    const SessionGrant ana = server.Register("Ana");
    const SessionGrant ben = server.Register("Ben");
    const auto opened = server.Ask("/v1/matches/rooms", R"({"mode":"coop"})", ana.Access);
    const SecretText invitation = ReadNewRoom(opened.Body.View(), ana.Who.Owner).Invitation.Copy();
    const Security security(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
    // The first games said nothing of their version.
    for (const std::string version : {"Ordovan-Version: 0.9\r\n", ""}) {
        for (const auto& [path, body] :
             {std::pair("/join", R"({"inviteCode":")" + std::string(invitation.View()) + "\"}"),
              std::pair("", std::string(R"({"mode":"pvp"})"))}) {
            const Line line = Connect(security, server);
            Write(line.get(), std::string("POST /v1/matches/rooms") + path +
                                  " HTTP/1.1\r\nHost: localhost\r\nAuthorization: Bearer " +
                                  std::string(ben.Access.View()) + "\r\n" + version +
                                  "Content-Length: " + ToText(body.size()) + "\r\n\r\n" + body);
            std::array<char, 1024> bytes;
            const std::string answer(bytes.data(), std::max(0, BIO_read(line.get(), bytes.data(), bytes.size())));
            EXPECT_TRUE(answer.ends_with(WriteVersion().View())) << answer;
        }
    }
    const auto look = [&] {
        return ReadRoom(server.Ask("/v1/matches/room", {}, ana.Access).Body.View(), ana.Who.Owner);
    };
    EXPECT_EQ(look().TurnedAway, std::vector<std::string>{"Ben"});
    EXPECT_EQ(look().Players.size(), 1u);
    EXPECT_EQ(server.Status("/v1/matches/rooms/join", R"({"inviteCode":")" + std::string(invitation.View()) + "\"}",
                            ben.Access),
              200);
    EXPECT_TRUE(look().TurnedAway.empty()) << "he has updated his game";
}

TEST(RawLinesTests, WhoSpeaksNonsenseAfterAGoodbyeKeepsNoPlace) {
    RunningServer server({.Limits = {.ConnectionsPerAddress = 1}});
    const Security security(SSL_CTX_new(TLS_client_method()), SSL_CTX_free);
    Line line = Connect(security, server);
    Write(line.get(),
          "GET /v1/play HTTP/1.1\r\nHost: localhost\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n"
          "Sec-WebSocket-Version: 13\r\nSec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n\r\n");
    std::array<char, 512> answer;
    ASSERT_GT(BIO_read(line.get(), answer.data(), answer.size()), 0);
    // A text "?" for a ticket, at which the server takes its leave; then what is no frame.
    Write(line.get(), std::string_view("\x81\x81\0\0\0\0?\x83\x80????", 13));
    BIO_read(line.get(), answer.data(), answer.size());
    line.reset();

    EXPECT_TRUE(WaitUntil([&] {
        HttpClient http(server.Net(), server.Address());
        auto call = http.Send({.Path = "/v1/me"});
        std::optional<HttpAnswer> heard;
        return WaitUntil([&] { return (heard = call.Take()).has_value(); }) && heard->Status == 401;
    }));
}

TEST(RawLinesTests, AnAnswerThatPromisesTooMuchIsRefused) {
    const TemporaryFolder folder;
    const Certificate own = Certificate::OwnIn(folder.Path());
    const Security security(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    SSL_CTX_use_certificate_chain_file(security.get(), own.Chain.c_str());
    SSL_CTX_use_PrivateKey_file(security.get(), own.Key.c_str(), SSL_FILETYPE_PEM);
    const Line door(BIO_new_accept("127.0.0.1:0"), BIO_free_all);
    BIO_set_accept_bios(door.get(), BIO_new_ssl(security.get(), 0));
    ASSERT_EQ(BIO_do_accept(door.get()), 1);
    const ServerAddress address{"127.0.0.1", *ParseNumber<std::uint16_t>(BIO_get_accept_port(door.get())),
                                own.PublicKey};
    std::thread server([&] {
        BIO_do_accept(door.get());
        const Line line(BIO_pop(door.get()), BIO_free_all);
        std::array<char, 4096> request;
        BIO_read(line.get(), request.data(), request.size());
        Write(line.get(),
              "HTTP/1.1 200 OK\r\nContent-Type: application/json\r\nContent-Length: 99999999999999\r\n\r\n{}");
        BIO_read(line.get(), request.data(), request.size());
    });
    NetThread net;
    auto call = HttpClient(net, address).Send({.Path = "/v1/me"});
    std::optional<HttpAnswer> answer;
    EXPECT_TRUE(WaitUntil([&] { return (answer = call.Take()).has_value(); }));
    EXPECT_EQ(answer->Failure, HttpFailure::Unusable);
    server.join();
}

}  // namespace
}  // namespace Ordovan::Server
