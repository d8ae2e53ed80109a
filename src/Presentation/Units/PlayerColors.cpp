#include "Presentation/Units/PlayerColors.h"

#include <algorithm>
#include <array>

namespace Ordovan::Presentation {

using Engine::Color;

namespace {

// Both sides differ in brightness too, for eyes that don't tell red from green.
constexpr std::array<PlayerColor, 4> Friends{{{{0.15f, 0.35f, 0.62f}, Color::Hex(0x5AC8FF)},
                                              {{0.10f, 0.46f, 0.26f}, Color::Hex(0x46D782)},
                                              {{0.40f, 0.26f, 0.66f}, Color::Hex(0xC0A0FF)},
                                              {{0.12f, 0.52f, 0.54f}, Color::Hex(0x8CF5E6)}}};
constexpr std::array<PlayerColor, 4> Enemies{{{{0.68f, 0.15f, 0.11f}, Color::Hex(0xFF463C)},
                                              {{0.74f, 0.42f, 0.05f}, Color::Hex(0xFF9A2E)},
                                              {{0.62f, 0.10f, 0.42f}, Color::Hex(0xF050B4)},
                                              {{0.34f, 0.14f, 0.08f}, Color::Hex(0xB4603C)}}};
constexpr PlayerColor Nobody{{0.6f, 0.6f, 0.6f}, Color::Hex(0xC8C8C8)};

}  // namespace

Engine::Color PaintOfTeam(int team, int viewerTeam) {
    const auto& side = team == viewerTeam ? Friends : Enemies;
    return team <= 0 ? Nobody.Paint : side[0].Paint;
}

PlayerColors::PlayerColors(const Match::PlayerSeat& viewer, const std::vector<Match::MatchPlayer>& players)
    : viewerTeam_(viewer.Team), seats_{viewer} {
    for (const Match::MatchPlayer& player : players) {
        if (player.Seat.Owner != viewer.Owner) {
            seats_.push_back(player.Seat);
        }
    }
}

const PlayerColor& PlayerColors::Of(std::int64_t owner, int team) const {
    if (team <= 0) {
        return Nobody;
    }
    const auto& side = team == viewerTeam_ ? Friends : Enemies;
    std::size_t place = 0;
    for (const Match::PlayerSeat& seat : seats_) {
        if (seat.Owner == owner) {
            return side[place % side.size()];
        }
        place += (seat.Team == viewerTeam_) == (team == viewerTeam_);
    }
    return side[0];
}

}  // namespace Ordovan::Presentation
