/*
 * Packs a snapshot of what one viewer sees into bytes and unpacks it again, both through the same
 * Describe functions. The order is head, removed keys, changed entities, movements, fog and its
 * cells. Later parts lean on earlier ones: the base revision limits what may follow, and the grid
 * gives the number of cell bytes. InSteps, FindMovement and Move share their step sizes, so that a
 * small move can travel as a few whole steps in place of an entire entity.
 */
#include "Networking/Wire/LogicalSnapshot.h"

#include <algorithm>
#include <cmath>

#include "Networking/Wire/ByteFields.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

constexpr std::uint32_t Magic = 0x534E4150;
constexpr std::uint8_t Version = 1;
/// The first one knows nothing of headings, ranks and marks, the second nothing of movements.
constexpr std::uint8_t Schema = 3;
constexpr double StepsPerUnit = 64;
constexpr double StepsPerRadian = 256;
constexpr int MaxFogCells = 1'048'576;

template <Way W>
void DescribeKey(ByteFields<W>& fields, RecordFor<W, EntityKey>& key, const Uid& match) {
    // The match isn't part of the bytes; reading takes it from `match`, so a key can't name
    // another one.
    fields.Fill(key.MatchUid, match);
    fields.Choice(key.Kind);
    fields.Id(key.Id);
}

template <Way W>
void Describe(ByteFields<W>& fields, RecordFor<W, ViewEntity>& entity, const Uid& match, std::uint8_t schema) {
    // A new field stops the build here; without a line below, players on other machines don't get it.
    auto& [key, owner, team, definitionId, position, heading, selectionRadius, isAlive, healthFraction, isBuilt,
           buildProgress, targetKey, aimPosition, aimYaw, rank, isReversing, isGarrisoned, faction, isRemembered] =
        entity;
    DescribeKey(fields, key, match);
    fields.Number(owner, -MaxExactInteger, MaxExactInteger);
    fields.Number(team, 0, CoreLimits::MaxActors);
    fields.Definition(definitionId);
    fields.Position(position);
    fields.Number(selectionRadius, 0, std::numeric_limits<double>::max());
    fields.Marks(isAlive);
    fields.Fraction(healthFraction);
    fields.Marks(isBuilt);
    fields.Fraction(buildProgress);
    bool hasTarget = targetKey.has_value();
    bool hasPosition = aimPosition.has_value();
    bool hasYaw = aimYaw.has_value();
    fields.Marks(hasTarget, hasPosition, hasYaw);
    RequireSound(hasTarget || (!hasPosition && !hasYaw));
    if (hasTarget) {
        DescribeKey(fields, fields.Some(targetKey), match);
    }
    if (hasPosition) {
        fields.Position(fields.Some(aimPosition));
    }
    if (hasYaw) {
        fields.Real(fields.Some(aimYaw));
    }
    // A frame of schema 1 has none of these, and the entity read from it keeps its defaults.
    if (schema >= 2) {
        fields.Real(heading);
        fields.Number(rank, 0, std::numeric_limits<int>::max());
        fields.Choice(faction);
        fields.Marks(isReversing, isGarrisoned, isRemembered);
    }
}

// A count, then one column after another: two movements go as Skipped, Skipped, X, X, Z, Z,
// Heading, Heading.
template <Way W>
void Describe(ByteFields<W>& fields, RecordFor<W, std::vector<Movement>>& moved, std::size_t max) {
    int count = static_cast<int>(moved.size());
    fields.Number(count, 0, static_cast<int>(max));
    if constexpr (W == Way::Read) {
        moved.resize(static_cast<std::size_t>(count));
    }
    // Alike next to alike compresses best.
    const auto describe = [&](auto member) {
        for (auto& movement : moved) {
            fields.Real(movement.*member);
        }
    };
    describe(&Movement::Skipped);
    describe(&Movement::X);
    describe(&Movement::Z);
    describe(&Movement::Heading);
}

// Rounded up to whole bytes of four cells: 5 cells take (5 + 3) / 4 = 2.
std::size_t PackedSize(const ViewFog& fog) {
    return (static_cast<std::size_t>(fog.GridWidth) * static_cast<std::size_t>(fog.GridHeight) + 3) / 4;
}

