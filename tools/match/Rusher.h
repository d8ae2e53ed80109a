#pragma once

// Wants to win cheaply: by a few kinds of units, all of which fall on the enemy's yard together. A computer that plays
// well holds against each of these plans on nearly every map.
//
//     for seed in $(seq 30); do ordovan-match desert $seed normal syndicate --rush grenadiers; done

#include <functional>
#include <map>
#include <optional>
#include <span>
#include <string_view>

#include "ScriptedPlayer.h"

namespace Ordovan::Tools {

struct RushPlan {
    std::string_view Name;
    /// In this order; afterwards only units are trained.
    std::vector<std::string_view> Buildings;
    std::size_t Harvesters = 1;
    /// Trained by turns.
    std::vector<std::string_view> Units;
    /// Seconds from the start of the match.
    double AttackAt = 0;
    /// From the enemy's yard to where they meet before, beside the straight way. None when they wait at home.
    double MeetingDistance = 0;
    /// They come from so many sides at once.
    int Sides = 1;
    /// So many engineers take derricks, as soon as there are barracks.
    int Engineers = 0;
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
    bool TakesDerricks();
    bool Builds();
    Match::WorldPosition MeetingPlace(int side) const;
    /// To which nobody has been sent.
    std::optional<Match::EntityState> FindDerrickNear(const Match::EntityKey& engineer) const;
    /// Those of one side who have not been sent for so long, or ever; now they will be.
    std::vector<Match::EntityKey> TakeIdle(int side, double seconds);
    /// The first side whose units `send` sends anywhere.
    bool SendAny(double idleSeconds, const std::function<void(int, const std::vector<Match::EntityKey>&)>& send);

    struct Sent {
        int Side;
        double At;
    };

    const RushPlan& plan_;
    /// Where each unit belongs, and when it was sent last.
    std::map<Match::EntityKey, Sent> sent_;
    int engineers_ = 0;
    /// The derrick that each engineer was sent to.
    std::map<Match::EntityKey, Match::EntityKey> takenBy_;
    std::size_t trained_ = 0;
};

}  // namespace Ordovan::Tools
