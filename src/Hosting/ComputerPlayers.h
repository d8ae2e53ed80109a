#pragma once

#include <memory>
#include <vector>

#include "Core/AI/AiWorldView.h"
#include "Hosting/HostAiDriver.h"

namespace Ordovan::Hosting {

using namespace Core;

struct MatchRules;

/// The seats of a match that computers play, each with what its driver may know.
class ComputerPlayers {
public:
    /// Asks the options' factory for the drivers.
    explicit ComputerPlayers(MatchRules& rules);

    void Tick(double dt);

private:
    struct Seat {
        AiWorldView World;
        std::unique_ptr<IHostAiDriver> Driver;
    };

    void TakeSeat(const RosterEntry& player);

    MatchRules& rules_;
    /// Drivers refer to their world.
    std::vector<std::unique_ptr<Seat>> seats_;
};

}  // namespace Ordovan::Hosting
