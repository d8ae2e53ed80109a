#pragma once

#include "Match/Progress/LocalProgress.h"
#include "UI/Look/Pieces/Window.h"

namespace Ordovan::UI {

/// The player's level, what they have won, and whether it is safe on the disk.
class ProfileWindow {
public:
    /// `stateKey` names the text on how the profile is kept.
    ProfileWindow(const Look& look, const Match::LocalProgress& progress, std::string_view stateKey);

private:
    Window window_;
};

}  // namespace Ordovan::UI
