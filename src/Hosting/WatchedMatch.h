#pragma once

#include "Hosting/MatchSession.h"
#include "Hosting/Players/PlayerPictures.h"

namespace Ordovan::Hosting {

/// A match that two computers play, for somebody who watches one of them.
///
///     WatchedMatch match("temperate", 7);
///     match.Advance(seconds);
///     battlefield.Present(*match.Picture());
class WatchedMatch {
public:
    /// Whose match it is.
    static constexpr std::int64_t Watched = 1001;

    /// The same number gives the same match. Who plays is up to the options. Throws what OnNewMap throws.
    WatchedMatch(std::string_view biome, std::int32_t number, Rules::MatchOptions options = {});

    const std::shared_ptr<const Match::MapBlueprint>& Map() const { return session_->Rules().Setup.Blueprint; }
    void Advance(double seconds);
    const std::shared_ptr<const Match::PlayerPicture>& Picture() const { return pictures_.Last(); }
    /// For whoever wants to know more than players may.
    const MatchSession& Session() const { return *session_; }

private:
    std::unique_ptr<MatchSession> session_;
    PlayerPictures pictures_;
};

}  // namespace Ordovan::Hosting
