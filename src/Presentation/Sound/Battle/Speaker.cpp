#include "Presentation/Sound/Battle/Speaker.h"

#include <algorithm>

#include "Engine/Scene/Scene.h"

namespace Ordovan::Presentation {

namespace {

/// Between two lines.
constexpr double Breath = 0.3;

}  // namespace

void Speaker::Add(std::string_view cue, bool isWarning) {
    if (!audio_.IsDue(cue, std::max(silentAt_ - Now(), 0.0))) {
        // It would take the place of another line, and then not be said.
        return;
    }
    if (std::ranges::find(waiting_, cue, &Line::Cue) == waiting_.end()) {
        const auto news = std::ranges::find(waiting_, false, &Line::IsWarning);
        waiting_.insert(isWarning ? news : waiting_.end(), {cue, Now() + patience_, isWarning});
    }
    // The one that is about to be said doesn't wait.
    if (waiting_.size() > queue_ + (Now() >= silentAt_ ? 1 : 0)) {
        const auto news = std::ranges::find(waiting_, false, &Line::IsWarning);
        waiting_.erase(news == waiting_.end() ? waiting_.begin() : news);
    }
    Update();
}

void Speaker::Update() {
    while (!waiting_.empty() && Now() >= silentAt_) {
        const Line line = waiting_.front();
        waiting_.pop_front();
        const double seconds = Now() <= line.Until ? audio_.PlayCue(line.Cue, faction_) : 0;
        silentAt_ = seconds > 0 ? Now() + seconds + Breath : silentAt_;
    }
}

double Speaker::Now() const {
    return audio_.GetScene().Time().UnscaledNow;
}

}  // namespace Ordovan::Presentation
