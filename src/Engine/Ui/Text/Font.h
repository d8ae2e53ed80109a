#pragma once

#include <array>
#include <string>

#include "Engine/Object.h"

namespace Ordovan::Engine {

class FontFace;

/// A family of letters. What it lacks comes from the built-in font; missing bold and italic faces are made up.
/// Fonts belong to the interface: see UserInterface::LoadFont.
class Font : public Object {
public:
    /// Paths; what is missing is made of the regular face.
    struct Files {
        std::string Regular;
        std::string Bold{};
        std::string Italic{};
        std::string BoldItalic{};
    };

private:
    friend class FontLibrary;
    friend class SizedFont;

    struct Style {
        FontFace* Face = nullptr;
        bool MadeBold = false;
        bool MadeItalic = false;
    };
    const Style& In(bool bold, bool italic) const { return styles_[bold + 2 * italic]; }

    std::array<Style, 4> styles_;
};

}  // namespace Ordovan::Engine
