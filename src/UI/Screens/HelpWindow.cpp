#include "UI/Screens/HelpWindow.h"

namespace Ordovan::UI {

namespace {

constexpr float KeysWidth = 150;

/// Keys that have no text of their own stand for themselves.
struct Control {
    std::string_view Keys;
    std::string_view Action;
};

constexpr Control Battle[] = {
    {"help_leftClick", "help_select"},
    {"help_rightClick", "help_order"},
    {"help_rightClick", "help_rally"},
    {"F   G", "help_attackMove"},
    {"Shift   N", "help_queue"},
    {"Shift", "help_placeMore"},
    {"X   C   Z", "help_orders"},
    {"R   V", "help_abilities"},
    {"1 – 9", "help_groups"},
    {"B   F1 – F5", "help_menus"},
    {"W A S D", "help_camera"},
    {"Q   E", "help_turn"},
    {"help_wheel", "help_zoom"},
    {"help_placesKeys", "help_places"},
    {"I", "help_possess"},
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
    {"act_steer", "help_possess"},  {"help_minus", "help_takeBack"},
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
    {"W A S D", "help_drive"},
    {"help_mouse", "help_look"},
    {"help_leftClick", "help_fire"},
    {"help_rightClick", "help_aim"},
    {"V", "help_gunner"},
    {"R   Shift", "help_sprint"},
    {"L", "help_torch"},
};

void AddControls(const Look& look, Engine::Element& body, std::string_view title, std::span<const Control> controls) {
    look.AddPhrase(body, Type::Heading, title);
    for (const auto& [keys, action] : controls) {
        Engine::Element& row = look.AddRow(body);
        Phrase& name = look.AddPhrase(row, Type::SmallFigure, keys);
        name.SetColor(look.Accent);
        name.SetSizeHint({.MinWidth = KeysWidth, .PreferredWidth = KeysWidth});
        look.AddPhrase(row, Type::Body, action).SetSizeHint({.FlexibleWidth = 1});
    }
}

}  // namespace

HelpWindow::HelpWindow(const Look& look) : window_(look, "help_title", 560) {
    Engine::Element& body = window_.Body();
    body.SetLayout(Engine::StackLayout{.Spacing = 7, .ExpandWidth = true});
    const auto add = [&](std::span<const Control> battle, std::span<const Control> unit) {
        AddControls(look, body, "help_battle", battle);
        look.AddDivider(body);
        AddControls(look, body, "help_unit", unit);
    };
    // What the player has in their hands.
    if (look.Ui.GamepadFocused()) {
        add(PadBattle, PadUnit);
    } else if (look.Touch) {
        add(TouchBattle, TouchUnit);
    } else {
        add(Battle, Unit);
    }
    window_.Open();
}

}  // namespace Ordovan::UI
