#include "Presentation/Field/StandIns.h"

namespace Ordovan::Presentation {

using namespace Engine;

Node& StandIns::Next(std::int64_t id, const Content::Model& model) {
    Placed& placed = placed_[id];
    if (!placed.Root) {
        placed.Root = &model.Place(parent_);
    }
    placed.Round = round_;
    return *placed.Root;
}

void StandIns::Finish(const std::function<void(Node&)>& dismiss) {
    std::erase_if(placed_, [&](const auto& entry) {
        const bool isGone = entry.second.Round != round_;
        if (isGone) {
            dismiss(*entry.second.Root);
        }
        return isGone;
    });
}

Node* StandIns::Find(std::int64_t id) const {
    const auto found = placed_.find(id);
    return found == placed_.end() ? nullptr : found->second.Root;
}

}  // namespace Ordovan::Presentation
