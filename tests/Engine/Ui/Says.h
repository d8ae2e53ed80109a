#pragma once

#include <algorithm>
#include <string>

#include "Engine/Ui/Label.h"
#include "Engine/Ui/UserInterface.h"

namespace Ordovan::Engine {

/// Whether one of its texts, as far as they are shown, is this one.
inline bool Says(const Element& element, const std::string& text) {
    const auto* label = dynamic_cast<const Label*>(&element);
    return element.IsSelfActive() &&
           ((label && label->GetText() == text) ||
            std::ranges::any_of(element.Children(), [&](const auto& child) { return Says(*child, text); }));
}

inline bool Says(const UserInterface& ui, const std::string& text) {
    const auto canvases = ui.Canvases();
    return std::ranges::any_of(canvases, [&](const Canvas* canvas) { return Says(*canvas, text); });
}

}  // namespace Ordovan::Engine
