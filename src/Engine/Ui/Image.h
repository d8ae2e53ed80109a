#pragma once

#include <optional>

#include "Engine/Ui/BoxShape.h"
#include "Engine/Ui/Element.h"
#include "Engine/Ui/Sprite.h"

namespace Ordovan::Engine {

enum class ImageMode {
    /// Nine slices where the sprite has borders, else stretched.
    Sliced,
    Stretched,
    /// As large as fits, in the shape of the sprite.
    KeepAspect,
};

/// A sprite or, without one, a plain rectangle, tinted by a colour.
///
///     auto& bar = panel.Add<Image>("Bar", placement, Color::Hex(0xFFCD55));
///     bar.SetFill(0.3f);
class Image : public Element {
public:
    explicit Image(Color color = {}) : Image(Sprite{}, color) {}
    explicit Image(const Sprite& sprite, Color color = {}, ImageMode mode = ImageMode::Sliced);

    void SetColor(Color color);
    void SetSprite(const Sprite& sprite);
    /// For images without a sprite: round corners, a line, a shadow.
    void SetShape(const BoxShape& shape);
    const BoxShape& Shape() const { return shape_; }
    /// Shows only this share of it, from the left.
    void SetFill(float share);
    /// A ring outside the image, whatever the image's own alpha; `width` is per axis.
    void SetOutline(Color color, Vector2 width = Vector2(1));

protected:
    void Draw(Painter& painter) const override;
    float ContentWidth() const override;
    float ContentHeight(float width) const override;

private:
    friend class Selectable;
    void SetTint(Color tint);

    Sprite sprite_;
    Color color_;
    Color tint_;
    ImageMode mode_;
    BoxShape shape_;
    float fill_ = 1;
    Color outline_{0, 0, 0, 0};
    Vector2 outlineWidth_{0};
};

}  // namespace Ordovan::Engine
