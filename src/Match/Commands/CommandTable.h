#pragma once

#include <cstddef>
#include <type_traits>
#include <variant>

#include "Match/Commands/Commands.h"

namespace Ordovan::Match {

/// A payload's place in the variant.
template <typename Shape, typename... Shapes>
consteval std::size_t PlaceIn(const std::variant<Shapes...>*) {
    std::size_t place = 0;
    static_cast<void>(((std::is_same_v<Shape, Shapes> || (++place, false)) || ...));
    return place;
}
template <typename Shape>
inline constexpr std::size_t ShapeOf = PlaceIn<Shape>(static_cast<const CommandPayload*>(nullptr));

/// What holds for every command of one kind.
struct CommandRow {
    CommandKind Kind;
    /// The only shape of payload that it takes.
    std::size_t Shape;
    /// The kind of entity that its target must be; none where both units and buildings will do, or no target is named.
    std::optional<EntityKind> Target;
    /// How many of them one player may send each second, and how many at once.
    double Rate;
    double Burst;
    /// It shows that somebody plays.
    bool IsActing;
};

/// `kind` must be one of the enumerators.
const CommandRow& RowOf(CommandKind kind);

}  // namespace Ordovan::Match
