#pragma once

#include "Engine/Ui/Controls/Selectable.h"

namespace Ordovan::Engine {

/// A value that is dragged along a track. The slider itself is the track.
///
///     auto& volume = row.Add<Slider>("Volume", placement, Color::Hex(0x1E201C));
///     volume.FillImage().SetColor(Color::Hex(0xFFCD55));
///     volume.OnChange = [&](float value) { ... };
class Slider : public Selectable {
public:
    explicit Slider(Color track = {}, Engine::Direction direction = Engine::Direction::Right);

    std::function<void(float value)> OnChange;

    void SetRange(float smallest, float largest);
    float Value() const { return value_; }
    /// Without a call of OnChange.
    void SetValue(float value);
    /// Where the value grows.
    Engine::Direction Direction() const { return direction_; }
    /// The length of the handle along the track.
    void SetHandleLength(float length);
    Image& FillImage() { return fill_; }
    Image& HandleImage() { return handle_; }

    /// By a tenth of the range.
    bool Move(Engine::Direction direction) override;

protected:
    void Arranged() override;

private:
    Engine::Direction direction_;
    float smallest_ = 0;
    float largest_ = 1;
    float value_ = 0;
    float handleLength_ = 16;
    Image& fill_;
    Image& handle_;
};

}  // namespace Ordovan::Engine
