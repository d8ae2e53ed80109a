#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "Engine/Object.h"

namespace Ordovan::Engine {

enum class TextureFormat : std::uint8_t { Rgba8, R8 };
enum class TextureFilter : std::uint8_t { Point, Bilinear, Trilinear };

struct TextureDescription {
    int Width = 0;
    int Height = 0;
    TextureFormat Format = TextureFormat::Rgba8;
    TextureFilter Filter = TextureFilter::Bilinear;
    /// Colours as people see them; off for data such as masks and heights.
    bool Srgb = true;
    bool Mipmaps = false;
    bool Repeat = false;
    int Anisotropy = 1;
};

/// A picture for materials, sprites and the interface. Rows go up: row 0 is at v = 0. Pixels are taken to the
/// graphics card when it is next drawn; uploading the same size again is cheap.
///
///     auto spots = std::make_unique<Texture>("[Spots]", TextureDescription{.Width = 2, .Height = 2});
///     spots->Upload(pixels);
class Texture : public Object {
public:
    Texture(std::string name, const TextureDescription& description);
    /// With its pixels, as Upload takes them all.
    Texture(std::string name, const TextureDescription& description, std::vector<std::uint8_t> pixels);

    const std::string& Name() const { return name_; }
    int Width() const { return description_.Width; }
    int Height() const { return description_.Height; }
    const TextureDescription& Description() const { return description_; }

    /// Width x Height x channels bytes.
    void Upload(std::span<const std::uint8_t> pixels);
    /// Only part of it, as a glyph atlas needs.
    void Upload(int x, int y, int width, int height, std::span<const std::uint8_t> pixels);

    /// Rises with every upload: how the drawing backend sees what to take over.
    std::uint32_t Revision() const { return revision_; }
    std::span<const std::uint8_t> Pixels() const { return pixels_; }

private:
    std::string name_;
    TextureDescription description_;
    std::vector<std::uint8_t> pixels_;
    std::uint32_t revision_ = 0;
};

}  // namespace Ordovan::Engine
