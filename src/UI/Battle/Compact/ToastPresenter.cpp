#include "UI/Battle/Compact/ToastPresenter.h"

#include "UI/Language/Language.h"

namespace Ordovan::UI {

bool ToastPresenter::PushRefusal(Match::SafeRefusal refusal, Match::CommandKind order, double now) {
    const double throttle = refusal == refusal_ ? sameThrottle_ : diffThrottle_;
    if (refusal == Match::SafeRefusal::None || now - lastShownTime_ < throttle) {
        return false;
    }
    refusal_ = refusal;
    text_ = Text(RefusalKey(refusal, order));
    hideTime_ = now + duration_;
    lastShownTime_ = now;
    return true;
}

}  // namespace Ordovan::UI
