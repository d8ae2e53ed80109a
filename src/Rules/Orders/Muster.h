#pragma once

// Who of a selection obeys, in whose company they march, and where each of them is to stand.
//
//     std::vector<Member> group = muster.MembersOf(selection);
//     muster.Gather(group, place, meeting);

#include <memory>
#include <optional>
#include <span>
#include <vector>

#include "Rules/Orders/Mission.h"
#include "Rules/Orders/Tasks/OrderHooks.h"

namespace Ordovan::Rules {

using namespace Match;

class Muster {
public:
    Muster(const MatchState& state, const UnitGround& ground, const OrderHooks& hooks)
        : state_(state), ground_(ground), hooks_(hooks) {}

    /// None for who takes no orders.
    std::optional<Member> TryMember(const EntityKey& unit) const;
    std::vector<Member> MembersOf(std::span<const EntityKey> selection) const;
    static std::shared_ptr<Company> FormCompany(const std::vector<Member>& group);

    /// Nobody marches around a river because of a click on its water, or on a bridge that is down: where the group
    /// meets instead.
    WorldPosition OnThisSide(const WorldPosition& place, const std::vector<Member>& group) const;
    /// Gives each its place around `center`; on the ground, only what hangs together with `groupGoal` will do.
    void Gather(std::vector<Member>& group, const WorldPosition& center, const WorldPosition& groupGoal) const;

private:
    const MatchState& state_;
    const UnitGround& ground_;
    const OrderHooks& hooks_;
};

}  // namespace Ordovan::Rules
