#pragma once

// Names are kept for ever, so one that comes from outside is only made when the game's tables know it. These answer
// none for any other text.

#include <cstdint>
#include <optional>
#include <string_view>

#include "Base/Name.h"

namespace Ordovan::Networking {

std::optional<Name> KnownUnit(std::string_view text);
std::optional<Name> KnownBuilding(std::string_view text);
/// A unit or a building.
std::optional<Name> KnownDefinition(std::string_view text);

/// Abilities that make units faster travel as their number among those of the table.
std::int64_t NumberOfHaste(Name ability);
std::optional<Name> HasteOf(std::int64_t number);

}  // namespace Ordovan::Networking
