#pragma once

// Wants to win cheaply: by one kind of unit, and as soon as there are enough. A computer that plays well loses to such
// a plan only now and then.
//
//     for seed in $(seq 30); do ordovan-match desert $seed normal --rush flamethrowers; done

#include <map>
#include <span>
#include <string_view>
#include <vector>

#include "ScriptedPlayer.h"

namespace Ordovan::Tools {

struct RushPlan {
    std::string_view Name;
    std::vector<std::string_view> Buildings;
    std::string_view Unit;
    /// So many set out together.
    std::size_t Crowd = 1;
    /// From the enemy's yard to where they meet before, or leave their carriers.
    double MeetingDistance = 0;
    /// Each brings five of them.
    std::size_t Carriers = 0;
    /// They beat the guard before they turn to the yard.
    bool BeatsGuard = false;
};

class Rusher final : public ScriptedPlayer {
public:
    static std::span<const RushPlan> Plans();
    /// Null when there is no such plan.
    static const RushPlan* TryFind(std::string_view name);

    Rusher(Hosting::MatchSession& match, std::int64_t owner, const RushPlan& plan);

private:
    enum class Stage { Training, Boarding, Meeting, Attacking };

    void Act() override;
    /// These answer whether they gave an order.
    bool Leads();
    bool Boards();
    bool GetsOut();
    bool Attacks();
    bool Builds();

    /// Whether nearly all of them are there, or have had the time.
    bool HaveMet(const std::vector<Match::EntityKey>& units) const;
    Match::WorldPosition MeetingPlace() const;
    void Enter(Stage stage);

    const RushPlan& plan_;
    Stage stage_ = Stage::Training;
    double stageSince_ = 0;
    double attackedAt_ = 0;
    /// When each carrier was last boarded.
    std::map<Match::EntityKey, double> boardedAt_;
};

}  // namespace Ordovan::Tools
