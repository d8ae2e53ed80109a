#pragma once

#include <string_view>

#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Bootstrap {

/// What is drawn over the battle for a frame at a time.
class BattleOverlay {
public:
    explicit BattleOverlay(Engine::UserInterface& ui) : ui_(ui) {}

    /// The selection box, in pixels from the lower left corner.
    void DrawBox(const Engine::Rectangle& box);
    /// A large word across the screen, and a line below it.
    void DrawBanner(std::string_view title, std::string_view hint);
    /// A line at the top that hides nothing of the battle.
    void DrawNotice(std::string_view text);

private:
    Engine::UserInterface& ui_;
};

}  // namespace Ordovan::Bootstrap
