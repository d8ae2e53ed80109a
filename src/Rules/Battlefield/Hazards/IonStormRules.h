#pragma once

// Now and then an ion storm sweeps the battlefield. As long as it lasts, lightning strikes units that stand alone; the
// host also lets everybody see less far, and holds aircraft still.
//
//     IonStormRules storms(authority, combat, seed);
//     storms.Start();                        // with the match; without, there are none
//     storms.Tick();
//     if (storms.IsActive()) ...

#include "Base/RandomStream.h"
#include "Match/Picture/Snapshots.h"
#include "Rules/Combat/CombatRules.h"
#include "Rules/State/MatchAuthority.h"

namespace Ordovan::Rules {

using namespace Match;

class IonStormRules {
public:
    /// What everybody's sight is multiplied by in a storm.
    static constexpr double VisionMultiplier = 0.6;

    IonStormRules(MatchAuthority& authority, CombatRules& combat, std::uint32_t seed);

    void Start();
    void Tick();

    bool IsActive() const { return isActive_; }
    /// The storm that rages, or when the last one was.
    IonStormSnapshot Snapshot() const { return {isActive_, startedAt_, endsAt_}; }

private:
    void Begin(double now);
    void StrikeSomebody();

    MatchAuthority& authority_;
    CombatRules& combat_;
    RandomStream random_;
    bool isActive_ = false;
    // All on the match clock
    double startedAt_ = 0;
    double endsAt_ = 0;
    double nextStormAt_ = std::numeric_limits<double>::infinity();
    double nextBoltAt_ = 0;
};

}  // namespace Ordovan::Rules
