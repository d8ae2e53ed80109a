#pragma once

// What a hit does, whatever it comes from: hit points go, the dead are removed, and both are reported.

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

#include "Match/Picture/CombatReadout.h"
#include "Rules/Combat/CombatField.h"
#include "Rules/Combat/Fighters.h"

namespace Ordovan::Rules {

using namespace Match;

/// What happened in fights since somebody last asked. No loss is ever left out; of shots and hits, those that are too
/// many.
class ReadoutQueue {
public:
    static constexpr std::size_t MaxShotsAndHits = 2048;

    void Add(const CombatReadout& readout);
    std::vector<CombatReadout> Take() {
        lesser_ = 0;
        return std::exchange(readouts_, {});
    }
    std::int64_t Dropped() const { return dropped_; }

private:
    std::vector<CombatReadout> readouts_;
    std::size_t lesser_ = 0;
    std::int64_t dropped_ = 0;
};

struct Hit {
    /// Who did it; the default key when nobody in particular did.
    EntityKey Attacker;
    WorldPosition Origin;
    DamageCause Cause{};
    /// Hit points.
    double Damage = 0;
    /// Whose doing it is; who did it may be gone by now. 0 for nobody.
    std::int64_t Owner = 0;
};

class Casualties {
public:
    Casualties(CombatField& field, Fighters& fighters) : field_(field), fighters_(fighters) {}

    /// True when it killed a unit that counts as a kill: decoys don't.
    bool Apply(const EntityKey& victim, const Hit& hit);
    /// A hit on no entity, such as on a bridge.
    void ReportHit(const WorldPosition& position, const Hit& hit);

    ReadoutQueue Readouts;

private:
    void Report(CombatReadoutKind kind, const EntityState& victim, const Hit& hit);

    CombatField& field_;
    Fighters& fighters_;
};

}  // namespace Ordovan::Rules
