#include "Networking/Wire/ClientFrame.h"

#include "Base/Errors.h"

namespace Ordovan::Networking {

ClientFrame ReadClientFrame(const RecipientBinding& binding, std::span<const std::uint8_t> frame) {
    if (frame.size() > MaxClientFrameSize) {
        throw FormatError("The frame is too long.");
    }
    if (IsCommandFrame(frame)) {
        return ReadCommand(frame);
    }
    if (IsPossessionFrame(frame)) {
        return ReadPossession(binding.Stamp, frame);
    }
    if (KindOfSnapshotFrame(frame) == SnapshotFrameKind::Acknowledgement) {
        return ReadFrame<SnapshotAcknowledgement>(binding, frame);
    }
    return ReadFrame<SnapshotRequest>(binding, frame);
}

}  // namespace Ordovan::Networking
