#pragma once

#include <memory>
#include <vector>

#include "Core/AI/AiWorldView.h"
#include "Hosting/Computers/HostAiDriver.h"

namespace Ordovan::Hosting {

struct MatchRules;

/// The seats of a match that computers play, each with what its driver may know.
class ComputerPlayers {
public:
    /// Asks the options' factory for the drivers.
    explicit ComputerPlayers(MatchRules& rules);

    void Tick(double dt);

private:
    struct Seat {
        Core::AiWorldView World;
        std::unique_ptr<IHostAiDriver> Driver;
    };

    void TakeSeat(const Core::RosterEntry& player);

    MatchRules& rules_;
    /// Drivers refer to their world.
    std::vector<std::unique_ptr<Seat>> seats_;
};

}  // namespace Ordovan::Hosting
