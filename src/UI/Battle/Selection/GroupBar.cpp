#include "UI/Battle/Selection/GroupBar.h"

#include <algorithm>

#include "Base/Text.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr double Period = 0.2;

}  // namespace

GroupBar::GroupBar(const BattleDesk& desk)
    : desk_(desk), canvas_(desk.Look.AddCanvas("Groups", Layer::Hud)), cells_(&canvas_->SafeArea().Add("Cells")) {
    cells_->SetLayout(GridLayout{.Cell = {44, 44}, .Spacing = {4, 4}});
    for (int slot = 1; slot <= Count; ++slot) {
        groups_[slot - 1] = AddCell(slot);
    }
    canvas_->OnResize = [this] { Place(); };
}

GroupBar::Cell GroupBar::AddCell(int slot) {
    const Look& look = desk_.Look;
    auto& surface = cells_->Add<Button>("Group " + ToText(slot), {}, Palette::Glass);
    surface.SetShape({.Radius = 4, .Line = Palette::Line, .Shadow = 6});
    surface.SetHint("groupHint");
    surface.OnClick = [&controls = desk_.Controls, slot] { controls.RecallGroup(slot); };
    auto& picture = surface.Add<Image>("Picture", Placement::Fill(4), Sprite{}, Color{}, ImageMode::KeepAspect);
    picture.SetPointerTarget(false);
    Label& number = look.AddLabel(surface, Type::SmallFigure, Placement::Fill(4));
    number.SetText(ToText(slot));
    number.SetAlign(Anchor::TopLeft);
    number.SetColor(look.Accent);
    Label& units = look.AddLabel(surface, Type::Caption, Placement::Fill(4));
    units.SetAlign(Anchor::BottomRight);
    units.SetColor(Palette::Bright);
    surface.SetActive(false);
    return {&surface, &picture, &units};
}

void GroupBar::Update() {
    const double now = desk_.Scene.Camera.GetScene().Time().UnscaledNow;
    if (now < nextLook_) {
        return;
    }
    nextLook_ = now + Period;
    bool isChanged = false;
    for (int slot = 1; slot <= Count; ++slot) {
        Cell& cell = groups_[slot - 1];
        if (const Group group = Of(slot); group != cell.Shown) {
            Show(cell, group);
            isChanged = true;
        }
    }
    if (isChanged) {
        Place();
    }
}

GroupBar::Group GroupBar::Of(int slot) const {
    Group group;
    const auto picture = desk_.Match.Picture();
    for (const Core::EntityKey& key : desk_.Controls.Selection.Group(slot)) {
        if (const auto unit = picture->View->Find(key); unit && unit->IsAlive) {
            group.Kind = group.Units == 0 ? unit->DefinitionId : group.Kind;
            ++group.Units;
        }
    }
    return group;
}

void GroupBar::Show(Cell& cell, const Group& group) const {
    cell.Shown = group;
    cell.Surface->SetActive(group.Units > 0);
    if (group.Units > 0) {
        cell.Picture->SetSprite(desk_.Look.Icons.For(group.Kind, desk_.Look.Side));
        cell.Units->SetText(ToText(group.Units));
    }
}

void GroupBar::Place() {
    const auto shown = std::ranges::count_if(groups_, [](const Cell& cell) { return cell.Shown.Units > 0; });
    const HudLayout layout(canvas_->SafeArea().Size(), desk_.Look.Touch);
    cells_->SetPlacement(layout.Groups(static_cast<int>(shown)).Place);
}

}  // namespace Ordovan::UI
