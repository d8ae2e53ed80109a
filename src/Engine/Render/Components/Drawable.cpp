/*
 * Joins the world boxes of the drawables found at a node; without any, the result stays empty.
 */
#include "Engine/Render/Components/Drawable.h"

namespace Ordovan::Engine {

Bounds BoundsOf(const Node& node, Among among) {
    Bounds all;
    for (const Drawable* drawable : node.FindAll<Drawable>(among)) {
        all.Grow(drawable->WorldBounds());
    }
    return all;
}

}  // namespace Ordovan::Engine
