#pragma once

#include "Engine/Ui/Text/TextStyle.h"

namespace Ordovan::UI {

/// What a text is for decides how it is written.
enum class Type {
    /// The name of a screen, or the outcome of a battle.
    Title,
    /// Over a group.
    Heading,
    Body,
    /// Explains something else.
    Caption,
    /// A number that players watch.
    Figure,
    /// A smaller one, as on a card.
    SmallFigure
};

Engine::TextStyle StyleOf(Type type);

}  // namespace Ordovan::UI
