#pragma once

#include <cstdint>

#include "Engine/Math.h"
#include "Engine/Scene/Node.h"

namespace Ordovan::Engine {

enum class ShadowCasting : std::uint8_t {
    Off,
    On,
    /// Casts a shadow without being seen, as one's own body in first person.
    Only
};

/// What can be seen of a node: a mesh, particles, a trail, a line.
class Drawable : public Component {
public:
    using Component::Component;

    /// In the world, true at once after any change of the node.
    virtual Bounds WorldBounds() const = 0;

    ShadowCasting Shadows = ShadowCasting::On;
    bool ReceivesShadows = true;

private:
    template <typename>
    friend class DrawableList;
    /// Index in the list of what is drawn; below 0 when it is in none.
    int place_ = -1;
};

/// The box around everything that is drawn at a node and below it.
Bounds BoundsOf(const Node& node, Among among = Among::Active);

}  // namespace Ordovan::Engine
