#pragma once

// What goes with each snapshot and only its player may know: all of their picture but the entities and the fog.
//
// Server, before the chunks of the same revision:
//
//     socket.SendText(WritePrivateText(binding, revision, *picture, news));

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "Base/Json.h"
#include "Match/Picture/PlayerPicture.h"
#include "Match/Steering/PossessionRefusal.h"
#include "Networking/Wire/RecipientBinding.h"

namespace Ordovan::Networking {

/// What a player is told once.
struct PlayerNews {
    /// Credits that wrecks have brought them, one by one.
    std::vector<double> Salvages{};
    /// Why they were not given the unit that they wanted to steer last, and how often that has happened on this
    /// connection: the same reason may come twice.
    Match::PossessionRefusal SteeringRefusal = Match::PossessionRefusal::None;
    std::int64_t SteeringRefusals = 0;

    bool operator==(const PlayerNews&) const = default;
};

struct PrivateText {
    /// Of the snapshot that it goes with.
    std::int64_t Revision = 0;
    /// Without its view.
    Match::PlayerPicture Picture{};
    /// Without entities and fog.
    Match::ViewProjection View{};
    /// What the team sees now; Picture has none.
    std::vector<Match::ResourceCellSnapshot> VisibleCrystal{};
    PlayerNews News{};
};

std::string WritePrivateText(const RecipientBinding& binding, std::int64_t revision,
                             const Match::PlayerPicture& picture, const PlayerNews& news);
/// Hand in the last one, with its player: lists that did not change stay the same objects. Throws FormatError, and
/// leaves `text` half read then.
void ReadPrivateText(const RecipientBinding& binding, const Json& json, PrivateText& text);

}  // namespace Ordovan::Networking
