#pragma once

// Crates fall onto open ground. The first unit that comes near takes one: it brings its owner credits, or repairs the
// unit and all of the owner's buildings.
//
//     CrateRules crates(economy, seed);
//     crates.DropFirst();    // when the match begins
//     crates.Tick(0.1);

#include <vector>

#include "Base/RandomStream.h"
#include "Match/Picture/Snapshots.h"
#include "Rules/Economy/EconomyRules.h"

namespace Ordovan::Rules {

using namespace Match;

class CrateRules {
public:
    CrateRules(EconomyRules& economy, std::uint32_t seed);

    void DropFirst();
    void Tick(double dt);

    /// All crates that lie about, in the order in which they fell.
    const std::vector<CrateSnapshot>& Snapshot() const { return crates_; }

private:
    /// Gives the crate to the first unit that is near. False when nobody is.
    bool TryOpen(const CrateSnapshot& crate);
    void Repair(EntityState unit);

    void Drop();
    /// Open ground with nothing beside it; none when it is hard to find.
    std::optional<WorldPosition> FindPlace();

    MatchAuthority& authority_;
    EconomyRules& economy_;
    RandomStream random_;
    std::vector<CrateSnapshot> crates_;
    std::int64_t lastId_ = 0;
    /// Seconds since there was last a chance of another crate.
    double clock_ = 0;
};

}  // namespace Ordovan::Rules
