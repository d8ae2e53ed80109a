#pragma once

#include <memory>

#include "Core/View/PlayerPicture.h"

namespace Ordovan::Hosting {

class MatchSession;

/// Draws one player's pictures of a match. The last one is kept, so that the next takes from it what did not change.
///
///     PlayerPictures pictures(match, owner);
///     send(pictures.Take());
class PlayerPictures {
public:
    PlayerPictures(MatchSession& match, std::int64_t owner) : match_(match), owner_(owner) {}

    /// The match as it stands now; with what just happened, or only how things stand.
    std::shared_ptr<const Core::PlayerPicture> Take(bool withEvents = true);
    /// Null until one was taken.
    const std::shared_ptr<const Core::PlayerPicture>& Last() const { return last_; }

private:
    void FillOwnAffairs(Core::PlayerPicture& picture, const Core::PlayerPicture& before) const;
    std::optional<Core::SteeredUnit> SteeredUnit() const;
    std::optional<Core::SteeredUnit::Ability> AbilityOf(const Core::EntityKey& unit) const;

    MatchSession& match_;
    std::int64_t owner_;
    std::shared_ptr<const Core::PlayerPicture> last_;
};

}  // namespace Ordovan::Hosting
