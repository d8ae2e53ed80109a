#pragma once

// The client's end of a connection's snapshots: joins the frames, checks them and applies what has changed.
//
//     SnapshotReceiver receiver(bootstrap.Binding, now);
//     ...for each binary message:
//     if (const auto snapshot = receiver.Receive(bytes, now)) {
//         socket.SendBinary(snapshot->Acknowledgement);   // at once: the next one waits for it
//         picture = builder.Build(*snapshot);
//     }
//     ...now and then:
//     if (const auto request = receiver.Poll(now)) socket.SendBinary(*request);

#include <cstdint>
#include <optional>
#include <vector>

#include "Base/Faults.h"
#include "Match/Picture/ViewProjection.h"
#include "Networking/Wire/LogicalSnapshot.h"
#include "Networking/Wire/SnapshotFrames.h"

namespace Ordovan::Networking {

/// What the team sees, whole. Entities and lists that did not change are the same objects as before.
struct TeamSnapshot {
    std::int64_t Revision = 0;
    /// Seconds on the match clock.
    double ServerTime = 0;
    SharedList<std::shared_ptr<const Match::ViewEntity>> Entities =
        EmptyList<std::shared_ptr<const Match::ViewEntity>>();
    Match::ViewFog Fog{};
    /// A frame for the server.
    std::vector<std::uint8_t> Acknowledgement{};
};

class SnapshotReceiver {
public:
    /// Seconds without progress after which the server is asked for a whole snapshot, and between two such requests.
    static constexpr double PatienceSeconds = 10;

    /// `now` is any clock in seconds that never goes back.
    SnapshotReceiver(RecipientBinding binding, double now)
        : binding_(std::move(binding)), quietUntil_(now + PatienceSeconds) {}

    /// The snapshot that this frame completes, if it does. A frame that can't be right is logged, and costs the
    /// snapshot that it belongs to.
    std::optional<TeamSnapshot> Receive(std::span<const std::uint8_t> frame, double now);
    /// A frame that asks for a whole snapshot, when one is needed.
    std::optional<std::vector<std::uint8_t>> Poll(double now);

private:
    /// A snapshot of which not all chunks have come.
    struct Assembly {
        struct Part {
            std::size_t Begin = 0;
            std::size_t End = 0;
            int Records = 0;
        };

        /// The chunk that came first, without its payload.
        SnapshotChunk First;
        double StartedAt = 0;
        std::vector<std::uint8_t> Bytes;
        /// By the index of the chunk.
        std::vector<std::optional<Part>> Parts;
    };

    /// True once the snapshot is complete.
    bool Add(const SnapshotChunk& chunk, double now);
    TeamSnapshot Finish(const Assembly& assembly) const;
    void LoseThread();

    RecipientBinding binding_;
    /// The last one.
    TeamSnapshot last_;
    std::optional<Assembly> assembly_;
    /// What the server changes is not what we have.
    bool needsWhole_ = true;
    double quietUntil_;
    Faults faults_{"OV Snapshots"};
};

}  // namespace Ordovan::Networking
