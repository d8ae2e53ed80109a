#include "UI/Look/Type.h"

#include "UI/Look/Palette.h"

namespace Ordovan::UI {

Engine::TextStyle StyleOf(Type type) {
    switch (type) {
        case Type::Title:
            return {.Size = 30, .Bold = true, .Tracking = 0.06f, .Color = Palette::Bright, .SmallestSize = 16};
        case Type::Heading:
            return {.Size = 13, .Bold = true, .Tracking = 0.08f, .Color = Palette::Soft, .SmallestSize = 9};
        case Type::Body:
            return {.Size = 14, .Color = Palette::Bright};
        case Type::Caption:
            return {.Size = 12, .Color = Palette::Muted};
        case Type::Figure:
            return {.Size = 18, .Bold = true, .Color = Palette::Bright, .Wrap = false, .SmallestSize = 11};
        case Type::SmallFigure:
            return {.Size = 13, .Bold = true, .Color = Palette::Bright, .Wrap = false};
    }
    return {};
}

}  // namespace Ordovan::UI
