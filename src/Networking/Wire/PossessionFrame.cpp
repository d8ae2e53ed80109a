/*
 * Packs what a steering player tells the server into binary frames and unpacks them, with one
 * description for both ways. A frame starts with a head that names the format, the kind of message
 * and the match, and the fields of that kind follow. IsPossessionFrame looks at the first four
 * bytes only, so a frame that passes can still fail in ReadPossession.
 */
#include "Networking/Wire/PossessionFrame.h"

#include "Networking/Wire/ByteFields.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

/// "OVPM"
constexpr std::uint32_t Magic = 0x4D50564F;
constexpr std::uint8_t Version = 1;

template <Way W>
void DescribeHead(ByteFields<W>& fields, const MatchStamp& match, std::uint8_t& kind) {
    fields.Same(Magic);
    fields.Same(Version);
    fields.Number(kind, 1, std::variant_size_v<PossessionMessage>);
    // The match is part of the head, so a frame for another match or epoch fails before any field
    // of the message is read.
    for (const char digit : match.MatchUid.ToString()) {
        fields.Same(static_cast<std::uint8_t>(digit));
    }
    fields.Same(match.Epoch);
}

template <Way W>
void Describe(ByteFields<W>& fields, RecordFor<W, BeginSteering>& begin) {
    fields.Id(begin.UnitId);
}
template <Way W>
void Describe(ByteFields<W>& /*fields*/, RecordFor<W, EndSteering>& /*end*/) {}
template <Way W>
void Describe(ByteFields<W>& fields, RecordFor<W, PossessionInput>& input) {
    fields.Id(input.Seq);
    fields.Single(input.MoveX);
    fields.Single(input.MoveZ);
    fields.Single(input.YawRadians);
    fields.Single(input.PitchRadians);
    fields.Marks(input.Fire, input.SemiAuto);
}

}  // namespace

bool IsPossessionFrame(std::span<const std::uint8_t> frame) {
    // The size comes first, so that a frame of fewer than four bytes gives false and isn't read.
    return frame.size() >= sizeof Magic && ByteReader(frame).Read<std::uint32_t>() == Magic;
}

std::vector<std::uint8_t> WritePossession(const MatchStamp& match, const PossessionMessage& message) {
    ByteFields<Way::Write> fields;
    // The place in the variant is the kind on the wire: BeginSteering is 1, EndSteering 2, the
    // input 3. Reordering the variant changes the format.
    auto kind = static_cast<std::uint8_t>(message.index() + 1);
    DescribeHead(fields, match, kind);
    std::visit([&](const auto& part) { Describe(fields, part); }, message);
    return fields.Take();
}

PossessionMessage ReadPossession(const MatchStamp& match, std::span<const std::uint8_t> frame) {
    ByteFields<Way::Read> fields(frame);
    std::uint8_t kind = 0;
    DescribeHead(fields, match, kind);
    // The head has let only 1 to 3 through, so what is left here is 3. The empty message picks the
    // description that fills it.
    PossessionMessage message = kind == 1   ? PossessionMessage(BeginSteering())
                                : kind == 2 ? PossessionMessage(EndSteering())
                                            : PossessionMessage(PossessionInput());
    std::visit([&](auto& part) { Describe(fields, part); }, message);
    fields.Finish();
    return message;
}

}  // namespace Ordovan::Networking
