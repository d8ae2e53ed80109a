#pragma once

#include "UI/Look/Pieces/Window.h"

namespace Ordovan::UI {

/// Every control of the game. It opens at once.
///
///     help_.emplace(look);
class HelpWindow {
public:
    explicit HelpWindow(const Look& look);

private:
    Window window_;
};

}  // namespace Ordovan::UI
