/*
 * Takes over a new list of instances and raises the revision that marks the change.
 */
#include "Engine/Render/RenderFrame.h"

namespace Ordovan::Engine {

void InstanceSet::Upload(std::vector<MeshInstance> instances) {
    instances_ = std::move(instances);
    ++revision_;
}

}  // namespace Ordovan::Engine
