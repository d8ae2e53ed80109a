#include "UI/Battle/PadLegend.h"

#include <algorithm>

#include "Definitions/UnitDefinitions.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float Disc = 20;

}  // namespace

PadLegend::PadLegend(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Gamepad buttons", Layer::Hud)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())) {
    panel_.SetLayout(
        StackLayout{.Direction = Axis::Horizontal, .Spacing = 16, .Padding = {10, 12, 5, 5}, .Align = Anchor::Left});
    panel_.SetPointerTarget(false);
    std::ranges::generate(cells_, [this] { return AddCell(); });
    canvas_->KeepPlaced([this] {
        panel_.SetPlacement(desk_.LayoutOn(*canvas_).Legend());
        panel_.SetFit(true, true);
    });
    canvas_->SetActive(false);
}

PadLegend::Cell PadLegend::AddCell() {
    Element& room = desk_.Look.AddRow(panel_);
    room.SetActive(false);
    auto& disc = room.Add<Image>("Button", {}, Palette::Raised);
    disc.SetPointerTarget(false);
    disc.SetShape({.Radius = Disc / 2, .Line = Palette::StrongLine});
    disc.SetLayout(StackLayout{.Padding = {6, 6, 0, 0}, .Align = Anchor::Center, .ExpandWidth = true});
    disc.SetSizeHint({.MinWidth = Disc, .MinHeight = Disc});
    Phrase& button = desk_.Look.AddPhrase(disc, Type::SmallFigure, "");
    button.SetColor(desk_.Look.Accent);
    return {&room, &button, &desk_.Look.AddPhrase(room, Type::Caption, "")};
}

PadLegend::Entries PadLegend::Find() const {
    const Input::PlayerControls& controls = desk_.Controls;
    if (desk_.Look.Ui.GamepadFocused()) {
        return {{{"A", "pad_choose"}, {"B", "pad_back"}}};
    }
    if (controls.Tool() || controls.Orders.IsNextSpecial()) {
        return {{{"A", "pad_here"}, {"B", "pad_letGo"}}};
    }
    const Match::ViewProjection& view = *desk_.Match.Picture()->View;
    const Input::SelectionState& selection = controls.Selection;
    if (const auto& units = selection.SelectedUnits(); !units.empty()) {
        const auto unit = units.size() == 1 ? view.Find(units.front()) : nullptr;
        const bool canSteer = unit && !unit->IsGarrisoned;
        return {{{"X", "pad_order"}, {"B", "pad_letGo"}, {"Y", canSteer ? "pad_steer" : ""}, {"Start", "pad_menus"}}};
    }
    if (const auto building = selection.SelectedBuilding() ? view.Find(*selection.SelectedBuilding()) : nullptr) {
        const bool trains = !UnitDefinitions::ProducedAt(building->DefinitionId).empty();
        return {{{"X", trains ? "pad_gather" : ""}, {"B", "pad_letGo"}, {"Start", "pad_menus"}}};
    }
    return {{{"A", "pad_select"}, {"Start", "pad_menus"}, {"Back", "pad_pause"}}};
}

void PadLegend::Update() {
    const bool isShown = desk_.Look.Ui.GamepadInUse() && desk_.Controls.IsInputReady();
    canvas_->SetActive(isShown);
    const Entries entries = isShown ? Find() : shown_;
    if (entries == shown_) {
        return;
    }
    shown_ = entries;
    for (std::size_t i = 0; i < cells_.size(); ++i) {
        cells_[i].Room->SetActive(!entries[i].Word.empty());
        cells_[i].Button->SetKey(entries[i].Button);
        cells_[i].Word->SetKey(entries[i].Word);
    }
}

}  // namespace Ordovan::UI
