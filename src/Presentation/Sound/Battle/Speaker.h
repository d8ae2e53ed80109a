#pragma once

#include <deque>
#include <string_view>

#include "Presentation/Sound/AudioManager.h"

namespace Ordovan::Presentation {

/// One who says one thing at a time. What comes meanwhile waits, but not for long.
///
///     speaker.Say("BuildDone");
///     speaker.Update();           // each frame
class Speaker {
public:
    /// At most `queue` lines wait, each at most `patience` seconds; warnings go before news, and the latest ones count.
    Speaker(AudioManager& audio, Faction faction, std::size_t queue, double patience)
        : audio_(audio), faction_(faction), queue_(queue), patience_(patience) {}

    /// `cue` stays where it is, as texts in code do.
    void Say(std::string_view cue) { Add(cue, false); }
    /// What the player has to act upon: news never pushes it out.
    void Warn(std::string_view cue) { Add(cue, true); }
    /// Comes next, in place of all that waits.
    void Conclude(std::string_view cue) {
        waiting_.clear();
        Warn(cue);
    }
    void Update();

private:
    struct Line {
        std::string_view Cue;
        double Until;
        bool IsWarning;
    };

    void Add(std::string_view cue, bool isWarning);

    double Now() const;

    AudioManager& audio_;
    Faction faction_;
    std::size_t queue_;
    double patience_;
    std::deque<Line> waiting_;
    double silentAt_ = 0;
};

}  // namespace Ordovan::Presentation
