#pragma once

// What a team sees of the entities and of the fog, as the bytes that are cut into chunks: whole, or as a change to an
// earlier snapshot. Entities are sorted by key.

#include <cstdint>
#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "Match/Picture/ViewRecords.h"
#include "Networking/Wire/RecipientBinding.h"

namespace Ordovan::Networking {

inline constexpr std::size_t MaxSnapshotEntities = 4096;

/// Where the record of one entity lies among the bytes. Chunks don't cut through them.
struct RecordRange {
    std::size_t Begin = 0;
    std::size_t End = 0;
};

/// What most units of an army do from one snapshot to the next, in a tenth of the bytes.
struct Movement {
    /// Entities of the earlier snapshot between the one that moved before and this one.
    std::uint16_t Skipped = 0;
    // In steps
    std::int16_t X = 0;
    std::int16_t Z = 0;
    std::int16_t Heading = 0;
};

/// The entity with its place and directions in whole steps, finer than anybody sees: players are told no others.
Match::ViewEntity InSteps(Match::ViewEntity entity);
/// None when more has changed, or too much. Both must be in steps.
std::optional<Movement> FindMovement(const Match::ViewEntity& before, const Match::ViewEntity& now);
Match::ViewEntity Move(Match::ViewEntity entity, const Movement& movement);

struct LogicalSnapshot {
    std::int64_t Revision = 0;
    /// 0 for a whole one.
    std::int64_t BaseRevision = 0;
    /// Seconds on the match clock.
    double ServerTime = 0;
    std::vector<Match::EntityKey> Removed{};
    /// New ones, too.
    std::vector<std::shared_ptr<const Match::ViewEntity>> Changed{};
    std::vector<Movement> Moved{};
    Match::ViewFog Fog{};
};

struct PackedSnapshot {
    std::vector<std::uint8_t> Bytes;
    std::vector<RecordRange> Records;
};

struct UnpackedSnapshot {
    LogicalSnapshot Snapshot;
    std::vector<RecordRange> Records;
};

/// Whether an entity can be told at all: its numbers are numbers, and within their bounds.
bool CanPack(const Match::ViewEntity& entity);
/// Throws FormatError for what can't be told.
PackedSnapshot Pack(const LogicalSnapshot& snapshot);
/// Throws FormatError. The bytes must have come for this connection.
UnpackedSnapshot Unpack(std::span<const std::uint8_t> bytes, const RecipientBinding& binding);

}  // namespace Ordovan::Networking
