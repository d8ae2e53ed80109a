#include "Presentation/Units/TeamColors.h"

namespace Ordovan::Presentation {

using Engine::Color;

// Both sides differ in brightness too, for eyes that don't tell red from green.

Color PaintOfTeam(int team, int viewerTeam) {
    return team <= 0            ? Color{0.6f, 0.6f, 0.6f}
           : team == viewerTeam ? Color{0.15f, 0.35f, 0.62f}
                                : Color{0.68f, 0.15f, 0.11f};
}

Color SignOfTeam(int team, int viewerTeam) {
    return Color::Hex(team <= 0 ? 0xC8C8C8 : team == viewerTeam ? 0x5AC8FF : 0xFF463C);
}

}  // namespace Ordovan::Presentation
