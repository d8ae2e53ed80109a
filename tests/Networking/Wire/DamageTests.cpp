// Every format of a match, damaged in thousands of ways: it is read, or refused with a FormatError. To go on for as
// long as there is time, each round with other damage:
//
//     NetworkingTests --gtest_filter='DamageTests.*' --gtest_shuffle --gtest_repeat=-1 --gtest_break_on_failure

#include <algorithm>
#include <gtest/gtest.h>
#include <random>

#include "Base/Errors.h"
#include "Base/Log.h"
#include "ExpectFaults.h"
#include "Networking/Carriage.h"
#include "Networking/WatchedBattle.h"
#include "Networking/Wire/ClientFrame.h"
#include "Networking/Wire/ReceiptText.h"

namespace Ordovan::Networking {

using namespace Match;
using namespace Commanders;
namespace {

constexpr int Rounds = 3000;

// Gives the tests two ways to damage data and one way to try reading it. The log is redirected for
// as long as the fixture lives, and all randomness comes from one generator, so a failing round
// can be repeated with the same seed.
class DamageTests : public testing::Test {
protected:
    using Bytes = std::vector<std::uint8_t>;

    // Puts the former sink back even if a test ends early.
    ~DamageTests() override { Log::Redirect(sink_); }

    // Gives a number from 0 to end - 1, and 0 if end is 0, where the remainder would otherwise
    // divide by zero.
    std::size_t Below(std::size_t end) { return random_() % std::max<std::size_t>(end, 1); }

    /// Changes, drops, doubles or moves some bytes.
    Bytes Damage(Bytes bytes) {
        // Makes one to four changes, and stops early once nothing is left to change.
        for (std::size_t left = 1 + Below(4); left > 0 && !bytes.empty(); --left) {
            const auto at = bytes.begin() + static_cast<std::ptrdiff_t>(Below(bytes.size()));
            // The part is at most 15 bytes long and stays inside the data. It may be empty, and
            // then filling, erasing or doubling it changes nothing.
            const auto end = at + static_cast<std::ptrdiff_t>(Below(std::min<std::size_t>(16, bytes.end() - at)));
            switch (Below(6)) {
                case 0:
                    *at ^= static_cast<std::uint8_t>(1 << Below(8));
                    break;
                // Sets the byte to 0 or 255, the two ends of its range.
                case 1:
                    *at = static_cast<std::uint8_t>(Below(2) * 255);
                    break;
                case 2:
                    std::fill(at, end, static_cast<std::uint8_t>(Below(256)));
                    break;
                case 3:
                    bytes.erase(at, end);
                    break;
                case 4: {
                    // Copied first, because a vector must not insert a range of its own elements
                    // into itself.
                    const Bytes part(at, end);
                    bytes.insert(at, part.begin(), part.end());
                    break;
                }
                default:
                    // Cuts the data short in one of eight cases and otherwise leaves it as it is.
                    bytes.resize(Below(8) == 0 ? Below(bytes.size()) : bytes.size());
            }
        }
        return bytes;
    }

    /// Puts another value in the place of some, so that the text mostly stays JSON.
    std::string Damage(std::string text) {
        constexpr std::string_view values[] = {
            "0",    "-1",   "1e308", "0.5",  "2147483648",   "9007199254740991", "null",
            "true", "\"\"", "[]",    "{}",   "-0",           "5e-324",           "[0]",
            "16",   "2047", "1",     "[{}]", "\"HeavyTank\""};
        for (std::size_t left = 1 + Below(3); left > 0; --left) {
            // In {"a":12,"b":3}, a search from the start finds the colon at 4 and the comma at 7,
            // so the two characters 12 are replaced. If no colon follows the chosen place, both
            // searches give npos and this pass does nothing.
            const std::size_t colon = text.find(':', Below(text.size()));
            const std::size_t end = text.find_first_of(",}]", colon);
            if (end != std::string::npos) {
                text.replace(colon + 1, end - colon - 1, values[Below(std::size(values))]);
            }
        }
        // One text in four is damaged as bytes as well, which may break the JSON itself.
        if (Below(4) == 0) {
            const Bytes damaged = Damage(Bytes(text.begin(), text.end()));
            text.assign(damaged.begin(), damaged.end());
        }
        return text;
    }

