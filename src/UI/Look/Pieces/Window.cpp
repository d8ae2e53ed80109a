#include "UI/Look/Pieces/Window.h"

#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

Vector2 MiddleOf(const Element& piece) {
    const Rectangle bounds = piece.ScreenBounds();
    return Vector2(bounds.X, bounds.Y) + Vector2(bounds.Width, bounds.Height) / 2.0f;
}

}  // namespace

Window::Window(const Look& look, std::string_view titleKey, float width)
    : width_(width),
      canvas_(look.AddCanvas(std::string(titleKey), Layer::Windows)),
      panel_(look.AddSheet(look.AddScrim(*canvas_), Placement::Fill())),
      roomy_(std::get<StackLayout>(panel_.GetLayout())),
      list_(look.AddList(panel_)) {
    Element& row = look.AddRow(panel_);
    title_ = &look.AddPhrase(row, Type::Heading, titleKey);
    title_->SetCapitals();
    title_->SetSizeHint({.FlexibleWidth = 1});
    look.AddButton(row, Glyph::Cancel, "hub_close", [this] { Close(); }).SetKind(ButtonKind::Quiet);
    look.AddDivider(panel_);
    list_.MoveToFront();
    Body().SetLayout(StackLayout{.Spacing = 10, .ExpandWidth = true});
    canvas_->OnKey = [this](Key key) { return Hear(key); };
    canvas_->KeepPlaced([this] { Fit(); });
    canvas_->SetActive(false);
}

bool Window::IsNarrow() const {
    return canvas_->SafeArea().Size().x - 2 * Distance().x < width_;
}

void Window::Open() {
    corner_.reset();
    OpenAgain();
    list_.SetPosition(1);
}

void Window::OpenAgain() {
    canvas_->SetActive(true);
    Fit();
}

void Window::Close() {
    canvas_->SetActive(false);
    if (const auto call = OnClose) {
        call();
    }
}

bool Window::Hear(Key key) {
    if (key == Key::Escape || key == ClosingKey) {
        Close();
    }
    return true;
}

void Window::Fit() {
    if (OnFit) {
        OnFit();
    }
    StackLayout layout = roomy_;
    if (IsLow()) {
        layout.Spacing /= 2;
        layout.Padding.Top /= 2;
        layout.Padding.Bottom /= 2;
    }
    panel_.SetLayout(layout);
    const Vector2 screen = canvas_->SafeArea().Size();
    if (const MenuSize size = MenuSizeFor(screen); Docks && size <= MenuSize::Compact) {
        constexpr float Edge = 8;
        const float width =
            size == MenuSize::Narrow ? screen.x - 2 * Edge : std::clamp(0.55f * screen.x, 300.0f, 620.0f);
        panel_.SetPlacement(Placement::At(Anchor::TopRight, {-Edge, -Edge}, {width, screen.y - 2 * Edge}));
        return;
    }
    const Vector2 distance = Distance();
    const Vector2 room = screen - 2.0f * distance;
    const float width = std::min(width_, room.x);
    const float inner = width - layout.Padding.Left - layout.Padding.Right;
    const float height = std::min(room.y, panel_.PreferredHeight(width) + Body().PreferredHeight(inner));
    Vector2 corner = (room - Vector2(width, height)) / 2.0f;
    if (corner_) {
        corner = glm::clamp(*corner_, Vector2(0), Vector2(room.x - width, room.y / 2));
    }
    const Vector2 size(width, std::min(height, room.y - corner.y));
    panel_.SetPlacement(Placement::At(Anchor::TopLeft, {distance.x + corner.x, -distance.y - corner.y}, size));
}

void Window::Resize(const Element& piece, const std::function<void()>& resize) {
    const Vector2 place = MiddleOf(piece);
    resize();
    const auto missing = [&] { return (place - MiddleOf(piece)) / canvas_->Scale(); };
    const auto scroll = [&] {
        if (const float hidden = Body().Size().y - list_.Size().y; hidden > 0) {
            list_.SetPosition(list_.Position() - missing().y / hidden);
        }
    };
    if (missing().y < 0) {
        scroll();
    }
    const Rectangle now = panel_.Bounds();
    const float top = canvas_->SafeArea().Size().y - now.Y - now.Height;
    corner_ = Vector2(now.X + missing().x, top - missing().y) - Distance();
    Fit();
    // What the window has no room for.
    scroll();
}

}  // namespace Ordovan::UI
