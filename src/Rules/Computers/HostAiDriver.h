#pragma once

// How a computer opponent is plugged into a match: MatchOptions name a factory, the match calls it once for each
// seat that a computer plays, and ticks what it makes once a second.
//
//     options.AiFactory = [](const HostAiContext& seat) { return std::make_unique<MyCommander>(seat); };

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "Rules/Commands/CommandHandler.h"

namespace Ordovan::Rules {

using namespace Match;

class AiWorldView;
/// How a commander likes to play.
enum class AiPersonality : std::int32_t { Balanced, Rush, Turtle, Economy };
constexpr AiPersonality LastOf(AiPersonality) {
    return AiPersonality::Economy;
}

class IHostAiDriver {
public:
    virtual ~IHostAiDriver() = default;
    virtual void Tick(double dt, double now) = 0;
    /// What it has just done, in its own words, for whoever watches it.
    virtual std::string Deeds() const { return {}; }
};

/// One seat. All that it refers to lives as long as the driver.
struct HostAiContext {
    ActorHandle Actor;
    /// The only way to act: orders pass the same checks as a human's.
    ICommandIngress& Commands;
    const AiWorldView& World;
    /// "easy", "normal" or "hard"; anything else plays as "normal".
    const std::string& Difficulty;
    AiPersonality Personality;
};

/// May answer null: nobody plays the seat then.
using HostAiFactory = std::function<std::unique_ptr<IHostAiDriver>(const HostAiContext&)>;

}  // namespace Ordovan::Rules
