#include "UI/Look/Pieces/Window.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float Distance = 16;

}  // namespace

Window::Window(const Look& look, std::string_view titleKey, float width)
    : width_(width),
      canvas_(look.AddCanvas(std::string(titleKey), Layer::Windows)),
      panel_(look.AddSheet(look.AddScrim(*canvas_), Placement::Fill())),
      list_(look.AddList(panel_)) {
    Element& row = look.AddRow(panel_);
    look.AddPhrase(row, Type::Heading, titleKey).SetSizeHint({.FlexibleWidth = 1});
    look.AddButton(row, Glyph::Cancel, "hub_close", [this] { Close(); }).SetKind(ButtonKind::Quiet);
    look.AddDivider(panel_);
    list_.MoveToFront();
    Body().SetLayout(StackLayout{.Spacing = 10, .ExpandWidth = true});
    canvas_->OnKey = [this](Key key) { return Hear(key); };
    canvas_->KeepPlaced([this] { Fit(); });
    canvas_->SetActive(false);
}

bool Window::IsNarrow() const {
    return canvas_->SafeArea().Size().x - 2 * Distance < width_;
}

void Window::Open() {
    canvas_->SetActive(true);
    Fit();
    list_.SetPosition(1);
}

void Window::Close() {
    canvas_->SetActive(false);
    if (const auto call = OnClose) {
        call();
    }
}

bool Window::Hear(Key key) {
    if (key == Key::Escape) {
        Close();
    }
    return true;
}

void Window::Fit() {
    const Vector2 room = canvas_->SafeArea().Size() - 2 * Distance;
    const float width = std::min(width_, room.x);
    const StackLayout& layout = std::get<StackLayout>(panel_.GetLayout());
    const float inner = width - layout.Padding.Left - layout.Padding.Right;
    const float height = panel_.PreferredHeight(width) + Body().PreferredHeight(inner);
    panel_.SetPlacement(Placement::At(Anchor::Center, {0, 0}, {width, std::min(room.y, height)}));
}

}  // namespace Ordovan::UI
