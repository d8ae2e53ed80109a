#include "Networking/Match/PictureBuilder.h"

#include <algorithm>
#include <utility>

#include "Base/Errors.h"
#include "Match/Picture/KnownCrystal.h"
#include "Networking/Match/PictureChecks.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

/// The text of a snapshot comes before its frames, and only one snapshot is on its way.
constexpr std::size_t MaxStaged = 2;

using Entities = SharedList<std::shared_ptr<const ViewEntity>>;

/// `now`, with the objects of `before` where they are equal.
Entities KeepEqual(const Entities& before, const Entities& now) {
    std::vector<std::shared_ptr<const ViewEntity>> entities = *now;
    // Both lists are sorted by key.
    auto former = before->begin();
    for (auto& entity : entities) {
        while (former != before->end() && (*former)->Key < entity->Key) {
            ++former;
        }
        if (former != before->end() && **former == *entity) {
            entity = *former;
        }
    }
    return ShareIfNew(before, std::move(entities));
}

/// What holds before the first snapshot.
std::shared_ptr<const PlayerPicture> PictureOf(const Bootstrap& bootstrap) {
    const auto& [binding, match, owner, map, lastSequence] = bootstrap;
    std::vector<MatchPlayer> players;
    for (const RosterEntry& entry : match.Roster) {
        players.push_back(
            {{entry.Owner, entry.Team, entry.Faction}, entry.Name, entry.Namespace == ActorNamespace::Ai});
    }
    const auto own = std::ranges::find(players, owner, [](const MatchPlayer& player) { return player.Seat.Owner; });
    PlayerPicture picture{
        .Player = own->Seat,
        .Players = Share(std::move(players)),
        .View = std::make_shared<const ViewProjection>(ViewProjection{.Stamp = binding.Stamp,
                                                                      .ContentIdentity = binding.ContentIdentity,
                                                                      .RulesVersion = binding.RulesVersion,
                                                                      .ViewerTeam = binding.ViewerTeam}),
        .Crystal = CrystalOf(*map)};
    return std::make_shared<const PlayerPicture>(std::move(picture));
}

}  // namespace

PictureBuilder::PictureBuilder(const Bootstrap& bootstrap, std::shared_ptr<const PlayerPicture> former)
    : binding_(bootstrap.Binding), map_(bootstrap.Map), last_(former ? std::move(former) : PictureOf(bootstrap)) {}

void PictureBuilder::Stage(Json message) {
    const std::int64_t revision = message["wireRevision"].Integer();
    RequireSound(staged_.size() < MaxStaged);
    staged_[revision] = std::move(message);
}

std::shared_ptr<const PlayerPicture> PictureBuilder::Build(const TeamSnapshot& snapshot) {
    staged_.erase(staged_.begin(), staged_.lower_bound(snapshot.Revision));
    const auto staged = staged_.extract(snapshot.Revision);
    RequireSound(!staged.empty());

    PrivateText text{.Picture = *last_, .View = *last_->View};
    ReadPrivateText(binding_, staged.mapped(), text);
    ViewProjection& view = text.View;
    view.Revision = snapshot.Fog.Revision;
    view.ServerTime = snapshot.ServerTime;
    view.Entities = KeepEqual(view.Entities, snapshot.Entities);
    view.Fog = snapshot.Fog;
    view.Fog.VisibleCells = KeepIfEqual(last_->View->Fog.VisibleCells, view.Fog.VisibleCells);
    view.Fog.ExploredCells = KeepIfEqual(last_->View->Fog.ExploredCells, view.Fog.ExploredCells);

    PlayerPicture& picture = text.Picture;
    RequirePossible(picture, view, *map_);
    KeepOwnAffairs(picture, view);
    RequireSound(VisibleCrystal(text.VisibleCrystal, view.Fog) == text.VisibleCrystal);
    picture.Crystal = CrystalAfter(last_->Crystal, text.VisibleCrystal, view.Fog);
    RequireSound(std::ranges::adjacent_find(*picture.Crystal, {}, &ResourceCellSnapshot::Cell) ==
                 picture.Crystal->end());
    if (picture.Steered) {
        const auto unit = view.Find(picture.Steered->Unit);
        picture.Steered->Position = unit ? unit->Position : WorldPosition();
        picture.Steered->HeadingRadians = unit ? unit->Heading : 0;
    }
    picture.View = std::make_shared<const ViewProjection>(std::move(view));
    last_ = std::make_shared<const PlayerPicture>(std::move(picture));
    news_ = std::move(text.News);
    return last_;
}

}  // namespace Ordovan::Networking
