#pragma once

#include <functional>

#include "Match/Picture/PlayerPicture.h"
#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// A battle is on its way. Some can take long, such as those far away: the player may call them off.
class LoadingScreen {
public:
    LoadingScreen(const Look& look, std::string_view biome, const std::function<void()>& cancel = {});

    /// How much is done, from 0 to 1.
    void SetShare(float share) { meter_->SetShare(share); }
    /// Who is awaited before the match can begin, and for how long.
    void ShowMissing(const Match::PlayerPicture& lobby);

private:
    OwnedCanvas canvas_;
    Meter* meter_;
    Engine::Label* missing_;
};

}  // namespace Ordovan::UI
