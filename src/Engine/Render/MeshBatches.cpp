/*
 * Files each instance under its mesh, material and shadow flag, then lays the batches end to end
 * in the frame and writes draw calls that point into them. Begin comes first and empties the
 * batches, Add fills them, and Finish reads them without clearing. The batches sit in a list, and
 * a map finds them by index.
 */
#include "Engine/Render/MeshBatches.h"

#include <tuple>

namespace Ordovan::Engine {

namespace {

/// The ground and its like lie behind the rest: drawn last, most of their pixels are hidden already and cost nothing.
bool IsBackdrop(const Mesh& mesh) {
    return std::max(mesh.LocalBounds().Size().x, mesh.LocalBounds().Size().z) > 60;
}

}  // namespace

std::size_t MeshBatches::KeyHash::operator()(const Key& key) const {
    const auto shape = reinterpret_cast<std::uintptr_t>(key.Shape);
    const auto surface = reinterpret_cast<std::uintptr_t>(key.Surface);
    return (shape >> 4) * 0x9E3779B97F4A7C15 ^ (surface >> 4) * 0xC2B2AE3D27D4EB4F ^ (key.ReceivesShadows ? 1 : 0);
}

void MeshBatches::Begin() {
    std::size_t idle = 0;
    for (Batch& batch : batches_) {
        // Counted before clearing, so this is the number of batches that got nothing since the
        // last Begin.
        idle += std::ranges::all_of(batch.Instances, [](const auto& some) { return some.empty(); });
        for (auto& some : batch.Instances) {
            some.clear();
        }
    }
    // With 3 of 5 idle, all are dropped. List and map go together, since the map holds indexes
    // into the list.
    if (idle > batches_.size() / 2) {
        batches_.clear();
        places_.clear();
    }
    last_ = 0;
}

MeshBatches::Batch& MeshBatches::Find(const Key& key) {
    // A run of equal keys skips the map.
    if (last_ >= batches_.size() || batches_[last_].Of != key) {
        const auto [place, isNew] = places_.try_emplace(key, batches_.size());
        if (isNew) {
            batches_.push_back({key, {}});
        }
        last_ = place->second;
    }
    return batches_[last_];
}

void MeshBatches::Add(const MeshInstance& instance, const Mesh& mesh, const Material& material, bool receivesShadows,
                      bool seen, bool castsShadow) {
    Batch& batch = Find({&mesh, &material, receivesShadows});
    // Whatever is not seen counts as casting without a look at castsShadow, so an instance that
    // does neither must not be added.
    batch.Instances[seen ? (castsShadow ? 1 : 0) : 2].push_back(instance);
}

void MeshBatches::Finish(RenderFrame& frame) {
    std::vector<const Batch*> used;
    for (const Batch& batch : batches_) {
        // Keys do not keep meshes or materials alive; skipping empty batches leaves pointers from
        // earlier frames unread.
        if (!std::ranges::all_of(batch.Instances, [](const auto& some) { return some.empty(); })) {
            used.push_back(&batch);
        }
    }
    std::ranges::stable_sort(used, {}, [](const Batch* batch) {
        const Key& of = batch->Of;
        return std::tuple(of.Surface->Queue, IsBackdrop(*of.Shape), of.Surface, of.Shape);
    });
    for (const Batch* batch : used) {
        DrawBatch call{
            .Surface = batch->Of.Surface, .Shape = batch->Of.Shape, .ReceivesShadows = batch->Of.ReceivesShadows};
        const auto& [seen, both, casting] = batch->Instances;
        const auto first = static_cast<std::uint32_t>(frame.Instances.size());
        for (const auto& some : batch->Instances) {
            frame.Instances.insert(frame.Instances.end(), some.begin(), some.end());
        }
        const auto add = [&](std::vector<DrawBatch>& calls, std::size_t skipped, std::size_t count) {
            if (count > 0) {
                call.FirstInstance = first + static_cast<std::uint32_t>(skipped);
                call.InstanceCount = static_cast<std::uint32_t>(count);
                calls.push_back(call);
            }
        };
        // With first = 10 and 2 seen, 3 both and 1 casting, the picture draws 5 from 10 and the
        // shadow map 4 from 12.
        add(frame.Opaque, 0, seen.size() + both.size());
        add(frame.ShadowCasters, seen.size(), both.size() + casting.size());
    }
}

}  // namespace Ordovan::Engine
