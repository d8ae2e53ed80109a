#pragma once

#include "Engine/Ui/Label.h"
#include "UI/Look/Pictures/Glyph.h"

namespace Ordovan::UI {

/// A number with its sign before it. It keeps its width while digits come and go, so that nothing beside it moves.
class Figure : public Engine::Element {
public:
    Figure(Glyph glyph, Engine::Color tone);

    void SetText(std::string_view text);
    /// Colours the number; the sign keeps its own colour.
    void SetColor(Engine::Color color) { number_.SetColor(color); }

private:
    Engine::Label& number_;
    float widest_ = 0;
};

}  // namespace Ordovan::UI
