/*
 * Keeps a texture's pixels in memory, checks their size and counts changes. Both constructors and
 * both uploads measure in bytes, through ChannelCount. The whole-picture Upload passes on to the
 * one for a rectangle, which checks everything before it copies, so a refused upload leaves the
 * pixels as they were.
 */
#include "Engine/Render/Resources/Texture.h"

#include <algorithm>

#include "Base/Errors.h"

namespace Ordovan::Engine {

namespace {

std::size_t ChannelCount(TextureFormat format) {
    return format == TextureFormat::R8 ? 1 : 4;
}

std::size_t SizeOf(const TextureDescription& description) {
    if (description.Width <= 0 || description.Height <= 0) {
        throw ArgumentRangeError("description");
    }
    // Widened before multiplying, so that large sizes don't overflow an int.
    return static_cast<std::size_t>(description.Width) * description.Height * ChannelCount(description.Format);
}

}  // namespace

Texture::Texture(std::string name, const TextureDescription& description)
    : Texture(std::move(name), description, std::vector<std::uint8_t>(SizeOf(description))) {
    // The other constructor counts its pixels as an upload and sets 1; zeros alone don't count.
    revision_ = 0;
}

Texture::Texture(std::string name, const TextureDescription& description, std::vector<std::uint8_t> pixels)
    : name_(std::move(name)), description_(description), pixels_(std::move(pixels)), revision_(1) {
    if (pixels_.size() != SizeOf(description)) {
        throw ArgumentError("Pixels don't fill the texture.", "pixels");
    }
}

void Texture::Upload(std::span<const std::uint8_t> pixels) {
    Upload(0, 0, Width(), Height(), pixels);
}

void Texture::Upload(int x, int y, int width, int height, std::span<const std::uint8_t> pixels) {
    const std::size_t channels = ChannelCount(description_.Format);
    // Subtracting avoids the overflow that x + width could have. A rectangle that is too wide
    // fails even at x = 0: 4 - 5 is -1.
    if (x < 0 || y < 0 || width < 0 || height < 0 || x > Width() - width || y > Height() - height) {
        throw ArgumentRangeError("x");
    }
    if (pixels.size() != static_cast<std::size_t>(width) * height * channels) {
        throw ArgumentError("Pixels don't fill the rectangle.", "pixels");
    }
    const std::size_t row = width * channels;
    for (int line = 0; line < height; ++line) {
        // In a 4 wide Rgba8 texture, x = 1 and y = 2 start at byte (2 * 4 + 1) * 4 = 36.
        const std::size_t start = (static_cast<std::size_t>(y + line) * Width() + x) * channels;
        std::copy_n(pixels.begin() + line * row, row, pixels_.begin() + start);
    }
    ++revision_;
}

}  // namespace Ordovan::Engine