    /// True when nothing was wrong. Any error but a FormatError fails the test.
    template <typename Read>
    static bool TryRead(const Read& read) {
        // Other exceptions are not caught here, so they reach the test framework and count as
        // failures.
        try {
            read();
            return true;
        } catch (const FormatError&) {
            return false;
        }
    }

private:
    /// What is refused is logged each time.
    Log::Sink sink_ = Log::Redirect([](LogLevel, std::string_view) {});
    // This generator treats seed 0 like seed 1, so one is added to keep those two apart.
    std::minstd_rand random_{static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed()) + 1};
};

TEST_F(DamageTests, FramesOfClients) {
    const MatchStamp stamp{{7, 9}, 1, 1};
    const RecipientBinding binding{stamp, "3", "1.1.0", 1, "session", 1};
    const EntityKey key{stamp.MatchUid, EntityKind::Building, 12};
    const auto order = [&](CommandKind kind, CommandPayload payload) {
        return WriteCommand({stamp.MatchUid, 1, 5, kind, std::move(payload)});
    };
    const Bytes frames[] = {
        order(CommandKind::Stop, Payload::Units{{1, 2, 3}}),
        order(CommandKind::AttackTarget, Payload::UnitsTarget{{1, 2}, key}),
        order(CommandKind::UseUnitAbility, Payload::UnitsAbility{{1}, "Sprint"}),
        order(CommandKind::CancelProduction, Payload::Cancellation{key, 3, "HeavyTank"}),
        order(CommandKind::IonStrike, Payload::At{{1, 2, 3}, "nuke"}),
        order(CommandKind::RequestFullSnapshot, Payload::Snapshot{4}),
        WritePossession(stamp, BeginSteering{42}),
        WritePossession(stamp, PossessionInput{.Seq = 9, .MoveX = 1}),
        WriteFrame(binding, SnapshotAcknowledgement{3, {1, 2}}),
        WriteFrame(binding, SnapshotRequest{3}),
    };
    for (int round = 0; round < 10 * Rounds; ++round) {
        const Bytes damaged = Damage(frames[Below(std::size(frames))]);
        TryRead([&] {
            const ClientFrame frame = ReadClientFrame(binding, damaged);
            if (const auto* command = std::get_if<CommandRequest>(&frame)) {
                // An order that was read in spite of the damage must be one that can be written
                // and read again without change.
                ASSERT_EQ(ReadCommand(WriteCommand(*command)), *command);
            }
        });
    }
}

TEST_F(DamageTests, Snapshots) {
    ExpectFaults();
    WatchedBattle battle;
    battle.Play(250);
    const RecipientBinding binding = battle.Bootstrap().Binding;
    SnapshotSender sender(binding);
    const auto frames = sender.Send(*battle.Draw()->View, 0);
    Bytes bytes;
    SnapshotChunk chunk;
    for (const auto& frame : frames) {
        chunk = ReadFrame<SnapshotChunk>(binding, frame);
        // Joins the payloads of all chunks in the order they were sent, which gives back the whole
        // packed snapshot.
        bytes.insert(bytes.end(), chunk.Payload.begin(), chunk.Payload.end());
    }
    // Most of it is fog.
    const std::size_t entities = bytes.size() / 4;
    for (int round = 0; round < Rounds; ++round) {
        // A new receiver for each round, so that nothing is left over from the damage before.
        SnapshotReceiver receiver(binding, 0);
        // Stands outside TryRead, so even a FormatError would fail the test: the receiver has to
        // cope with a bad frame by itself.
        receiver.Receive(Damage(frames.front()), 0);

        // One round in three damages any part; the others damage only the first quarter, so that
        // the entities are hit more often than the fog.
        Bytes damaged = Below(3) == 0 ? Damage(bytes) : Damage(Bytes(bytes.begin(), bytes.begin() + entities));
        // Four changes can add at most 4 * 15 = 60 bytes, so a damaged first quarter stays within
        // this limit and gets the undamaged rest back. Data damaged as a whole is normally far
        // longer and is left alone.
        if (damaged.size() <= entities + 64) {
            damaged.insert(damaged.end(), bytes.begin() + entities, bytes.end());
        }
        // A server that means harm sends the right digest.
        chunk.Index = 0;
        // The whole payload goes into a single chunk, with size and digest to match, so the
        // receiver gets past those checks and on to the contents.
        chunk.Count = 1;
        chunk.Offset = 0;
        chunk.TotalSize = static_cast<int>(damaged.size());
        chunk.Digest = Sha256Bytes(damaged);
        chunk.Payload = damaged;
        TryRead([&] {
            // The record count has to fit the damaged bytes, so it is taken from unpacking them.
            // If that already throws a FormatError, the round ends here.
            chunk.Records = static_cast<int>(Unpack(damaged, binding).Records.size());
            receiver.Receive(WriteFrame(binding, chunk), 0);
        });
    }
}

TEST_F(DamageTests, Pictures) {
    WatchedBattle battle("river");
    battle.Play(250);
    const Bootstrap bootstrap = battle.Bootstrap();
    const auto drawn = battle.Draw();
    const std::string text = WritePrivateText(bootstrap.Binding, 1, *drawn, {{50}, PossessionRefusal::Dead, 1});
    SnapshotSender sender(bootstrap.Binding);
    SnapshotReceiver receiver(bootstrap.Binding, 0);
    std::optional<TeamSnapshot> snapshot;
    // Each frame overwrites the result, so what remains is the answer to the last one, which
    // should complete the snapshot.
    for (const auto& frame : sender.Send(*drawn->View, 0)) {
        snapshot = receiver.Receive(frame, 0);
    }
    ASSERT_TRUE(snapshot);
    int sound = 0;
    for (int round = 0; round < Rounds; ++round) {
        // Adds 1 for each text that was still accepted.
        sound += TryRead([&] {
            PictureBuilder builder(bootstrap, drawn);
            builder.Stage(Json::Read(Damage(text), MaxServerTextSize));
            ASSERT_TRUE(builder.Build(*snapshot));
        });
    }
    EXPECT_GT(sound, 0) << "some damage should pass, or nothing deep was reached";
}

TEST_F(DamageTests, OtherTexts) {
    // The battle is gone after this line, but the bootstrap shares ownership of its map and keeps
    // it alive.
    const Bootstrap bootstrap = WatchedBattle().Bootstrap();
    const std::string first = WriteBootstrap(bootstrap);
    const std::string receipt = WriteReceipt({3, CommandStatus::Refused, SafeRefusal::LowPower});
    for (int round = 0; round < Rounds; ++round) {
        TryRead([&] { ReadReceipt(Json::Read(Damage(receipt), MaxServerTextSize)); });
        // Damages 300 bootstraps against 3000 receipts, as a bootstrap carries a whole map and
        // takes longer to read.
        if (round % 10 == 0) {
            TryRead([&] { ReadBootstrap(Damage(first), bootstrap.Match, bootstrap.Owner); });
        }
    }
}

}  // namespace
}  // namespace Ordovan::Networking
