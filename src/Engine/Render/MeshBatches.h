#pragma once

#include <array>
#include <unordered_map>
#include <vector>

#include "Engine/Render/RenderFrame.h"

namespace Ordovan::Engine {

/// Joins solid meshes that are equal in all but pose and colour into one draw call each. A batch lives on from frame
/// to frame for its memory.
class MeshBatches {
public:
    void Begin();
    void Add(const MeshInstance& instance, const Mesh& mesh, const Material& material, bool receivesShadows, bool seen,
             bool castsShadow);
    /// Writes instances and calls into the frame, in the order in which they are best drawn.
    void Finish(RenderFrame& frame);

private:
    struct Key {
        const Mesh* Shape;
        const Material* Surface;
        bool ReceivesShadows;
        bool operator==(const Key&) const = default;
    };
    struct KeyHash {
        std::size_t operator()(const Key& key) const;
    };
    struct Batch {
        Key Of;
        /// Only seen, seen and casting, only casting: laid one after the other, the picture and the shadow map each
        /// find theirs in one piece.
        std::array<std::vector<MeshInstance>, 3> Instances;
    };

    Batch& Find(const Key& key);

    std::unordered_map<Key, std::size_t, KeyHash> places_;
    std::vector<Batch> batches_;
    std::size_t last_ = 0;
};

}  // namespace Ordovan::Engine
