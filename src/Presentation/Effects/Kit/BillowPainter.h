#pragma once

#include "Engine/Render/RenderFrame.h"

namespace Ordovan::Presentation {

/// Adds billows one by one to a frame's triangles, for clouds that know the place of each of theirs.
///
///     BillowPainter painter(frame, {.Gone = 32, .Whole = 80});
///     painter.Add({.Number = 7, .Center = place, .Size = 9, .Tint = ash});
class BillowPainter {
public:
    /// Between these distances from the eye a cloud thins out, so that the player goes on seeing the battle.
    struct Clearing {
        float Gone;
        float Whole;
    };

    BillowPainter(Engine::RenderFrame& frame, const Clearing& clearing);

    struct Billow {
        /// Gives it a picture and a turn of its own.
        int Number;
        Engine::Vector3 Center;
        float Size;
        Engine::Color Tint;
        /// See StateOfSmoke.
        float Heat = 0;
        float Worn = 0;
        /// Of a full turn, that it has rolled on.
        float Roll = 0;
        /// Its height, as a share of its width.
        float Flatness = 1;
    };
    void Add(const Billow& billow);

    /// To the right, as the camera sees it.
    const Engine::Vector3& Right() const { return right_; }

private:
    Engine::RenderFrame& frame_;
    Clearing clearing_;
    Engine::Vector3 right_;
    Engine::Vector3 up_;
};

}  // namespace Ordovan::Presentation
