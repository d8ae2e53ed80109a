/*
 * Joins chunks into snapshots and builds the whole picture from each. Add files a chunk in
 * assembly_; once all are there, Finish checks and unpacks the bytes, and Apply merges the change
 * into the entities of last_. A change fits only the exact revision in last_. When that thread is
 * lost, needsWhole_ stays set until a snapshot with BaseRevision 0 is complete; meanwhile Add
 * refuses changes and Poll asks for a whole one.
 */
#include "Networking/Snapshots/SnapshotReceiver.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "Base/Errors.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

using Entities = std::vector<std::shared_ptr<const ViewEntity>>;

const EntityKey& KeyOf(const std::shared_ptr<const ViewEntity>& entity) {
    return entity->Key;
}

/// Whether no record is cut in two, and each chunk has as many as it says.
template <typename Parts>
bool HoldRecords(const Parts& parts, const std::vector<RecordRange>& records) {
    auto record = records.begin();
    for (const auto& part : parts) {
        const auto first = record;
        while (record != records.end() && record->End <= part->End) {
            ++record;
        }
        // A record across a border isn't counted in the part where it begins, so it comes first in
        // the next: with parts 0-100 and 100-180, a record 90-110 begins before 100 and fails.
        const bool isWhole = first == record || first->Begin >= part->Begin;
        if (!isWhole || record - first != part->Records) {
            return false;
        }
    }
    return record == records.end();
}

/// What the team knows after a change to what it knew.
Entities Apply(const Entities& before, const LogicalSnapshot& change) {
    Entities kept;
    // With base 0, nothing is kept and Changed alone makes up the picture.
    if (change.BaseRevision > 0) {
        Entities moved = before;
        std::size_t next = 0;
        for (const Movement& movement : change.Moved) {
            // Skipped counts the entities passed over since the last moved one: 2, 0, 3 means the
            // indices 2, 3 and 7.
            next += movement.Skipped;
            RequireSound(next < moved.size());
            moved[next] = std::make_shared<const ViewEntity>(Move(*moved[next], movement));
            ++next;
        }
        std::ranges::copy_if(moved, std::back_inserter(kept), [&](const auto& entity) {
            return !std::ranges::binary_search(change.Removed, entity->Key);
        });
        // Each removed key must have met one entity: 10 before and 3 removed leave 7. An unknown
        // or repeated key breaks the sum.
        RequireSound(kept.size() + change.Removed.size() == before.size());
    }
    Entities entities;
    // Where both have a key, set_union takes the entity from Changed. The result stays sorted by
    // key, which the searches and the next change's Skipped counts rely on.
    std::ranges::set_union(change.Changed, kept, std::back_inserter(entities), {}, KeyOf, KeyOf);
    RequireSound(entities.size() <= MaxSnapshotEntities);
    for (const auto& entity : entities) {
        RequireSound(!entity->TargetKey || std::ranges::binary_search(entities, *entity->TargetKey, {}, KeyOf));
    }
    return entities;
}

}  // namespace

std::optional<TeamSnapshot> SnapshotReceiver::Receive(std::span<const std::uint8_t> frame, double now) {
    try {
        if (!Add(ReadFrame<SnapshotChunk>(binding_, frame), now)) {
            return std::nullopt;
        }
        // Assigned only once Finish has returned, so a FormatError leaves the last good snapshot
        // in place.
        last_ = Finish(*assembly_);
        assembly_.reset();
        needsWhole_ = false;
        return last_;
    } catch (const FormatError&) {
        faults_.RecordCurrent("frame");
        LoseThread();
        return std::nullopt;
    }
}

bool SnapshotReceiver::Add(const SnapshotChunk& chunk, double now) {
    // Late or repeated chunks of finished or overtaken snapshots are passed over without losing
    // the thread.
    if (chunk.Revision <= last_.Revision || (assembly_ && chunk.Revision < assembly_->First.Revision)) {
        return false;
    }
    if (chunk.BaseRevision > 0 && (needsWhole_ || chunk.BaseRevision != last_.Revision)) {
        LoseThread();
        return false;
    }
    // A newer revision takes the place of an unfinished one.
    if (!assembly_ || assembly_->First.Revision != chunk.Revision) {
        assembly_ = {chunk, now, std::vector<std::uint8_t>(static_cast<std::size_t>(chunk.TotalSize)), {}};
        assembly_->First.Payload = {};
        assembly_->Parts.resize(static_cast<std::size_t>(chunk.Count));
    }
    const SnapshotChunk& first = assembly_->First;
    RequireSound(chunk.BaseRevision == first.BaseRevision && chunk.Count == first.Count &&
                 chunk.TotalSize == first.TotalSize && chunk.Digest == first.Digest);
    const auto begin = static_cast<std::size_t>(chunk.Offset);
    std::ranges::copy(chunk.Payload, assembly_->Bytes.begin() + chunk.Offset);
    assembly_->Parts[static_cast<std::size_t>(chunk.Index)] = {begin, begin + chunk.Payload.size(), chunk.Records};
    return std::ranges::all_of(assembly_->Parts, [](const auto& part) { return part.has_value(); });
}

TeamSnapshot SnapshotReceiver::Finish(const Assembly& assembly) const {
    const SnapshotChunk& chunk = assembly.First;
    std::size_t end = 0;
    for (const auto& part : assembly.Parts) {
        // In the order of their index, the parts must join without gap or overlap, whatever order
        // they came in.
        RequireSound(part->Begin == end);
        end = part->End;
    }
    RequireSound(end == assembly.Bytes.size() && Sha256Bytes(assembly.Bytes) == chunk.Digest);

    auto [change, records] = Unpack(assembly.Bytes, binding_);
    RequireSound(change.Revision == chunk.Revision && change.BaseRevision == chunk.BaseRevision &&
                 HoldRecords(assembly.Parts, records));
    change.Fog.VisibleCells = KeepIfEqual(last_.Fog.VisibleCells, change.Fog.VisibleCells);
    change.Fog.ExploredCells = KeepIfEqual(last_.Fog.ExploredCells, change.Fog.ExploredCells);
    return {.Revision = chunk.Revision,
            .ServerTime = change.ServerTime,
            .Entities = ShareIfNew(last_.Entities, Apply(*last_.Entities, change)),
            .Fog = std::move(change.Fog),
            .Acknowledgement = WriteFrame(binding_, SnapshotAcknowledgement{chunk.Revision, chunk.Digest})};
}

std::optional<std::vector<std::uint8_t>> SnapshotReceiver::Poll(double now) {
    // Counted from the first chunk; later ones don't extend it. Begun at 100, a snapshot still
    // unfinished at 110 is given up.
    if (assembly_ && now - assembly_->StartedAt >= PatienceSeconds) {
        LoseThread();
    }
    if (!needsWhole_ || now < quietUntil_) {
        return std::nullopt;
    }
    quietUntil_ = now + PatienceSeconds;
    return WriteFrame(binding_, SnapshotRequest{last_.Revision});
}

// last_ stays: its revision still sorts out old chunks, and its unchanged lists can be shared with
// the next whole snapshot.
void SnapshotReceiver::LoseThread() {
    assembly_.reset();
    needsWhole_ = true;
}

}  // namespace Ordovan::Networking
