#include "Rules/MatchOptions.h"

#include "Base/Errors.h"
#include "Base/Text.h"

namespace Ordovan::Rules {

void MatchOptions::Check() const {
    if (!(MaxFrameSeconds > 0 && MaxFrameSeconds <= 1)) {
        throw ArgumentRangeError("maxFrameSeconds");
    }
    if (NavigationWorkPerFrame < 1 || NavigationWorkPerFrame > 65'536) {
        throw ArgumentRangeError("navigationWorkPerFrame");
    }
    if (DeadlineSeconds && !(*DeadlineSeconds > 0 && *DeadlineSeconds <= 86'400)) {
        throw ArgumentRangeError("deadlineSeconds");
    }
    if (AiDifficulty.empty() || Utf16Length(AiDifficulty) > 32) {
        throw ArgumentError("Bounded AI difficulty required.", "aiDifficulty");
    }
}

}  // namespace Ordovan::Rules
