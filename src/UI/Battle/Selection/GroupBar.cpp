#include "UI/Battle/Selection/GroupBar.h"

#include <algorithm>

#include "Base/Text.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr double Period = 0.1;
constexpr float Gap = 4;

/// A finger between two groups means one of them: each has half of the gaps around it.
void AddReach(Element& group) {
    Element& reach = group.Add("Reach", Placement::Fill(-Gap / 2));
    reach.SetSizeHint({.Ignored = true});
    reach.SetPointerTarget(true);
}

}  // namespace

GroupBar::GroupBar(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Groups", Layer::Hud)),
      cells_(AddRoom()),
      add_(desk.Look.AddButton(cells_, Glyph::Plus, "groupAddHint", [this] { Save(FreeSlot()); })) {
    for (int slot = 1; slot <= Count; ++slot) {
        groups_[slot - 1] = AddCell(slot);
    }
    add_.MoveToFront();
    add_.SetKeyBelow("act_group");
    add_.SetActive(false);
    if (list_) {
        std::ranges::for_each(cells_.Children(), [](const auto& group) { AddReach(*group); });
    }
    canvas_->KeepPlaced([this] { Place(); });
}

Element& GroupBar::AddRoom() {
    if (!desk_.Look.Touch) {
        return canvas_->SafeArea().Add("Cells");
    }
    list_ = &canvas_->SafeArea().Add<ScrollView>("List");
    list_->Content().SetFit(false, true);
    // The room that it keeps for more is ground.
    list_->SetPointerTarget(false);
    return list_->Content();
}

GroupBar::Cell GroupBar::AddCell(int slot) {
    const Look& look = desk_.Look;
    auto& surface = cells_.Add<Button>("Group " + ToText(slot), {}, Palette::Glass);
    surface.SetHint("groupHint");
    surface.OnClick = [&controls = desk_.Controls, slot] { controls.RecallGroup(slot); };
    surface.OnPointer().Click = [this, slot](const PointerEvent& event) {
        if (event.Button == MouseButton::Right && !HasDigits()) {
            Save(slot);
        }
    };
    auto& picture = surface.Add<Image>("Picture", Placement::Fill(4), Sprite{}, Color{}, ImageMode::KeepAspect);
    picture.SetPointerTarget(false);
    Label& number = look.AddLabel(surface, Type::SmallFigure, Placement::Fill(4));
    number.SetText(ToText(slot));
    number.SetAlign(Anchor::TopLeft);
    number.SetColor(look.Accent);
    Label& units = look.AddLabel(surface, Type::SmallFigure, Placement::Fill(4));
    units.SetAlign(Anchor::BottomRight);
    surface.SetActive(false);
    return {&surface, &picture, &units};
}

void GroupBar::Update() {
    const double now = desk_.Now();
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
    const bool canAdd = !HasDigits() && !desk_.Controls.Selection.SelectedUnits().empty() && FreeSlot() > 0 &&
                        std::ranges::none_of(groups_, [](const Cell& cell) { return cell.Shown.IsSelected; });
    if (canAdd != add_.IsSelfActive()) {
        add_.SetActive(canAdd);
        isChanged = true;
    }
    if (isChanged) {
        Place();
    }
}

bool GroupBar::HasDigits() const {
    return !desk_.Look.Touch && !desk_.Look.Ui.GamepadInUse();
}

int GroupBar::FreeSlot() const {
    const auto isFree = [](const Cell& cell) { return cell.Shown.Units == 0; };
    const auto* free = std::find_if_not(groups_.rbegin(), groups_.rend(), isFree).base();
    if (free == groups_.end()) {
        free = std::ranges::find_if(groups_, isFree);
    }
    return free == groups_.end() ? 0 : static_cast<int>(free - groups_.begin()) + 1;
}

void GroupBar::Save(int slot) {
    if (!desk_.Controls.Selection.SelectedUnits().empty()) {
        desk_.Controls.Selection.SaveGroup(slot);
        nextLook_ = 0;
    }
}

GroupBar::Group GroupBar::Of(int slot) const {
    Group group;
    const auto picture = desk_.Match.Picture();
    const auto& selected = desk_.Controls.Selection.SelectedUnits();
    std::size_t both = 0;
    bool isWhole = true;
    for (const Match::EntityKey& key : desk_.Controls.Selecting.MembersOf(slot)) {
        const bool isSelected = std::ranges::count(selected, key) > 0;
        // Whoever has just fallen, too: they are selected for another frame.
        both += isSelected;
        if (const auto unit = picture->View->Find(key); unit && unit->IsAlive) {
            group.Kind = group.Units == 0 ? unit->DefinitionId : group.Kind;
            ++group.Units;
            isWhole &= isSelected;
        }
    }
    group.IsSelected = group.Units > 0 && isWhole && both == selected.size();
    return group;
}

void GroupBar::Show(Cell& cell, const Group& group) const {
    cell.Shown = group;
    cell.Surface->SetActive(group.Units > 0);
    if (group.Units > 0) {
        cell.Picture->SetSprite(desk_.Look.Icons.For(group.Kind, desk_.Look.Side));
        cell.Units->SetText(ToText(group.Units));
        cell.Surface->SetShape(
            {.Radius = 4, .Line = group.IsSelected ? desk_.Look.Accent : Palette::Line, .Shadow = 6});
    }
}

void GroupBar::Place() {
    const auto shown = std::ranges::count_if(groups_, [](const Cell& cell) { return cell.Shown.Units > 0; });
    const HudLayout layout = desk_.LayoutOn(*canvas_);
    // Also with room for the last button, so that no group moves when it comes and goes.
    const HudLayout::Grid grid = layout.Groups(std::min(static_cast<int>(shown) + !HasDigits(), Count));
    cells_.SetLayout(GridLayout{.Cell = grid.Cell, .Spacing = Vector2(Gap)});
    (list_ ? *list_ : cells_).SetPlacement(grid.Place);
}

}  // namespace Ordovan::UI
