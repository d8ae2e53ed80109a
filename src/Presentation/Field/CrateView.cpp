#include "Presentation/Field/CrateView.h"

#include <algorithm>

#include "Content/ModelLibrary.h"

namespace Ordovan::Presentation {

using Match::CrateKind;
using Match::CrateSnapshot;

std::shared_ptr<const Match::ViewEntity> FindTaker(const CrateSnapshot& crate, const Match::ViewProjection& view) {
    // They may have driven on a little.
    constexpr double Reach = 16;
    if (std::ranges::find(*view.Crates, crate.Id, &CrateSnapshot::Id) != view.Crates->end()) {
        return nullptr;
    }
    const auto taker = std::ranges::find_if(*view.Entities, [&](const auto& entity) {
        return entity->Key.Kind == Match::EntityKind::Unit &&
               Match::GroundDistance(entity->Position, crate.Position) < Reach;
    });
    return taker == view.Entities->end() ? nullptr : *taker;
}

void CrateView::Present(const Match::ViewProjection& view) {
    if (view.Crates == crates_) {
        return;
    }
    crates_ = view.Crates;
    models_.Begin();
    for (const CrateSnapshot& crate : *crates_) {
        const char* name = crate.Kind == CrateKind::Repair ? "RepairCrate" : "CreditsCrate";
        const auto& [x, y, z] = crate.Position;
        models_.Next(crate.Id, *Content::FindModel(name)).SetLocalPosition({x, std::max(y, 0.0), z});
    }
    models_.Finish();
}

}  // namespace Ordovan::Presentation
