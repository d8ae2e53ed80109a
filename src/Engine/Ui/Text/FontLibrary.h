#pragma once

#include <map>
#include <memory>
#include <string>
#include <tuple>
#include <vector>

#include "Engine/Ui/Text/Font.h"
#include "Engine/Ui/Text/SizedFont.h"
#include "Engine/Ui/Text/TextStyle.h"

namespace Ordovan::Engine {

/// Every font of the interface and the glyphs drawn from them.
class FontLibrary {
public:
    /// Throws IoError when the built-in font is nowhere on this machine.
    FontLibrary();
    ~FontLibrary();

    Font& Load(const Font::Files& files);
    Font& Default() const { return *fonts_.front(); }
    /// For every text that names no font, if its files are in one of the usual folders. Set it before the first text.
    void SetUsual(const Font::Files& names);

    /// No letters are smaller than this, in pixels, whatever a style says. Set it before the first text.
    void SetSmallest(float size) { smallest_ = size; }

    /// The font of a style at `size` pixels.
    SizedFont& At(const TextStyle& style, float size);

    GlyphAtlas& Atlas() { return atlas_; }
    /// Starts over with the glyphs when a long run has gathered very many. True when it did: texts must be redrawn.
    bool Tidy();

private:
    struct Library {
        Library();
        ~Library();
        FT_Library Value = nullptr;
    };

    FontFace& LoadFace(const std::string& path);

    Library library_;
    std::map<std::string, std::unique_ptr<FontFace>> faces_;
    std::vector<std::unique_ptr<Font>> fonts_;
    const Font* usual_ = nullptr;
    float smallest_ = 0;
    std::map<std::tuple<const Font*, bool, bool, int>, SizedFont> sizes_;
    GlyphAtlas atlas_;
};

}  // namespace Ordovan::Engine
