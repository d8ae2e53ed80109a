#include "Rules/Navigation/BreachSearch.h"

namespace Ordovan::Rules {

SearchProgress BreachSearch::Step() {
    const Passage through{body_, /*LeadsThroughBuildings=*/true};
    if (!field_) {
        if (!cache_.Areas(through).AreJoined(startCell_, goalCell_)) {
            return SearchProgress::Finished;
        }
        field_ = cache_.TryField(asker_, goalCell_, through);
        return field_ ? SearchProgress::Working : SearchProgress::Waiting;
    }
    if (!field_->Reaches(startCell_)) {
        if (field_->IsComplete()) {
            return SearchProgress::Finished;
        }
        field_->Step();
        return SearchProgress::Working;
    }
    if (cell_ == goalCell_) {
        return SearchProgress::Finished;
    }
    const int next = field_->NextCell(cell_);
    const WalkableAreas& areas = cache_.Areas({body_});
    if (areas.AreJoined(startCell_, cell_) && !areas.AreJoined(startCell_, next)) {
        found_ = cell_;
    }
    cell_ = next;
    return SearchProgress::Working;
}

}  // namespace Ordovan::Rules
