#pragma once

#include <optional>

#include "Engine/Ui/Image.h"

namespace Ordovan::Engine {

/// Multiplied with the colour of a control in each of its states.
struct Tints {
    Color Normal{0.92f, 0.92f, 0.92f};
    Color Highlighted{1, 1, 1};
    Color Pressed{0.75f, 0.75f, 0.75f};
    Color Selected{1, 1, 1};
    Color Disabled{0.55f, 0.55f, 0.55f, 0.8f};
    float FadeSeconds = 0.08f;

    bool operator==(const Tints&) const = default;
};

enum class Direction { Left, Right, Up, Down };

/// A control: it can be pressed, hold the focus and be disabled.
class Selectable : public Image {
public:
    using Image::Image;

    /// None: the look doesn't follow the state.
    void SetTints(const std::optional<Tints>& tints);
    /// The image that takes the tints; at first the control itself.
    void SetTintTarget(Image& image);

    /// Where the focus goes from here; without one, to what lies nearest that way.
    void SetNeighbour(Direction direction, Handle<Selectable> neighbour);
    Handle<Selectable> Neighbour(Direction direction) const;

    bool IsFocused() const;

    /// As from a gamepad. True when the control used it itself, as a slider does along its axis.
    virtual bool Move(Direction) { return false; }
    virtual void Submit() {}
};

}  // namespace Ordovan::Engine
