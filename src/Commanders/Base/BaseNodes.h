#pragma once

// How a commander grows its base and its army. Each node gives at most one order and tells whether it is content: it
// has given one, or saves for something. The others are asked only as long as none is.

#include <optional>
#include <string_view>

#include "Commanders/Mind/AiBlackboard.h"

namespace Ordovan::Commanders {

/// Who has lost the income sells what it needs least for a harvester or a refinery, which comes with one.
struct RecoveryNode {
    static bool Tick(AiBlackboard& board);
};

/// Power, refineries and harvesters: first of all, except while the base is attacked.
struct EconomyNode {
    static bool Tick(AiBlackboard& board);
};

/// The rest of the base, in the order of its personality, and defences against what the enemy has.
struct BuildNode {
    static bool Tick(AiBlackboard& board);
};

/// Keeps barracks, war factories and airfields at work.
class ProduceNode {
public:
    bool Tick(AiBlackboard& board);

private:
    /// These answer an empty name when nothing should be trained there now.
    std::string_view ChooseInfantry(const AiBlackboard& board) const;
    std::string_view ChooseVehicle(const AiBlackboard& board) const;
    std::string_view ChooseAircraft(const AiBlackboard& board) const;

    /// Counts what it has trained: kinds of units take turns.
    std::size_t turn_ = 0;
};

}  // namespace Ordovan::Commanders
