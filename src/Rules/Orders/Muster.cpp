#include "Rules/Orders/Muster.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "Base/Numbers.h"
#include "Rules/Navigation/Formation.h"
#include "Rules/Orders/Marching/GatheringGround.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Between two units of a group that has arrived.
constexpr double FormationSpacing = 6;

}  // namespace

std::optional<Member> Muster::TryMember(const EntityKey& unit) const {
    const auto entity = state_.TryGetLiving(unit);
    const UnitDefinition* definition = FactionCatalog::TryUnitFor(state_, entity);
    if (!definition || hooks_.IsPassive(unit)) {
        return std::nullopt;
    }
    return Member{*entity, *definition, UnitGround::HullOf(*definition)};
}

std::vector<Member> Muster::MembersOf(std::span<const EntityKey> selection) const {
    std::vector<Member> members;
    for (const EntityKey& unit : selection) {
        if (const auto member = TryMember(unit)) {
            members.push_back(*member);
        }
    }
    return members;
}

std::shared_ptr<Company> Muster::FormCompany(const std::vector<Member>& group) {
    std::vector<EntityKey> fighters;
    std::vector<const EntityState*> walkers;
    const bool isLed =
        std::ranges::any_of(group, [](const Member& member) { return Company::MayLead(member.Definition); });
    for (const Member& member : group) {
        // Decoys only look like it.
        if (member.Definition.Damage > 0 && !member.Definition.IsDecoy &&
            (!isLed || Company::MayLead(member.Definition))) {
            fighters.push_back(member.Unit.Key);
            // Carriers hurry on to wherever their soldiers are needed.
            if (!member.Body.IsAir && !member.Definition.IsTransport) {
                walkers.push_back(&member.Unit);
            }
        }
    }
    // Whoever is in their middle leads the others.
    WorldPosition middle;
    for (const EntityState* walker : walkers) {
        middle.X += walker->Position.X / static_cast<double>(walkers.size());
        middle.Z += walker->Position.Z / static_cast<double>(walkers.size());
    }
    std::ranges::stable_sort(walkers, {},
                             [&](const EntityState* walker) { return GroundDistance(walker->Position, middle); });
    std::vector<EntityKey> core;
    std::ranges::transform(walkers, std::back_inserter(core), &EntityState::Key);
    return std::make_shared<Company>(std::move(fighters), std::move(core));
}

WorldPosition Muster::OnThisSide(const WorldPosition& place, const std::vector<Member>& group) const {
    const auto walker = std::ranges::find_if(group, [](const Member& member) { return !member.Body.IsAir; });
    const WorldPosition shore = walker != group.end() ? ground_.OnThisSide(place, walker->Unit.Position) : place;
    return shore == place ? place : GatheringGround(ground_, shore).TakeNearest(place);
}

void Muster::Gather(std::vector<Member>& group, const WorldPosition& center, const WorldPosition& groupGoal) const {
    if (group.empty()) {
        return;
    }
    std::vector<EntityKey> keys;
    for (const Member& member : group) {
        keys.push_back(member.Unit.Key);
    }
    // As a whole on the map, so that nobody is squeezed against its edge.
    const double reach = (std::ceil(std::sqrt(group.size())) - 1) * FormationSpacing / 2;
    const OccupancyGrid& grid = ground_.Grid();
    const WorldPosition middle{Clamp(center.X, reach, grid.MapWidth() - reach), center.Y,
                               Clamp(center.Z, reach, grid.MapHeight() - reach)};
    const std::vector<FormationSlot> slots = CreateFormation(keys, middle, FormationSpacing);

    GatheringGround gathering(ground_, groupGoal);
    std::vector<Member*> crowdedOut;
    for (Member& member : group) {
        member.Goal = std::ranges::find(slots, member.Unit.Key, &FormationSlot::Key)->Goal;
        member.Shown = ground_.OnLand(member.Goal, member.Body);
        if (!member.Body.IsAir && !gathering.TryTake(member.Goal)) {
            crowdedOut.push_back(&member);
        }
    }
    for (Member* member : crowdedOut) {
        member->Goal = gathering.TakeNearest(member->Goal);
    }
    for (Member& member : group) {
        member.Goal = ground_.Sanitize(member.Goal, member.Body);
    }
}

}  // namespace Ordovan::Rules
