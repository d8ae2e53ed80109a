#include "UI/Battle/Base/PlaceButtons.h"

#include <algorithm>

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
      cancel_(desk.Look.AddButton(panel_, "placeCancel", [this] { desk_.Controls.DropTool(); })),
      place_(desk.Look.AddButton(
          panel_, "placeConfirm", [this] { desk_.Controls.UseTool(); }, ButtonKind::Primary)),
      hint_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::Fill())),
      words_(desk.Look.AddPhrase(hint_, Type::Caption, "")) {
    panel_.SetLayout(StackLayout{.Direction = Axis::Horizontal, .Spacing = 12, .Padding = {4, 4, 4, 4}});
    cancel_.SetGlyph(Glyph::Cancel);
    place_.SetGlyph(Glyph::Check);
    hint_.SetPointerTarget(false);
    hint_.SetLayout(StackLayout{.Padding = {8, 8, 5, 5}, .ExpandWidth = true});
    words_.SetAlign(Anchor::Center);
    cancel_.Share();
    place_.Share();
    canvas_->KeepPlaced([this] {
        const HudLayout layout = HudLayout::For(desk_.Look, *canvas_);
        Placement whole = layout.Selection();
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
        hint_.SetPlacement(whole);
        hint_.SetFit(false, true);
    });
    canvas_->SetActive(false);
}

void PlaceButtons::Update() {
    const bool isShown = desk_.Look.Touch && desk_.Controls.Tool();
    canvas_->SetActive(isShown);
    if (!isShown) {
        return;
    }
    if (!placement_.Armed().Empty()) {
        TellOfPlace();
        return;
    }
    const std::string_view confirm = target_.ConfirmKey();
    place_.SetActive(!confirm.empty());
    place_.SetInteractable(true);
    place_.SetKey(confirm);
    if (confirm.empty()) {
        words_.SetKey("selectTarget");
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
    if (canStand) {
        words_.SetKey("placeTouchHint");
    } else {
        words_.SetText(RefusalText(refusal));
    }
    words_.SetColor(canStand ? Palette::Soft : Palette::Warning);
}

}  // namespace Ordovan::UI
