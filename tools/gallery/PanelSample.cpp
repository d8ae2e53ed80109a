/*
 * Shows the building blocks of the game's panels with made-up content: a sidebar with cards to buy
 * from, a sheet of signs and pictures, a settings window and a question. The constructor builds
 * all of it once, and after that only the cards are made anew, by Offer after each purchase. The
 * credits in owned_ link the two: a click lowers them, and Offer reads them to fill the figure and
 * mark what costs too much. Window and question are objects beside the canvas, so Show has to see
 * to them separately.
 */
#include "PanelSample.h"

#include "Base/Text.h"
#include "Content/ModelLibrary.h"
#include "Definitions/FactionDefinitions.h"
#include "UI/Look/HudLayout.h"
#include "UI/Look/Pictures/MapPicture.h"

namespace Ordovan::Gallery {

using namespace UI;
using namespace Engine;

PanelSample::PanelSample(const UI::Look& look)
    : look_(look), canvas_(look.AddCanvas("Panels", Layer::Hud)), window_(look, "hub_settings") {
    AddSidebar();
    AddSigns();
    FillWindow();
    // Comes after AddSidebar, because Place goes through sidebar_, which is null until then. The
    // callback holds this, so the sample has to stay at its address.
    canvas_->KeepPlaced([this] { Place(); });
}

void PanelSample::Show(bool shown) {
    canvas_->SetActive(shown);
    // An open question goes away on showing as well as on hiding. The window is only closed on
    // hiding, and only if it is open.
    question_.reset();
    if (!shown && window_.IsOpen()) {
        window_.Close();
    }
}

void PanelSample::Place() {
    const Vector2 room = canvas_->SafeArea().Size();
    sidebar_->SetPlacement(HudLayout(room, look_.Touch).Sidebar(room.y));
}

void PanelSample::AddSidebar() {
    // Filling the area is a stopgap until Place sets the real bounds from the room and the touch
    // setting.
    sidebar_ = &look_.AddPanel(canvas_->SafeArea(), Placement::Fill());
    Element& stock = look_.AddRow(*sidebar_);
    credits_ = &look_.AddFigure(stock, Glyph::Credits, "credits");
    look_.AddFigure(stock, Glyph::Bolt, "power").SetText("130/85");
    Element& tabs = look_.AddRow(*sidebar_);
    for (const Glyph tab : {Glyph::Buildings, Glyph::Defenses, Glyph::Infantry, Glyph::Vehicles, Glyph::Aircraft}) {
        auto& button = look_.AddButton(tabs, tab, "build", [] {});
        button.Share();
        button.SetChosen(tab == Glyph::Buildings);
    }
    cards_ = &look_.AddList(*sidebar_);
    // Has to be last, since it writes through both credits_ and cards_.
    Offer();
}

// Throws away all cards and builds them again from the current credits, so no card has to be
// updated in place. With 1840 owned, buying something for 600 leaves 1240, and whatever costs more
// than that is then marked as too dear.
void PanelSample::Offer() {
    credits_->SetText(CreditsText(owned_));
    cards_->Content().DestroyChildren();
    for (const BuildingDefinition& row : BuildingDefinitions::All()) {
        // The general list only supplies the ids. Cost, time and whether it can be built come from
        // the definition for the chosen side.
        const BuildingDefinition& building = FactionDefinitions::Building(look_.Side, row.Id);
        if (!building.PlayerCanBuild) {
            continue;
        }
        auto& card =
            look_.AddCard(cards_->Content(), building.Id, look_.Icons.For(building.Id, look_.Side), [this, &building] {
                owned_ -= building.Cost;
                Offer();
            });
        card.SetName(NameOf(look_.Side, building.Id));
        card.SetDetail(CreditsText(building.Cost));
        card.SetNote(ToText(building.BuildTime) + "s");
        card.SetState(building.Cost > owned_ ? ItemCard::State::TooDear : ItemCard::State::Available);
        if (building.Id == "Barracks") {
            card.SetProgress(0.6f);
            card.SetCount(2);
        }
        card.SetChosen(building.Id == "GuardTower");
        // Stands after the general state and detail, because it overrides both: the lock wins over
        // the price, and the requirements take the place of the cost.
        if (building.Id == "NuclearSilo") {
            card.SetState(ItemCard::State::Locked);
            card.SetDetail(Text("requires") + " " + NameOf(look_.Side, "CommunicationsCenter") + " & " +
                           NameOf(look_.Side, "Airfield"));
        }
    }
}

void PanelSample::AddSigns() {
    Image& panel = look_.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::TopLeft, {8, -8}, {520, 0}));
    Element& title = look_.AddRow(panel);
    look_.AddGlyph(title, look_.Side == Faction::Syndicate ? Glyph::Syndicate : Glyph::Vanguard, 44)
        .SetColor(look_.Accent);
    look_.AddPhrase(title, Type::Title, "hub_status_menu");
    Element& signs = panel.Add("Signs");
    signs.SetLayout(GridLayout{.Cell = {24, 24}, .Spacing = {7, 7}});
    // Walks through the values from 0 up to Count, so a new sign shows up by itself as long as
    // Count stays last and the values have no gaps.
    for (int i = 0; i < static_cast<int>(Glyph::Count); ++i) {
        look_.AddGlyph(signs, static_cast<Glyph>(i));
    }
    Element& maps = panel.Add("Maps");
    maps.SetLayout(GridLayout{.Cell = {76, 38}, .Spacing = {8, 8}});
    for (const char* biome : {"temperate", "desert", "arctic", "river", "wasteland", "random"}) {
        maps.Add<Image>(biome, {}, MapPictureOf(biome));
    }
    Element& units = panel.Add("Units");
    units.SetLayout(GridLayout{.Cell = {56, 56}, .Spacing = {5, 5}});
    for (const Content::ModelRecipe& recipe : Content::ArmyRecipes()) {
        units.Add<Image>(std::string(recipe.Name), {}, look_.Icons.For(recipe.Name, look_.Side));
    }
    Element& buttons = look_.AddRow(panel);
    look_.AddButton(
        buttons, "hub_settings", [this] { window_.Open(); }, ButtonKind::Primary);
    look_.AddButton(buttons, "hub_leave_match", [this] {
        // Emplace destroys a question that is still there before it makes the new one, so there is
        // at most one. Both answers carry an empty action.
        question_.emplace(look_, "hub_leave_confirm_forfeit",
                          std::vector<Question::Answer>{{"hub_leave_match", {}}, {"hub_cancel", {}}});
    });
    look_.AddButton(buttons, "hub_retry", [] {}).SetInteractable(false);
    look_.AddButton(
        buttons, "hub_profile", [] {}, ButtonKind::Quiet);
}

