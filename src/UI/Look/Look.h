#pragma once

// With this, panels build everything that they show. It gives each piece its colour, its type and its room, so that a
// panel only says what there is:
//
//     CreditsPanel(const Look& look) : canvas_(look.AddCanvas("Credits", Layer::Hud)) {
//         auto& panel = look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::Top, {0, -12}, {320, 0}));
//         auto& row = look.AddRow(panel);
//         credits_ = &look.AddFigure(row, Glyph::Credits, "credits");
//         look.AddButton(row, "sell", [this] { Sell(); });
//     }
//
// Words are keys of the text tables. Pieces go below each other in a panel or column, and side by side in a row; with a
// placement they go anywhere in any other element. A control is named after its key or id: by that others find it
// (UserInterface::FindControl), whatever it says.

#include <functional>
#include <memory>

#include "Definitions/Faction.h"
#include "Engine/Ui/Controls/InputField.h"
#include "Engine/Ui/Controls/ScrollView.h"
#include "Engine/Ui/Controls/Slider.h"
#include "Engine/Ui/UserInterface.h"
#include "UI/Language/Phrase.h"
#include "UI/Look/Layers.h"
#include "UI/Look/Palette.h"
#include "UI/Look/Pictures/Figure.h"
#include "UI/Look/Pictures/Icons.h"
#include "UI/Look/Pieces/ItemCard.h"
#include "UI/Look/Pieces/Meter.h"
#include "UI/Look/Pieces/PushButton.h"
#include "UI/Look/Type.h"

namespace Ordovan::UI {

/// Takes an element down with whoever holds this.
struct DestroyElement {
    void operator()(Engine::Element* element) const { element->Destroy(); }
};
using OwnedCanvas = std::unique_ptr<Engine::Canvas, DestroyElement>;

/// For those who have no look that tells them whether there is a finger.
std::string ForHands(const Engine::UserInterface& ui, bool touch, const std::string& key);

class Look {
public:
    using Placement = Engine::Placement;
    using Element = Engine::Element;

    /// The accent is that of the faction. For touch, everything that is pressed grows to a finger's size.
    Look(Engine::UserInterface& ui, Icons& icons, Faction faction = Faction::Vanguard, bool touch = false);

    Engine::UserInterface& Ui;
    UI::Icons& Icons;
    const Faction Side;
    const bool Touch;
    const Engine::Color Accent;
    /// Height of a button, a field or a row that can be pressed.
    const float ControlHeight;

    /// The key of a text, or that of its variant for what the player has in their hands: a gamepad, a finger or a
    /// mouse.
    std::string ForHands(const std::string& key) const { return UI::ForHands(Ui, Touch, key); }

    // Surfaces and order.

    OwnedCanvas AddCanvas(std::string name, Layer layer) const;
    /// Dark glass, with its pieces below each other. As high as they are, unless its placement gives it a height.
    Engine::Image& AddPanel(Element& parent, const Placement& placement) const;
    /// The same for windows: opaque, and with more room.
    Engine::Image& AddSheet(Element& parent, const Placement& placement) const;
    Element& AddColumn(Element& parent, const Placement& placement = {}) const;
    Element& AddRow(Element& parent, const Placement& placement = {}) const;
    /// A row on sunken ground, for what is read and not pressed.
    Engine::Image& AddBox(Element& parent) const;
    /// A list that scrolls; its pieces go into Content().
    Engine::ScrollView& AddList(Element& parent, const Placement& placement = {}) const;
    /// Darkens what lies below a canvas, and keeps keys and clicks from it. Returns where the canvas's own pieces go.
    Element& AddScrim(Engine::Canvas& canvas) const;
    /// A thin line between two groups.
    void AddDivider(Element& parent) const;

    // Words and signs.

    Phrase& AddPhrase(Element& parent, Type type, std::string_view key, const Placement& placement = {}) const;
    /// For what the panel says anew all the time.
    Engine::Label& AddLabel(Element& parent, Type type, const Placement& placement = {}) const;
    Engine::Image& AddGlyph(Element& parent, Glyph glyph, float size = 16) const;
    /// A sign, a number and, below the pointer, what it counts.
    Figure& AddFigure(Element& parent, Glyph glyph, std::string_view hintKey) const;
    Meter& AddMeter(Element& parent, const Placement& placement = {}) const;

    // Controls.

    PushButton& AddButton(Element& parent, std::string_view key, std::function<void()> onClick,
                          ButtonKind kind = ButtonKind::Plain, const Placement& placement = {}) const;
    /// A square one that shows only a sign; the hint says what it does.
    PushButton& AddButton(Element& parent, Glyph glyph, std::string_view hintKey, std::function<void()> onClick,
                          const Placement& placement = {}) const;
    /// Something to build or train, named after it.
    ItemCard& AddCard(Element& parent, std::string_view id, const Engine::Sprite& icon,
                      std::function<void()> onClick) const;
    Engine::Slider& AddSlider(Element& parent, std::function<void(float)> onChange) const;
    /// A switch with its words.
    Engine::Button& AddSwitch(Element& parent, std::string_view key, bool on, std::function<void(bool)> onChange) const;
    Engine::InputField& AddField(Element& parent, std::string_view placeholderKey) const;
};

}  // namespace Ordovan::UI
