#pragma once

#include <cstdint>

namespace Ordovan::Match {

/// These numbers also travel to players of online matches.
enum class PossessionRefusal : std::int32_t {
    None,
    InvalidEntity,
    /// Or not in the match at all.
    NotOwned,
    Dead,
    NotAUnit,
    Garrisoned,
    AlreadyPossessing,
    Cooldown,
    InactiveMatch,
    Unsupported
};
constexpr PossessionRefusal LastOf(PossessionRefusal) {
    return PossessionRefusal::Unsupported;
}

}  // namespace Ordovan::Match
