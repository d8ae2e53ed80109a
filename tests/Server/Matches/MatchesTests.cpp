#include <arpa/inet.h>
#include <csignal>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include "Base/Json.h"
#include "Networking/Wire/ProgressText.h"
#include "Server/RunningServer.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;

class MatchesTests : public testing::Test {
protected:
    /// Ana and Bob, against each other.
    void StartMatch() { server.StartMatch("pvp", ana, bob); }
    std::string TicketOf(const SessionGrant& who) {
        const auto answer = server.Ask("/v1/matches/room/ticket", "{}", who.Access);
        return R"({"ticket":")" + std::string(Json::Read(answer.Body.View(), 4096)["ticket"].Text()) + "\"}";
    }
    std::unique_ptr<MatchSocket> Connect(const std::string& ticket) {
        auto socket = std::make_unique<MatchSocket>(server.Net(), server.Address());
        EXPECT_TRUE(socket->SendText(ticket));
        return socket;
    }
    Room::Phase PhaseFor(const SessionGrant& who) {
        return ReadRoom(server.Ask("/v1/matches/room", {}, who.Access).Body.View(), who.Who.Owner).Now;
    }
    /// Why the server closed the connection.
    static std::string EndOf(const MatchSocket& socket) {
        EXPECT_TRUE(WaitUntil([&] { return socket.State() == SocketState::Closed; }));
        return socket.CloseReason();
    }
    /// The next text of this kind; fails the test if none comes.
    static Json Expect(MatchSocket& socket, std::string_view type) {
        Json found;
        EXPECT_TRUE(WaitUntil([&] {
            const auto message = socket.Take();
            if (!message || !message->IsText) {
                return false;
            }
            found = Json::Read(message->Bytes, MatchSocket::MaxText);
            return found["type"].Text() == type;
        })) << type;
        return found;
    }

    RunningServer server{{.Patience = {.Start = 60, .Return = 0.5, .Farewell = 60}}};
    SessionGrant ana = server.Register("Ana");
    SessionGrant bob = server.Register("Bob");
};

TEST_F(MatchesTests, OnlyATicketLetsAPlayerIn) {
    StartMatch();
    const std::string ticket = TicketOf(ana);
    const auto first = Connect(ticket);
    Expect(*first, "bootstrap");
    EXPECT_EQ(EndOf(*Connect(ticket)), "ticket") << "it was used";
    EXPECT_EQ(EndOf(*Connect(R"({"ticket":")" + std::string(FreshToken().View()) + "\"}")), "ticket");
    EXPECT_EQ(EndOf(*Connect("let me in")), "protocol");
    const std::string old = TicketOf(bob);
    const std::string fresh = TicketOf(bob);
    EXPECT_EQ(EndOf(*Connect(old)), "ticket") << "a newer one takes its place";
    Expect(*Connect(fresh), "bootstrap");

    EXPECT_EQ(first->State(), SocketState::Open) << "what others try is not her trouble";
    const auto second = Connect(TicketOf(ana));
    Expect(*second, "bootstrap");
    EXPECT_EQ(EndOf(*first), PlaysElsewhere);
}

TEST_F(MatchesTests, WhoStaysAwayLosesAndTheOtherIsAwarded) {
    StartMatch();
    const auto first = Connect(TicketOf(ana));
    auto second = Connect(TicketOf(bob));
    Expect(*first, "private");
    Expect(*second, "private");
    second = nullptr;
    EXPECT_TRUE(WaitUntil([this] { return PhaseFor(ana) == Room::Phase::Ended; }));
    EXPECT_TRUE(WaitUntil([&] {
        const std::string profile(server.Ask("/v1/profile", {}, bob.Access).Body.View());
        return ReadProfile(profile).Latest.has_value();
    })) << "such a short match earns nothing, which is written down as well";
    EXPECT_EQ(server.Status("/v1/matches/rooms", R"({"mode":"pvp"})", ana.Access), 201) << "she may play again";
}

TEST_F(MatchesTests, WhoseAccountIsRemovedIsOut) {
    StartMatch();
    const auto first = Connect(TicketOf(ana));
    const auto second = Connect(TicketOf(bob));
    Expect(*first, "bootstrap");
    Expect(*second, "bootstrap");
    AccountStore beside(server.Folder());
    EXPECT_FALSE(beside.Remove("Eve"));
    EXPECT_TRUE(beside.Remove("bob"));
    EXPECT_TRUE(WaitUntil([this] { return PhaseFor(ana) == Room::Phase::Ended; })) << "Ana has won";
    EXPECT_EQ(server.Status("/v1/me", {}, bob.Access), 401);
}

TEST_F(MatchesTests, AMatchIsPlayedToItsEndAfterTheTerminalIsClosed) {
    StartMatch();
    const auto bobs = Connect(TicketOf(bob));
    Expect(*bobs, "bootstrap");
    // Else a server that doesn't listen would take all other tests along.
    std::signal(SIGHUP, [](int) {});
    server.ListenToSignals();
    std::raise(SIGHUP);
    std::raise(SIGHUP);
    EXPECT_EQ(PhaseFor(bob), Room::Phase::Running) << "the system and the shell have told the same";
    EXPECT_EQ(server.Status("/v1/matches/room/leave", "{}", ana.Access), 204);
    EXPECT_TRUE(WaitUntil([this] { return server.HasEnded(); }));
}

TEST_F(MatchesTests, HostileMessagesEndOnlyTheirOwnConnection) {
    StartMatch();
    const auto first = Connect(TicketOf(ana));
    Expect(*first, "bootstrap");
    // 30,000 zeros are packed into some 50 bytes.
    EXPECT_EQ(EndOf(*Connect(std::string(30'000, '0'))), "") << "cut without another word";
    const auto second = Connect(TicketOf(bob));
    Expect(*second, "bootstrap");
    const std::vector<std::uint8_t> nonsense(100, 7);
    second->SendBinary(nonsense);
    EXPECT_EQ(EndOf(*second), "protocol");
    EXPECT_EQ(first->State(), SocketState::Open);
}

TEST_F(MatchesTests, AThousandConnectionsShutNobodyOut) {
    // More than most users may have open at first.
    rlimit files;
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
    std::vector<int> sockets;
    for (int i = 0; i < 1000; ++i) {
        const int socket = ::socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        sockaddr_in from{.sin_family = AF_INET, .sin_port = 0, .sin_addr = {htonl(0x7F000002)}, .sin_zero = {}};
        sockaddr_in to = from;
        to.sin_port = htons(server.Address().Port);
        to.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        ASSERT_EQ(bind(socket, reinterpret_cast<sockaddr*>(&from), sizeof from), 0);
        ASSERT_EQ(connect(socket, reinterpret_cast<sockaddr*>(&to), sizeof to), 0) << i;
        sockets.push_back(socket);
    }
    EXPECT_EQ(server.Status("/v1/me", {}, ana.Access), 200);
    for (const int socket : sockets) {
        close(socket);
    }
}

}  // namespace
}  // namespace Ordovan::Server
