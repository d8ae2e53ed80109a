#pragma once

#include <functional>
#include <vector>

#include "Definitions/Faction.h"
#include "Match/Picture/PlayerPicture.h"
#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// A battle is on its way. Some can take long, such as those far away: the player may call them off.
class LoadingScreen {
public:
    struct Subject {
        std::string_view Biome;
        /// Who fights whom, the player first; empty when that is not known or doesn't matter.
        std::vector<Faction> Sides{};
    };

    LoadingScreen(const Look& look, const Subject& subject, const std::function<void()>& cancel = {});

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
