#pragma once

#include <cstdint>
#include <span>
#include <variant>
#include <vector>

#include "Match/Entities/Roster.h"
#include "Match/Steering/PossessionInput.h"

namespace Ordovan::Networking {

struct BeginSteering {
    std::int64_t UnitId = 0;
};
struct EndSteering {};

/// What a player who steers a unit in first person tells the server. The input's unit isn't sent: it is the one that
/// they steer.
using PossessionMessage = std::variant<BeginSteering, EndSteering, Match::PossessionInput>;

bool IsPossessionFrame(std::span<const std::uint8_t> frame);
/// Both throw FormatError, the reader also for another match.
std::vector<std::uint8_t> WritePossession(const Match::MatchStamp& match, const PossessionMessage& message);
PossessionMessage ReadPossession(const Match::MatchStamp& match, std::span<const std::uint8_t> frame);

}  // namespace Ordovan::Networking
