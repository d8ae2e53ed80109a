#pragma once

// Everything that a client sends once its ticket was taken, for the server:
//
//     const ClientFrame frame = ReadClientFrame(binding, bytes);   // FormatError: cut the connection
//     if (const auto* command = std::get_if<Match::CommandRequest>(&frame)) seat.Submit(*command);

#include <cstdint>
#include <span>
#include <variant>

#include "Networking/Wire/CommandFrame.h"
#include "Networking/Wire/PossessionFrame.h"
#include "Networking/Wire/SnapshotFrames.h"

namespace Ordovan::Networking {

using ClientFrame = std::variant<Match::CommandRequest, PossessionMessage, SnapshotAcknowledgement, SnapshotRequest>;

/// The largest that there is.
inline constexpr std::size_t MaxClientFrameSize = 4096;

/// Throws FormatError for what no client of this connection sends. A command for another match is let through, since
/// the match itself refuses it with an answer.
ClientFrame ReadClientFrame(const RecipientBinding& binding, std::span<const std::uint8_t> frame);

}  // namespace Ordovan::Networking
