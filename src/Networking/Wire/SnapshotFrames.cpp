/*
 * Turns the three snapshot records into binary frames and back. A frame is a header followed by
 * the record's fields, and the header holds the whole binding along with the kind. A reader never
 * takes the header apart: it writes the one it expects and compares bytes, so a difference in
 * match, team, session or rules refuses the frame before a field of the record is read.
 * KindOfSnapshotFrame tells beforehand which record to ask ReadFrame for.
 */
#include "Networking/Wire/SnapshotFrames.h"

#include <algorithm>

#include "Networking/Wire/ByteFields.h"

namespace Ordovan::Networking {

namespace {

constexpr std::uint32_t Magic = 0x4F565450;
constexpr std::uint8_t Version = 1;
// Magic takes 4 bytes and Version 1, so the kind is the sixth byte.
constexpr std::size_t KindOffset = 5;

constexpr SnapshotFrameKind KindOf(const SnapshotChunk&) {
    return SnapshotFrameKind::Chunk;
}
constexpr SnapshotFrameKind KindOf(const SnapshotAcknowledgement&) {
    return SnapshotFrameKind::Acknowledgement;
}
constexpr SnapshotFrameKind KindOf(const SnapshotRequest&) {
    return SnapshotFrameKind::Request;
}

/// What every frame of one kind begins with.
void WriteHeader(ByteFields<Way::Write>& fields, const RecipientBinding& binding, SnapshotFrameKind kind) {
    const std::string match = binding.Stamp.MatchUid.ToString();
    fields.Same(Magic);
    fields.Same(Version);
    fields.Same(static_cast<std::uint8_t>(kind));
    fields.Text(match, 32);
    fields.Same(binding.Stamp.Epoch);
    fields.Same(binding.Stamp.Generation);
    fields.Same<std::int32_t>(binding.ViewerTeam);
    fields.Text(binding.SessionId, 128);
    fields.Same(binding.SessionGeneration);
    fields.Text(binding.ContentIdentity, 128);
    fields.Text(binding.RulesVersion, 128);
}

template <Way W>
void DescribeDigest(ByteFields<W>& fields, RecordFor<W, Sha256Digest>& digest) {
    for (auto& byte : digest) {
        fields.Number(byte, 0, 255);
    }
}

template <Way W>
void Describe(ByteFields<W>& fields, RecordFor<W, SnapshotChunk>& chunk) {
    fields.Id(chunk.Revision);
    fields.Number(chunk.BaseRevision, 0, MaxExactInteger);
    fields.Number(chunk.Index, 0, MaxChunks - 1);
    // Some fields bound later ones, so their order matters: index 3 needs a count of 4 to 64.
    fields.Number(chunk.Count, chunk.Index + 1, MaxChunks);
    fields.Number(chunk.Records, 0, MaxChunkRecords);
    fields.Number(chunk.TotalSize, 1, static_cast<int>(MaxSnapshotSize));
    fields.Number(chunk.Offset, 0, chunk.TotalSize - 1);
    int size = static_cast<int>(chunk.Payload.size());
    // A part can't reach past the snapshot's end: with a total of 100000 and an offset of 60000,
    // at most 40000 bytes may follow.
    fields.Number(size, 1, std::min(static_cast<int>(MaxChunkSize), chunk.TotalSize - chunk.Offset));
    DescribeDigest(fields, chunk.Digest);
    fields.Bytes(chunk.Payload, static_cast<std::size_t>(size));
}

template <Way W>
void Describe(ByteFields<W>& fields, RecordFor<W, SnapshotAcknowledgement>& acknowledgement) {
    fields.Id(acknowledgement.Revision);
    DescribeDigest(fields, acknowledgement.Digest);
}

template <Way W>
void Describe(ByteFields<W>& fields, RecordFor<W, SnapshotRequest>& request) {
    // The one reason that there is.
    constexpr std::int32_t reason = 1;
    fields.Number(request.KnownRevision, 0, MaxExactInteger);
    fields.Same(reason);
}

}  // namespace

std::optional<SnapshotFrameKind> KindOfSnapshotFrame(std::span<const std::uint8_t> frame) {
    // The size is tested first, so that neither reading Magic nor taking the byte at KindOffset
    // goes past the end.
    if (frame.size() <= KindOffset || ByteReader(frame).Read<std::uint32_t>() != Magic) {
        return std::nullopt;
    }
    // The byte is taken as it is, so the result may be none of the three kinds.
    return static_cast<SnapshotFrameKind>(frame[KindOffset]);
}

template <typename Frame>
std::vector<std::uint8_t> WriteFrame(const RecipientBinding& binding, const Frame& frame) {
    ByteFields<Way::Write> fields;
    WriteHeader(fields, binding, KindOf(frame));
    Describe(fields, frame);
    return fields.Take();
}

template <typename Frame>
Frame ReadFrame(const RecipientBinding& binding, std::span<const std::uint8_t> bytes) {
    // Filled only at the end; until then its type alone chooses the kind for the header.
    Frame frame;
    ByteFields<Way::Write> expected;
    WriteHeader(expected, binding, KindOf(frame));
    const std::vector<std::uint8_t> header = expected.Take();
    // A frame shorter than the header is compared as far as it goes, and fails because the lengths
    // differ.
    const std::size_t begin = std::min(header.size(), bytes.size());
    if (bytes.size() > MaxFrameSize || !std::ranges::equal(bytes.first(begin), header)) {
        throw FormatError("The frame is of another kind, or for another connection.");
    }
    ByteFields<Way::Read> fields(bytes.subspan(begin));
    Describe(fields, frame);
    fields.Finish();
    return frame;
}

// Another record needs its lines here, and its own KindOf and Describe above.
template std::vector<std::uint8_t> WriteFrame(const RecipientBinding&, const SnapshotChunk&);
template std::vector<std::uint8_t> WriteFrame(const RecipientBinding&, const SnapshotAcknowledgement&);
template std::vector<std::uint8_t> WriteFrame(const RecipientBinding&, const SnapshotRequest&);
template SnapshotChunk ReadFrame(const RecipientBinding&, std::span<const std::uint8_t>);
template SnapshotAcknowledgement ReadFrame(const RecipientBinding&, std::span<const std::uint8_t>);
template SnapshotRequest ReadFrame(const RecipientBinding&, std::span<const std::uint8_t>);

}  // namespace Ordovan::Networking
