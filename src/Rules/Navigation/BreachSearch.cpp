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
        field_->Step();
        return field_->IsComplete() ? SearchProgress::Finished : SearchProgress::Working;
    }
    if (cell_ == goalCell_) {
        return SearchProgress::Finished;
    }
    const int next = field_->NextCell(cell_);
    LookBetween(cell_, next);
    cell_ = next;
    return SearchProgress::Working;
}

void BreachSearch::LookBetween(int cell, int next) {
    const WalkableAreas& areas = cache_.Areas({body_});
    if (!areas.AreJoined(startCell_, cell) || areas.AreJoined(startCell_, next)) {
        return;
    }
    found_.reset();
    // Two that touch at a corner shut a slanting way, too.
    const int width = grid_.GridWidth();
    const int sideways = next % width - cell % width;
    for (const int shut : {next, cell + sideways, next - sideways}) {
        if (const auto building = grid_.TryGetOccupant({shut % width, shut / width}); building && !found_) {
            found_ = {cell, *building};
        }
    }
}

}  // namespace Ordovan::Rules
