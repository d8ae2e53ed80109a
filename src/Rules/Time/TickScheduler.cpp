#include "Rules/Time/TickScheduler.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace Ordovan::Rules {
namespace {

/// Ten steps of 0.1 s are a second, though their sum falls short of it.
constexpr double Rounding = 1e-9;

}  // namespace

TickAdvance TickScheduler::Advance(double dt) {
    remainder_ += dt;
    elapsed_ += dt;
    const double periods = std::floor((remainder_ + Rounding) / period_);
    if (periods < 1) {
        return {};
    }
    remainder_ -= periods * period_;
    const double elapsed = std::exchange(elapsed_, 0);
    if (!maxSteps_) {
        return {1, elapsed};
    }
    return {static_cast<int>(std::min(periods, static_cast<double>(*maxSteps_))), period_};
}

}  // namespace Ordovan::Rules
