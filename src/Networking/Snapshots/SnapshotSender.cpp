#include "Networking/Snapshots/SnapshotSender.h"

#include <algorithm>
#include <utility>

#include "Base/Errors.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

using EntityRecord = std::shared_ptr<const ViewEntity>;

/// As the client gets it. The target is left out when the client won't know it.
ViewEntity ToTell(const ViewEntity& drawn, std::span<const EntityRecord> known) {
    ViewEntity entity = InSteps(drawn);
    if (entity.TargetKey &&
        !std::ranges::binary_search(known, *entity.TargetKey, {}, [](const EntityRecord& each) { return each->Key; })) {
        entity.TargetKey.reset();
        entity.AimPosition.reset();
        entity.AimYaw.reset();
    }
    return entity;
}

}  // namespace

bool SnapshotSender::IsReady(double now) const {
    return !pending_ || now - pending_->SentAt >= AcknowledgementSeconds;
}

std::vector<std::vector<std::uint8_t>> SnapshotSender::Send(const ViewProjection& view, double now) {
    if (view.Stamp != binding_.Stamp || view.ViewerTeam != binding_.ViewerTeam) {
        throw ArgumentError("The picture is of another match or team.", "view");
    }
    if (pending_) {
        // It got lost, and nobody knows what the client has.
        Forget();
    }
    LogicalSnapshot snapshot{
        .Revision = nextRevision_, .BaseRevision = baseRevision_, .ServerTime = view.ServerTime, .Fog = view.Fog};
    Entities told = Compare(view, snapshot);
    const PackedSnapshot packed = Pack(snapshot);
    const Sha256Digest digest = Sha256Bytes(packed.Bytes);
    auto frames = Cut(snapshot, packed, digest);
    pending_ = Pending{{nextRevision_, digest}, std::move(told), now};
    ++nextRevision_;
    return frames;
}

SnapshotSender::Entities SnapshotSender::Compare(const ViewProjection& view, LogicalSnapshot& snapshot) {
    const auto entities = std::span(*view.Entities).first(std::min(view.Entities->size(), MaxSnapshotEntities));
    Entities told;
    told.reserve(entities.size());
    // Both lists are sorted by key.
    auto old = base_.begin();
    auto afterMoved = old;
    for (const EntityRecord& each : entities) {
        for (; old != base_.end() && (*old)->Key < each->Key; ++old) {
            snapshot.Removed.push_back((*old)->Key);
        }
        const EntityRecord former = old != base_.end() && (*old)->Key == each->Key ? *old++ : nullptr;
        const ViewEntity entity = ToTell(*each, entities);
        if (former && *former == entity) {
            told.push_back(former);
        } else if (auto movement = former ? FindMovement(*former, entity) : std::nullopt) {
            movement->Skipped = static_cast<std::uint16_t>(old - afterMoved - 1);
            afterMoved = old;
            told.push_back(std::make_shared<const ViewEntity>(entity));
            snapshot.Moved.push_back(*movement);
        } else if (CanPack(entity)) {
            told.push_back(std::make_shared<const ViewEntity>(entity));
            snapshot.Changed.push_back(told.back());
        } else {
            faults_.Record("entity", "It can't be told: " + std::string(entity.DefinitionId));
            if (former) {
                snapshot.Removed.push_back(former->Key);
            }
        }
    }
    std::transform(old, base_.end(), std::back_inserter(snapshot.Removed),
                   [](const EntityRecord& gone) { return gone->Key; });
    return told;
}

std::vector<std::vector<std::uint8_t>> SnapshotSender::Cut(const LogicalSnapshot& snapshot,
                                                           const PackedSnapshot& packed,
                                                           const Sha256Digest& digest) const {
    const auto& [bytes, records] = packed;
    std::vector<SnapshotChunk> chunks;
    auto record = records.begin();
    for (std::size_t begin = 0; begin < bytes.size();) {
        const auto first = record;
        while (record != records.end() && record - first < MaxChunkRecords && record->End - begin <= MaxChunkSize) {
            ++record;
        }
        // A record is never cut in two; what follows the last one may be.
        const std::size_t end =
            record == records.end() ? std::min(bytes.size(), begin + MaxChunkSize) : std::prev(record)->End;
        chunks.push_back({.Revision = snapshot.Revision,
                          .BaseRevision = snapshot.BaseRevision,
                          .Index = static_cast<int>(chunks.size()),
                          .Records = static_cast<int>(record - first),
                          .TotalSize = static_cast<int>(bytes.size()),
                          .Offset = static_cast<int>(begin),
                          .Digest = digest,
                          .Payload = std::span(bytes).subspan(begin, end - begin)});
        begin = end;
    }
    std::vector<std::vector<std::uint8_t>> frames;
    for (SnapshotChunk& chunk : chunks) {
        chunk.Count = static_cast<int>(chunks.size());
        frames.push_back(WriteFrame(binding_, chunk));
    }
    return frames;
}

void SnapshotSender::Receive(const SnapshotAcknowledgement& acknowledgement) {
    if (pending_ && pending_->Awaited == acknowledgement) {
        baseRevision_ = acknowledgement.Revision;
        base_ = std::move(pending_->Told);
        pending_.reset();
    }
}

void SnapshotSender::Receive(const SnapshotRequest& request, double now) {
    requestsLeft_ = std::min(RequestBurst, requestsLeft_ + (now - lastRequestAt_) * RequestsPerSecond);
    lastRequestAt_ = now;
    if (request.KnownRevision < nextRevision_ && requestsLeft_ >= 1) {
        --requestsLeft_;
        Forget();
    }
}

void SnapshotSender::Forget() {
    pending_.reset();
    baseRevision_ = 0;
    base_.clear();
}

}  // namespace Ordovan::Networking
