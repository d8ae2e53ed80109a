#pragma once

// What the owner of a sandbox match may do: have things at once, and without the buildings that they need.

#include <cstdint>
#include <optional>

#include "Match/Entities/Roster.h"

namespace Ordovan::Rules {

using namespace Match;

struct BuildPrivileges {
    bool InstantBuild = false;
    bool UnlockAllTech = false;
    /// The player whom the privileges are for; everybody when there is none.
    std::optional<std::int64_t> SandboxOwner{};

    bool IsInstantFor(std::int64_t owner) const { return InstantBuild && IsFor(owner); }
    bool HasTechUnlockFor(std::int64_t owner) const { return UnlockAllTech && IsFor(owner); }

    /// There are privileges only in a sandbox match.
    static BuildPrivileges FromMode(MatchKind kind, std::optional<std::int64_t> sandboxOwner);

private:
    bool IsFor(std::int64_t owner) const { return !SandboxOwner || SandboxOwner == owner; }
};

}  // namespace Ordovan::Rules
