#pragma once

// Wants to win cheaply: by one kind of unit, all of which fall on the enemy's yard together. A computer that plays well
// holds against each of these plans on nearly every map.
//
//     for seed in $(seq 30); do ordovan-match desert $seed normal syndicate --rush grenadiers; done

#include <map>
#include <span>
#include <string_view>

#include "ScriptedPlayer.h"

namespace Ordovan::Tools {

struct RushPlan {
    std::string_view Name;
    /// In this order; afterwards only units are trained.
    std::vector<std::string_view> Buildings;
    std::size_t Harvesters;
    std::string_view Unit;
    /// Seconds from the start of the match.
    double AttackAt;
    /// From the enemy's yard to where they meet before, beside the straight way. None when they wait at home.
    double MeetingDistance = 0;
    /// Ion strikes fall on the yard whenever they are ready.
    bool Strikes = false;
};

class Rusher final : public ScriptedPlayer {
public:
    static std::span<const RushPlan> Plans();
    /// Null when there is no such plan.
    static const RushPlan* TryFind(std::string_view name);

    Rusher(Hosting::MatchSession& match, std::int64_t owner, const RushPlan& plan);

private:
    void Act() override;
    bool Attacks();
    bool Meets();
    bool Builds();
    Match::WorldPosition MeetingPlace() const;
    /// Those who have not been sent for so long, or ever; now they will be.
    std::vector<Match::EntityKey> TakeIdle(double seconds);

    const RushPlan& plan_;
    /// When each unit was sent last.
    std::map<Match::EntityKey, double> sent_;
};

}  // namespace Ordovan::Tools
