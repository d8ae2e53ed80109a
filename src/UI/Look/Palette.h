#pragma once

// Every colour of the interface. The surfaces are dark and calm, so that the battle stays in front; the accent of the
// player's faction says what can be pressed or is chosen, and nothing else uses it.

#include "Definitions/Faction.h"
#include "Engine/Math.h"

namespace Ordovan::UI::Palette {

using Engine::Color;

// Surfaces, from the lowest to the highest.
inline constexpr Color Glass = Color::Hex(0x0C1116, 0.92f);
inline constexpr Color Solid = Color::Hex(0x0F151B, 0.98f);
/// Over what a window leaves behind.
inline constexpr Color Scrim = Color::Hex(0x040706);
inline constexpr Color Sunken = Color::Hex(0x05080B, 0.55f);
inline constexpr Color Raised = Color::Hex(0x222C36);
inline constexpr Color Line = Color::Hex(0xC4D8E6, 0.13f);
inline constexpr Color StrongLine = Color::Hex(0xC4D8E6, 0.30f);

// Texts, from what matters to what explains.
inline constexpr Color Bright = Color::Hex(0xEDF2F5);
inline constexpr Color Soft = Color::Hex(0xB4C0C8);
inline constexpr Color Muted = Color::Hex(0x7F8D97);
/// Text on an accent.
inline constexpr Color Dark = Color::Hex(0x0A1016);

// Meanings.
inline constexpr Color Good = Color::Hex(0x74D68A);
inline constexpr Color Warning = Color::Hex(0xFFC24D);
inline constexpr Color Bad = Color::Hex(0xFF6F61);
inline constexpr Color Crystal = Color::Hex(0x3CE65A);

constexpr Color Accent(Faction faction) {
    return faction == Faction::Syndicate ? Color::Hex(0xF5A33D) : Color::Hex(0x58B9FF);
}

}  // namespace Ordovan::UI::Palette
