#pragma once

// The colours that the models of armies and bases share. What is painted for its team takes the team's colour, darker
// where the tone is darker.

#include "Content/ModelBuilder.h"

namespace Ordovan::Content {

inline constexpr Paint TeamPaint{{1, 1, 1}, ModelFinish::Team};
inline constexpr Paint TeamShade{{0.72f, 0.72f, 0.74f}, ModelFinish::Team};
inline constexpr Paint TeamDark{{0.45f, 0.45f, 0.48f}, ModelFinish::Team};

// Metal as the first faction paints it. Its team's colour is on turrets, panels and stripes.
inline constexpr Paint Armor{Engine::Color::Hex(0x9AA1A3)};
inline constexpr Paint DarkArmor{Engine::Color::Hex(0x747C80)};
inline constexpr Paint Seam{Engine::Color::Hex(0x4C5459)};

inline constexpr Paint Steel{.Tone = Engine::Color::Hex(0x7A8087), .Material = "Metal"};
inline constexpr Paint DarkSteel{.Tone = Engine::Color::Hex(0x3A3E44), .Material = "Gunmetal"};
inline constexpr Paint Rubber{Engine::Color::Hex(0x2A2B2E), ModelFinish::Solid, true};
inline constexpr Paint White{Engine::Color::Hex(0xE9E6DC)};
inline constexpr Paint Sand{Engine::Color::Hex(0xB9A97F), ModelFinish::Solid, true};
inline constexpr Paint Olive{Engine::Color::Hex(0x6E7350)};
inline constexpr Paint Canvas{Engine::Color::Hex(0xA69A70), ModelFinish::Solid, true};
inline constexpr Paint Timber{.Tone = Engine::Color::Hex(0x8A6A45), .Material = "Cloth"};
inline constexpr Paint Yellow{Engine::Color::Hex(0xE6B434)};
inline constexpr Paint Orange{Engine::Color::Hex(0xD9702A)};
inline constexpr Paint Red{Engine::Color::Hex(0xC23B2C)};
inline constexpr Paint Green{Engine::Color::Hex(0x3E8F4E)};
inline constexpr Paint Concrete{.Tone = Engine::Color::Hex(0x9C9A93), .Material = "Concrete"};
inline constexpr Paint DarkConcrete{.Tone = Engine::Color::Hex(0x74736F), .Material = "Concrete"};

/// The windows of vehicles, which nobody lights at night.
inline constexpr Paint Screen{.Tone = Engine::Color::Hex(0x2F3A44), .Material = "Glass"};
inline constexpr Paint Pane{Engine::Color::Hex(0x38414A), ModelFinish::Glass};
inline constexpr Paint Lamp{Engine::Color::Hex(0xFFF1C4), ModelFinish::Glow};
/// Molten crystal. Whole pieces are in Landscape/Crystal.h.
inline constexpr Paint Melt{Engine::Color::Hex(0x1CC648), ModelFinish::Crystal};

inline constexpr float Sides[] = {-1, 1};

}  // namespace Ordovan::Content
