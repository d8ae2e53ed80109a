/*
 * Gives surfaces their starting values by role and keeps the shared default materials. The
 * constructor picks a blend mode through SetBlend, which also settles depth writing and queue, and
 * then adjusts single fields for the role. Default builds one Material for each role on its first
 * call and finds it by the role's number.
 */
#include "Engine/Render/Resources/Material.h"

#include <array>
#include <memory>

namespace Ordovan::Engine {

Surface::Surface(MaterialRole role) : Role(role) {
    switch (role) {
        case MaterialRole::Lit:
        case MaterialRole::Unlit:
            break;
        case MaterialRole::Particle:
        case MaterialRole::Sprite:
            SetBlend(BlendMode::Alpha);
            TwoSided = true;
            break;
        case MaterialRole::Smoke:
            // SetBlend has to run before Queue is set, because it writes Queue itself: it leaves
            // 3000 there, which then becomes 2999, just ahead of the other blended surfaces.
            SetBlend(BlendMode::Alpha);
            TwoSided = true;
            // Side by side, so that it can be sorted as one.
            Queue = RenderQueue::Transparent - 1;
            break;
        case MaterialRole::Water:
            SetBlend(BlendMode::Alpha);
            // Under everything that lies on the ground.
            Queue = RenderQueue::Decal - 10;
            Smoothness = 0.9f;
            break;
        case MaterialRole::Decal:
            SetBlend(BlendMode::Alpha);
            Queue = RenderQueue::Decal;
            Highlights = false;
            break;
        case MaterialRole::Ground:
            Highlights = false;
            break;
    }
}

// Overwrites WritesDepth and Queue whatever they held, so a queue of one's own must be set after
// this call.
void Surface::SetBlend(BlendMode blend) {
    Blend = blend;
    WritesDepth = blend == BlendMode::Opaque;
    Queue = blend == BlendMode::Opaque ? RenderQueue::Opaque : RenderQueue::Transparent;
}

Material& Material::Default(MaterialRole role) {
    // Never destroyed: they may be drawn until the very end.
    static auto& materials =
        *new std::array<std::unique_ptr<Material>, 8>{std::make_unique<Material>("Lit", MaterialRole::Lit),
                                                      std::make_unique<Material>("Unlit", MaterialRole::Unlit),
                                                      std::make_unique<Material>("Particle", MaterialRole::Particle),
                                                      std::make_unique<Material>("Smoke", MaterialRole::Smoke),
                                                      std::make_unique<Material>("Sprite", MaterialRole::Sprite),
                                                      std::make_unique<Material>("Water", MaterialRole::Water),
                                                      std::make_unique<Material>("Decal", MaterialRole::Decal),
                                                      std::make_unique<Material>("Ground", MaterialRole::Ground)};
    // The role's value is the index, so the list above must keep the order of MaterialRole.
    return *materials[static_cast<std::size_t>(role)];
}

}  // namespace Ordovan::Engine
