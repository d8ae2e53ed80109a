// What matches cost their server, and how much of its line each player takes: two players look on while a computer
// fights for each of them. A match should cost less than a hundredth of a core and a player less than 8 KB a second;
// with 32 matches, no step may take longer than the 50 ms until the next one.

#include <algorithm>
#include <benchmark/benchmark.h>
#include <boost/beast/zlib/deflate_stream.hpp>
#include <ctime>
#include <numeric>
#include <vector>

#include "Base/Faults.h"
#include "Commanders/ComputerCommanders.h"
#include "Networking/Snapshots/SnapshotReceiver.h"
#include "Rules/Maps/MapGenerator.h"
#include "Server/Matches/HostedMatch.h"

namespace Ordovan::Server {

using namespace Networking;
using Match::ActorNamespace;

namespace {

constexpr double StepSeconds = 0.05;

/// A player at the other end of a perfect line. What is sent gets compressed at once, as a real socket does.
class Spectator final : public WebSocket {
public:
    Spectator() { compression_.reset(6, 15, 8, boost::beast::zlib::Strategy::normal); }

    void Stay() override {}
    void Listen(Listener listener) override { listener_ = std::move(listener); }
    void Close(std::string_view) override { listener_ = {}; }

    void Send(SocketMessage message) override {
        packed_.resize(message.Bytes.size() + 1024);
        boost::beast::zlib::z_params parts;
        parts.next_in = message.Bytes.data();
        parts.avail_in = message.Bytes.size();
        parts.next_out = packed_.data();
        parts.avail_out = packed_.size();
        boost::system::error_code error;
        compression_.write(parts, boost::beast::zlib::Flush::sync, error);
        Received += parts.total_out;
        arrived_.push_back(std::move(message));
    }

    void Answer(const MatchDescriptor& match, std::int64_t owner, double now) {
        for (const SocketMessage& message : std::exchange(arrived_, {})) {
            if (!receiver_) {
                receiver_.emplace(ReadBootstrap(message.Bytes, match, owner).Binding, now);
            } else if (message.IsText) {
                continue;
            } else if (const auto snapshot = receiver_->Receive(message.Binary(), now)) {
                const auto& bytes = snapshot->Acknowledgement;
                listener_.Received({false, std::string(bytes.begin(), bytes.end())});
            }
        }
    }

    std::size_t Received = 0;

private:
    boost::beast::zlib::deflate_stream compression_;
    std::vector<char> packed_;
    std::vector<SocketMessage> arrived_;
    Listener listener_;
    std::optional<SnapshotReceiver> receiver_;
};

/// Two spectators, and a computer on either side that fights for them.
struct Battle {
    explicit Battle(std::uint32_t seed) : Host(Make(seed)), Match(std::move(Host), Descriptor, {}, [](auto...) {}) {
        for (std::size_t i = 0; i < Players.size(); ++i) {
            Match.Connect(static_cast<std::int64_t>(i) + 1, Players[i]);
        }
    }

    std::unique_ptr<Hosting::MultiplayerMatchHost> Make(std::uint32_t seed) {
        const auto map = std::make_shared<const Match::MapBlueprint>(Rules::MapGenerator::Generate("temperate", seed));
        Descriptor.BlueprintHash = map->BlueprintHash();
        auto roster = Descriptor.Roster;
        roster.emplace_back(-1, 1, ActorNamespace::Ai);
        roster.emplace_back(-2, 2, ActorNamespace::Ai);
        Rules::MatchOptions options;
        options.AiFactory = Commanders::ComputerCommanders();
        auto host = std::make_unique<Hosting::MultiplayerMatchHost>(map, roster, options);
        Descriptor.Stamp = host->Match().Rules().State().Stamp();
        return host;
    }

    /// What the server's thread was busy for.
    double Step(double now) {
        const std::clock_t start = std::clock();
        Match.Advance(StepSeconds);
        const std::clock_t end = std::clock();
        for (std::size_t i = 0; i < Players.size(); ++i) {
            Players[i]->Answer(Descriptor, static_cast<std::int64_t>(i) + 1, now);
        }
        return static_cast<double>(end - start) / CLOCKS_PER_SEC;
    }

    static MatchDescriptor Friends() {
        Room room;
        room.Players = {{1, "Ana"}, {2, "Bob"}};
        MatchDescriptor match;
        match.ProcessId = {1, 1};
        match.Roster = RosterOf(room, {});
        return match;
    }

    MatchDescriptor Descriptor = Friends();
    std::array<std::shared_ptr<Spectator>, 2> Players{std::make_shared<Spectator>(), std::make_shared<Spectator>()};
    std::unique_ptr<Hosting::MultiplayerMatchHost> Host;
    HostedMatch Match;
};

/// The argument is how many matches run beside each other.
void Matches(benchmark::State& state) {
    std::vector<std::unique_ptr<Battle>> battles;
    for (std::uint32_t i = 0; i < static_cast<std::uint32_t>(state.range(0)); ++i) {
        battles.push_back(std::make_unique<Battle>(i + 1));
    }
    std::vector<double> steps;
    for (auto _ : state) {
        double busy = 0;
        for (const auto& battle : battles) {
            busy += battle->Step(static_cast<double>(steps.size()) * StepSeconds);
        }
        steps.push_back(busy);
    }
    const double seconds = static_cast<double>(steps.size()) * StepSeconds;
    const double busy = std::accumulate(steps.begin(), steps.end(), 0.0);
    std::size_t received = 0;
    for (const auto& battle : battles) {
        received += battle->Players[0]->Received + battle->Players[1]->Received;
    }
    const double matches = static_cast<double>(battles.size());
    std::ranges::sort(steps);
    state.counters["%_of_core_a_match"] = 100 * busy / seconds / matches;
    state.counters["bytes/s_a_player"] = static_cast<double>(received) / seconds / matches / 2;
    state.counters["median_ms"] = 1000 * steps[steps.size() / 2];
    state.counters["worst_ms"] = 1000 * steps.back();
    state.counters["late_steps"] =
        static_cast<double>(std::ranges::count_if(steps, [](double step) { return step > StepSeconds; }));
    state.counters["faults"] = static_cast<double>(Faults::Total());
}
BENCHMARK(Matches)->Arg(1)->Arg(32)->Iterations(10 * 60 * 20)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Ordovan::Server
