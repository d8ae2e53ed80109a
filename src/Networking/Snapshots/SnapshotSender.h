#pragma once

// The server's end of one connection's snapshots. One is on its way at a time; the next tells only what has changed
// since the last that was acknowledged.
//
//     SnapshotSender sender(binding);
//     ...ten times a second:
//     if (sender.IsReady(now)) {
//         const auto picture = seat.TakePicture();
//         socket.SendText(WritePrivateText(binding, sender.NextRevision(), *picture, news));
//         for (const auto& frame : sender.Send(*picture->View, now)) socket.SendBinary(frame);
//     }
//     ...for what comes back:
//     sender.Receive(acknowledgement);
//     sender.Receive(request, now);

#include <cstdint>
#include <optional>
#include <vector>

#include "Base/Faults.h"
#include "Match/Picture/ViewProjection.h"
#include "Networking/Wire/LogicalSnapshot.h"
#include "Networking/Wire/SnapshotFrames.h"

namespace Ordovan::Networking {

class SnapshotSender {
public:
    /// Seconds until a snapshot that nobody has acknowledged counts as lost.
    static constexpr double AcknowledgementSeconds = 10;
    /// Whole snapshots that a client may ask for at once, and how many more each second.
    static constexpr double RequestBurst = 2;
    static constexpr double RequestsPerSecond = 0.2;

    explicit SnapshotSender(RecipientBinding binding) : binding_(std::move(binding)) {}

    /// Nothing is on its way any more. `now` is any clock in seconds that never goes back.
    bool IsReady(double now) const;
    /// Of the snapshot that Send makes next.
    std::int64_t NextRevision() const { return nextRevision_; }
    /// The frames, in order. Entities that can't be told are left out and logged. Throws ArgumentError for the view of
    /// another match or team.
    std::vector<std::vector<std::uint8_t>> Send(const Match::ViewProjection& view, double now);

    // What comes too late or makes no sense is ignored.

    void Receive(const SnapshotAcknowledgement& acknowledgement);
    void Receive(const SnapshotRequest& request, double now);

private:
    using Entities = std::vector<std::shared_ptr<const Match::ViewEntity>>;

    struct Pending {
        SnapshotAcknowledgement Awaited;
        Entities Told;
        double SentAt = 0;
    };

    /// Fills in what is new since the last acknowledged snapshot, and answers all that the client will know then.
    Entities Compare(const Match::ViewProjection& view, LogicalSnapshot& snapshot);
    std::vector<std::vector<std::uint8_t>> Cut(const LogicalSnapshot& snapshot, const PackedSnapshot& packed,
                                               const Sha256Digest& digest) const;

    /// The next snapshot is a whole one.
    void Forget();

    RecipientBinding binding_;
    std::int64_t nextRevision_ = 1;
    std::optional<Pending> pending_;
    /// Of the last acknowledged snapshot; 0 for none.
    std::int64_t baseRevision_ = 0;
    Entities base_;
    double requestsLeft_ = RequestBurst;
    double lastRequestAt_ = 0;
    Faults faults_{"OV Snapshots"};
};

}  // namespace Ordovan::Networking
