#pragma once

#include "Match/Progress/LocalProgress.h"
#include "UI/Look/Pieces/Window.h"

namespace Ordovan::UI {

/// The player's level, what they have won, and whether it is safe on the disk.
class ProfileWindow {
public:
    /// `trouble` is the text on what the player must know about their profile; empty when all is well.
    ProfileWindow(const Look& look, const Match::LocalProgress& progress, bool isSaved, std::string_view trouble);

    bool IsOpen() const { return window_.IsOpen(); }

private:
    Window window_;
};

}  // namespace Ordovan::UI
