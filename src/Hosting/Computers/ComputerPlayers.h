#pragma once

#include <memory>
#include <string>
#include <vector>

#include "Rules/Computers/AiWorldView.h"
#include "Rules/Computers/HostAiDriver.h"

namespace Ordovan::Rules {
struct MatchRules;
}  // namespace Ordovan::Rules

namespace Ordovan::Hosting {

/// The seats of a match that computers play, each with what its driver may know.
class ComputerPlayers {
public:
    /// Asks the options' factory for the drivers.
    explicit ComputerPlayers(Rules::MatchRules& rules);

    void Tick(double dt);
    /// What each of them has just done: see IHostAiDriver.
    std::vector<std::string> Deeds() const;

private:
    struct Seat {
        Rules::AiWorldView World;
        std::unique_ptr<Rules::IHostAiDriver> Driver;
    };

    void TakeSeat(const Match::RosterEntry& player);

    Rules::MatchRules& rules_;
    /// Drivers refer to their world.
    std::vector<std::unique_ptr<Seat>> seats_;
};

}  // namespace Ordovan::Hosting
