#pragma once

// Shortens texts that nobody can foresee, such as names, to the room that there is. What may also be written smaller
// has TextStyle::SmallestSize.
//
//     name.SetText(LabelFit::FitToWidth(unit, 120, [&](const std::string& text) { return name.Measure(text).x; }));

#include <cstddef>
#include <functional>
#include <string>
#include <string_view>

namespace Ordovan::Engine::LabelFit {

inline constexpr std::string_view Ellipsis = "…";

/// At most so many characters, as Utf16Length counts them. What is left out is an ellipsis.
std::string Ellipsize(std::string_view text, std::size_t maxChars);

/// As much of it as is no wider; empty when not even an ellipsis is.
std::string FitToWidth(std::string_view text, float maxWidth, const std::function<float(const std::string&)>& measure);

}  // namespace Ordovan::Engine::LabelFit
