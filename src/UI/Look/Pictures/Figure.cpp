/*
 * Shows a sign and a number side by side, and lets the width grow with the number but never
 * shrink.
 */
#include "UI/Look/Pictures/Figure.h"

#include <algorithm>

#include "Engine/Ui/Image.h"
#include "UI/Look/Type.h"

namespace Ordovan::UI {

using namespace Engine;

Figure::Figure(Glyph glyph, Color tone) : number_(Add<Label>("Number", {}, "", StyleOf(Type::Figure))) {
    // What it is measured by often stands behind it.
    SetLayout(StackLayout{.Direction = Axis::Horizontal, .Spacing = 7, .Align = Anchor::Right});
    auto& sign = Add<Image>("Sign", {}, SpriteOf(glyph), tone, ImageMode::KeepAspect);
    sign.SetPointerTarget(false);
    sign.SetSizeHint({.MinWidth = 18, .PreferredWidth = 18, .PreferredHeight = 18});
    // The number is a member and so is added first; this puts the sign before it in the row.
    sign.MoveToBack();
}

void Figure::SetText(std::string_view text) {
    if (number_.GetText() != text) {
        number_.SetText(text);
        // Drops the old width first, so that the contents are measured and not the earlier hint.
        SetSizeHint({});
        widest_ = std::max(widest_, PreferredWidth());
        SetSizeHint({.PreferredWidth = widest_});
    }
}

}  // namespace Ordovan::UI
