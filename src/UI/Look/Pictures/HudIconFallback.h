#pragma once

#include <string_view>

/// The letters that a card shows in place of a missing picture.
namespace Ordovan::UI::HudIconFallback {

std::string_view Building(std::string_view id);
std::string_view Unit(std::string_view id);

}  // namespace Ordovan::UI::HudIconFallback
