#pragma once

#include <memory>

#include "Base/Event.h"
#include "Hosting/Players/Witness.h"
#include "Match/Picture/PlayerPicture.h"

namespace Ordovan::Hosting {

class MatchSession;

/// Draws one player's pictures of a match. The last one is kept, so that the next takes from it what did not change.
/// Whatever the player sees happen meanwhile is gathered for the next.
///
///     PlayerPictures pictures(match, owner);
///     send(pictures.Take());
class PlayerPictures {
public:
    PlayerPictures(MatchSession& match, std::int64_t owner);

    /// The match as it stands now; the last one again while nothing has changed, such as when it is paused.
    const std::shared_ptr<const Match::PlayerPicture>& Take();
    /// The next one won't show what has happened until now.
    void ForgetEvents() { witness_ = {}; }
    /// Of that, it will only show losses and strikes.
    void ForgetShots() { witness_.ForgetShots(); }
    /// Null until one was taken.
    const std::shared_ptr<const Match::PlayerPicture>& Last() const { return last_; }

private:
    void FillOwnAffairs(Match::PlayerPicture& picture, const Match::PlayerPicture& before) const;
    std::optional<Match::SteeredUnit> SteeredUnit() const;
    std::optional<Match::SteeredUnit::Ability> AbilityOf(const Match::EntityKey& unit) const;

    MatchSession& match_;
    std::int64_t owner_;
    Witness witness_;
    std::shared_ptr<const Match::PlayerPicture> last_;
    Subscription watching_;
};

}  // namespace Ordovan::Hosting
