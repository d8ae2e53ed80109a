#include "Commanders/ComputerCommanders.h"

#include "Commanders/BasicCommander.h"

namespace Ordovan::Commanders {

using namespace Match;
using namespace Rules;
namespace {

class CommanderDriver final : public IHostAiDriver {
public:
    explicit CommanderDriver(const HostAiContext& seat)
        : commander_(seat.Actor, seat.Commands, seat.World, ParseAiDifficulty(seat.Difficulty), seat.Personality) {}

    void Tick(double, double now) override { commander_.Tick(now); }
    std::string Deeds() const override { return commander_.Deeds(); }

private:
    BasicCommander commander_;
};

}  // namespace

HostAiFactory ComputerCommanders() {
    return [](const HostAiContext& seat) { return std::make_unique<CommanderDriver>(seat); };
}

}  // namespace Ordovan::Commanders
