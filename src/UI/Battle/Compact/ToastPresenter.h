#pragma once

#include <string>

#include "Match/Commands/Commands.h"

namespace Ordovan::UI {

/// Decides which refusals a player is told, and for how long: nobody reads the same one ten times a second. Seconds are
/// those of a clock that never pauses.
///
///     toast.PushRefusal(answer.Result.Reason, answer.Kind, now);
///     if (toast.IsVisible(now)) label.SetText(toast.CurrentText());
class ToastPresenter {
public:
    /// After one was shown, the same has to wait for `sameThrottle`, and another for `diffThrottle`.
    ToastPresenter(double duration, double sameThrottle, double diffThrottle)
        : duration_(duration), sameThrottle_(sameThrottle), diffThrottle_(diffThrottle) {}

    /// False when it isn't shown, now or later.
    bool PushRefusal(Match::SafeRefusal refusal, Match::CommandKind order, double now);
    bool IsVisible(double now) const { return now < hideTime_; }
    const std::string& CurrentText() const { return text_; }

private:
    double duration_;
    double sameThrottle_;
    double diffThrottle_;
    Match::SafeRefusal refusal_ = Match::SafeRefusal::None;
    std::string text_;
    double hideTime_ = -1;
    double lastShownTime_ = -9999;
};

}  // namespace Ordovan::UI