/// Two bits a cell: 0 unknown, 1 explored, 2 visible.
std::vector<std::uint8_t> PackCells(const ViewFog& fog) {
    const int count = fog.GridWidth * fog.GridHeight;
    std::vector<std::uint8_t> cells(PackedSize(fog));
    const auto mark = [&](const std::vector<int>& indexes, int value) {
        for (const int cell : indexes) {
            RequireSound(cell >= 0 && cell < count);
            std::uint8_t& four = cells[static_cast<std::size_t>(cell / 4)];
            // Cell 5 lies in byte 1 at shift 2. Its two bits are cleared first, since 2 laid over
            // an earlier 1 would make 3, which UnpackCells refuses.
            const int shift = 2 * (cell % 4);
            four = static_cast<std::uint8_t>((four & ~(3 << shift)) | value << shift);
        }
    };
    // Visible goes second and so wins where a cell is in both lists.
    mark(*fog.ExploredCells, 1);
    mark(*fog.VisibleCells, 2);
    return cells;
}

void UnpackCells(std::span<const std::uint8_t> cells, ViewFog& fog) {
    const int count = fog.GridWidth * fog.GridHeight;
    std::vector<int> visible;
    std::vector<int> explored;
    // Runs over the spare places of the last byte, too: with 5 cells in 2 bytes, places 5 to 7
    // must be 0.
    for (int cell = 0; cell < static_cast<int>(cells.size()) * 4; ++cell) {
        const int value = cells[static_cast<std::size_t>(cell / 4)] >> (2 * (cell % 4)) & 3;
        RequireSound(value <= (cell < count ? 2 : 0));
        // A visible cell counts as explored as well, so it lands in both lists, each in ascending
        // order.
        if (value >= 1) {
            explored.push_back(cell);
        }
        if (value == 2) {
            visible.push_back(cell);
        }
    }
    fog.VisibleCells = Share(std::move(visible));
    fog.ExploredCells = Share(std::move(explored));
}

/// All but the cells themselves.
template <Way W>
void Describe(ByteFields<W>& fields, RecordFor<W, ViewFog>& fog) {
    fields.Number(fog.Revision, 0, MaxExactInteger);
    // The width comes first, as it limits the height: 1024 cells wide allow at most 1024 high. The
    // product stays within MaxFogCells, which PackedSize and the int cell numbers rely on.
    fields.Number(fog.GridWidth, 1, MaxFogCells);
    fields.Number(fog.GridHeight, 1, MaxFogCells / fog.GridWidth);
    fields.Marks(fog.RevealAll);
    fields.Same(static_cast<std::int32_t>(PackedSize(fog)));
}

/// All before the records.
template <Way W>
void DescribeHead(ByteFields<W>& fields, RecordFor<W, LogicalSnapshot>& snapshot, std::uint8_t& schema) {
    fields.Same(Magic);
    fields.Same(Version);
    fields.Number(schema, 1, Schema);
    // Reading, the mark from the frame replaces this. The bounds below then tie the base to it:
    // exactly 0 for a whole picture, at least 1 for a delta.
    bool isDelta = snapshot.BaseRevision > 0;
    fields.Marks(isDelta);
    fields.Id(snapshot.Revision);
    fields.Number(snapshot.BaseRevision, isDelta ? 1 : 0, isDelta ? MaxExactInteger : 0);
    fields.Number(snapshot.ServerTime, 0, std::numeric_limits<double>::max());
}

/// `describe` writes or reads the next one.
template <Way W, typename DescribeNext>
void DescribeRecords(ByteFields<W>& fields, std::size_t size, std::size_t max, std::vector<RecordRange>& records,
                     DescribeNext describe) {
    int count = static_cast<int>(size);
    fields.Number(count, 0, static_cast<int>(max));
    for (int i = 0; i < count; ++i) {
        // A range runs from the first byte of a record to just behind its last, so one can be
        // found again without reading the others.
        const std::size_t begin = fields.Offset();
        describe(static_cast<std::size_t>(i));
        records.push_back({begin, fields.Offset()});
    }
}

}  // namespace

// Rounds to whole steps, such as X 10.01 to 641 / 64 = 10.015625. Steps are fractions by powers of
// two, which a double holds exactly at such sizes, so the exact comparison in FindMovement can
// succeed.
ViewEntity InSteps(ViewEntity entity) {
    const auto round = [](double& value, double steps) { value = std::round(value * steps) / steps; };
    const auto roundPlace = [&](WorldPosition& place) {
        round(place.X, StepsPerUnit);
        round(place.Y, StepsPerUnit);
        round(place.Z, StepsPerUnit);
    };
    roundPlace(entity.Position);
    round(entity.Heading, StepsPerRadian);
    if (entity.AimPosition) {
        roundPlace(*entity.AimPosition);
    }
    if (entity.AimYaw) {
        round(*entity.AimYaw, StepsPerRadian);
    }
    return entity;
}

