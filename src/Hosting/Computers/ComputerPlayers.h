#pragma once

#include <memory>
#include <vector>

#include "Core/AI/AiWorldView.h"
#include "Core/AI/HostAiDriver.h"

namespace Ordovan::Core {
struct MatchRules;
}  // namespace Ordovan::Core

namespace Ordovan::Hosting {

/// The seats of a match that computers play, each with what its driver may know.
class ComputerPlayers {
public:
    /// Asks the options' factory for the drivers.
    explicit ComputerPlayers(Core::MatchRules& rules);

    void Tick(double dt);

private:
    struct Seat {
        Core::AiWorldView World;
        std::unique_ptr<Core::IHostAiDriver> Driver;
    };

    void TakeSeat(const Core::RosterEntry& player);

    Core::MatchRules& rules_;
    /// Drivers refer to their world.
    std::vector<std::unique_ptr<Seat>> seats_;
};

}  // namespace Ordovan::Hosting
