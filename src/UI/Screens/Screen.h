#pragma once

namespace Ordovan::UI {

/// What fills the window while no battle does, or lies over the end of one: lobby, loading, result. The application
/// shows one at a time and drops it for the next.
class Screen {
public:
    Screen() = default;
    Screen(const Screen&) = delete;
    Screen& operator=(const Screen&) = delete;
    virtual ~Screen() = default;

    /// Each frame.
    virtual void Update() {}
};

}  // namespace Ordovan::UI
