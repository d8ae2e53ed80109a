#pragma once

#include <functional>
#include <optional>

#include "Core/View/PlayerPicture.h"
#include "UI/Look/Look.h"
#include "UI/Screens/Screen.h"

namespace Ordovan::UI {

/// Tells how the match ended, over the battlefield as it was left. Enter plays on.
class ResultScreen final : public Screen {
public:
    /// Lessons and sandboxes have no verdict.
    ResultScreen(const Look& look, const std::optional<Core::MatchVerdict>& verdict, std::function<void()> playAgain);

private:
    OwnedCanvas canvas_;
    std::function<void()> playAgain_;
};

}  // namespace Ordovan::UI
