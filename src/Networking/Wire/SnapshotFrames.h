#pragma once

// The frames that carry snapshots: the server sends chunks, the client acknowledges each snapshot, or asks for a whole
// one when it has lost the thread. Readers throw FormatError, also for a frame that was meant for somebody else.

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "Base/Sha256.h"
#include "Networking/Wire/RecipientBinding.h"

namespace Ordovan::Networking {

inline constexpr std::size_t MaxFrameSize = 65'536;
inline constexpr std::size_t MaxSnapshotSize = 1'048'576;
inline constexpr std::size_t MaxChunkSize = 60'000;
inline constexpr int MaxChunks = 64;
/// Records of entities in one chunk.
inline constexpr int MaxChunkRecords = 256;

struct SnapshotChunk {
    std::int64_t Revision = 0;
    /// The snapshot that this one changes; 0 for a whole one.
    std::int64_t BaseRevision = 0;
    int Index = 0;
    int Count = 0;
    /// Records of entities that lie in it.
    int Records = 0;
    /// Of the snapshot, and where this part of it begins.
    int TotalSize = 0;
    int Offset = 0;
    /// Of the snapshot.
    Sha256Digest Digest{};
    /// Lies in the frame that it was read from.
    std::span<const std::uint8_t> Payload{};
};

struct SnapshotAcknowledgement {
    std::int64_t Revision = 0;
    Sha256Digest Digest{};

    bool operator==(const SnapshotAcknowledgement&) const = default;
};

/// For a whole snapshot.
struct SnapshotRequest {
    /// The last one that came; 0 for none.
    std::int64_t KnownRevision = 0;

    bool operator==(const SnapshotRequest&) const = default;
};

enum class SnapshotFrameKind : std::uint8_t { Chunk = 1, Acknowledgement, Request };

/// None for a frame that has nothing to do with snapshots.
std::optional<SnapshotFrameKind> KindOfSnapshotFrame(std::span<const std::uint8_t> frame);

/// `Frame` is one of the three records.
template <typename Frame>
std::vector<std::uint8_t> WriteFrame(const RecipientBinding& binding, const Frame& frame);
template <typename Frame>
Frame ReadFrame(const RecipientBinding& binding, std::span<const std::uint8_t> bytes);

}  // namespace Ordovan::Networking
