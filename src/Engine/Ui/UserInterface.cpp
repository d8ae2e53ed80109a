/*
 * Leads a stack of canvases through each frame: Update passes the input on and ticks what is
 * animated, and Draw joins the canvases' lists into one with the immediate layer last. The
 * canvases are sorted by order, from back to front. An active modal canvas shuts off those behind
 * it through Reachable, on which the questions about keys, hits and controls rest. Removed
 * elements wait in graveyard_ until the next Update, and drawn_ keeps the canvases' part from
 * frame to frame until canvasesChanged_ asks for a new one.
 */
#include "Engine/Ui/UserInterface.h"

#include <algorithm>
#include <ranges>

namespace Ordovan::Engine {

namespace {

void Append(DrawList& list, const DrawList& added) {
    // Both counts must be taken before anything is added: behind 100 vertices, index 3 becomes
    // 103.
    const auto firstVertex = static_cast<std::uint32_t>(list.Vertices.size());
    const auto firstIndex = static_cast<std::uint32_t>(list.Indices.size());
    list.Vertices.insert(list.Vertices.end(), added.Vertices.begin(), added.Vertices.end());
    list.Indices.reserve(firstIndex + added.Indices.size());
    for (const std::uint32_t index : added.Indices) {
        list.Indices.push_back(firstVertex + index);
    }
    for (DrawCommand command : added.Commands) {
        command.FirstIndex += firstIndex;
        list.Commands.push_back(command);
    }
}

bool Hold(std::span<const std::unique_ptr<Canvas>> canvases, const Canvas& canvas) {
    return std::ranges::find(canvases, &canvas, &std::unique_ptr<Canvas>::get) != canvases.end();
}

// Collects parents before their children, hidden controls too; whoever needs visible ones must
// check.
void AddControls(const Element& element, std::vector<Selectable*>& controls) {
    for (const auto& child : element.Children()) {
        if (auto* control = dynamic_cast<Selectable*>(child.get())) {
            controls.push_back(control);
        }
        AddControls(*child, controls);
    }
}

}  // namespace

UserInterface::UserInterface() = default;
UserInterface::~UserInterface() = default;

Canvas& UserInterface::AddCanvas(std::string name, int order) {
    std::unique_ptr<Canvas> canvas(new Canvas(*this, std::move(name), order));
    Canvas& added = *canvas;
    // SetScale and FitScreen otherwise reach a canvas only when a value changes, so a new one
    // needs the present values at once.
    added.FollowScale(scale_);
    added.FitScreen(screen_);
    canvases_.push_back(std::move(canvas));
    // Being stable, the sort leaves canvases of equal order as they were added, the latest in
    // front.
    std::ranges::stable_sort(canvases_, {}, &Canvas::Order);
    canvasesChanged_ = true;
    return added;
}

std::vector<Canvas*> UserInterface::Canvases() const {
    std::vector<Canvas*> canvases;
    for (const auto& canvas : canvases_) {
        canvases.push_back(canvas.get());
    }
    return canvases;
}

void UserInterface::SetScale(float scale) {
    scale_ = scale;
    for (const auto& canvas : canvases_) {
        canvas->FollowScale(scale);
    }
}

void UserInterface::SetSafeArea(const Rectangle& area) {
    if (safeArea_ != area) {
        safeArea_ = area;
        for (const auto& canvas : canvases_) {
            canvas->PlaceSafeArea();
        }
    }
}

Rectangle UserInterface::SafeArea() const {
    return safeArea_.value_or(Rectangle{0, 0, screen_.x, screen_.y});
}

std::span<const std::unique_ptr<Canvas>> UserInterface::Reachable() const {
    const auto modal = std::find_if(canvases_.rbegin(), canvases_.rend(),
                                    [](const auto& canvas) { return canvas->IsSelfActive() && canvas->IsModal(); });
    // The base of a reverse iterator lies one past its element, hence the step back. Of A, modal B
    // and C, this leaves B and C.
    return modal == canvases_.rend() ? std::span(canvases_) : std::span(modal.base() - 1, canvases_.end());
}

bool UserInterface::HasModal() const {
    const auto reachable = Reachable();
    // Without a modal canvas the span starts with just the rearmost one, so its front has to be
    // tested again.
    return !reachable.empty() && reachable.front()->IsSelfActive() && reachable.front()->IsModal();
}

bool UserInterface::IsTaken(Key key) const {
    std::vector<Handle<Canvas>> asked;
    for (const auto& canvas : Reachable()) {
        asked.emplace_back(*canvas);
    }
    // Settled before asking, since an answer may close the modal canvas, and the key must still
    // count as taken then.
    const bool isModal = HasModal();
    // Any of them may be destroyed by an answer.
    for (const Handle<Canvas>& canvas : std::views::reverse(asked)) {
        // The front canvas is asked first. The call is a copy, so it outlasts a canvas that its
        // own answer destroys.
        if (const auto call = canvas && canvas->IsSelfActive() ? canvas->OnKey : nullptr; call && call(key)) {
            return true;
        }
    }
    return isModal;
}

void UserInterface::HandOutKeys(const KeyboardState& keys) {
    // Must come before the next line, which forgets keys no longer held. The release of a key that
    // was taken when pressed is thus kept back as well.
    const KeyboardState::Set releasedOnes = keys.Released & takenKeys_;
    takenKeys_ &= keys.Held;
    const bool typing = IsTyping();
    for (std::size_t i = 0; i < keys.Pressed.size(); ++i) {
        // While someone types, every pressed key is taken without asking a canvas.
        if (keys.Pressed[i] && (typing || IsTaken(static_cast<Key>(i)))) {
            takenKeys_.set(i);
            // Such as the one that opens another menu: the next click is meant for that.
            pointers_.ForgetLastPress();
        }
    }
    freeKeys_ = keys;
    freeKeys_.Pressed &= ~takenKeys_;
    // Asked anew, as an answer may have opened a modal canvas or moved the focus. A key held since
    // before then no longer counts as held, but its release still comes through.
    freeKeys_.Held &= IsTyping() || HasModal() ? KeyboardState::Set() : ~takenKeys_;
    freeKeys_.Released &= ~(releasedOnes | takenKeys_);
}

void UserInterface::Update(const InputDevices& input, Vector2 screenSize, float seconds) {
    // What was buried since the last Update goes only now, so an element may be removed while one
    // of its own calls is still running.
    graveyard_.clear();
    // Clearing the atlas voids every picture, so all canvases have to be redrawn before the next
    // Draw.
    if (fonts_.Tidy()) {
        for (const auto& canvas : canvases_) {
            canvas->Redraw();
        }
    }
    if (screen_ != screenSize) {
        screen_ = screenSize;
        for (const auto& canvas : canvases_) {
            canvas->FitScreen(screenSize);
        }
    }
    immediate_.Begin(screenSize);
    // What was typed before a click is meant for the field that the click leaves.
    focus_.Update(input);
    pointers_.Update(input, seconds);
    gamepad_.Update(input, seconds);
    if (const auto key = gamepad_.AsKey()) {
        // This key isn't part of the keyboard's state, so HandOutKeys never sees it and the answer
        // isn't needed.
        IsTaken(*key);
    }
    HandOutKeys(input.Keyboard);
    TickAnimated(seconds);
}

void UserInterface::Animate(Element& element) {
    if (std::ranges::find(animated_, Handle<Element>(element)) == animated_.end()) {
        animated_.emplace_back(element);
    }
}

void UserInterface::TickAnimated(float seconds) {
    // The list is emptied first, so that a Tick may call Animate without disturbing the loop. What
    // is added that way gets its first tick in the next Update.
    const std::vector<Handle<Element>> animated = std::exchange(animated_, {});
    for (const Handle<Element>& element : animated) {
        if (element && element->Tick(seconds)) {
            Animate(*element);
        }
    }
}

void UserInterface::Bury(Element& element, std::unique_ptr<Element> owned) {
    // Without an owner passed in, the element must be a canvas in canvases_. Its pointer is moved
    // out before the erase, which would destroy it otherwise.
    if (!owned) {
        const auto canvas = std::ranges::find(canvases_, &element, &std::unique_ptr<Canvas>::get);
        owned = std::move(*canvas);
        canvases_.erase(canvas);
        canvasesChanged_ = true;
    }
    graveyard_.push_back(std::move(owned));
}

const Element* UserInterface::Explained() const {
    const Element* pointedAt = gamepad_.IsInside() ? Focused() : pointers_.Hovered();
    const Element* element = pointedAt ? pointedAt->Explained() : nullptr;
    // A window may just have opened over it.
    return element && Hold(Reachable(), element->Root()) ? element : nullptr;
}

std::vector<Element*> UserInterface::HitsAt(Vector2 point) const {
    std::vector<Element*> hits;
    for (const auto& canvas : Reachable()) {
        if (canvas->IsSelfActive()) {
            canvas->Arrange();
            Canvas::FindHits(*canvas, Transform2D::Scale(Vector2(canvas->Scale())), point, hits);
        }
    }
    // Canvases were gone through from back to front, so now the front one's hits come first.
    std::ranges::reverse(hits);
    return hits;
}

bool UserInterface::IsOverInterface(Vector2 point) const {
    return HasModal() || immediate_.HasButtonAt(point) || pointers_.IsMeantForElement(point);
}

// Tells whether something covers the control, by looking at what is hit at its middle. Where a
// scroll view hides that point, the nearest point inside the view is tried, and the view stands in
// for the control.
bool UserInterface::IsWithinReach(const Selectable& control) const {
    if (!control.IsVisible() || !Hold(Reachable(), control.Root())) {
        return false;
    }
    const Element* seen = &control;
    Vector2 point = control.ScreenMiddle();
    for (const Element* around = control.Parent(); around; around = around->Parent()) {
        if (dynamic_cast<const ScrollView*>(around)) {
            const Rectangle view = around->ScreenBounds();
            const Vector2 low(view.X + 1, view.Y + 1);
            // A view from 0 with a width of 100 takes points from 1 to 99, so a middle at 150
            // becomes 99. The max keeps the bounds in order when the view is narrower than 2
            // pixels.
            const Vector2 inside = glm::clamp(point, low, glm::max(low, low + Vector2(view.Width, view.Height) - 2.0f));
            seen = inside == point ? seen : around;
            point = inside;
        }
    }
    const std::vector<Element*> hits = HitsAt(point);
    // Hitting nothing at all counts as within reach.
    return hits.empty() || hits.front()->IsWithin(*seen);
}

void UserInterface::Show(const Element& element) const {
    // Goes from the inside out, so that nested lists each bring the element into view.
    for (Element* around = element.Parent(); around; around = around->Parent()) {
        if (auto* list = dynamic_cast<ScrollView*>(around)) {
            list->Reveal(element);
        }
    }
}

void UserInterface::WalkTo(Selectable& control) {
    Show(control);
    GamepadInUse() ? gamepad_.Enter(control) : focus_.Walk(control);
}

std::vector<Selectable*> UserInterface::Controls() const {
    std::vector<Selectable*> controls;
    for (const auto& canvas : Reachable()) {
        AddControls(*canvas, controls);
    }
    return controls;
}

Selectable* UserInterface::FindControl(std::string_view name) const {
    const std::vector<Selectable*> controls = Controls();
    // Among visible controls of the same name, the one in the rearmost reachable canvas wins.
    const auto found = std::ranges::find_if(
        controls, [name](const Selectable* control) { return control->Name() == name && control->IsVisible(); });
    return found == controls.end() ? nullptr : *found;
}

const DrawList& UserInterface::Draw() {
    for (const auto& canvas : canvases_) {
        // Unlike ||, this calls Render on every canvas even after one has changed.
        canvasesChanged_ |= canvas->Render(fonts_);
    }
    // drawn_ still holds the last frame's immediate part here. When that part vanishes, the
    // picture changes too, so the revision must rise even if nothing new is drawn.
    const bool hadImmediate = drawn_.Commands.size() > retained_.Commands;
    const DrawList& immediate = immediate_.Finish();
    if (canvasesChanged_ || hadImmediate || !immediate.Commands.empty()) {
        ++drawn_.Revision;
    }

    if (canvasesChanged_) {
        drawn_.Vertices.clear();
        drawn_.Indices.clear();
        drawn_.Commands.clear();
        for (const auto& canvas : canvases_) {
            Append(drawn_, canvas->drawn_);
        }
        // Noted before the immediate part is added, as these sizes mark where it begins.
        retained_ = {drawn_.Vertices.size(), drawn_.Indices.size(), drawn_.Commands.size()};
        canvasesChanged_ = false;
    }
    // Cuts off the last frame's immediate part: with 300 retained vertices and 40 immediate ones,
    // 340 go back to 300. Right after a rebuild this changes nothing.
    drawn_.Vertices.resize(retained_.Vertices);
    drawn_.Indices.resize(retained_.Indices);
    drawn_.Commands.resize(retained_.Commands);
    Append(drawn_, immediate);
    return drawn_;
}

}  // namespace Ordovan::Engine
