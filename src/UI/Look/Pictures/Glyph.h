#pragma once

#include <cstdint>

#include "Definitions/Faction.h"
#include "Engine/Ui/Sprite.h"

namespace Ordovan::UI {

/// A small white sign, drawn by code. Tint it with the colour of the image that shows it.
enum class Glyph : std::uint8_t {
    // Orders.
    Stop,
    AttackMove,
    Reverse,
    Scatter,
    Stance,
    Ability,
    Unload,
    Possess,
    DecoyAdd,
    // The view.
    Pan,
    Box,
    Home,
    Alert,
    // Resources and facts.
    Credits,
    Bolt,
    // Tabs of the sidebar.
    Buildings,
    Defenses,
    Infantry,
    Vehicles,
    Aircraft,
    // The factions.
    Vanguard,
    Syndicate,
    // Everything else.
    Cancel,
    Check,
    Leave,
    Sell,
    Repair,
    Settings,
    Music,
    Sound,
    Muted,
    Previous,
    Next,
    Play,
    Pause,
    Plus,
    Minus,
    Left,
    Right,
    Flag,
    Help,
    /// On a map: whoever stands there looks up.
    Heading,
    Count
};

Engine::Sprite SpriteOf(Glyph glyph);

constexpr Glyph SignOf(Faction faction) {
    return faction == Faction::Vanguard ? Glyph::Vanguard : Glyph::Syndicate;
}

}  // namespace Ordovan::UI
