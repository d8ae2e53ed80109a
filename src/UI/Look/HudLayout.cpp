#include "UI/Look/HudLayout.h"

#include <algorithm>
#include <cmath>

namespace Ordovan::UI {

using Engine::Placement;
using Engine::Vector2;
namespace Anchor = Engine::Anchor;

namespace {

constexpr float Edge = 8;
constexpr float Gap = 6;
constexpr float OrdersHeight = 48;
constexpr float GroupCell = 44;
constexpr float GroupGap = 4;
constexpr float MenuWidth = 190;

// For fingers.
constexpr float Inset = 4;
constexpr float Line = FingerSize + 2 * Inset;
constexpr float Corner = 2 * FingerSize + 3 * Inset;
constexpr float EconomyLine = 40;
constexpr float EconomyLines = 66;
constexpr float UprightMinimap = 116;
/// The control groups between the buttons of the view and the minimap, two in a row.
constexpr Vector2 GroupChip{(Corner - GroupGap) / 2, FingerSize};

/// As large as leaves room for two rows of groups above it, or for one on the lowest phones.
float TouchMinimapTop(float height) {
    constexpr float Most = 140;
    constexpr float Least = 120;
    const auto below = [height](int rows) {
        return height - Edge - Corner - 2 * Gap - static_cast<float>(rows) * (FingerSize + GroupGap) + GroupGap;
    };
    return std::min(Most, below(2) >= Least ? below(2) : below(1));
}

/// Of an alert on an upright phone, with its distance.
constexpr float AlertRoom = FingerSize + Gap;

float CellsLength(int count) {
    return count > 0 ? static_cast<float>(count) * (GroupCell + GroupGap) - GroupGap : 0;
}

}  // namespace

HudLayout::HudLayout(Vector2 size, bool touch)
    : Size(size),
      Touch(touch),
      Left(0),
      Right(SidebarWidth() + 2 * Edge + (touch ? Line + Gap : 0)),
      // Smaller on low screens, which have to find room for more above it.
      MinimapTop(IsUpright() ? UprightMinimap
                 : touch     ? TouchMinimapTop(size.y)
                             : std::clamp(0.32f * size.y, 150.0f, 208.0f)) {
    Left = MinimapTop + Edge;
}

float HudLayout::EconomyHeight() const {
    return IsUpright() ? EconomyLines : EconomyLine;
}

float HudLayout::StripTop() const {
    return (IsUpright() ? MinimapTop + Gap : Edge) + Line;
}

float HudLayout::AboveStrip() const {
    return std::max(Left, Edge + Corner + Gap);
}

float HudLayout::ModeBegin() const {
    return Edge + Corner + Gap;
}

float HudLayout::AlertBegin() const {
    switch (Shown) {
        case ModePanel::None:
            return ModeBegin();
        case ModePanel::Line:
            return ModeBegin() + FingerSize + Gap;
        case ModePanel::Lesson:
            break;
    }
    return ModeBegin() + (IsLow() ? 145.0f : 190.0f);
}

float HudLayout::SidebarHeight() const {
    if (Touch) {
        const float top = IsUpright() ? AlertBegin() + AlertRoom : Edge + EconomyHeight() + Gap;
        return Size.y - top - StripTop() - Gap;
    }
    return Size.y - 2 * Edge;
}

Placement HudLayout::Sidebar(float content) const {
    if (Touch) {
        return Placement::At(Anchor::BottomRight, {-Edge - Line - Gap, StripTop() + Gap},
                             {SidebarWidth(), std::min(content, SidebarHeight())});
    }
    return Placement::Between({1, 0}, {1, 1}, {-SidebarWidth() - Edge, Edge}, {-Edge, -Edge});
}

Placement HudLayout::SidebarHandle(bool folded) const {
    const Vector2 size = Vector2(18, 56);
    return Placement::At(Anchor::Right, {folded ? 0 : -SidebarWidth() - Edge + 1, 0}, size);
}

Placement HudLayout::Rail() const {
    // Where the thumb is. The lowest phones have just room for the five menus.
    constexpr float Length = 5 * (FingerSize + Inset) - Inset;
    return Placement::At(Anchor::BottomRight, {-Edge, std::min(Edge + Inset, (Size.y - Length) / 2)}, {Line, 0});
}

Placement HudLayout::View() const {
    return Placement::At(Anchor::TopLeft, {Edge, -Edge}, Vector2(Corner));
}

Placement HudLayout::Weapons() const {
    return Placement::At(Anchor::TopRight, {Inset - (IsUpright() ? Edge : Right), Inset - Edge - EconomyHeight() - Gap},
                         {0, 0});
}

Placement HudLayout::Actions() const {
    return Placement::At(Anchor::BottomRight, {-Edge - Line - Gap, Edge}, {0, AreActionsStacked() ? 0 : Line});
}

bool HudLayout::AreActionsStacked() const {
    // Three buttons, one of them with a price.
    constexpr float Row = 206;
    return Touch && Size.x - Left - Edge - Line - Gap < Row;
}

Placement HudLayout::Mode(float width, int weapons) const {
    if (IsUpright()) {
        return Placement::At(Anchor::TopLeft, {Edge, -ModeBegin()}, {std::min(width, Size.x - 2 * Edge), 0});
    }
    if (Touch) {
        const float left = Edge + Corner + Gap;
        const float room = Size.x - left - Right - static_cast<float>(weapons) * (FingerSize + 2);
        return Placement::At(Anchor::TopLeft, {left, -Edge - EconomyHeight() - Gap}, {std::min(width, room), 0});
    }
    // Between the control groups and the economy in the middle, or below it.
    constexpr float Groups = 60;
    constexpr float HalfEconomy = 190;
    constexpr float Least = 250;
    const float room = Size.x / 2 - HalfEconomy - Groups;
    const Placement economy = Economy();
    const float top = room >= Least ? -Edge : economy.Position.y - economy.Size.y - Gap;
    return Placement::At(Anchor::TopLeft, {Groups, top}, {std::min(width, std::max(Least, room)), 0});
}

Placement HudLayout::Economy() const {
    if (Touch) {
        return Placement::At(Anchor::TopLeft, {Edge + Corner + Gap, -Edge}, {0, EconomyHeight()});
    }
    if (IsNarrow()) {
        return Placement::At(Anchor::TopLeft, {Edge, -56}, {std::max(0.0f, Size.x - 184), 52});
    }
    return Placement::At(Anchor::Top, {0, -Edge}, {0, 40});
}

Placement HudLayout::Legend() const {
    return Touch ? Placement::At(Anchor::BottomLeft, {Left, Edge + Line + Gap}, {0, 0})
                 : Placement::At(Anchor::Top, {0, IsNarrow() ? -114.0f : -54.0f}, {0, 0});
}

Placement HudLayout::Alert(bool besideMenu) const {
    if (IsUpright()) {
        return Placement::At(Anchor::TopLeft, {Edge, -AlertBegin()}, {Size.x - 2 * Edge, FingerSize});
    }
    if (Touch) {
        // Below it, a battle may be on.
        const float width = std::min(340.0f, Size.x - AboveStrip() - Right);
        return Placement::At(Anchor::BottomLeft, {AboveStrip(), StripTop() + Gap}, {width, FingerSize});
    }
    const float end = Size.x - Right - Edge - (besideMenu ? MenuWidth : 0);
    const float width = std::min(380.0f, end - Edge);
    const float shift = std::min(0.0f, end - width / 2 - Size.x / 2);
    return Placement::At(Anchor::Top, {shift, -136}, {width, 44});
}

Placement HudLayout::Connection(bool besideMenu) const {
    if (Touch) {
        Placement place = Mode(300);
        place.Position.y -= FingerSize + Gap;
        return place;
    }
    // As many lines as it has to say, and short of the menu.
    const Placement alert = Alert(besideMenu);
    const float width = std::min(alert.Size.x, 376.0f);
    return {Anchor::Top,
            Anchor::Top,
            Anchor::Bottom,
            {alert.Position.x - (alert.Size.x - width) / 2, alert.Position.y + 2},
            {width, 0}};
}

Placement HudLayout::News(NewsPlace place) const {
    if (IsUpright()) {
        return Placement::At(Anchor::TopLeft, {Edge, -AlertBegin() - AlertRoom}, {Size.x - Right - Edge, 0});
    }
    if (Touch) {
        // A lesson may reach down to the alerts. On the lowest phones, only their place is left.
        constexpr float LeastForBoth = 360;
        const float alert = Size.y < LeastForBoth ? 0 : FingerSize + Gap;
        return Placement::At(Anchor::BottomLeft, {AboveStrip(), StripTop() + Gap + alert}, {220, 0});
    }
    // Between a lesson and the hints beside the sidebar.
    constexpr float LeastWidth = 140;
    constexpr float MostWidth = 220;
    constexpr float Hints = 268;
    const Placement alert = Alert();
    const Placement lesson = Mode(320);
    const float begin = lesson.Position.x + lesson.Size.x + Gap;
    const float end = Size.x - Right - Hints - Gap;
    const float width = std::clamp(end - begin, LeastWidth, MostWidth);
    const float left = std::clamp((Size.x - width) / 2 + alert.Position.x, begin, std::max(begin, end - width));
    const bool isBelowCredits = place == NewsPlace::BelowCredits && !IsNarrow();
    const float below = isBelowCredits ? Economy().Position.y - Economy().Size.y : alert.Position.y - alert.Size.y;
    const float top = place == NewsPlace::AtTop ? -Edge : below - Gap;
    return Placement::At(Anchor::TopLeft, {left, top}, {width, 0});
}

Placement HudLayout::Menu() const {
    return Placement::At(Anchor::TopRight, {-Right, -Edge}, {64, 32});
}

Placement HudLayout::PauseMenu() const {
    if (Touch) {
        return {Anchor::Center, Anchor::Center, Anchor::Top, {0, -4}, {std::min(460.0f, Size.x - 2 * Edge), 0}};
    }
    const Placement button = Menu();
    return Placement::At(Anchor::TopRight, {-Right, button.Position.y - button.Size.y - Gap}, {MenuWidth, 0});
}

Placement HudLayout::AboveMiddle() const {
    return {Anchor::Center, Anchor::Center, Anchor::Bottom, {0, 2}, {std::min(460.0f, Size.x - 2 * Edge), 0}};
}

bool HudLayout::IsSelectionRaised() const {
    constexpr float LeastWidth = 176;
    return !Touch && Size.x - Left - Right < LeastWidth;
}

Placement HudLayout::Selection() const {
    if (Touch) {
        const float left = IsUpright() ? Edge : Left;
        return Placement::At(Anchor::BottomLeft, {left, StripTop() - Line}, {Size.x - left - Edge - Line - Gap, Line});
    }
    constexpr float MostWidth = 360;
    const auto heightFor = [](float width) { return width < 240 ? 112.0f : 68.0f; };
    if (!IsSelectionRaised()) {
        const float width = std::clamp(Size.x - Left - Right - 20, 176.0f, MostWidth);
        return Placement::At(Anchor::Bottom, {(Left - Right) / 2, Edge}, {width, heightFor(width)});
    }
    const float width = std::clamp(Size.x - Right - 2 * Edge, 0.0f, MostWidth);
    const float height = heightFor(width);
    const float y = std::clamp(std::max(Left, 184.0f), 0.0f, std::max(0.0f, Size.y - height));
    return Placement::At(Anchor::BottomLeft, {Edge, y}, {width, height});
}

Engine::Rectangle HudLayout::Commands() const {
    const Placement selection = Selection();
    const Vector2 corner = selection.AnchorMin * Size + selection.Position - selection.Pivot * selection.Size;
    return {corner.x, corner.y, selection.Size.x, selection.Size.y + (Touch ? 0 : Gap + OrdersHeight)};
}

HudLayout::Grid HudLayout::Groups(int count) const {
    if (Touch) {
        const int rows = (count + 1) / 2;
        const float bottom = (IsUpright() ? StripTop() : MinimapTop) + Gap;
        const float top = IsUpright() ? AlertBegin() + AlertRoom : Edge + Corner + Gap;
        // With room for six from the beginning: until then, none moves when another one comes.
        const float height = static_cast<float>(std::max(rows, 3)) * (FingerSize + GroupGap) - GroupGap;
        const float room = Size.y - top - bottom;
        return {.Columns = 2,
                .Rows = rows,
                .Cell = GroupChip,
                .Place = Placement::At(Anchor::BottomLeft, {Edge, bottom}, {Corner, std::clamp(height, 0.0f, room)})};
    }
    const Placement selection = Selection();
    float bottom = MinimapTop + Gap;
    if (IsSelectionRaised()) {
        bottom = std::max(bottom, selection.Position.y + selection.Size.y + OrdersHeight + 2 * Gap);
    }
    Grid grid;
    if (count > 0) {
        const float room = Size.y - (IsNarrow() ? 160.0f : 64.0f) - bottom + GroupGap;
        const int fitting = std::max(1, static_cast<int>(std::floor(room / (GroupCell + GroupGap))));
        const int tallest = std::min(fitting, count);
        grid.Columns = (count + tallest - 1) / tallest;
        grid.Rows = (count + grid.Columns - 1) / grid.Columns;
    }
    grid.Place = Placement::At(Anchor::BottomLeft, {Edge, bottom}, {CellsLength(grid.Columns), CellsLength(grid.Rows)});
    return grid;
}

Vector2 HudLayout::FirstPlace() const {
    const float low = std::min(0.4f * Size.y, 128.0f);
    const float high = Size.y - std::min(0.2f * Size.y, 64.0f);
    return {(Size.x - Edge - Line) / 2, (low + std::max(low, high)) / 2};
}

MenuSize MenuSizeFor(Vector2 size) {
    if (size.x < 600) {
        return MenuSize::Narrow;
    }
    if (size.y < 560 || size.x < 900) {
        return MenuSize::Compact;
    }
    return size.x < 1500 ? MenuSize::Medium : MenuSize::Wide;
}

}  // namespace Ordovan::UI
