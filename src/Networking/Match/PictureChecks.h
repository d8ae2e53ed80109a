#pragma once

// A server can say in due form what no match has. The game reckons with whatever a picture holds, so this keeps out
// what it couldn't reckon with.

#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/PlayerPicture.h"

namespace Ordovan::Networking {

/// Throws FormatError for what can't be on this map, or at no time of a match.
void RequirePossible(const Match::PlayerPicture& picture, const Match::ViewProjection& view,
                     const Match::MapBlueprint& map);

/// Leaves out of the player's own affairs what is about others' units and buildings, and what is told twice.
void KeepOwnAffairs(Match::PlayerPicture& picture, Match::ViewProjection& view);

}  // namespace Ordovan::Networking
