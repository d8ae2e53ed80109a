// Damages whatever a server and its players send each other, and watches that every reader takes it or refuses it with
// a FormatError. What reaches new code is kept and damaged further, so this gets deeper than the tests do. Needs
// Debian's clang-16 and libclang-rt-16-dev:
//
//     cmake --preset fuzz && cmake --build --preset fuzz
//     mkdir found
//     build/fuzz/bin/ordovan-fuzz found -max_len=65536 -len_control=0 -max_total_time=3600

#include <algorithm>
#include <array>
#include <cstdio>
#include <functional>
#include <random>
#include <sys/personality.h>
#include <unistd.h>

#include "Base/Errors.h"
#include "Base/Ids.h"
#include "Base/Log.h"
#include "Base/Tokens.h"
#include "Networking/Carriage.h"
#include "Networking/WatchedBattle.h"
#include "Networking/Wire/AccountText.h"
#include "Networking/Wire/ClientFrame.h"
#include "Networking/Wire/ProgressText.h"
#include "Networking/Wire/ReceiptText.h"

/// The fuzzer's own damage; answers the new size.
extern "C" std::size_t LLVMFuzzerMutate(std::uint8_t* data, std::size_t size, std::size_t maxSize);

namespace Ordovan::Networking {

using namespace Match;
using namespace Commanders;
namespace {

using Bytes = std::vector<std::uint8_t>;
using Message = std::span<const std::uint8_t>;

// Only a view: it holds as long as the message's bytes do.
std::string_view TextOf(Message message) {
    return {reinterpret_cast<const char*>(message.data()), message.size()};
}

/// One kind of message, and what reads it.
struct Door {
    // Must end in a zero byte, since it is printed through its bare pointer. String literals do.
    std::string_view Name;
    // Undamaged. It must pass its own reader at the start, and the mutator returns to it now and
    // then.
    Bytes Sound;
    // Gets the message without the byte that chose the door. To refuse is to throw a FormatError;
    // whatever else is thrown gets past the catch in LLVMFuzzerTestOneInput.
    std::function<void(Message)> Read;
    // Mutable because All hands the doors out as const. Refused messages count too; the check at
    // the start does not.
    mutable std::uint64_t Visits = 0;
};

// Builds one sound message for each door out of a played battle, and keeps the state that the
// readers need. The readers hold this object's address, so it must stay where it is. A door's
// place in the list is the first byte of its inputs: a new door in the middle gives inputs kept
// from earlier runs to other readers, one at the end does not.
class Doors {
public:
    // Built at the first call, so that the mutator and the test see the same doors in the same
    // order.
    static const std::vector<Door>& All() {
        static const Doors doors;
        return doors.doors_;
    }

private:
    // The log is silenced first, since refusals come by the thousand. The battle has to be played
    // before AddMatch draws it, and the sound messages are tried last, when all doors are there.
    Doors() {
        Log::Redirect([](LogLevel, std::string_view) {});
        battle_.Play(250);
        AddFramesOfClients();
        AddMatch();
        AddServices();
        for (const Door& door : doors_) {
            // Throws when it would be refused as it is.
            door.Read(door.Sound);
        }
    }
    // Runs when the program's statics are destroyed. A door with few visits shows which reader was
    // hardly tried.
    ~Doors() {
        for (const Door& door : doors_) {
            std::printf("%12llu times: %s\n", static_cast<unsigned long long>(door.Visits), door.Name.data());
        }
    }

    void Add(std::string_view name, Bytes sound, std::function<void(Message)> read) {
        doors_.push_back({name, std::move(sound), std::move(read)});
    }
    // For readers of text. Both the sound text and the reader are copied, so temporaries may be
    // passed.
    void Add(std::string_view name, std::string_view sound, const std::function<void(std::string_view)>& read) {
        Add(name, Bytes(sound.begin(), sound.end()), [read](Message message) { read(TextOf(message)); });
    }

