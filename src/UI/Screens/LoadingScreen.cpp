#include "UI/Screens/LoadingScreen.h"

#include <algorithm>
#include <random>

#include "Definitions/FactionDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "UI/Language/Language.h"
#include "UI/Language/Players.h"
#include "UI/Look/Pictures/MapPicture.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

/// What one of the units is good for.
std::string SomeAdvice(Faction side) {
    std::vector<Name> units;
    for (const UnitDefinition& unit : UnitDefinitions::All()) {
        if (!unit.ProducedAt.Empty()) {
            units.push_back(unit.Id);
        }
    }
    const Name& unit = units[std::random_device{}() % units.size()];
    return NameOf(side, unit) + ": " + AboutText(side, unit);
}

void AddSides(const Look& look, Element& parent, const std::vector<Faction>& sides) {
    Element& row = look.AddRow(parent);
    row.SetLayout(StackLayout{.Direction = Axis::Horizontal, .Spacing = 8, .Align = Anchor::Center});
    for (const Faction& side : sides) {
        if (&side != &sides.front()) {
            look.AddLabel(row, Type::Body).SetText("–");
        }
        look.AddGlyph(row, SignOf(side), 20);
        look.AddLabel(row, Type::Body).SetText(std::string(FactionDefinitions::FactionName(side, CurrentLanguage())));
    }
}

}  // namespace

LoadingScreen::LoadingScreen(const Look& look, const Subject& subject, const std::function<void()>& cancel)
    : canvas_(look.AddCanvas("Loading", Layer::Screens)) {
    canvas_->SetModal(true);
    canvas_->Add<Image>("Background", Placement::Fill(), Palette::Solid.WithAlpha(1));
    auto& land = canvas_->Add<Image>("Picture", Placement::Fill(), MapPictureOf(subject.Biome, 384),
                                     Palette::Bright.WithAlpha(0.4f), ImageMode::Stretched);
    Element& column = look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::Bottom, {0, 32}, {0, 0}));
    canvas_->KeepPlaced([this, &land, &column] {
        // The land covers the whole screen, and keeps its shape.
        const float height = std::max(canvas_->Size().y, canvas_->Size().x / 2);
        land.SetPlacement(Placement::At(Anchor::Center, {0, 0}, {2 * height, height}));
        column.SetSize({std::min(440.0f, canvas_->SafeArea().Size().x - 16), 0});
    });
    look.AddPhrase(column, Type::Title, "map_" + std::string(subject.Biome)).SetAlign(Anchor::Center);
    if (!subject.Sides.empty()) {
        AddSides(look, column, subject.Sides);
    }
    look.AddPhrase(column, Type::Caption, cancel ? "hub_connection_started" : "loading").SetAlign(Anchor::Center);
    meter_ = &look.AddMeter(column);
    meter_->SetShare(0);
    missing_ = &look.AddLabel(column, Type::Body);
    missing_->SetAlign(Anchor::Center);
    missing_->SetActive(false);
    Label& advice = look.AddLabel(column, Type::Body);
    advice.SetAlign(Anchor::Center);
    advice.SetText(SomeAdvice(subject.Sides.empty() ? Faction::Vanguard : subject.Sides.front()));
    if (cancel) {
        look.AddButton(column, "hub_cancel", cancel, ButtonKind::Quiet);
    }
}

void LoadingScreen::ShowMissing(const Match::PlayerPicture& lobby) {
    std::string text;
    for (const std::string& line : AbsenceTexts(lobby)) {
        text += (text.empty() ? "" : "\n") + line;
    }
    missing_->SetText(text);
    missing_->SetActive(!text.empty());
}

}  // namespace Ordovan::UI
