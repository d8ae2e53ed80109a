#pragma once

#include <array>
#include <optional>

#include "Engine/Ui/Image.h"

namespace Ordovan::Engine {

/// Multiplied with the colour of a control in each of its states.
struct Tints {
    Color Normal{0.92f, 0.92f, 0.92f};
    Color Highlighted{1, 1, 1};
    Color Pressed{1.6f, 1.6f, 1.6f};
    Color Selected{1, 1, 1};
    Color Disabled{0.55f, 0.55f, 0.55f, 0.8f};
    float FadeSeconds = 0.08f;

    bool operator==(const Tints&) const = default;
};

enum class Direction { Left, Right, Up, Down };

/// A control: it can be pressed, hold the focus and be disabled.
class Selectable : public Image {
public:
    explicit Selectable(Color color = {}) : Selectable(Sprite{}, color) {}
    explicit Selectable(const Sprite& sprite, Color color = {}, ImageMode mode = ImageMode::Sliced);

    /// None: the look doesn't follow the state.
    void SetTints(const std::optional<Tints>& tints);
    /// The image that takes the tints; at first the control itself.
    void SetTintTarget(Image& image);

    bool IsFocused() const;
    /// In pixels.
    Vector2 ScreenMiddle() const;

    /// Of several that exclude each other, the one that counts.
    virtual bool IsChosen() const { return false; }
    /// As from a gamepad. True when the control used it itself, as a slider does along its axis.
    virtual bool Move(Direction) { return false; }
    /// As a click does.
    virtual void Submit() {}
    /// Where the focus goes from here, whatever is nearest; as long as that can be used.
    void SetNeighbor(Direction direction, Selectable& control) { NeighborAt(direction) = control; }

protected:
    friend class FocusKeeper;

    bool HearsPointers() const override { return true; }
    void HearPointer(PointerPhase phase, const PointerEvent& event) override;
    void Draw(Painter& painter) const override;
    bool Tick(float seconds) override;
    void InteractableChanged() override;

    virtual void FocusChanged(bool /*focused*/) { FollowState(); }
    /// Typing, for the control that has the focus. True when it takes keys from everyone else.
    virtual bool TakesTyping() const { return false; }
    virtual void OnTyped(const TextEvent&) {}

private:
    Handle<Selectable>& NeighborAt(Direction direction) { return neighbors_[static_cast<std::size_t>(direction)]; }

    Color TintOfState() const;
    void FollowState();
    void Tint(Color tint);

    std::array<Handle<Selectable>, 4> neighbors_{};
    std::optional<Tints> tints_;
    Handle<Image> tintTarget_;
    bool hovered_ = false;
    bool pressed_ = false;
    // Before anybody saw it, it takes its tint at once.
    mutable bool seen_ = false;
    // The fade between two tints.
    Color from_;
    Color shown_;
    float faded_ = 1;
};

}  // namespace Ordovan::Engine