    // Each order is a door of its own, although they share a name, so they are counted on separate
    // lines.
    void AddFramesOfClients() {
        const MatchStamp& stamp = bootstrap_.Binding.Stamp;
        const EntityKey key{stamp.MatchUid, EntityKind::Building, 12};
        // Goes into doors that outlive this function, so it may hold only this. The helper below
        // holds locals by reference and must not be stored.
        const auto read = [this](Message message) { ReadClientFrame(bootstrap_.Binding, message); };
        const auto add = [&](CommandKind kind, CommandPayload payload) {
            Add("order", WriteCommand({stamp.MatchUid, 1, 5, kind, std::move(payload)}), read);
        };
        add(CommandKind::AttackTarget, Payload::UnitsTarget{{1, 2}, key});
        add(CommandKind::UseUnitAbility, Payload::UnitsAbility{{1}, "Sprint"});
        add(CommandKind::CancelProduction, Payload::Cancellation{key, 3, "HeavyTank"});
        add(CommandKind::IonStrike, Payload::At{{1, 2, 3}, "nuke"});
        Add("steering", WritePossession(stamp, PossessionInput{.Seq = 9, .MoveX = 1}), read);
        Add("acknowledgement", WriteFrame(bootstrap_.Binding, SnapshotAcknowledgement{3, {1, 2}}), read);
        Add("request for a whole snapshot", WriteFrame(bootstrap_.Binding, SnapshotRequest{3}), read);
    }

    /// The second picture of a connection is damaged; the first one was sound.
    void AddMatch() {
        Add("bootstrap", WriteBootstrap(bootstrap_),
            [this](std::string_view text) { ReadBootstrap(text, bootstrap_.Match, bootstrap_.Owner); });
        Add("receipt", WriteReceipt({0, CommandStatus::Refused, SafeRefusal::LowPower, CommandKind::Move}),
            [](std::string_view text) { ReadReceipt(Json::Read(text, MaxServerTextSize)); });

        // Brings the connection past its first picture. Later readers copy its receiver and
        // builder for each input, so that no input changes what the next one meets.
        first_.Carry(*battle_.Draw());
        battle_.Play(5);
        const auto picture = battle_.Draw();
        const std::string text = WritePrivateText(bootstrap_.Binding, 2, *picture, {{50}, PossessionRefusal::Dead, 1});
        // Only the front frame is used below, and the receiver's answer to it is taken for
        // granted. The battle must therefore stay small enough for its second picture to fit into
        // one frame.
        const std::vector<Bytes> frames = first_.Sender.Send(*picture->View, 0);
        SnapshotReceiver receiver = first_.Receiver;
        // The snapshot is received once, here, and stays sound. Just the private text is damaged,
        // and it is staged before the build, as the snapshot doors do it too.
        Add("private text", text, [this, snapshot = *receiver.Receive(frames.front(), 0)](std::string_view damaged) {
            PictureBuilder builder = first_.Builder;
            builder.Stage(Json::Read(damaged, MaxServerTextSize));
            builder.Build(snapshot);
        });

        const auto chunk = ReadFrame<SnapshotChunk>(bootstrap_.Binding, frames.front());
        // Takes the packed content alone and wraps it in a fresh frame. If Unpack refuses the
        // damage, the input ends there; otherwise it goes on through the receiver and the builder.
        const auto readSnapshot = [this, text](Message damaged) {
            // Whoever means harm sends the right digest and count.
            const UnpackedSnapshot unpacked = Unpack(damaged, bootstrap_.Binding);
            // Size and digest are taken from the damaged bytes and the number of records from what
            // was unpacked. With the old values the damage would be refused at the envelope and
            // never get to the builder.
            const Bytes frame =
                WriteFrame(bootstrap_.Binding, SnapshotChunk{.Revision = 2,
                                                             .BaseRevision = unpacked.Snapshot.BaseRevision,
                                                             .Count = 1,
                                                             .Records = static_cast<int>(unpacked.Records.size()),
                                                             .TotalSize = static_cast<int>(damaged.size()),
                                                             .Digest = Sha256Bytes(damaged),
                                                             .Payload = damaged});
            // The text carries revision 2, as the frame does, and is sound here: what fails comes
            // from the snapshot.
            PictureBuilder builder = first_.Builder;
            builder.Stage(Json::Read(text, MaxServerTextSize));
            SnapshotReceiver receiver = first_.Receiver;
            if (const auto snapshot = receiver.Receive(frame, 0)) {
                builder.Build(*snapshot);
            }
        };
        // The payload is only a view, so the door gets its own copy of the bytes.
        Add("delta snapshot", Bytes(chunk.Payload.begin(), chunk.Payload.end()), readSnapshot);
        // Carries all entities of the same picture as changed and names no base revision, so both
        // ways of sending revision 2 go through one reader.
        LogicalSnapshot whole{.Revision = 2, .Changed = *picture->View->Entities, .Fog = picture->View->Fog};
        Add("whole snapshot", Pack(whole).Bytes, readSnapshot);

        // Frames of one snapshot, each behind its length.
        Bytes series;
        for (int index = 0; index < 2; ++index) {
            const int half = chunk.TotalSize / 2;
            const Bytes frame =
                WriteFrame(bootstrap_.Binding, SnapshotChunk{.Revision = 2,
                                                             .BaseRevision = 1,
                                                             .Index = index,
                                                             .Count = 2,
                                                             .TotalSize = 2 * half,
                                                             .Offset = index * half,
                                                             .Payload = chunk.Payload.subspan(0, half)});
            // The length goes in two bytes, the low one first: 300 becomes 44 and 1, and the
            // reader gets 44 + 256 * 1 back. A frame must stay below 65536 bytes.
            series.push_back(static_cast<std::uint8_t>(frame.size()));
            series.push_back(static_cast<std::uint8_t>(frame.size() >> 8));
            series.insert(series.end(), frame.begin(), frame.end());
        }
        Add("chunks of snapshots", series, [this](Message rest) {
            // One receiver for the whole series, so that what an earlier chunk leaves behind meets
            // the later ones.
            SnapshotReceiver receiver = first_.Receiver;
            while (rest.size() > 2) {
                // A damaged length may promise more than there is. With 10 bytes left and a length
                // of 300, the frame gets the 8 behind the length. Each round uses up at least the
                // two bytes of the length, so the loop ends even when the length is 0.
                const std::size_t size = std::min<std::size_t>(rest[0] + 256 * rest[1], rest.size() - 2);
                receiver.Receive(rest.subspan(2, size), 0);
                rest = rest.subspan(2 + size);
            }
        });
    }

