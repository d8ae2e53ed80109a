#include "Server/RunningServer.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;

TEST(TrustTests, NothingIsToldToAnotherServer) {
    RunningServer server;
    ServerAddress another = server.Address();
    another.Key = WriteToken(std::array<std::uint8_t, TokenSize>{7});
    ServerAddress unnamed = server.Address();
    unnamed.Key.clear();
    ServerAddress silent = server.Address();
    silent.Port = 1;
    for (const auto& [address, failure] :
         {std::pair(another, HttpFailure::Untrusted), std::pair(unnamed, HttpFailure::Untrusted),
          std::pair(silent, HttpFailure::Unreachable)}) {
        HttpClient http(server.Net(), address);
        auto call = http.Send({.Path = "/v1/me"});
        std::optional<HttpAnswer> answer;
        ASSERT_TRUE(WaitUntil([&] { return (answer = call.Take()).has_value(); }));
        EXPECT_EQ(answer->Failure, failure) << address.ToString();

        const MatchSocket socket(server.Net(), address);
        EXPECT_TRUE(WaitUntil([&] { return socket.State() > SocketState::Open; }));
        EXPECT_EQ(socket.State() == SocketState::Untrusted, failure == HttpFailure::Untrusted) << address.ToString();
    }
}

TEST(TrustTests, TheServerKeepsItsKeyToItself) {
    const TemporaryFolder folder;
    const Certificate first = Certificate::OwnIn(folder.Path());
    EXPECT_EQ(Certificate::OwnIn(folder.Path()).PublicKey, first.PublicKey) << "friends keep its address";
    EXPECT_EQ(std::filesystem::status(first.Key).permissions(),
              std::filesystem::perms::owner_read | std::filesystem::perms::owner_write);
    EXPECT_THROW(Certificate::From(folder.Path() / "missing.pem", first.Key), IoError);
}

}  // namespace
}  // namespace Ordovan::Server
