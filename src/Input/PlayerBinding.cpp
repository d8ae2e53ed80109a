#include "Input/PlayerBinding.h"

#include <algorithm>
#include <cstdlib>

namespace Ordovan::Input {

bool InputIdentity::IsValid() const {
    const bool printable = std::ranges::all_of(SessionId, [](char letter) { return letter > ' ' && letter <= '~'; });
    return Owner != 0 && std::abs(Owner) <= MaxExactInteger && Team >= 1 && Team <= 64 && !SessionId.empty() &&
           SessionId.size() <= 128 && printable && Core::CoreLimits::PositiveId(SessionGeneration);
}

}  // namespace Ordovan::Input
