#pragma once

#include <string>
#include <string_view>

namespace Ordovan::UI {

/// Pages about the game on the web, opened in the player's browser. Whoever builds the game says where they are
/// (ORDOVAN_WEBSITE); without that there are none, and nothing leads to them.
class Website {
public:
    enum class Page { Help, Feedback, BugReport };

    /// The one that the game was built with.
    Website();
    explicit Website(std::string origin) : origin_(std::move(origin)) {}

    bool Exists() const { return !origin_.empty(); }
    /// Those for messages learn which game writes, and on what kind of system.
    std::string AddressOf(Page page, std::string_view platform) const;
    /// Call it while a window is open. A failure is only logged.
    void Open(Page page) const;

private:
    /// Such as "https://example.org".
    std::string origin_;
};

}  // namespace Ordovan::UI
