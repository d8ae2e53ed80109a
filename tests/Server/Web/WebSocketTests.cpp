#include <gtest/gtest.h>
#include <thread>

#include "Base/TemporaryFolder.h"
#include "Base/WaitUntil.h"
#include "Networking/Sockets/MatchSocket.h"
#include "Server/Web/Listener.h"

namespace Ordovan::Server {
namespace {

TEST(WebSocketTests, BringsWhatALargeBattleSaysAtOnce) {
    const TemporaryFolder folder;
    const Certificate certificate = Certificate::OwnIn(folder.Path());
    Allowances allowances({});
    Loop loop;
    std::shared_ptr<WebSocket> player;
    // The end of the first one, once packed, is easily taken for broken.
    const std::vector<std::string> messages{std::string(3'096, 'a'), std::string(900'000, 'b')};
    Listener listener(loop, 0, certificate, allowances, {.Asked = {}, .Connected = [&](auto socket) {
                                                             player = std::move(socket);
                                                             for (const std::string& message : messages) {
                                                                 player->Send({true, message});
                                                             }
                                                         }});
    std::thread server([&] { loop.Run(); });
    {
        Networking::NetThread net;
        Networking::MatchSocket socket(net, {"localhost", listener.Port(), certificate.PublicKey});
        for (const std::string& message : messages) {
            std::optional<Networking::SocketMessage> arrived;
            WaitUntil([&] {
                arrived = socket.Take();
                return arrived || socket.State() > Networking::SocketState::Open;
            });
            EXPECT_TRUE(arrived && arrived->Bytes == message) << message.size() << ' ' << socket.CloseReason();
        }
    }
    loop.Stop();
    server.join();
}

}  // namespace
}  // namespace Ordovan::Server
