// How elements get their bounds: from their placement, or from the row, column or grid that their parent keeps.
// Widths are settled first, heights follow from them. Only what changed is placed again.

#include "Engine/Ui/Element.h"

#include <algorithm>
#include <cmath>

#include "Engine/Ui/Canvas.h"

namespace Ordovan::Engine {

namespace {

/// What a child wants along one axis.
struct Wish {
    // Kept even when the room is shorter, so the child may then reach past it.
    float Smallest = 0;
    float Preferred = 0;
    // Its weight when spare room in a line is shared out. Across the line, anything above 0 fills
    // the room, unless Fixed.
    float Flexible = 0;
    /// Keeps its preferred length, even in a slot that is longer.
    bool Fixed = false;
};

/// Where it goes. Heights are counted from the top here.
struct Span {
    float Start = 0;
    float Length = 0;
};

// Without control the child is fixed at its length, and with expand only its slot grows; a
// flexible hint then counts only together with expand. With control a smallest length also lifts
// the preferred one: 30 with a smallest of 50 becomes 50. So Smallest isn't above Preferred, as
// the clamp in PutInto requires.
Wish MakeWish(float length, std::optional<float> smallest, std::optional<float> flexible, bool control, bool expand) {
    const float share = std::max(flexible.value_or(0), expand ? 1.0f : 0.0f);
    if (!control) {
        return {length, length, expand ? share : 0, true};
    }
    const float least = smallest.value_or(0);
    return {least, std::max(length, least), share};
}

// An align of 0 is the start of the room and 1 its end: a fixed 40 in a room of 100 at 0.5 starts
// 30 in. When the child is longer than the room the difference is negative, and align decides on
// which side it sticks out.
Span PutInto(const Span& room, const Wish& wish, float align) {
    const float length = wish.Fixed          ? wish.Preferred
                         : wish.Flexible > 0 ? std::max(wish.Smallest, room.Length)
                                             : std::clamp(room.Length, wish.Smallest, wish.Preferred);
    return {room.Start + (room.Length - length) * align, length};
}

/// One after the other: all at their preferred length when there is room, else shorter by the same part.
std::vector<Span> PutInLine(const Span& room, const std::vector<Wish>& wishes, float spacing, float align) {
    // The count becomes a float before 1 is taken off, so an empty line gives 0 gaps and not a
    // wrapped number.
    const float gaps = spacing * std::max(0.0f, static_cast<float>(wishes.size()) - 1);
    float smallest = gaps;
    float preferred = gaps;
    float flexible = 0;
    for (const Wish& wish : wishes) {
        smallest += wish.Smallest;
        preferred += wish.Preferred;
        flexible += wish.Flexible;
    }
    const float spare = std::max(0.0f, room.Length - preferred);
    // At 0 each has its smallest length, at 1 its preferred one. Sums of 100 and 200 in a room of
    // 150 give 0.5, so each gives up half of what lies between its two lengths. Below 100 it stays
    // at 0 and the line runs past the room.
    const float part =
        preferred > smallest ? std::clamp((room.Length - smallest) / (preferred - smallest), 0.0f, 1.0f) : 1;

    std::vector<Span> spans;
    // Spare room either goes to the flexible children or, when there are none, moves the whole
    // line.
    float start = room.Start + (flexible > 0 ? 0 : spare * align);
    for (const Wish& wish : wishes) {
        // A spare 60 between weights of 1 and 2 is split into 20 and 40.
        const float share = flexible > 0 ? spare * wish.Flexible / flexible : 0;
        const float length = std::lerp(wish.Smallest, wish.Preferred, part) + share;
        // A fixed child is aligned within its slot, the others fill theirs. The next start follows
        // from the slot, not from the child.
        spans.push_back(wish.Fixed ? PutInto({start, length}, wish, align) : Span{start, length});
        start += length + spacing;
    }
    return spans;
}

// Padding that is longer than the whole leaves a length of 0, not a negative one.
Span Inner(float length, float before, float after) {
    return {before, std::max(0.0f, length - before - after)};
}

int ColumnsOf(const GridLayout& grid, float width) {
    if (grid.Columns > 0) {
        return grid.Columns;
    }
    // Cells have one gap less than their count, so one spacing is added to make the division come
    // out: three cells of 30 with gaps of 5 need 100, and 105 / 35 is 3. The small extra keeps
    // rounding from losing a column that just fits.
    const float room = width - grid.Padding.Left - grid.Padding.Right + grid.Spacing.x + 0.001f;
    // Never less than 1, because the callers divide by the result.
    return std::max(1, static_cast<int>(room / std::max(1.0f, grid.Cell.x + grid.Spacing.x)));
}

/// The length of `count` cells with what lies between them.
float CellsLength(int count, float cell, float spacing) {
    // Three cells of 30 with gaps of 5 make 3 * 35 - 5 = 100. No cells are 0, not a negative gap.
    return count > 0 ? static_cast<float>(count) * (cell + spacing) - spacing : 0;
}

/// The spans of a stack's children along one axis.
std::vector<Span> PutIntoStack(const StackLayout& stack, Axis axis, float length, const std::vector<Wish>& wishes) {
    const bool across = axis == Axis::Horizontal;
    const Padding& padding = stack.Padding;
    const Span room = across ? Inner(length, padding.Left, padding.Right) : Inner(length, padding.Top, padding.Bottom);
    // Align.y counts from the bottom and spans from the top, so it is turned round: 1 becomes 0,
    // the top.
    const float align = across ? stack.Align.x : 1 - stack.Align.y;
    if (stack.Direction == axis) {
        return PutInLine(room, wishes, stack.Spacing, align);
    }
    std::vector<Span> spans;
    for (const Wish& wish : wishes) {
        // Across the stack the children don't share: each has the whole room to itself.
        spans.push_back(PutInto(room, wish, align));
    }
    return spans;
}

/// What a stack prefers along one axis, its padding included.
float StackLength(const StackLayout& stack, Axis axis, const std::vector<Wish>& wishes) {
    float length = 0;
    for (const Wish& wish : wishes) {
        // Along the stack the lengths add up; across it the longest decides.
        length = stack.Direction == axis ? length + wish.Preferred : std::max(length, wish.Preferred);
    }
    if (stack.Direction == axis && !wishes.empty()) {
        length += stack.Spacing * static_cast<float>(wishes.size() - 1);
    }
    const Padding& padding = stack.Padding;
    return length + (axis == Axis::Horizontal ? padding.Left + padding.Right : padding.Top + padding.Bottom);
}

std::vector<Wish> WidthWishes(const StackLayout& stack, const std::vector<Element*>& children) {
    std::vector<Wish> wishes;
    for (const Element* child : children) {
        // A child that fits its content is measured even when the stack doesn't control its width.
        // It still keeps that width then, as MakeWish fixes it.
        const bool measured = stack.ControlWidth || child->FitsWidth();
        const float width = measured ? child->PreferredWidth() : child->GetPlacement().Size.x;
        const SizeHint& hint = child->GetSizeHint();
        wishes.push_back(MakeWish(width, hint.MinWidth, hint.FlexibleWidth, stack.ControlWidth, stack.ExpandWidth));
    }
    return wishes;
}

std::vector<Wish> HeightWishes(const StackLayout& stack, const std::vector<Element*>& children,
                               const std::vector<Span>& widths) {
    std::vector<Wish> wishes;
    for (std::size_t i = 0; i < children.size(); ++i) {
        const Element& child = *children[i];
        const bool measured = stack.ControlHeight || child.FitsHeight();
        // Takes the width already given to the child, as its height may depend on it; widths must
        // be in the order of children.
        const float height = measured ? child.PreferredHeight(widths[i].Length) : child.GetPlacement().Size.y;
        const SizeHint& hint = child.GetSizeHint();
        wishes.push_back(
            MakeWish(height, hint.MinHeight, hint.FlexibleHeight, stack.ControlHeight, stack.ExpandHeight));
    }
    return wishes;
}

}  // namespace

void Element::SetLayout(const Layout& layout) {
    if (layout_ != layout) {
        layout_ = layout;
        // Remeasure reports upwards only where the parent depends on this size. The NeedArrange
        // after it is what gets the children here placed by the new layout.
        Remeasure();
        NeedArrange();
    }
}

void Element::SetSizeHint(const SizeHint& hint) {
    if (sizeHint_ != hint) {
        sizeHint_ = hint;
        Remeasure();
    }
}

void Element::SetFit(bool width, bool height) {
    if (fitWidth_ != width || fitHeight_ != height) {
        fitWidth_ = width;
        fitHeight_ = height;
        PlacementChanged();
    }
}

void Element::NeedArrange() {
    needsArrange_ = true;
    // Marks the way down for Arrange, which doesn't enter a branch without marks. Stopping at a
    // marked ancestor relies on those above it being marked as well.
    for (Element* above = parent_; above && !above->needsArrangeBelow_; above = above->parent_) {
        above->needsArrangeBelow_ = true;
    }
    Redraw();
}

void Element::PlacementChanged() {
    if (!parent_) {
        NeedArrange();
        return;
    }
    // The parent gives out the bounds, so it is the one to arrange again. If it has a layout, its
    // own preferred size may change too.
    parent_->NeedArrange();
    if (parent_->HasLayout()) {
        parent_->Remeasure();
    }
}

// Drops the kept measure and climbs for as long as it can matter above: to a parent with a layout,
// or to one that places a fitting child. It ends at a parent without a layout, whose LayoutWidth
// and LayoutHeight are 0 whatever the children want.
void Element::Remeasure() {
    for (Element* element = this; element; element = element->parent_) {
        element->measure_ = {};
        Element* above = element->parent_;
        const bool counts = above && (above->HasLayout() || element->fitWidth_ || element->fitHeight_);
        if (!counts) {
            return;
        }
        above->NeedArrange();
        if (!above->HasLayout()) {
            return;
        }
    }
}

// Goes down through the whole subtree, where Remeasure goes up.
void Element::RemeasureAll() {
    measure_ = {};
    NeedArrange();
    for (const auto& child : children_) {
        child->RemeasureAll();
    }
}

void Element::SetBounds(const Rectangle& bounds) {
    if (bounds_ == bounds) {
        return;
    }
    // A mere move leaves the children alone, since their bounds count from the corner of this
    // element. Ancestors aren't marked here: within Arrange, the parent goes through its children
    // right afterwards.
    needsArrange_ |= bounds_.Width != bounds.Width || bounds_.Height != bounds.Height;
    bounds_ = bounds;
    Redraw();
}

// Gives the children their bounds first and then goes down into them, so each knows its size
// before it places its own. A child without marks returns at once.
void Element::Arrange() {
    if (needsArrange_) {
        for (const auto& child : children_) {
            // Under a layout, inactive and ignored children still follow their own placement;
            // Arranged leaves out the same ones.
            if (!HasLayout() || !child->active_ || child->sizeHint_.Ignored) {
                PlaceFreely(*child);
            }
        }
        if (const auto* stack = std::get_if<StackLayout>(&layout_)) {
            ArrangeStack(*stack);
        } else if (const auto* grid = std::get_if<GridLayout>(&layout_)) {
            ArrangeGrid(*grid);
        }
        // The children have their new bounds here, but haven't placed their own children yet.
        OnArranged();
    }
    if (needsArrange_ || needsArrangeBelow_) {
        needsArrange_ = false;
        needsArrangeBelow_ = false;
        for (const auto& child : children_) {
            child->Arrange();
        }
    }
}

void Element::PlaceFreely(Element& child) const {
    const Placement& placement = child.placement_;
    const Vector2 parentSize(bounds_.Width, bounds_.Height);
    // Size comes on top of the stretch between the anchors: from 0 to 1 in a parent of 200, a Size
    // of -16 gives 184.
    Vector2 size = parentSize * (placement.AnchorMax - placement.AnchorMin) + placement.Size;
    if (child.fitWidth_) {
        size.x = child.PreferredWidth();
    }
    // After the width, because the height is measured for it.
    if (child.fitHeight_) {
        size.y = child.PreferredHeight(size.x);
    }
    // The pivot picks a point between the anchors and the same point of the element to lay on it.
    // For the 184 above, a pivot of 0.5 and no Position, that is 100 - 92, so the corner is at 8.
    const Vector2 anchor = parentSize * glm::mix(placement.AnchorMin, placement.AnchorMax, placement.Pivot);
    const Vector2 corner = anchor + placement.Position - size * placement.Pivot;
    child.SetBounds({corner.x, corner.y, size.x, size.y});
}

std::vector<Element*> Element::Arranged() const {
    std::vector<Element*> arranged;
    for (const auto& child : children_) {
        if (child->active_ && !child->sizeHint_.Ignored) {
            arranged.push_back(child.get());
        }
    }
    return arranged;
}

void Element::ArrangeStack(const StackLayout& stack) {
    const std::vector<Element*> children = Arranged();
    const auto widths = PutIntoStack(stack, Axis::Horizontal, bounds_.Width, WidthWishes(stack, children));
    const auto heights = PutIntoStack(stack, Axis::Vertical, bounds_.Height, HeightWishes(stack, children, widths));
    for (std::size_t i = 0; i < children.size(); ++i) {
        const Span& across = widths[i];
        const Span& down = heights[i];
        // Turns a span from the top into bounds from the bottom: in a height of 100, a start of 10
        // and a length of 30 give 60.
        children[i]->SetBounds({across.Start, bounds_.Height - down.Start - down.Length, across.Length, down.Length});
    }
}

void Element::ArrangeGrid(const GridLayout& grid) {
    const std::vector<Element*> children = Arranged();
    const int count = static_cast<int>(children.size());
    const int columns = ColumnsOf(grid, bounds_.Width);
    const Vector2 step = grid.Cell + grid.Spacing;
    const Span across = Inner(bounds_.Width, grid.Padding.Left, grid.Padding.Right);
    const Span down = Inner(bounds_.Height, grid.Padding.Top, grid.Padding.Bottom);
    // Fewer children than columns are aligned by the cells they use, not by the empty ones.
    const float width = CellsLength(std::min(columns, count), grid.Cell.x, grid.Spacing.x);
    // Rounds up: 7 children in 3 columns need (7 + 2) / 3 = 3 rows.
    const float height = CellsLength((count + columns - 1) / columns, grid.Cell.y, grid.Spacing.y);
    const float left = across.Start + (across.Length - width) * grid.Align.x;
    const float top = down.Start + (down.Length - height) * (1 - grid.Align.y);
    for (int i = 0; i < count; ++i) {
        // Fills row by row from the top: with 3 columns, index 4 is in column 1 of row 1, both
        // counted from 0. A last row that isn't full starts at the same left edge.
        const float x = left + static_cast<float>(i % columns) * step.x;
        const float y = top + static_cast<float>(i / columns) * step.y;
        children[i]->SetBounds({x, bounds_.Height - y - grid.Cell.y, grid.Cell.x, grid.Cell.y});
    }
}

float Element::PreferredWidth() const {
    // Below 0 means not measured yet. The result is kept until Remeasure or RemeasureAll clears
    // it, so a change to what it rests on needs one of them.
    if (measure_.Width < 0) {
        const float width =
            sizeHint_.PreferredWidth ? *sizeHint_.PreferredWidth : std::max(ContentWidth(), LayoutWidth());
        // The smallest width also lifts a preferred one that was set by hint.
        measure_.Width = std::max(width, sizeHint_.MinWidth.value_or(0));
    }
    return measure_.Width;
}

float Element::PreferredHeight(float width) const {
    // Holds the height for one width at a time; a different width measures again.
    if (measure_.Height < 0 || measure_.HeightFor != width) {
        const float height = sizeHint_.PreferredHeight ? *sizeHint_.PreferredHeight
                                                       : std::max(ContentHeight(width), LayoutHeight(width));
        measure_.Height = std::max(height, sizeHint_.MinHeight.value_or(0));
        measure_.HeightFor = width;
    }
    return measure_.Height;
}

float Element::LayoutWidth() const {
    if (const auto* stack = std::get_if<StackLayout>(&layout_)) {
        return StackLength(*stack, Axis::Horizontal, WidthWishes(*stack, Arranged()));
    }
    if (const auto* grid = std::get_if<GridLayout>(&layout_)) {
        const int count = static_cast<int>(Arranged().size());
        // No width is known yet, so a grid without a set number of columns asks for all its cells
        // in one row. ColumnsOf breaks them up once the width is settled.
        const int columns = grid->Columns > 0 ? std::min(grid->Columns, count) : count;
        return CellsLength(columns, grid->Cell.x, grid->Spacing.x) + grid->Padding.Left + grid->Padding.Right;
    }
    return 0;
}

float Element::LayoutHeight(float width) const {
    if (const auto* stack = std::get_if<StackLayout>(&layout_)) {
        const std::vector<Element*> children = Arranged();
        // Shares out the width as ArrangeStack does, so that each child is measured at the width
        // it will get.
        const auto widths = PutIntoStack(*stack, Axis::Horizontal, width, WidthWishes(*stack, children));
        return StackLength(*stack, Axis::Vertical, HeightWishes(*stack, children, widths));
    }
    if (const auto* grid = std::get_if<GridLayout>(&layout_)) {
        const int columns = ColumnsOf(*grid, width);
        const int rows = (static_cast<int>(Arranged().size()) + columns - 1) / columns;
        return CellsLength(rows, grid->Cell.y, grid->Spacing.y) + grid->Padding.Top + grid->Padding.Bottom;
    }
    return 0;
}

}  // namespace Ordovan::Engine
