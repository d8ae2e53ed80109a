#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "Match/Commands/Commands.h"

namespace Ordovan::Networking {

bool IsCommandFrame(std::span<const std::uint8_t> frame);
/// One order on its way to the server. Throws FormatError for one that can't be sent, such as to nobody or to too many.
std::vector<std::uint8_t> WriteCommand(const Match::CommandRequest& request);
/// Throws FormatError. Whether the order makes sense is for the match to judge.
Match::CommandRequest ReadCommand(std::span<const std::uint8_t> frame);

}  // namespace Ordovan::Networking
