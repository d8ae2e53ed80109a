#pragma once

#include "Input/Contracts.h"
#include "Input/InputFrame.h"

namespace Ordovan::Input {

/// Moves the view by the keys, sticks and triggers that are held.
void SteerCamera(IRtsCamera& camera, const InputFrame& frame, float seconds);
/// As far as the wheel was turned.
void ZoomCamera(IRtsCamera& camera, float wheel);
/// Pans while the pointer pushes against an edge of the screen.
void PushCamera(IRtsCamera& camera, const Engine::Vector2& pointer, const Engine::Vector2& screen, float seconds);

}  // namespace Ordovan::Input
