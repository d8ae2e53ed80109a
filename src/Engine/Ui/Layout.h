#pragma once

#include <optional>
#include <variant>

#include "Engine/Ui/Placement.h"

namespace Ordovan::Engine {

struct Padding {
    float Left = 0;
    float Right = 0;
    float Top = 0;
    float Bottom = 0;

    bool operator==(const Padding&) const = default;
};

enum class Axis { Horizontal, Vertical };

/// Sets the active children of an element in a row or in a column, in their order.
///
///     list.SetLayout(StackLayout{.Direction = Axis::Vertical, .Spacing = 8, .ExpandWidth = true});
struct StackLayout {
    Axis Direction = Axis::Vertical;
    float Spacing = 0;
    Engine::Padding Padding{};
    /// Where the children go when there is room to spare.
    Vector2 Align = Anchor::TopLeft;
    /// Children take the size that they prefer; else they keep the one of their placement.
    bool ControlWidth = true;
    bool ControlHeight = true;
    /// Children share the room that is left.
    bool ExpandWidth = false;
    bool ExpandHeight = false;

    bool operator==(const StackLayout&) const = default;
};

/// Sets the active children of an element in cells of one size, row by row from the upper left.
struct GridLayout {
    Vector2 Cell{100};
    Vector2 Spacing{0};
    /// 0: as many as fit.
    int Columns = 0;
    Engine::Padding Padding{};
    Vector2 Align = Anchor::TopLeft;

    bool operator==(const GridLayout&) const = default;
};

/// Nothing, a row or column, or a grid.
using Layout = std::variant<std::monostate, StackLayout, GridLayout>;

/// What an element asks of the layout of its parent. What is absent follows from its content.
///
///     field.SetSizeHint({.PreferredHeight = 44});
struct SizeHint {
    std::optional<float> MinWidth{};
    std::optional<float> MinHeight{};
    std::optional<float> PreferredWidth{};
    std::optional<float> PreferredHeight{};
    /// Its share of the room that is left.
    std::optional<float> FlexibleWidth{};
    std::optional<float> FlexibleHeight{};
    /// The layout passes it over; its placement counts.
    bool Ignored = false;

    bool operator==(const SizeHint&) const = default;
};

}  // namespace Ordovan::Engine
