#include <random>

#include "Networking/Wire/BootstrapText.h"
#include "Networking/Wire/ClientFrame.h"
#include "Server/RunningServer.h"

namespace Ordovan::Server {
namespace {

using namespace Networking;

/// Changes, drops, doubles or inserts bytes here and there.
template <typename Bytes>
void Damage(Bytes& bytes, std::mt19937& random) {
    for (auto wounds = random() % 4 + 1; wounds > 0 && !bytes.empty(); --wounds) {
        const auto place = bytes.begin() + static_cast<std::ptrdiff_t>(random() % bytes.size());
        const auto value = static_cast<typename Bytes::value_type>(random());
        switch (random() % 4) {
            case 0:
                *place = value;
                break;
            case 1:
                bytes.erase(place);
                break;
            case 2:
                bytes.insert(place, value);
                break;
            default:
                bytes.resize(static_cast<std::size_t>(place - bytes.begin()));
        }
    }
}

class ToyLine final : public WebSocket {
public:
    void Stay() override {}
    void Listen(Listener listener) override { Player = std::move(listener); }
    void Send(SocketMessage message) override {
        if (First.empty()) {
            First = std::move(message.Bytes);
        }
    }
    void Close(std::string_view) override { IsClosed = true; }

    Listener Player;
    std::string First;
    bool IsClosed = false;
};

/// What a player's game may send, in good order.
std::vector<std::vector<std::uint8_t>> SoundFrames(const RecipientBinding& binding) {
    const Match::MatchStamp& match = binding.Stamp;
    const auto order = [&](Match::CommandKind kind, Match::CommandPayload payload) {
        return WriteCommand({match.MatchUid, match.Epoch, 1, kind, std::move(payload), 1});
    };
    Match::PossessionInput input;
    input.Seq = 1;
    return {order(Match::CommandKind::Move, Match::Payload::UnitsAt{{1, 2, 3}, {100, 0, 100}}),
            order(Match::CommandKind::Stop, Match::Payload::Units{{1, 2}}),
            WritePossession(match, BeginSteering{1}),
            WritePossession(match, input),
            WritePossession(match, EndSteering{}),
            WriteFrame(binding, SnapshotAcknowledgement{.Revision = 1}),
            WriteFrame(binding, SnapshotRequest{.KnownRevision = 1})};
}

TEST(DamagedInputTests, AMatchGoesOnWhateverAPlayerSends) {
    Room room;
    room.Players = {{1, "Ana"}, {2, "Bob"}};
    auto host = HostedMatch::Make(room);
    MatchDescriptor descriptor;
    descriptor.ProcessId = {1, 1};
    descriptor.Stamp = host->Match().Rules().State().Stamp();
    descriptor.BlueprintHash = host->Match().Rules().Setup.Blueprint->BlueprintHash();
    descriptor.Roster = RosterOf(room, {});
    HostedMatch match(std::move(host), descriptor, {}, [](auto...) {});
    const auto bob = std::make_shared<ToyLine>();
    match.Connect(2, bob);

    std::mt19937 random(testing::UnitTest::GetInstance()->random_seed());
    auto ana = std::make_shared<ToyLine>();
    match.Connect(1, ana);
    RecipientBinding binding = ReadBootstrap(ana->First, descriptor, 1).Binding;
    int refused = 0;
    for (int i = 0; i < 20'000; ++i) {
        if (ana->IsClosed) {
            ana = std::make_shared<ToyLine>();
            match.Connect(1, ana);
            ++binding.SessionGeneration;
            ++refused;
        }
        auto frames = SoundFrames(binding);
        std::vector<std::uint8_t>& frame = frames[random() % frames.size()];
        Damage(frame, random);
        ana->Player.Received({random() % 50 == 0, std::string(frame.begin(), frame.end())});
        if (i % 100 == 0) {
            match.Advance(0.05);
        }
    }
    EXPECT_GT(refused, 1000);
    EXPECT_FALSE(match.IsEnded());
    EXPECT_FALSE(bob->IsClosed);
}

TEST(DamagedInputTests, TheServerAnswersWhateverIsAsked) {
    RunningServer server({.Limits = {.SignInsPerAddress = 1'000'000}});
    const SecretText ana = server.Register("Ana").Access.Copy();
    std::mt19937 random(testing::UnitTest::GetInstance()->random_seed());
    for (int i = 0; i < 50; ++i) {
        std::string body = R"({"username":"Bob","password":"secret","mode":"pvp","ready":[1.5e3,null,{"a":"\u00e4"}]})";
        Damage(body, random);
        for (const char* path :
             {"/v1/telemetry", "/v1/sessions/refresh", "/v1/matches/rooms", "/v1/matches/room/ready"}) {
            if (!body.empty()) {
                const int status = server.Status(path, body, ana);
                EXPECT_TRUE(status == 204 || status == 400) << status << path << body;
            }
        }
    }
    EXPECT_EQ(server.Status("/v1/me", {}, ana), 200);
}

}  // namespace
}  // namespace Ordovan::Server
