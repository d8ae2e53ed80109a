/*
 * Turns a command into bytes and back by one description, so that the two ways can't differ in
 * order or bounds. WriteCommand and ReadCommand both run DescribeHead first and then visit the
 * payload with PayloadFields, which has an overload for each shape. The kind in the head tells
 * which shape follows, as no tag for the shape is sent.
 */
#include "Networking/Wire/CommandFrame.h"

#include <utility>

#include "Match/Commands/CommandTable.h"
#include "Match/Map/MapBlueprint.h"
#include "Networking/Wire/ByteFields.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

/// "OVCM"
constexpr std::uint32_t Magic = 0x4D43564F;
constexpr std::uint8_t Version = 1;
constexpr std::size_t MaxAbilityLength = 32;
constexpr std::size_t MaxDefinitionLength = 64;

/// What each shape of payload holds, in its order.
template <Way W>
class PayloadFields {
public:
    template <typename Shape>
    using Of = RecordFor<W, Shape>;

    explicit PayloadFields(ByteFields<W>& fields) : fields_(fields) {}

    void operator()(Of<Payload::Units>& order) { Selection(order.Selection); }
    void operator()(Of<Payload::UnitsAt>& order) {
        Selection(order.Selection);
        fields_.Position(order.Position);
    }
    void operator()(Of<Payload::UnitsTarget>& order) {
        Selection(order.Selection);
        Target(order.Target);
    }
    void operator()(Of<Payload::UnitsStance>& order) {
        Selection(order.Selection);
        fields_.Choice(order.Stance);
    }
    void operator()(Of<Payload::UnitsAbility>& order) {
        Selection(order.Selection);
        fields_.TextOrNone(order.Ability, MaxAbilityLength);
    }
    void operator()(Of<Payload::Entity>& order) { Target(order.Target); }
    void operator()(Of<Payload::BuildingAt>& order) {
        Target(order.Building);
        fields_.Position(order.Position);
    }
    void operator()(Of<Payload::Production>& order) {
        Target(order.Building);
        fields_.Text(order.UnitType, MaxDefinitionLength);
    }
    void operator()(Of<Payload::Cancellation>& order) {
        Target(order.Building);
        Optional(order.QueueIndex);
        fields_.TextOrNone(order.UnitType, MaxDefinitionLength);
    }
    void operator()(Of<Payload::Placement>& order) {
        fields_.Text(order.BuildingType, MaxDefinitionLength);
        fields_.Number(order.GridX, 0, MapLimits::MaxGridDimension - 1);
        fields_.Number(order.GridZ, 0, MapLimits::MaxGridDimension - 1);
    }
    void operator()(Of<Payload::At>& order) {
        fields_.Position(order.Position);
        fields_.TextOrNone(order.Strike, MaxAbilityLength);
    }
    void operator()(Of<Payload::Snapshot>& order) { Optional(order.KnownRevision); }

private:
    void Selection(Of<std::vector<std::int64_t>>& ids) {
        // Capped before the cast, which would wrap: 257 ids would turn into a count of 1 with 257
        // ids behind it. Reading, the list starts out empty, and the count from the frame replaces
        // this one.
        auto count = static_cast<std::uint8_t>(std::min<std::size_t>(ids.size(), 255));
        fields_.Number(count, 1, CoreLimits::MaxSelection);
        if constexpr (W == Way::Read) {
            ids.resize(count);
        }
        for (auto& id : ids) {
            fields_.Id(id);
        }
    }
    void Target(Of<EntityKey>& target) {
        fields_.Choice(target.Kind);
        fields_.Digits(target.MatchUid);
        fields_.Id(target.Id);
    }
    template <typename Value>
    void Optional(Value& value) {
        // The mark goes first and decides whether a number follows. Reading starts from an empty
        // value, and the mark from the frame overrides it.
        bool isPresent = value.has_value();
        fields_.Marks(isPresent);
        if (isPresent) {
            fields_.Number(fields_.Some(value), 0, std::numeric_limits<typename Value::value_type>::max());
        }
    }

    ByteFields<W>& fields_;
};

template <Way W>
void DescribeHead(ByteFields<W>& fields, RecordFor<W, CommandRequest>& request) {
    fields.Same(Magic);
    fields.Same(Version);
    // Taken from a new request, so what `request` holds as its own ProtocolVersion is neither sent
    // nor checked.
    fields.Same(static_cast<std::uint8_t>(CommandRequest().ProtocolVersion));
    fields.Choice(request.Kind);
    fields.Digits(request.MatchUid);
    fields.Id(request.Epoch);
    fields.Id(request.Sequence);
}

/// An empty payload of the shape that stands at `place` of the variant.
template <std::size_t... Places>
CommandPayload EmptyPayload(std::size_t place, std::index_sequence<Places...>) {
    CommandPayload payload;
    // Tries the places in turn and stops at the match: for place 2, 0 and 1 compare unequal, then
    // 2 is emplaced. A place beyond the last would leave the variant at its first alternative.
    static_cast<void>(((Places == place && (payload.emplace<Places>(), true)) || ...));
    return payload;
}

}  // namespace

bool IsCommandFrame(std::span<const std::uint8_t> frame) {
    return frame.size() >= sizeof Magic && ByteReader(frame).Read<std::uint32_t>() == Magic;
}

std::vector<std::uint8_t> WriteCommand(const CommandRequest& request) {
    ByteFields<Way::Write> fields;
    DescribeHead(fields, request);
    // The reader knows the shape only from the kind, and would take a payload of another shape for
    // the wrong fields. So it is refused before any of it is written.
    RequireSound(request.Payload.index() == RowOf(request.Kind).Shape);
    std::visit(PayloadFields(fields), request.Payload);
    return fields.Take();
}

CommandRequest ReadCommand(std::span<const std::uint8_t> frame) {
    CommandRequest request;
    ByteFields<Way::Read> fields(frame);
    DescribeHead(fields, request);
    // Has to wait for the head, which brings the kind. The visit below picks its overload by the
    // alternative that already stands in the variant.
    request.Payload =
        EmptyPayload(RowOf(request.Kind).Shape, std::make_index_sequence<std::variant_size_v<CommandPayload>>());
    std::visit(PayloadFields(fields), request.Payload);
    fields.Finish();
    return request;
}

}  // namespace Ordovan::Networking
