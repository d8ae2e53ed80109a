#pragma once

#include <vector>

#include "Core/View/PlayerPicture.h"
#include "Engine/Math.h"

namespace Ordovan::Presentation {

struct PlayerColor {
    /// Of models, under the light of the battlefield.
    Engine::Color Paint;
    /// Of small marks and names.
    Engine::Color Sign;
};

/// Tells players apart: friends in cool colours and enemies in warm ones, whoever looks.
///
///     const PlayerColors colors(picture.Player, *picture.Players);
///     model.Paint(colors.Of(entity.Owner, entity.Team).Paint);
class PlayerColors {
public:
    PlayerColors() = default;
    PlayerColors(const Core::PlayerSeat& viewer, const std::vector<Core::MatchPlayer>& players);

    /// Grey for what belongs to nobody.
    const PlayerColor& Of(std::int64_t owner, int team) const;

private:
    int viewerTeam_ = 1;
    /// The viewer first, the others by id.
    std::vector<Core::PlayerSeat> seats_;
};

}  // namespace Ordovan::Presentation
