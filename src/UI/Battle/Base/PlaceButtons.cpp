#include "UI/Battle/Base/PlaceButtons.h"

#include <algorithm>

#include "UI/Battle/Base/BuildingActions.h"
#include "UI/Language/Language.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float MostWidth = 320;

}  // namespace

PlaceButtons::PlaceButtons(const BattleDesk& desk, const PlacementTool& placement, const TargetTool& target)
    : desk_(desk),
      placement_(placement),
      target_(target),
      canvas_(desk.Look.AddCanvas("Place", Layer::Placement)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())),
      hint_(desk.Look.Touch ? &desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill()) : nullptr),
      words_(desk.Look.AddPhrase(hint_ ? *hint_ : panel_, Type::Caption, "")),
      cancel_(desk.Look.AddButton(panel_, "placeCancel", [this] { desk_.Controls.DropTool(); })),
      place_(desk.Look.AddButton(
          panel_, "placeConfirm", [this] { desk_.Controls.UseTool(); }, ButtonKind::Primary)) {
    cancel_.SetGlyph(Glyph::Cancel);
    place_.SetGlyph(Glyph::Check);
    words_.SetColor(Palette::Soft);
    if (hint_) {
        panel_.SetLayout(StackLayout{.Direction = Axis::Horizontal, .Spacing = 12, .Padding = {4, 4, 4, 4}});
        hint_->SetPointerTarget(false);
        hint_->SetLayout(StackLayout{.Padding = {8, 8, 5, 5}, .ExpandWidth = true});
        words_.SetAlign(Anchor::Center);
        cancel_.Share();
        place_.Share();
    } else {
        panel_.SetLayout(StackLayout{
            .Direction = Axis::Horizontal, .Spacing = 12, .Padding = {12, 12, 8, 8}, .Align = Anchor::Left});
        // They take another line before the button gets narrow.
        words_.SetSizeHint({.PreferredWidth = 0, .FlexibleWidth = 1});
        place_.SetActive(false);
    }
    canvas_->KeepPlaced([this] { Place(); });
    canvas_->SetActive(false);
}

void PlaceButtons::Place() {
    const HudLayout layout = desk_.LayoutOn(*canvas_);
    Placement whole = layout.Selection();
    if (!hint_) {
        panel_.SetPlacement(whole);
        return;
    }
    const float width = std::min(whole.Size.x, MostWidth);
    whole.Position.x += (whole.Size.x - width) / 2;
    whole.Size.x = width;
    panel_.SetPlacement(whole);
    whole.Position.y += whole.Size.y + 4;
    whole.Size.y = 0;
    if (layout.IsUpright()) {
        // The control groups are at the left there.
        const Placement groups = layout.Groups(1).Place;
        const float end = whole.Position.x + whole.Size.x;
        whole.Position.x = groups.Position.x + groups.Size.x + 4;
        whole.Size.x = end - whole.Position.x;
    }
    hint_->SetPlacement(whole);
    hint_->SetFit(false, true);
}

void PlaceButtons::Update() {
    // Phones need their place for the menu.
    canvas_->SetActive(desk_.Controls.Tool() && !(desk_.Look.Touch && desk_.IsMenuOpen()));
    if (!desk_.Controls.Tool()) {
        return;
    }
    if (placement_.Armed().Empty()) {
        TellOfTarget();
    } else if (hint_) {
        TellOfPlace();
    } else {
        words_.SetText(Text(desk_.Look.ForHands("placeHint"), {NameOf(desk_.Look.Side, placement_.Armed())}));
    }
}

void PlaceButtons::TellOfTarget() {
    const std::string_view confirm = target_.ConfirmKey();
    place_.SetActive(!confirm.empty());
    place_.SetInteractable(true);
    place_.SetKey(confirm);
    if (confirm.empty()) {
        words_.SetKey(target_.Purpose() == RallyPurpose ? "rallyHint" : "selectTarget");
    } else {
        words_.SetText(Text("aimTouchHint", {Text(confirm)}));
    }
    words_.SetColor(Palette::Soft);
}

void PlaceButtons::TellOfPlace() {
    const Match::SafeRefusal refusal = placement_.Refusal();
    const bool canStand = refusal == Match::SafeRefusal::None;
    place_.SetActive(true);
    place_.SetKey("placeConfirm");
    place_.SetInteractable(canStand);
    words_.SetText((canStand ? "" : RefusalText(refusal) + "\n") + Text("placeTouchHint"));
    words_.SetColor(canStand ? Palette::Soft : Palette::Warning);
}

}  // namespace Ordovan::UI
