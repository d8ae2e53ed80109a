#pragma once

#include <string>

#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// A few words beside the pointer, where the player looks: why something is not possible.
///
///     note.Keep(Text("command_invalidPlacement"));         // until it is no longer true
///     note.Tell(Text("command_unitLimit"), now);    // for a moment
///     note.Update(pointer, now);                    // each frame
class PointerNote {
public:
    explicit PointerNote(const Look& look);

    void Keep(std::string text);
    /// `now` runs on while the match is paused.
    void Tell(std::string text, double now);
    /// What was told is over.
    void Hush() { toldUntil_ = 0; }
    /// It keeps out of what is `taken` at the right and below, in units of the canvas.
    void Update(Engine::Vector2 pointer, double now, Engine::Vector2 taken = Engine::Vector2(0));

    Engine::Canvas& Canvas() const { return *canvas_; }

private:
    OwnedCanvas canvas_;
    Engine::Image& box_;
    Engine::Label& label_;
    std::string kept_;
    std::string told_;
    double toldUntil_ = -1;
};

}  // namespace Ordovan::UI
