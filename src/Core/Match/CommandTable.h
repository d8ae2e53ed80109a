#pragma once

#include "Core/Match/Commands.h"

namespace Ordovan::Core {

/// What holds for every command of one kind.
struct CommandRow {
    CommandKind Kind;
    PayloadShape Shape;
    /// The kind of entity that its target must be; none where both units and buildings will do, or no target is named.
    std::optional<EntityKind> Target;
    /// How many of them one player may send each second, and how many at once.
    double Rate;
    double Burst;
};

/// `kind` must be one of the enumerators.
const CommandRow& RowOf(CommandKind kind);

constexpr bool IsCommandKind(CommandKind kind) {
    return static_cast<int>(kind) >= 0 && static_cast<int>(kind) < CommandKindCount;
}

}  // namespace Ordovan::Core
