#pragma once

#include <vector>

#include "Engine/Math.h"
#include "Match/Picture/PlayerPicture.h"

namespace Ordovan::Presentation {

struct PlayerColor {
    /// Of models, under the light of the battlefield.
    Engine::Color Paint;
    /// Of small marks and names.
    Engine::Color Sign;
};

/// What belongs to a whole team is painted with, as its viewer sees friend and foe. Teams below 1 are nobody's.
Engine::Color PaintOfTeam(int team, int viewerTeam);

/// Tells players apart: friends in cool colours and enemies in warm ones, whoever looks.
///
///     const PlayerColors colors(picture.Player, *picture.Players);
///     model.Paint(colors.Of(entity.Owner, entity.Team).Paint);
class PlayerColors {
public:
    PlayerColors() = default;
    PlayerColors(const Match::PlayerSeat& viewer, const std::vector<Match::MatchPlayer>& players);

    /// Grey for what belongs to nobody.
    const PlayerColor& Of(std::int64_t owner, int team) const;

private:
    int viewerTeam_ = 1;
    /// The viewer first, the others by id.
    std::vector<Match::PlayerSeat> seats_;
};

}  // namespace Ordovan::Presentation
