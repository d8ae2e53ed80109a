#pragma once

#include "Core/Match/MatchAuthority.h"

namespace Ordovan::Hosting {

/// The one clock of a match. It stands at 0 first, and only the match session moves it.
class HostClock final : public Core::IMonotonicClock {
public:
    double NowSeconds() override { return Now; }

    double Now = 0;
};

}  // namespace Ordovan::Hosting
