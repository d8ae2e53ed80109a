#pragma once

#include <cmath>

#include "Engine/Ui/Controls/Selectable.h"

namespace Ordovan::Engine {

/// A value from 0 to 1 that is dragged along a track. The slider itself is the track.
///
///     auto& volume = row.Add<Slider>("Volume", placement, Color::Hex(0x1E201C));
///     volume.FillImage().SetColor(Color::Hex(0xFFCD55));
///     volume.OnChange = [&](float value) { ... };
class Slider : public Selectable {
public:
    explicit Slider(Color track = {}, Direction grows = Direction::Right);

    std::function<void(float value)> OnChange;

    float Value() const { return value_; }
    /// Without a call of OnChange.
    void SetValue(float value);
    bool IsVertical() const { return grows_ == Direction::Up || grows_ == Direction::Down; }
    /// Length of the handle along the track.
    void SetHandleLength(float length);
    /// Thickness of the bar that fills; 0 is as thick as the slider.
    void SetThickness(float thickness);
    Image& FillImage() { return fill_; }
    Image& HandleImage() { return handle_; }

    /// Moves the handle by a tenth.
    bool Move(Direction direction) override;

protected:
    bool TakesDrag(Vector2 way, bool byFinger) const override {
        return !byFinger || IsVertical() == (std::abs(way.y) > std::abs(way.x));
    }
    void HearPointer(PointerPhase phase, const PointerEvent& event) override;

private:
    bool GrowsBackwards() const { return grows_ == Direction::Left || grows_ == Direction::Down; }
    void Choose(float value);
    void PlaceParts();

    Direction grows_;
    float value_ = 0;
    float handleLength_ = 16;
    float thickness_ = 0;
    /// Distance from the middle of the handle to where it was taken.
    float grip_ = 0;
    Image& fill_;
    Image& handle_;
};

}  // namespace Ordovan::Engine
