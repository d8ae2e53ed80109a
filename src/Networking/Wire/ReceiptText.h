#pragma once

// What became of one order, told as soon as it is known. Each order gets exactly one. Of some that were accepted,
// another without their number tells later that they came to nothing.

#include <cstdint>
#include <string>

#include "Base/Json.h"
#include "Match/Commands/Commands.h"

namespace Ordovan::Networking {

struct CommandReceipt {
    /// The order's number, or 0.
    std::int64_t Sequence = 0;
    /// Queued, Accepted, NoOp or Refused; everything else arrives as Malformed.
    Match::CommandStatus Status{};
    /// Of a refusal.
    Match::SafeRefusal Reason = Match::SafeRefusal::None;
    /// Of the order.
    Match::CommandKind Kind{};

    bool operator==(const CommandReceipt&) const = default;
};

std::string WriteReceipt(const CommandReceipt& receipt);
/// Throws FormatError.
CommandReceipt ReadReceipt(const Json& json);

}  // namespace Ordovan::Networking
