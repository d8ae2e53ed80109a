/*
 * Guards the changes to a match by checking what comes in before it touches the state. Roster and
 * settings are checked while the object is built, so a bad one throws and no match comes to be.
 * From then on the phase goes from lobby to running to ended. Entities can be added, changed and
 * removed in the first two phases and are refused in the last. The deadline takes effect when
 * CheckDeadline is called, so it has to be called after the clock moves.
 */
#include "Rules/State/MatchAuthority.h"

#include <algorithm>
#include <cmath>

#include "Base/Enums.h"
#include "Base/Errors.h"
#include "Base/Text.h"

namespace Ordovan::Rules {
namespace {

// Looks for each owner among the entries before its own; the search gives `entry` itself when
// there is none. With owners 7, 9, 7 the third search stops at the first entry, and the roster is
// refused.
std::vector<RosterEntry> CheckedRoster(std::vector<RosterEntry> roster) {
    if (roster.empty() || roster.size() > CoreLimits::MaxActors) {
        throw ArgumentError("Clock and bounded roster required.");
    }
    for (auto entry = roster.begin(); entry != roster.end(); ++entry) {
        if (std::ranges::find(roster.begin(), entry, entry->Owner, &RosterEntry::Owner) != entry) {
            throw ArgumentError("Invalid roster.");
        }
    }
    return roster;
}

// A grid size of 0 makes `cells` infinite, a negative one makes it negative and NaN fails each
// comparison, so all three are refused here. The upper limit also keeps the number of cells within
// an int, to which MatchState cuts it.
MatchSettings CheckedSettings(MatchSettings settings) {
    const auto isRevision = [](const std::string& text) { return !text.empty() && Utf16Length(text) <= 128; };
    const auto isSide = [&](double side) {
        const double cells = side / settings.GridSize;
        return side > 0 && side <= 1'000'000 && cells >= 1 && cells <= 1'000'000;
    };
    if (!isRevision(settings.ContentRevision) || !isRevision(settings.RulesRevision) || !IsDefined(settings.Kind) ||
        !isSide(settings.MapWidth) || !isSide(settings.MapHeight)) {
        throw ArgumentError("Invalid effective match configuration.");
    }
    return settings;
}

/// Written so that NaN fails.
bool IsAmount(double value, double highest = std::numeric_limits<double>::max()) {
    // The default limit is the greatest finite number, so infinity fails as well.
    return value >= 0 && value <= highest;
}

}  // namespace

// `ids_` is declared before `state_` and so is ready when the state draws its uid from it; the two
// members must keep that order. The state holds the clock by reference, so the clock has to
// outlive the authority.
MatchAuthority::MatchAuthority(const MatchClock& clock, std::vector<RosterEntry> roster, MatchSettings settings,
                               IdSource ids)
    : ids_(std::move(ids)),
      state_(clock, CheckedRoster(std::move(roster)), CheckedSettings(std::move(settings)), ids_()) {}

ActorHandle MatchAuthority::IssueActor(std::int64_t owner, ActorNamespace actorNamespace) {
    const RosterEntry* player = state_.FindPlayer(owner);
    if (!player || !player->Participating || player->Namespace != actorNamespace) {
        throw ArgumentError("Owner not admitted.");
    }
    const ActorHandle actor(new ActorContext(*player, ids_()));
    // One session for each owner: a handle to the former one may still be held somewhere, but
    // Admitted no longer finds it.
    std::erase_if(actors_, [owner](const ActorHandle& former) { return former->Owner() == owner; });
    actors_.push_back(actor);
    return actor;
}

void MatchAuthority::RevokeActor(const ActorHandle& actor) {
    std::erase(actors_, actor);
}

bool MatchAuthority::Admitted(const ActorHandle& actor) const {
    return std::ranges::find(actors_, actor) != actors_.end();
}

bool MatchAuthority::Start(std::optional<double> deadline) {
    if (state_.phase_ != MatchPhase::Lobby) {
        return false;
    }
    state_.deadline_ = deadline;
    state_.phase_ = MatchPhase::Running;
    return true;
}

void MatchAuthority::End() {
    if (state_.IsRunning()) {
        state_.phase_ = MatchPhase::Ended;
    }
}

// Can be called again and again, since End does nothing unless the match is running. A deadline of
// 600 ends it at exactly 600.
void MatchAuthority::CheckDeadline() {
    if (state_.deadline_ && Now() >= *state_.deadline_) {
        End();
    }
}

std::optional<EntityKey> MatchAuthority::TryAddEntity(EntityKind kind, Name definitionId, std::int64_t owner,
                                                      const WorldPosition& position, double hitPoints,
                                                      double maxHitPoints, double resourceAmount) {
    // Hit points must lie between 0 and the maximum: 400 of 400 passes, 401 of 400 doesn't. Only a
    // resource may have a maximum of 0.
    if (state_.phase_ == MatchPhase::Ended || !CoreLimits::DefinitionId(definitionId) || !IsOwner(owner) ||
        !IsInside(position) || !IsAmount(maxHitPoints) || !IsAmount(hitPoints, maxHitPoints) ||
        (maxHitPoints == 0 && kind != EntityKind::Resource) || !IsAmount(resourceAmount)) {
        return std::nullopt;
    }
    // Own ids for each player: else they would count what the enemy builds.
    const std::vector<RosterEntry>& roster = state_.Roster();
    const auto player = std::ranges::find(roster, owner, &RosterEntry::Owner);
    // With four players, the third on the roster draws from series 2 of 5; an owner who isn't on
    // it, such as 0, draws from series 4.
    const std::size_t series =
        player == roster.end() ? roster.size() : static_cast<std::size_t>(player - roster.begin());
    return state_.entities_.Add({.Key = {state_.stamp_.MatchUid, kind, 0},
                                 .DefinitionId = definitionId,
                                 .Owner = owner,
                                 .Position = position,
                                 .HitPoints = hitPoints,
                                 .MaxHitPoints = maxHitPoints,
                                 .ResourceAmount = resourceAmount},
                                series, roster.size() + 1);
}

bool MatchAuthority::TryUpdateEntity(const EntityState& changed) {
    const EntityState* present = state_.entities_.Find(changed.Key);
    if (state_.phase_ == MatchPhase::Ended || !present || !IsOwner(changed.Owner) || !IsInside(changed.Position) ||
        !std::isfinite(changed.HeadingRadians) || !IsAmount(changed.HitPoints, present->MaxHitPoints) ||
        !IsAmount(changed.ResourceAmount)) {
        return false;
    }
    // Definition and maximum come from the present record, whatever the caller wrote there. They
    // are read before Replace, because `present` is good only until the table changes.
    EntityState written = changed;
    written.DefinitionId = present->DefinitionId;
    written.MaxHitPoints = present->MaxHitPoints;
    return state_.entities_.Replace(written);
}

bool MatchAuthority::RemoveEntity(const EntityKey& key) {
    return state_.phase_ != MatchPhase::Ended && state_.entities_.Remove(key);
}

// Owner and hit points aren't checked again, so the record should be the one that was removed. Its
// position is checked, since it may come back at another place.
bool MatchAuthority::TryReturnEntity(const EntityState& removed) {
    return state_.phase_ != MatchPhase::Ended && IsInside(removed.Position) && state_.entities_.TakeBack(removed);
}

bool MatchAuthority::IsOwner(std::int64_t owner) const {
    return owner == 0 || state_.FindPlayer(owner) != nullptr;
}

// The edges belong to the map: 768 is inside when the width is 768. Height above the ground has no
// limit but must be finite.
bool MatchAuthority::IsInside(const WorldPosition& position) const {
    return position.IsFinite() && position.X >= 0 && position.X <= state_.MapWidth() && position.Z >= 0 &&
           position.Z <= state_.MapHeight();
}

}  // namespace Ordovan::Rules
