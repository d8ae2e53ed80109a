#pragma once

// From what the player has chosen in the lobby to a match.
//
//     shell.Play(RequestOf(choice));

#include "Hosting/Start/MatchRequest.h"
#include "UI/Screens/MatchChoice.h"

namespace Ordovan::Bootstrap {

/// On a new map. What the player leaves open, the seed decides.
Hosting::MatchRequest RequestOf(const UI::MatchChoice& choice);
/// The next Blitz after one that is over.
Hosting::MatchRequest RequestOf(const Match::BlitzReplayMetadata& blitz);
/// The same land and sides as before.
Hosting::MatchRequest OnAnotherMap(Hosting::MatchRequest request);

}  // namespace Ordovan::Bootstrap
