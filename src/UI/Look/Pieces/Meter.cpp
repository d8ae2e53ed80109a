#include "UI/Look/Pieces/Meter.h"

#include <algorithm>

#include "UI/Look/Palette.h"

namespace Ordovan::UI {

using namespace Engine;

Meter::Meter(Color tone) : Image(Palette::Sunken), bar_(Add<Image>("Bar", Placement::Fill(), tone)) {
    SetPointerTarget(false);
    SetShape({.Radius = 2});
    SetSizeHint({.PreferredHeight = 5});
    bar_.SetPointerTarget(false);
    bar_.SetShape({.Radius = 2});
    SetShare(0);
}

void Meter::SetShare(float share) {
    bar_.SetPlacement(Placement::Between({0, 0}, {std::clamp(share, 0.0f, 1.0f), 1}, {0, 0}, {0, 0}));
}

}  // namespace Ordovan::UI
