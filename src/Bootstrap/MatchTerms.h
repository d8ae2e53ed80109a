#pragma once

// From what the player has chosen in the lobby to a match.
//
//     shell.Play(RequestOf(choice));

#include "Hosting/Start/MatchRequest.h"
#include "UI/Screens/MatchChoice.h"

namespace Ordovan::Bootstrap {

/// On a new map. What the player leaves open, chance decides.
Hosting::MatchRequest RequestOf(const UI::MatchChoice& choice);
/// The same terms as before, on another map. What was left to chance is drawn again.
Hosting::MatchRequest OnAnotherMap(Hosting::MatchRequest request, const UI::MatchChoice& choice);

}  // namespace Ordovan::Bootstrap
