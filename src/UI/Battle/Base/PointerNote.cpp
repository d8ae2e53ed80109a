#include "UI/Battle/Base/PointerNote.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr double Seconds = 2.5;
/// So far from its tip, the shape of the pointer covers nothing.
constexpr Vector2 Distance{20, -14};

}  // namespace

PointerNote::PointerNote(const Look& look)
    : canvas_(look.AddCanvas("Pointer note", Layer::Placement)),
      box_(canvas_->Add<Image>("Note", Placement::At(Anchor::BottomLeft, {0, 0}, {0, 0}), Palette::Solid)),
      label_(look.AddLabel(box_, Type::Body)) {
    box_.SetPointerTarget(false);
    box_.SetShape({.Radius = 4, .Line = Palette::Bad.WithAlpha(0.6f), .Shadow = 6});
    box_.SetLayout(StackLayout{.Padding = {9, 9, 5, 6}});
    box_.SetFit(true, true);
    TextStyle style = StyleOf(Type::Body);
    style.Wrap = false;
    label_.SetStyle(style);
    box_.SetActive(false);
}

void PointerNote::Keep(std::string text) {
    kept_ = std::move(text);
}

void PointerNote::Tell(std::string text, double now) {
    told_ = std::move(text);
    toldUntil_ = now + Seconds;
}

void PointerNote::Update(Vector2 pointer, double now, Vector2 taken) {
    const std::string& text = now < toldUntil_ ? told_ : kept_;
    box_.SetActive(!text.empty());
    if (text.empty()) {
        return;
    }
    label_.SetText(text);
    const Vector2 size = box_.Size();
    const Vector2 corner = canvas_->FromScreen(pointer) + Distance - Vector2(0, size.y);
    const Vector2 first(0, taken.y);
    const Vector2 last = canvas_->Size() - size - Vector2(taken.x, 0);
    box_.SetPosition(glm::clamp(corner, first, glm::max(first, last)));
}

}  // namespace Ordovan::UI
