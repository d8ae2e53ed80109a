#pragma once

#include <functional>
#include <string>

#include "Bootstrap/Stage.h"

namespace Ordovan::Bootstrap {

/// How fast the game draws, in a small box at the upper right: for trying it on a new machine. F9 shows and hides it,
/// and the choice is kept; `perf=1` shows it for once, also behind the address of the browser's page.
class PerformanceOverlay final : public Engine::Component {
public:
    /// `changed` is called when there is a choice to keep.
    PerformanceOverlay(Engine::Node& node, const Stage& stage, std::function<void()> changed);

    bool IsShown() const { return shown_; }
    /// Changes twice a second.
    const std::string& Text() const { return text_; }

    void Update() override;
    void DrawOverlay() override;

private:
    void Toggle();
    /// Tells of the frames since the last time.
    void Tell();
    void Reset();

    const Stage& stage_;
    std::function<void()> changed_;
    bool shown_;
    int frames_ = 0;
    double seconds_ = 0;
    double longest_ = 0;
    std::string text_;
};

}  // namespace Ordovan::Bootstrap
