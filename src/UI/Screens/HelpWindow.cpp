#include "UI/Screens/HelpWindow.h"

#include "Engine/Input/KeyNames.h"

namespace Ordovan::UI {

namespace {

/// Two columns, where the screen has room for them.
constexpr float Width = 920;
constexpr float KeysWidth = 140;

/// Keys that have no text of their own stand for themselves. Three blanks part them.
struct Control {
    std::string_view Keys;
    std::string_view Action;
};

constexpr Control Battle[] = {
    {"help_leftClick", "help_select"}, {"help_rightClick", "help_order"}, {"help_rightClick", "help_rally"},
    {"F   G", "help_attackMove"},      {"Shift   N", "help_queue"},       {"Ctrl", "help_force"},
    {"Shift", "help_placeMore"},       {"X   C   Z", "help_orders"},      {"R   V", "help_abilities"},
    {"1 – 9", "help_groups"},          {"B   F1 – F5", "help_menus"},     {"I", "help_possess"},
};

constexpr Control View[] = {
    {"W   A   S   D", "help_camera"},
    {"Q   E", "help_turn"},
    {"help_wheel", "help_zoom"},
    {"help_placesKeys", "help_places"},
    {"Tab", "help_score"},
    {"U", "help_hidePanels"},
    {"Esc", "help_pause"},
    {"O", "hub_settings"},
};

constexpr Control TouchBattle[] = {
    {"help_tap", "help_tapped"},    {"help_doubleTap", "help_doubleTapped"},
    {"help_finger", "help_move"},   {"help_fingers", "help_turnAndZoom"},
    {"act_box", "help_box"},        {"help_hold", "help_held"},
    {"act_group", "help_addGroup"}, {"act_add", "order_add"},
    {"act_steer", "help_possess"},  {"help_inQueue", "help_takeBack"},
};

constexpr Control PadBattle[] = {
    {"help_leftStick", "help_move"},
    {"help_rightStick", "help_point"},
    {"A", "help_select"},
    {"X", "help_order"},
    {"B", "help_letGo"},
    {"Y", "help_possess"},
    {"LB   RB", "help_turn"},
    {"RT   LT", "help_zoom"},
    {"L3", "help_home"},
    {"Start", "help_panels"},
    {"Back", "help_pause"},
    {"help_cross", "help_crossed"},
};

constexpr Control TouchUnit[] = {{"help_leftThumb", "help_drive"}, {"help_rightThumb", "help_look"}};

constexpr Control PadUnit[] = {
    {"help_leftStick", "help_drive"},
    {"help_rightStick", "help_look"},
    {"RT", "help_fire"},
    {"LT", "help_aim"},
    {"R3", "help_gunner"},
    {"L3", "help_sprint"},
};

constexpr Control Unit[] = {
    {"W   A   S   D", "help_drive"},
    {"help_mouse", "help_look"},
    {"help_leftClick", "help_fire"},
    {"help_rightClick", "help_aim"},
    {"V", "help_gunner"},
    {"R   Shift", "help_sprint"},
    {"L", "help_torch"},
};

void AddKeys(const Look& look, Engine::Element& parent, std::string_view keys) {
    constexpr std::string_view Gap = "   ";
    Engine::Element& row = look.AddRow(parent);
    row.SetLayout(
        Engine::StackLayout{.Direction = Engine::Axis::Horizontal, .Spacing = 4, .Align = Engine::Anchor::Left});
    row.SetSizeHint({.MinWidth = KeysWidth, .PreferredWidth = KeysWidth});
    for (std::string text = Text(keys); !text.empty();) {
        const std::size_t end = text.find(Gap);
        auto& key = row.Add<Engine::Image>("Key", {}, Palette::Raised);
        key.SetShape({.Radius = 4, .Line = Palette::StrongLine, .Shade = {0.82f, 0.82f, 0.84f}});
        key.SetLayout(Engine::StackLayout{.Padding = {7, 7, 2, 3}});
        const std::string name = text.substr(0, end);
        // A gamepad's buttons have letters, too.
        look.AddLabel(key, Type::SmallFigure).SetText(look.Ui.GamepadFocused() ? name : Engine::CapOf(name));
        text.erase(0, end == std::string::npos ? end : end + Gap.size());
    }
}

void AddControls(const Look& look, Engine::Element& body, std::string_view title, std::span<const Control> controls) {
    look.AddPhrase(body, Type::Heading, title);
    for (const auto& [keys, action] : controls) {
        Engine::Element& row = look.AddRow(body);
        AddKeys(look, row, keys);
        look.AddPhrase(row, Type::Body, action).SetSizeHint({.FlexibleWidth = 1});
    }
}

}  // namespace

HelpWindow::HelpWindow(const Look& look) : window_(look, "help_title", Width) {
    Engine::Element& body = window_.Body();
    window_.OnFit = [this, &body] {
        body.SetLayout(
            Engine::StackLayout{.Direction = window_.IsNarrow() ? Engine::Axis::Vertical : Engine::Axis::Horizontal,
                                .Spacing = 24,
                                .ExpandWidth = true});
    };
    const auto addColumn = [&]() -> Engine::Element& {
        Engine::Element& column = look.AddColumn(body);
        column.SetSizeHint({.PreferredWidth = 0, .FlexibleWidth = 1});
        return column;
    };
    Engine::Element& left = addColumn();
    Engine::Element& right = addColumn();
    const auto add = [&](std::span<const Control> battle, std::span<const Control> unit) {
        AddControls(look, left, "help_battle", battle);
        AddControls(look, right, "help_unit", unit);
    };
    // What the player has in their hands.
    if (look.Ui.GamepadFocused()) {
        add(PadBattle, PadUnit);
    } else if (look.Touch) {
        add(TouchBattle, TouchUnit);
    } else {
        add(Battle, Unit);
        look.AddDivider(right);
        AddControls(look, right, "help_view", View);
    }
    window_.Open();
}

}  // namespace Ordovan::UI
