#pragma once

#include <cstdint>
#include <deque>
#include <optional>
#include <string>

#include "Core/View/ViewProjection.h"

namespace Ordovan::Presentation {

enum class SnapshotDecision : std::uint8_t {
    Ignore,
    Apply,
    /// It is of another match or of other rules: everything shown goes first.
    ResetAndApply
};

/// Decides whether a picture of the match may be shown. Pictures can be late, above all those from a server, and one of
/// an earlier match must never come back.
///
///     if (gate.Evaluate(view) != SnapshotDecision::Ignore) { ...; gate.Commit(view); }
class SnapshotGate {
public:
    /// Only this match from now on. Throws ArgumentError for an invalid stamp.
    void Bind(const Core::MatchStamp& stamp);
    /// Any match, and nothing is remembered.
    void Unbind();
    SnapshotDecision Evaluate(const Core::ViewProjection& view) const;
    /// It is shown now. The match before it is over for good.
    void Commit(const Core::ViewProjection& view);

private:
    struct Applied {
        Core::MatchStamp Stamp;
        std::string ContentIdentity;
        std::string RulesVersion;
        int ViewerTeam;
        std::int64_t Revision;
        double ServerTime;
    };

    void RetireApplied();

    std::optional<Applied> applied_;
    std::optional<Core::MatchStamp> bound_;
    /// The latest matches that are over, oldest first.
    std::deque<Core::MatchStamp> retired_;
};

}  // namespace Ordovan::Presentation
