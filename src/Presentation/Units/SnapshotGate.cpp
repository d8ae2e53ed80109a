#include "Presentation/Units/SnapshotGate.h"

#include <algorithm>
#include <cmath>

#include "Base/Errors.h"

namespace Ordovan::Presentation {

using Core::MatchStamp;
using Core::ViewProjection;

namespace {

constexpr std::size_t MaxRetired = 16;

bool IsWellFormed(const ViewProjection& view) {
    return view.Stamp.IsValid() && std::isfinite(view.ServerTime) && view.Revision >= 0 && view.ViewerTeam >= 0;
}

/// `next` is an earlier life of the same match.
bool IsEarlier(const MatchStamp& next, const MatchStamp& shown) {
    return next.MatchUid == shown.MatchUid &&
           (next.Epoch < shown.Epoch || (next.Epoch == shown.Epoch && next.Generation < shown.Generation));
}

}  // namespace

void SnapshotGate::Bind(const MatchStamp& stamp) {
    if (!stamp.IsValid()) {
        throw ArgumentError("Invalid match stamp.", "stamp");
    }
    if (applied_ && applied_->Stamp != stamp) {
        RetireApplied();
    }
    std::erase(retired_, stamp);
    bound_ = stamp;
    applied_.reset();
}

void SnapshotGate::Unbind() {
    *this = {};
}

SnapshotDecision SnapshotGate::Evaluate(const ViewProjection& view) const {
    using enum SnapshotDecision;
    if (!IsWellFormed(view) || (bound_ && view.Stamp != *bound_) ||
        std::ranges::find(retired_, view.Stamp) != retired_.end()) {
        return Ignore;
    }
    if (!applied_) {
        return ResetAndApply;
    }
    if (view.Stamp != applied_->Stamp) {
        return IsEarlier(view.Stamp, applied_->Stamp) ? Ignore : ResetAndApply;
    }
    if (view.ContentIdentity != applied_->ContentIdentity || view.RulesVersion != applied_->RulesVersion ||
        view.ViewerTeam != applied_->ViewerTeam) {
        return ResetAndApply;
    }
    return view.Revision >= applied_->Revision && view.ServerTime >= applied_->ServerTime ? Apply : Ignore;
}

void SnapshotGate::Commit(const ViewProjection& view) {
    if (applied_ && applied_->Stamp != view.Stamp) {
        RetireApplied();
    }
    applied_ = {view.Stamp, view.ContentIdentity, view.RulesVersion, view.ViewerTeam, view.Revision, view.ServerTime};
}

void SnapshotGate::RetireApplied() {
    if (retired_.size() == MaxRetired) {
        retired_.pop_front();
    }
    retired_.push_back(applied_->Stamp);
}

}  // namespace Ordovan::Presentation