std::optional<Movement> FindMovement(const ViewEntity& before, const ViewEntity& now) {
    // Too many steps are cut off, and lead elsewhere.
    const auto steps = [](double way, double stepsPerOne) {
        // The cast may wrap: 600 units are 38400 steps, which become -27136 and lead to -424
        // units.
        return static_cast<std::int16_t>(ToIntSaturated(way * stepsPerOne));
    };
    const Movement movement{.X = steps(now.Position.X - before.Position.X, StepsPerUnit),
                            .Z = steps(now.Position.Z - before.Position.Z, StepsPerUnit),
                            .Heading = steps(now.Heading - before.Heading, StepsPerRadian)};
    // Makes the move and compares the whole entity, so a change that a movement can't carry, such
    // as one of Y, gives none. Skipped isn't set here.
    return Move(before, movement) == now ? std::optional(movement) : std::nullopt;
}

ViewEntity Move(ViewEntity entity, const Movement& movement) {
    entity.Position.X += movement.X / StepsPerUnit;
    entity.Position.Z += movement.Z / StepsPerUnit;
    entity.Heading += movement.Heading / StepsPerRadian;
    return entity;
}

// A trial run of the Describe that Pack uses, with the bytes thrown away. One entity that fails
// here would make Pack throw for the whole snapshot.
bool CanPack(const ViewEntity& entity) {
    try {
        ByteFields<Way::Write> fields;
        Describe(fields, entity, entity.Key.MatchUid, Schema);
        return true;
    } catch (const FormatError&) {
        return false;
    }
}

PackedSnapshot Pack(const LogicalSnapshot& snapshot) {
    const auto& [revision, base, time, removed, changed, moved, fog] = snapshot;
    PackedSnapshot packed;
    ByteFields<Way::Write> fields;
    std::uint8_t schema = Schema;
    DescribeHead(fields, snapshot, schema);
    // Removed keys and changed entities share one list of ranges, in this order. Movements get
    // none, since their columns scatter the bytes of each.
    DescribeRecords(fields, removed.size(), MaxSnapshotEntities, packed.Records,
                    [&](std::size_t i) { DescribeKey(fields, removed[i], removed[i].MatchUid); });
    DescribeRecords(fields, changed.size(), MaxSnapshotEntities, packed.Records,
                    [&](std::size_t i) { Describe(fields, *changed[i], changed[i]->Key.MatchUid, schema); });
    Describe(fields, moved, MaxSnapshotEntities);
    Describe(fields, fog);
    const std::vector<std::uint8_t> cells = PackCells(fog);
    fields.Bytes(cells, cells.size());
    packed.Bytes = fields.Take();
    return packed;
}

UnpackedSnapshot Unpack(std::span<const std::uint8_t> bytes, const RecipientBinding& binding) {
    UnpackedSnapshot unpacked;
    auto& [revision, base, time, removed, changed, moved, fog] = unpacked.Snapshot;
    const Uid& match = binding.Stamp.MatchUid;
    ByteFields<Way::Read> fields(bytes);
    std::uint8_t schema = 0;
    DescribeHead(fields, unpacked.Snapshot, schema);
    // A whole snapshot has nothing to remove from, so with base 0 no key is allowed. `base` refers
    // into the snapshot and already holds what the head brought.
    DescribeRecords(fields, 0, base > 0 ? MaxSnapshotEntities : 0, unpacked.Records, [&](std::size_t) {
        EntityKey key;
        DescribeKey(fields, key, match);
        // Strictly ascending, which rules out duplicates and allows the binary search below. Pack
        // doesn't sort, so its lists have to arrive in this order.
        RequireSound(removed.empty() || removed.back() < key);
        removed.push_back(key);
    });
    DescribeRecords(fields, 0, MaxSnapshotEntities, unpacked.Records, [&](std::size_t) {
        const auto entity = std::make_shared<ViewEntity>();
        Describe(fields, *entity, match, schema);
        RequireSound((changed.empty() || changed.back()->Key < entity->Key) &&
                     !std::ranges::binary_search(removed, entity->Key));
        changed.push_back(entity);
    });
    if (schema >= 3) {
        Describe(fields, moved, base > 0 ? MaxSnapshotEntities : 0);
    }
    Describe(fields, fog);
    // The team isn't in the bytes; it comes from the binding.
    fog.ViewerTeam = binding.ViewerTeam;
    std::span<const std::uint8_t> cells;
    fields.Bytes(cells, PackedSize(fog));
    fields.Finish();
    UnpackCells(cells, fog);
    return unpacked;
}

}  // namespace Ordovan::Networking
