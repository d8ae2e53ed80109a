#pragma once

#include <vector>

#include "Engine/Render/Components/Camera.h"
#include "Engine/Render/Components/Light.h"
#include "Engine/Render/Components/LightPools.h"
#include "Engine/Render/Components/LooseDrawable.h"

namespace Ordovan::Engine {

class InstancedRenderer;
class MeshRenderer;

/// Drawables that join and leave at once, however many there are.
template <typename Type>
class DrawableList {
public:
    void Add(Type& item) {
        if (item.place_ < 0) {
            item.place_ = static_cast<int>(items_.size());
            items_.push_back(&item);
        }
    }
    /// The last one takes the free place.
    void Remove(Type& item) {
        if (item.place_ >= 0) {
            items_.back()->place_ = item.place_;
            items_[item.place_] = items_.back();
            items_.pop_back();
            item.place_ = -1;
        }
    }
    const std::vector<Type*>& Items() const { return items_; }

private:
    std::vector<Type*> items_;
};

/// Everything in a scene that runs and that the renderer looks at. Components enter and leave by themselves.
struct RenderWorld {
    DrawableList<MeshRenderer> Meshes;
    DrawableList<InstancedRenderer> Instanced;
    DrawableList<LooseDrawable> Loose;
    std::vector<Light*> Lights;
    std::vector<LightPools*> Pools;
    std::vector<Camera*> Cameras;
    /// Whether somebody moves what is loose.
    bool HasEffectClock = false;
};

}  // namespace Ordovan::Engine