void PanelSample::FillWindow() {
    Element& body = window_.Body();
    look_.AddPhrase(body, Type::Caption, "hub_friends_hint");
    for (const char* option : {"sandbox_revealFog", "sandbox_freeCredits"}) {
        look_.AddSwitch(body, option, true, [](bool) {});
    }
    Element& volume = look_.AddRow(body);
    look_.AddGlyph(volume, Glyph::Music);
    Label& level = look_.AddLabel(volume, Type::SmallFigure);
    level.SetText("60");
    // Needs the label first, as it writes the rounded percentage into it: 0.6 becomes 60. The
    // label is held by reference and has to live as long as the slider.
    auto& slider = look_.AddSlider(volume, [&level](float value) { level.SetText(ToText(std::lround(value * 100))); });
    slider.SetValue(0.6f);
    // The slider was made third, after the sign and the label. Index 1 moves it between them, so
    // the figure ends up on the right.
    slider.SetSiblingIndex(1);
    look_.AddField(body, "hub_friends_prompt");
    look_.AddMeter(body).SetShare(0.4f);
    Element& sizes = look_.AddRow(body);
    for (const char* choice : {"map_temperate", "map_desert", "map_arctic"}) {
        auto& button = look_.AddButton(sizes, choice, [] {});
        button.Share();
        // Wrapped in a string_view to compare the characters; two plain pointers would be compared
        // by address.
        button.SetChosen(std::string_view(choice) == "map_desert");
    }
}

}  // namespace Ordovan::Gallery
