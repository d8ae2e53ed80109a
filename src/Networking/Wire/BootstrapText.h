#pragma once

// The first message of a connection to a match: which match it is, for whom, and its map.

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "Match/Map/MapBlueprint.h"
#include "Networking/Wire/RecipientBinding.h"
#include "Networking/Wire/RoomText.h"

namespace Ordovan::Networking {

/// Of every text that the server sends into a match.
inline constexpr std::size_t MaxServerTextSize = 1'048'576;

struct Bootstrap {
    RecipientBinding Binding;
    MatchDescriptor Match;
    /// The player who is connected.
    std::int64_t Owner = 0;
    std::shared_ptr<const Match::MapBlueprint> Map{};
    /// The number of the last order that the match has had from this player; theirs go on from there.
    std::int64_t LastSequence = 0;
};

std::string WriteBootstrap(const Bootstrap& bootstrap);
/// `match` is what the player was admitted to. Throws FormatError for any other, and for a map that isn't the one it
/// names.
Bootstrap ReadBootstrap(std::string_view text, const MatchDescriptor& match, std::int64_t owner);

}  // namespace Ordovan::Networking
