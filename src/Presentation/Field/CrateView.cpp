#include "Presentation/Field/CrateView.h"

#include "Content/ModelLibrary.h"

namespace Ordovan::Presentation {

using Core::CrateKind;
using Core::CrateSnapshot;

void CrateView::Present(const Core::ViewProjection& view) {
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
