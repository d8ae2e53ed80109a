#include "Networking/Match/PictureBuilder.h"

#include <algorithm>
#include <tuple>
#include <utility>

#include "Base/Errors.h"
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
    std::ranges::sort(players, {}, [](const MatchPlayer& player) { return player.Seat.Owner; });
    std::vector<ResourceCellSnapshot> crystal;
    for (const ResourceFieldCell& cell : map->ResourceFields()) {
        crystal.push_back({{cell.CellX, cell.CellZ}, cell.Amount, cell.MaxAmount});
    }
    const auto own = std::ranges::find(players, owner, [](const MatchPlayer& player) { return player.Seat.Owner; });
    PlayerPicture picture{
        .Player = own->Seat,
        .Players = Share(std::move(players)),
        .View = std::make_shared<const ViewProjection>(ViewProjection{.Stamp = binding.Stamp,
                                                                      .ContentIdentity = binding.ContentIdentity,
                                                                      .RulesVersion = binding.RulesVersion,
                                                                      .ViewerTeam = binding.ViewerTeam}),
        .Crystal = Share(std::move(crystal))};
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
    picture.Crystal = CrystalAfter(text.VisibleCrystal, view.Fog);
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

SharedList<ResourceCellSnapshot> PictureBuilder::CrystalAfter(const std::vector<ResourceCellSnapshot>& visible,
                                                              const ViewFog& fog) const {
    std::vector<bool> isVisible(static_cast<std::size_t>(fog.GridWidth * fog.GridHeight), fog.RevealAll);
    for (const int cell : *fog.VisibleCells) {
        isVisible[static_cast<std::size_t>(cell)] = true;
    }
    const auto sees = [&](const ResourceCellSnapshot& crystal) {
        return isVisible[static_cast<std::size_t>(crystal.Cell.X + crystal.Cell.Z * fog.GridWidth)];
    };
    std::vector<ResourceCellSnapshot> known = *last_->Crystal;
    std::erase_if(known, sees);
    for (const ResourceCellSnapshot& crystal : visible) {
        RequireSound(crystal.Cell.X < fog.GridWidth && crystal.Cell.Z < fog.GridHeight && sees(crystal));
        known.push_back(crystal);
    }
    const auto place = [](const ResourceCellSnapshot& each) { return std::tuple(each.Cell.Z, each.Cell.X); };
    std::ranges::sort(known, {}, place);
    RequireSound(std::ranges::adjacent_find(known, {}, place) == known.end());
    return ShareIfNew(last_->Crystal, std::move(known));
}

}  // namespace Ordovan::Networking