    SecretText Token() {
        // One id for each byte, of which the lowest eight bits are used. As the ids are seeded,
        // the tokens are the same in each run.
        std::array<std::uint8_t, TokenSize> bytes;
        std::ranges::generate(bytes, [this] { return static_cast<std::uint8_t>(ids_().Low); });
        return SecretText(WriteToken(bytes));
    }

    void AddServices() {
        Room room{
            .Id = ids_(), .Mode = RoomMode::Coop, .Host = 7, .Now = Room::Phase::Running, .Players = {{7, "anna"}}};
        // Before the match is filled in, because the roster is made from the players in the room.
        room.Players.push_back({9, "ben-2", true, Faction::Syndicate});
        room.Match = {.ProcessId = ids_(),
                      .Stamp = {ids_(), 1, 1},
                      .Mode = room.Mode,
                      .BlueprintHash = std::string(64, 'a'),
                      .Roster = RosterOf(room, Faction::Syndicate)};
        // The 7 is the id of the host, anna, for whom the room is read.
        Add("room", WriteRoom(room).View(), [](std::string_view text) { ReadRoom(text, 7); });
        // A ticket is read against the room it belongs to, so the reader keeps its own copy of the
        // room.
        Add("ticket", WriteTicket({Token(), 1'800'000'000, *room.Match}).View(),
            [room](std::string_view text) { ReadTicket(text, room); });
        // The same room before its match: back in the lobby, the match has to go as well.
        Room lobby = room;
        lobby.Now = Room::Phase::Lobby;
        lobby.Match.reset();
        Add("new room", WriteNewRoom({lobby, Token()}).View(), [](std::string_view text) { ReadNewRoom(text, 7); });

        // Braces are worked out from left to right, so the id and both tokens come from the seeded
        // source in a fixed order. The recovery codes start empty and are filled in below.
        NewAccount account{{{ids_().ToString(), 7, "anna", 1}, Token(), Token(), 1'800'000'900, 1'800'604'800}, {}};
        std::generate_n(std::back_inserter(account.RecoveryCodes), NewAccount::CodeCount, [this] { return Token(); });
        Add("new account", WriteNewAccount(account).View(), [](std::string_view text) { ReadNewAccount(text); });
        const OnlineAward award{{ids_(), 1, 1}, OnlineAward::Status::Saved, 120, 4};
        Add("profile", WriteProfile({240, {3, 1, 1}, {1, 1, 0}, award}),
            [](std::string_view text) { ReadProfile(text); });
        Add("leaderboard", WriteLeaderboard({2, 27, {{"anna", 500}, {"ben", 500}}}),
            [](std::string_view text) { ReadLeaderboard(text, 2); });
    }

    /// The same each time, so that a seed always does the same damage.
    IdSource ids_ = SeededIds(1);
    // The order of these members matters: the bootstrap comes from the battle, and the carriage is
    // made from the bootstrap.
    WatchedBattle battle_;
    Bootstrap bootstrap_ = battle_.Bootstrap();
    Carriage first_{bootstrap_};
    std::vector<Door> doors_;
};

/// Puts another value in the place of one, so that the text stays JSON.
std::size_t ReplaceValue(Bytes text, std::uint8_t* data, std::size_t maxSize, std::minstd_rand& random) {
    // Values at the edges of what readers expect: 2147483648 is one more than a 32-bit int holds,
    // 5e-324 is the smallest double above zero. Others have the wrong type or are empty.
    constexpr std::string_view values[] = {"0",    "-1",   "1e308", "0.5",    "2147483648", "9007199254740991",
                                           "null", "true", "\"\"",  "[]",     "{}",         "-0",
                                           "16",   "2047", "1",     "5e-324", "[{}]",       "\"HeavyTank\""};
    const std::string_view value = values[random() % std::size(values)];
    // Looks for the next colon from a random place on. Behind the last one there is none, and the
    // text stays as it is. The text must not be empty, or the remainder would divide by zero; the
    // caller has seen its opening brace.
    const auto colon = std::find(text.begin() + static_cast<std::ptrdiff_t>(random() % text.size()), text.end(), ':');
    if (colon != text.end()) {
        constexpr std::string_view ends = ",}]";
        // A value ends at the next comma or closing bracket. In {"a":12,"b":3}, the first colon
        // and null make {"a":null,"b":3}.
        const auto end = std::find_first_of(colon, text.end(), ends.begin(), ends.end());
        text.insert(text.erase(colon + 1, end), value.begin(), value.end());
    }
    // The new value may be longer than the old one, so the text is cut to the room there is before
    // it goes back.
    text.resize(std::min(text.size(), maxSize));
    std::ranges::copy(text, data);
    return text.size();
}

}  // namespace
}  // namespace Ordovan::Networking

using namespace Ordovan;
using namespace Ordovan::Networking;

/// Where things lie in memory steers the fuzzer, too. Without chance there, a seed does the same damage each time.
extern "C" int LLVMFuzzerInitialize(int*, char*** arguments) {
    // This value only asks for the present personality and changes nothing.
    constexpr unsigned long ask = 0xffffffff;
    const int now = personality(ask);
    // The flag outlives execv, so the restarted program finds it set and goes on, without a loop.
    // If it can't be set or the restart fails, the run goes on with chance in its addresses.
    if ((now & ADDR_NO_RANDOMIZE) == 0 && personality(static_cast<unsigned long>(now | ADDR_NO_RANDOMIZE)) != -1) {
        execv("/proc/self/exe", *arguments);
    }
    return 0;
}

/// The first byte says which door the others come to.
extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    // Inputs without a door or without a message are passed over, so a reader gets at least one
    // byte.
    if (size > 1 && data[0] < Doors::All().size()) {
        try {
            const Door& door = Doors::All()[data[0]];
            ++door.Visits;
            door.Read({data + 1, size - 1});
        } catch (const FormatError&) {
            // As it should be.
        }
    }
    return 0;
}

extern "C" std::size_t LLVMFuzzerCustomMutator(std::uint8_t* data, std::size_t size, std::size_t maxSize,
                                               unsigned int seed) {
    // All choices here come from the fuzzer's seed, so that the same seed and input give the same
    // damage.
    std::minstd_rand random(seed);
    const auto& doors = Doors::All();
    // Once in 64 times, or when there is nothing to damage yet, it starts anew from the sound
    // message of a random door. Only here does an input change its door.
    if (size < 2 || random() % 64 == 0) {
        data[0] = static_cast<std::uint8_t>(random() % doors.size());
        const Bytes& sound = doors[data[0]].Sound;
        // One byte for the door and as much of the message as fits: 300 sound bytes make an input
        // of 301.
        size = 1 + std::min(sound.size(), maxSize - 1);
        std::copy_n(sound.begin(), size - 1, data + 1);
        return size;
    }
    // Damaged bytes mostly break JSON at once, so half of the damage to objects swaps a value
    // instead.
    if (data[1] == '{' && random() % 2 == 0) {
        return 1 + ReplaceValue(Bytes(data + 1, data + size), data + 1, maxSize - 1, random);
    }
    // The first byte is left out of the damage and added to the size again, so the input stays
    // with its door.
    return 1 + LLVMFuzzerMutate(data + 1, size - 1, maxSize - 1);
}
