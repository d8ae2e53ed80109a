#pragma once

#include <string>

#include "Match/Picture/PlayerPicture.h"
#include "UI/Battle/Base/Offers.h"
#include "UI/Look/Palette.h"

namespace Ordovan::UI::SliceHudPresenter {

struct Power {
    std::string Text;
    Engine::Color Tone = Palette::Good;
    /// There is too little of it: its tone changes with the time.
    bool IsPulsing = false;
};
/// What is made and what is used. `pulseTime` are seconds of any clock.
Power FormatPower(const Match::PlayerEconomySnapshot& economy, double pulseTime);
std::string FormatCredits(const Match::PlayerEconomySnapshot& economy);

/// Everything else says why it can't be had.
inline bool IsEntryInteractable(const Offer& offer) {
    return offer.Refusal == Match::SafeRefusal::None;
}

/// Everything that the player may build, defences last.
std::vector<Offer> BuildEntries(const Match::PlayerPicture& picture);
/// The units that this building trains; none unless it is finished, the player's own, and trains any.
std::vector<Offer> TrainEntries(const Match::PlayerPicture& picture, const std::optional<Match::EntityKey>& building);
/// What that building has in the works or, if it trains nobody, the first that does.
std::vector<UnitInWorks> ActiveQueue(const Match::PlayerPicture& picture,
                                     const std::optional<Match::EntityKey>& building);

/// 0 for a draw.
int WinnerOf(const Match::PlayerPicture& picture);

}  // namespace Ordovan::UI::SliceHudPresenter
