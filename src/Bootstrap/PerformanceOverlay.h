#pragma once

#include <functional>
#include <string>
#include <vector>

#include "Bootstrap/Stage.h"
#include "Hosting/RuleTimes.h"

namespace Ordovan::Bootstrap {

/// How fast the game draws, and which rules take longest, in a small box at the upper right: for trying it on a new
/// machine. F9 shows and hides it, and the choice is kept; `perf=1` shows it for once, also behind the address of the
/// browser's page.
class PerformanceOverlay final : public Engine::Component {
public:
    using Times = std::vector<Hosting::RuleTime>;

    /// `changed` is called when there is a choice to keep; `times` are those of the match that runs.
    PerformanceOverlay(Engine::Node& node, const Stage& stage, std::function<void()> changed,
                       std::function<Times()> times);

    bool IsShown() const { return shown_; }
    /// Changes twice a second.
    const std::string& Text() const { return text_; }

    void Update() override;
    void DrawOverlay() override;

private:
    void Toggle();
    /// Tells of the frames since the last time.
    void Tell();
    /// Of the three rules that took longest since the last time, in milliseconds a frame.
    std::string SlowestRules();
    void Reset();

    const Stage& stage_;
    std::function<void()> changed_;
    std::function<Times()> times_;
    Times toldTimes_;
    bool shown_;
    int frames_ = 0;
    double seconds_ = 0;
    double longest_ = 0;
    std::string text_;
};

}  // namespace Ordovan::Bootstrap
