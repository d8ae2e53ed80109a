#pragma once

#include <set>

#include "Match/PlayedMatch.h"
#include "Presentation/Markers/PlayerSelection.h"
#include "Presentation/Sound/Battle/Speaker.h"

namespace Ordovan::Presentation {

/// The player's units answer when they are selected and when they get an order. Buildings only click.
class AnswersOfTroops {
public:
    AnswersOfTroops(AudioManager& audio, const Match::PlayerSeat& player);

    void Select(const PlayerSelection& selection, const Match::ViewProjection& view);
    /// The order is being carried out.
    void Accept(const Match::CommandAnswer& order, const Match::ViewProjection& view);
    /// Each frame.
    void Update() { speaker_.Update(); }

private:
    AudioManager& audio_;
    std::int64_t owner_;
    Speaker speaker_;
    std::set<Match::EntityKey> selected_;
};

}  // namespace Ordovan::Presentation
