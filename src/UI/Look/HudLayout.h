#pragma once

#include <algorithm>

#include "Engine/Ui/Placement.h"

namespace Ordovan::UI {

/// What a finger needs to hit: 9 mm on a phone.
inline constexpr float FingerSize = 57;

/// Where the panels of a battle go, so that none covers another on any screen. Everything is in units of the safe area.
/// The minimap is at the lower left, the sidebar at the right; what lies between them moves up or shrinks when there is
/// no room for it.
/// For fingers, the menus are a rail at the right with a drawer beside it, the buttons of the view stand at the upper
/// left, and whatever belongs to the selection is a strip along the lower edge. On a phone that is held upright, each
/// of them has a line of its own.
///
///     panel.SetPlacement(desk.LayoutOn(canvas).Selection());
struct HudLayout {
    HudLayout(Engine::Vector2 size, bool touch);

    Engine::Vector2 Size;
    bool Touch;
    /// Taken by the minimap and the sidebar, with their distance to the edge. 0 while they are hidden.
    float Left;
    float Right;
    float MinimapTop;

    /// What Mode() has to hold in this match. An upright phone keeps a line of its own for it.
    enum class ModePanel { None, Line, Lesson };
    ModePanel Shown = ModePanel::None;

    /// On narrow screens, credits and notices stand at the upper left, above each other.
    bool IsNarrow() const { return Size.x < 640; }
    /// A menu covers a good part of the battle.
    bool IsPhone() const { return Touch && (Size.x < 800 || Size.y < 480); }
    bool IsUpright() const { return Touch && Size.x < 540; }
    /// A lesson has to be brief.
    bool IsLow() const { return Touch && Size.y < (IsUpright() ? 760 : 400); }
    /// For a mouse, as wide as leaves room for the credits and the menu's button beside it.
    float SidebarWidth() const { return Touch ? 168.0f : std::clamp(Size.x / 2 - 291, 160.0f, 250.0f); }

    /// From the top of the screen to its bottom. For fingers, as high as its `content` and at most as there is room.
    Engine::Placement Sidebar(float content) const;
    /// That room.
    float SidebarHeight() const;
    /// The handle that folds the sidebar away, at its side or, without it, at the edge of the screen.
    Engine::Placement SidebarHandle(bool folded) const;
    /// For fingers only: the menus, the buttons of the view, and the superweapons.
    Engine::Placement Rail() const;
    Engine::Placement View() const;
    Engine::Placement Weapons() const;
    /// What a building can do, beside the selection. Where a row would cover the minimap, the buttons stand above each
    /// other.
    Engine::Placement Actions() const;
    bool AreActionsStacked() const;
    Engine::Placement Economy() const;
    /// The buttons of a gamepad, below the credits; on touchscreens above the selection.
    Engine::Placement Legend() const;
    /// What only one kind of match has: its lesson, tools or clock. As high as its content. On phones, it leaves room
    /// for so many superweapons beside it.
    Engine::Placement Mode(float width, int weapons = 0) const;
    /// In the upper middle of what the sidebar leaves free; for fingers, above the selection.
    Engine::Placement Alert(bool besideMenu = false) const;
    /// Above the alerts, so that both can be read; for fingers, below the clock.
    Engine::Placement Connection(bool besideMenu = false) const;
    /// Whoever steers a unit has the top of the screen free. Where something else stands below the credits, news has to
    /// leave room for the highest alert, too.
    enum class NewsPlace { BelowCredits, BelowAlerts, AtTop };
    /// Three lines of small news; for fingers, always above the alerts.
    Engine::Placement News(NewsPlace place) const;
    /// The button that opens the menu of a battle, beside the sidebar. Fingers have theirs in View().
    Engine::Placement Menu() const;
    /// Below its button; for fingers, below the middle.
    Engine::Placement PauseMenu() const;
    Engine::Placement Selection() const;
    /// The selection with its orders. They stand above it where there is a mouse.
    Engine::Rectangle Commands() const;
    /// For fingers: the score, above the pause menu.
    Engine::Placement AboveMiddle() const;
    struct Grid {
        int Columns = 0;
        int Rows = 0;
        Engine::Vector2 Cell{44};
        Engine::Placement Place{};
    };
    /// Buttons of the control groups, above the minimap. For fingers, those that don't fit have to be scrolled to.
    Grid Groups(int count) const;

    /// Where a finger first holds what it places, from the lower left corner.
    Engine::Vector2 FirstPlace() const;

private:
    bool IsSelectionRaised() const;
    float EconomyHeight() const;
    /// Where the strip of the selection ends, for fingers.
    float StripTop() const;
    /// Above that strip, for a phone that lies: beside the control groups, which may be wider than the minimap.
    float AboveStrip() const;
    /// On an upright phone, from the top: the lesson begins, and an alert below it.
    float ModeBegin() const;
    float AlertBegin() const;
};

/// How much a screen of menus can show at once.
enum class MenuSize { Narrow, Compact, Medium, Wide };
MenuSize MenuSizeFor(Engine::Vector2 size);

}  // namespace Ordovan::UI
