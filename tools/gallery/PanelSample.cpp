#include "PanelSample.h"

#include "Base/Text.h"
#include "Definitions/FactionDefinitions.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::Gallery {

using namespace UI;
using Engine::Placement;

PanelSample::PanelSample(const Look& look) : look_(look), canvas_(look.AddCanvas("Sidebar", Layer::Hud)) {
    auto& panel = look.AddPanel(canvas_->SafeArea(), Placement::Fill());
    panel_ = &panel;
    auto& stock = look.AddRow(panel);
    credits_ = &look.AddFigure(stock, Glyph::Credits, "credits");
    power_ = &look.AddFigure(stock, Glyph::Bolt, "power");
    auto& tabs = look.AddRow(panel);
    for (const Glyph tab : {Glyph::Buildings, Glyph::Defenses, Glyph::Infantry, Glyph::Vehicles, Glyph::Aircraft}) {
        auto& button = look.AddButton(tabs, tab, "build", [] {});
        button.Share();
        button.SetChosen(tab == Glyph::Buildings);
    }
    cards_ = &look.AddList(panel);
    canvas_->OnResize = [this] { Place(); };
    Place();
    Refresh();
}

void PanelSample::Place() {
    panel_->SetPlacement(HudLayout(canvas_->SafeArea().Size(), look_.Touch).Sidebar());
}

void PanelSample::Refresh() {
    credits_->SetText(CreditsText(owned_));
    power_->SetText("130/85");
    cards_->Content().DestroyChildren();
    for (const BuildingDefinition& row : BuildingDefinitions::All()) {
        const BuildingDefinition& building = FactionDefinitions::Building(look_.Side, row.Id);
        if (!building.PlayerCanBuild) {
            continue;
        }
        auto& card = look_.AddCard(cards_->Content(), look_.Icons.For(building.Id, look_.Side), [this, &building] {
            owned_ -= building.Cost;
            Refresh();
        });
        card.SetName(NameOf(look_.Side, building.Id));
        card.SetDetail(CreditsText(building.Cost));
        card.SetNote(ToText(building.BuildTime) + "s");
        card.SetState(building.Cost > owned_ ? ItemCard::State::TooDear : ItemCard::State::Available);
    }
}

}  // namespace Ordovan::Gallery
