#include "Engine/Ui/Text/FontLibrary.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>
#include <filesystem>

#include "Base/Errors.h"

namespace Ordovan::Engine {

namespace {

constexpr std::size_t MostPages = 8;

std::vector<std::filesystem::path> FontFolders() {
    std::vector<std::filesystem::path> folders{
        "fonts",
        "/usr/share/fonts/truetype/dejavu",
        "/usr/share/fonts/truetype/play",
        "/usr/share/fonts/dejavu-sans-fonts",
        "/usr/share/fonts/dejavu",
        "/usr/share/fonts/TTF",
        "/usr/local/share/fonts",
        "/Library/Fonts",
    };
    if (const char* home = std::getenv("HOME")) {
        folders.push_back(std::filesystem::path(home) / ".local/share/fonts");
        folders.push_back(std::filesystem::path(home) / ".fonts");
    }
    return folders;
}

/// Empty when it is in none of the folders.
std::string FindFont(const std::string& file) {
    for (const auto& folder : FontFolders()) {
        std::error_code ignored;
        if (std::filesystem::is_regular_file(folder / file, ignored)) {
            return (folder / file).string();
        }
    }
    return {};
}

std::string FindDefaultFont() {
    std::string path = FindFont("DejaVuSans.ttf");
    if (path.empty()) {
        std::string message = "The font DejaVuSans.ttf was not found. Install the DejaVu fonts or put it into one of:";
        for (const auto& folder : FontFolders()) {
            message += "\n  " + folder.string();
        }
        throw IoError(message);
    }
    return path;
}

}  // namespace

FontLibrary::Library::Library() {
    if (FT_Init_FreeType(&Value) != 0) {
        throw InvalidOperationError("FreeType can't be started.");
    }
}

FontLibrary::Library::~Library() {
    FT_Done_FreeType(Value);
}

FontLibrary::FontLibrary() {
    Load({.Regular = FindDefaultFont(),
          .Bold = FindFont("DejaVuSans-Bold.ttf"),
          .Italic = FindFont("DejaVuSans-Oblique.ttf"),
          .BoldItalic = FindFont("DejaVuSans-BoldOblique.ttf")});
    usual_ = fonts_.front().get();
}

void FontLibrary::SetUsual(const Font::Files& names) {
    const Font::Files files{FindFont(names.Regular), FindFont(names.Bold), FindFont(names.Italic),
                            FindFont(names.BoldItalic)};
    if (!files.Regular.empty()) {
        usual_ = &Load(files);
    }
}

FontLibrary::~FontLibrary() = default;

FontFace& FontLibrary::LoadFace(const std::string& path) {
    auto& face = faces_[path];
    if (!face) {
        face = std::make_unique<FontFace>(library_.Value, path);
    }
    return *face;
}

Font& FontLibrary::Load(const Font::Files& files) {
    auto font = std::make_unique<Font>();
    auto& [regular, bold, italic, boldItalic] = font->styles_;
    regular = {&LoadFace(files.Regular)};
    bold = files.Bold.empty() ? Font::Style{regular.Face, true, false} : Font::Style{&LoadFace(files.Bold)};
    italic = files.Italic.empty() ? Font::Style{regular.Face, false, true} : Font::Style{&LoadFace(files.Italic)};
    boldItalic = files.BoldItalic.empty() ? Font::Style{bold.Face, bold.MadeBold, true}
                                          : Font::Style{&LoadFace(files.BoldItalic)};
    fonts_.push_back(std::move(font));
    return *fonts_.back();
}

SizedFont& FontLibrary::At(const TextStyle& style, float size) {
    const Font& font = style.Font ? *style.Font : *usual_;
    const int pixels = std::max(1, static_cast<int>(std::lround(std::clamp(size, smallest_, 1000.0f))));
    const auto key = std::tuple(&font, style.Bold, style.Italic, pixels);
    return sizes_.try_emplace(key, font, Default(), style.Bold, style.Italic, pixels).first->second;
}

bool FontLibrary::Tidy() {
    if (atlas_.PageCount() <= MostPages) {
        return false;
    }
    atlas_.Clear();
    for (auto& [key, font] : sizes_) {
        font.ForgetPictures();
    }
    return true;
}

}  // namespace Ordovan::Engine
