#pragma once

namespace Ordovan::UI {

/// What lies over what: the order of the canvases. A panel of a later layer covers those of the earlier ones, and hears
/// keys and clicks before them.
enum class Layer : int {
    /// Haze and flashes over the whole picture.
    Weather = -50,
    /// The panels of a battle that stand at the edges of the screen.
    Hud = 0,
    /// What a lesson says.
    Lesson = 5,
    /// Banners and answers, over the panels.
    Notices = 10,
    /// What the player is just drawing or placing.
    Placement = 20,
    /// Screens instead of the battle: lobby, loading, result.
    Screens = 30,
    /// Settings and other windows that open over anything.
    Windows = 40,
    /// Questions that must be answered.
    Dialogs = 50,
    /// Explanations under the pointer.
    Hints = 60,
    /// What must be read now, whatever is explained meanwhile.
    Alarms = 70
};

}  // namespace Ordovan::UI
