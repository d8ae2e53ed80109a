#pragma once

#include <cstdint>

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
    Support,
    Unload,
    Possess,
    DecoyAdd,
    DecoyDrop,
    // The view.
    Pan,
    Box,
    RotateLeft,
    RotateRight,
    Home,
    Alert,
    // Resources and facts.
    Credits,
    Storage,
    Bolt,
    Clock,
    Sword,
    Shield,
    People,
    Lock,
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
    Sound,
    Music,
    Previous,
    Next,
    Play,
    Pause,
    Plus,
    Minus,
    Up,
    Down,
    Left,
    Right,
    Flag,
    Help,
    Count
};

Engine::Sprite SpriteOf(Glyph glyph);

}  // namespace Ordovan::UI
