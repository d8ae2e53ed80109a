// What one picture costs on its way from a server to a player, ten times a second: in an ordinary battle and with 400
// tanks on the move. `rawBytes` is what both sides read and write, `sentBytes` what is left of it on the line, since
// the socket compresses everything in one stream.

#include <algorithm>
#include <benchmark/benchmark.h>
#include <boost/beast/zlib/deflate_stream.hpp>
#include <chrono>
#include <cmath>

#include "Networking/Carriage.h"
#include "Networking/WatchedBattle.h"

namespace Ordovan::Networking {

using namespace Match;
using namespace Rules;
using namespace Commanders;
namespace {

// All messages go through one deflate stream, so a message can refer back to what was sent before
// it. Raw and Sent add up the bytes before and after compression.
class Line {
public:
    Line() { stream_.reset(6, 15, 8, boost::beast::zlib::Strategy::normal); }

    // Compresses one message in a single write, into a buffer sized for the worst case with 64
    // bytes to spare. The sync flush puts out all that is pending but keeps the history for the
    // next message. `part` is new in each call, so its total_out is the size of this message
    // alone.
    template <typename Bytes>
    void Send(const Bytes& bytes) {
        buffer_.resize(stream_.upper_bound(bytes.size()) + 64);
        boost::beast::zlib::z_params part;
        part.next_in = bytes.data();
        part.avail_in = bytes.size();
        part.next_out = buffer_.data();
        part.avail_out = buffer_.size();
        boost::beast::error_code error;
        stream_.write(part, boost::beast::zlib::Flush::sync, error);
        Raw += bytes.size();
        Sent += part.total_out;
    }

    std::size_t Raw = 0;
    std::size_t Sent = 0;

private:
    boost::beast::zlib::deflate_stream stream_;
    std::vector<std::uint8_t> buffer_;
};

/// Pictures of ten seconds in the middle of a match, with so many tanks on the move besides.
std::vector<std::shared_ptr<const PlayerPicture>> Film(WatchedBattle& battle, int tanks) {
    battle.Play(300);
    MatchAuthority& authority = battle.Match.Rules().Authority;
    const WorldPosition site = battle.Setup.Blueprint->BaseSites().front().Position;
    std::vector<EntityKey> army;
    // Rows of twenty, 6 apart: tank 399 stands 114 from the site in both x and z. The huge number
    // of hit points keeps the tanks alive, as the filming below looks up each of them for every
    // picture.
    for (int i = 0; i < tanks; ++i) {
        const WorldPosition place{site.X + i % 20 * 6, 0, site.Z + i / 20 * 6};
        army.push_back(*authority.TryAddEntity(EntityKind::Unit, "HeavyTank", WatchedBattle::Player, place, 1e9, 1e9));
    }
    std::vector<std::shared_ptr<const PlayerPicture>> film;
    for (int i = 0; i < 100; ++i) {
        battle.Play(0.1);
        for (const EntityKey& key : army) {
            EntityState tank = *battle.Match.Rules().State().TryGetEntity(key);
            // A tank moves 0.7 per picture, which is 7 a second, in a direction that depends on
            // its Id, and turns a little as well. So no tank is the same in two pictures that
            // follow each other.
            tank.HeadingRadians += 0.013;
            tank.Position.X += 0.7 * std::sin(tank.HeadingRadians + static_cast<double>(key.Id));
            tank.Position.Z += 0.7 * std::cos(tank.HeadingRadians + static_cast<double>(key.Id));
            authority.TryUpdateEntity(tank);
        }
        film.push_back(battle.Draw());
    }
    return film;
}

/// Adds the microseconds that `work` takes to `total`.
template <typename Work>
auto Timed(double& total, const Work& work) {
    const auto start = std::chrono::steady_clock::now();
    auto result = work();
    total += std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
    return result;
}

void CarryPictures(benchmark::State& state) {
    WatchedBattle battle;
    // The match is played here, before the timing begins; the loop only carries finished pictures.
    const auto film = Film(battle, static_cast<int>(state.range(0)));
    const Bootstrap bootstrap = battle.Bootstrap();
    const RecipientBinding& binding = bootstrap.Binding;
    Line line;
    double writing = 0;
    double packing = 0;
    double reading = 0;
    for (auto _ : state) {
        // Both ends start afresh whenever the film does. The line lives on, so its history and its
        // totals run through all iterations.
        Carriage ends(bootstrap);
        for (const auto& picture : film) {
            // Asks for the next revision, so it has to come before Send() for the same picture.
            const std::string text =
                Timed(writing, [&] { return WritePrivateText(binding, ends.Sender.NextRevision(), *picture, {}); });
            const auto frames = Timed(writing, [&] { return ends.Sender.Send(*picture->View, 0); });
            Timed(packing, [&] {
                line.Send(text);
                std::ranges::for_each(frames, [&](const auto& frame) { line.Send(frame); });
                // Timed() keeps the result in a variable, so the work has to return something.
                return 0;
            });
            // Each frame overwrites `whole`, so the last one has to complete the snapshot. The
            // text is staged before Build() gets that snapshot.
            const auto snapshot = Timed(reading, [&] {
                std::optional<TeamSnapshot> whole;
                for (const auto& frame : frames) {
                    whole = ends.Receiver.Receive(frame, 0);
                }
                ends.Builder.Stage(Json::Read(text, MaxServerTextSize));
                ends.Builder.Build(*whole);
                return whole;
            });
            // The acknowledgement goes back before the next picture is sent, and outside all three
            // timings.
            ends.Sender.Receive(ReadFrame<SnapshotAcknowledgement>(binding, snapshot->Acknowledgement));
        }
    }
    // A film of 100 pictures carried three times makes 300, and the counters are averages over
    // these.
    const auto pictures = static_cast<double>(film.size()) * static_cast<double>(state.iterations());
    state.counters["rawBytes"] = static_cast<double>(line.Raw) / pictures;
    state.counters["sentBytes"] = static_cast<double>(line.Sent) / pictures;
    state.counters["writeUs"] = writing / pictures;
    state.counters["deflateUs"] = packing / pictures;
    state.counters["readUs"] = reading / pictures;
}
BENCHMARK(CarryPictures)->ArgName("tanks")->Arg(0)->Arg(400)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace Ordovan::Networking
