/*
 * Writes each billow as one flat picture that faces the camera, four vertices and six indices,
 * straight into the loose triangles of the frame.
 */
#include "Presentation/Effects/Kit/BillowPainter.h"

#include "Engine/Geometry.h"
#include "Engine/Render/Components/Billboard.h"
#include "Presentation/Effects/Kit/SmokePictures.h"

namespace Ordovan::Presentation {

using namespace Engine;

// The first two rows of the view matrix are the camera's right and up in the world.
BillowPainter::BillowPainter(RenderFrame& frame, const Clearing& clearing)
    : frame_(frame),
      clearing_(clearing),
      right_(frame.View.View[0][0], frame.View.View[1][0], frame.View.View[2][0]),
      up_(frame.View.View[0][1], frame.View.View[1][1], frame.View.View[2][1]) {}

void BillowPainter::Add(const Billow& billow) {
    const float away = glm::distance(billow.Center, frame_.View.Position);
    const float alpha = billow.Tint.A * Smooth(clearing_.Gone, clearing_.Whole, away);
    if (alpha < 0.01f || billow.Size <= 0) {
        return;
    }
    constexpr float Cell = 1.0f / SmokeSheet;
    // Number mustn't be negative, as the remainder would be negative too and point outside the
    // sheet.
    const int picture = billow.Number % (SmokeSheet * SmokeSheet);
    const float turn = static_cast<float>(billow.Number) * 2.4f + FullTurn * billow.Roll;
    const Vector2 axis(std::cos(turn), std::sin(turn));
    // Flattened before the turn goes in, so the picture turns while its outline stays low and
    // wide.
    const Vector3 up = up_ * billow.Flatness;
    const auto first = static_cast<std::uint32_t>(frame_.LooseVertices.size());
    const std::size_t index = frame_.LooseIndices.size();
    // Both lists grow before the pointers into them are taken, since growing may move them.
    frame_.LooseVertices.resize(first + 4);
    frame_.LooseIndices.resize(index + 6);
    WriteBillboard(
        &frame_.LooseVertices[first], &frame_.LooseIndices[index], first,
        {.Center = billow.Center,
         .X = right_ * axis.x + up * axis.y,
         .Y = up * axis.x - right_ * axis.y,
         .HalfX = 0.62f * billow.Size,
         .HalfY = 0.62f * billow.Size,
         .Picture = Vector2(picture % SmokeSheet, picture / SmokeSheet) * Cell + StateOfSmoke(billow.Heat, billow.Worn),
         .Cell = Cell,
         .Color = billow.Tint.WithAlpha(alpha).Packed()});
}

}  // namespace Ordovan::Presentation
