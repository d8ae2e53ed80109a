#include "UI/Look/Pieces/HintBox.h"

#include "Engine/Geometry.h"

namespace Ordovan::UI {

using namespace Engine;

namespace {

constexpr float RestSeconds = 0.35f;
constexpr float MostWidth = 300;
constexpr float Distance = 8;
/// Beside what is wider, a hint would be far from the pointer.
constexpr float WidestColumn = 300;

/// A panel or list that is higher than wide: what stands in it must not hide its neighbours.
const Element* ColumnAround(const Element& element) {
    const Element* column = nullptr;
    for (const Element* around = element.Parent(); around; around = around->Parent()) {
        const Vector2 size = around->Size();
        const bool isHigh = dynamic_cast<const ScrollView*>(around) || size.y > 1.3f * size.x;
        column = isHigh && size.x <= WidestColumn && around != &around->Root().SafeArea() && around != &around->Root()
                     ? around
                     : column;
    }
    return column;
}

/// "Stop [X]" is "Stop" for those who have no keys.
std::string WithoutKeys(std::string text) {
    for (std::size_t open = text.find(" ["); open != std::string::npos; open = text.find(" [", open)) {
        const std::size_t close = text.find(']', open);
        constexpr std::size_t Longest = std::string_view(" [Esc").size();
        if (close == std::string::npos || close - open > Longest) {
            ++open;
        } else {
            text.erase(open, close - open + 1);
        }
    }
    return text;
}

std::string TextFor(const UserInterface& ui, const std::string& hint) {
    const std::string text = Text(ForHands(ui, ui.IsTouched(), hint));
    return ui.GamepadInUse() || ui.IsTouched() ? WithoutKeys(text) : text;
}

}  // namespace

HintBox::HintBox(const Look& look)
    : canvas_(look.AddCanvas("Hints", Layer::Hints)),
      box_(look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::BottomLeft, {0, 0}, {0, 0}))),
      name_(look.AddLabel(box_, Type::Heading)),
      text_(look.AddLabel(box_, Type::Body)) {
    auto layout = std::get<StackLayout>(box_.GetLayout());
    layout.Spacing = 4;
    box_.SetLayout(layout);
    name_.SetColor(Palette::Bright);
    box_.SetColor(Palette::Solid);
    box_.SetPointerTarget(false);
    canvas_->SetActive(false);
    canvas_->OnKey = [this](Key key) {
        // It makes room for what the key brings.
        isDismissed_ |= key == Key::Escape;
        return false;
    };
    // What a click opens must not be covered.
    pressed_ = look.Ui.ButtonPressed.Subscribe([this] { isDismissed_ = true; });
}

void HintBox::Update(float seconds) {
    const Element* about = canvas_->Ui().Explained();
    if (about_ != Handle<const Element>(about)) {
        about_ = about;
        rested_ = 0;
        isDismissed_ = false;
    }
    rested_ += seconds;
    // A finger is explained nothing before it rests.
    const bool shown = about && (rested_ >= RestSeconds || canvas_->Ui().IsTouched()) && !isDismissed_;
    canvas_->SetActive(shown);
    if (shown) {
        Show(*about);
        GiveWay();
    }
}

void HintBox::GiveWay() {
    for (Canvas* canvas : canvas_->Ui().Canvases()) {
        // Alarms lie over it, and what is placed or aimed is told and called off there.
        const bool counts = canvas->Order() > canvas_->Order() || canvas->Order() == static_cast<int>(Layer::Placement);
        if (!counts || !canvas->IsVisible()) {
            continue;
        }
        for (const auto& panel : canvas->SafeArea().Children()) {
            const Rectangle taken = panel->ScreenBounds();
            if (panel->IsVisible() && Overlap(taken, box_.ScreenBounds())) {
                const Element& screen = *box_.Parent();
                const float below = screen.FromScreen({taken.X, taken.Y}).y - Distance - box_.Size().y;
                const float above = screen.FromScreen({taken.X, taken.Y + taken.Height}).y + Distance;
                box_.SetPosition({box_.Bounds().X, below >= 0 ? below : above});
            }
        }
    }
}

void HintBox::Show(const Element& about) {
    const std::string text = TextFor(canvas_->Ui(), about.Hint());
    const std::size_t end = text.find('\n');
    const bool isNamed = end != std::string::npos;
    name_.SetActive(isNamed);
    name_.SetText(isNamed ? text.substr(0, end) : "");
    text_.SetText(isNamed ? text.substr(end + 1) : text);
    text_.SetColor(isNamed ? Palette::Soft : Palette::Bright);
    const Element& screen = *box_.Parent();
    const StackLayout& layout = std::get<StackLayout>(box_.GetLayout());
    const float margins = layout.Padding.Left + layout.Padding.Right;
    const float widest = std::max(name_.Measure(name_.GetText()).x, text_.Measure(text_.GetText()).x);
    const float width = std::min(MostWidth, std::ceil(widest) + 1 + margins);
    box_.SetSize({width, 0});

    // Above what it explains, or below where there is no room, and never beyond the screen.
    const Rectangle place = about.ScreenBounds();
    const Rectangle edge = screen.ScreenBounds();
    const float scale = canvas_->Scale();
    const Vector2 size = box_.Size();
    const Vector2 room = Vector2(edge.Width, edge.Height) / scale;
    const Vector2 corner = (Vector2(place.X, place.Y) - Vector2(edge.X, edge.Y)) / scale;
    const float above = corner.y + place.Height / scale + Distance;
    const float below = corner.y - Distance - size.y;
    if (const Element* column = ColumnAround(about)) {
        const Rectangle bounds = column->ScreenBounds();
        const float left = (bounds.X - edge.X) / scale - Distance - size.x;
        const float right = (bounds.X + bounds.Width - edge.X) / scale + Distance;
        if (left >= 0 || right + size.x <= room.x) {
            // The credits stand at the top.
            constexpr float Top = 56;
            box_.SetPosition(
                {left >= 0 ? left : right, std::clamp(corner.y, 0.0f, std::max(0.0f, room.y - size.y - Top))});
            return;
        }
    }
    // Toward the middle, away from the panels at the sides.
    const float spare = place.Width / scale - size.x;
    const bool isLeft = corner.x + place.Width / scale / 2 < room.x / 2;
    const float x = corner.x + (spare > 0 ? spare / 2 : isLeft ? 0 : spare);
    box_.SetPosition({std::clamp(x, 0.0f, std::max(0.0f, room.x - size.x)),
                      above + size.y <= room.y ? above : std::max(0.0f, below)});
}

}  // namespace Ordovan::UI
