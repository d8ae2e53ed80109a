#pragma once

#include <cstdint>

namespace Ordovan::Presentation {

/// When whatever burns sends up its next puffs: a few times a second, however fast frames follow each other.
///
///     if (rhythm.Beats(now)) kit.Burn(roof, 1, heat, rhythm.Round());
class BurnRhythm {
public:
    /// Asked once a frame, on the scene's clock.
    bool Beats(double now) {
        const bool beats = now >= next_;
        if (beats) {
            next_ = now + Period;
            ++round_;
        }
        return beats;
    }
    /// Rises by 1 with each beat. Fires that add a number of their own to it don't all do the same at once.
    std::int64_t Round() const { return round_; }

private:
    static constexpr double Period = 0.16;

    double next_ = 0;
    std::int64_t round_ = 0;
};

}  // namespace Ordovan::Presentation
