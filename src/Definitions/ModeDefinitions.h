#pragma once

// The numbers of the special kinds of match.

namespace Ordovan {

/// What the owner of a sandbox match may do; changed while it runs.
struct SandboxOptionsDefinition {
    bool FreeCredits = true;
    bool UnlockTech = true;
    bool RevealFog = true;
    /// Buildings are finished at once.
    bool Instant = false;

    bool operator==(const SandboxOptionsDefinition&) const = default;
};

struct SandboxDefinition {
    int UnitLimit = 200;
    int BuildingLimit = 100;
    SandboxOptionsDefinition Options{};
};

/// A short match with much money.
struct BlitzDefinition {
    /// Seconds.
    double Duration = 420;
    double StartingCredits = 15000;
    double StartingMaxStorage = 60000;
    double IncomeMultiplier = 3;
    double ProductionSpeed = 2;
    double ConstructionSpeed = 2;
};

namespace ModeDefinitions {

inline constexpr SandboxDefinition Sandbox;
inline constexpr BlitzDefinition Blitz;

static_assert(Blitz.StartingCredits <= Blitz.StartingMaxStorage, "Credits that find no storage would be lost.");

}  // namespace ModeDefinitions

}  // namespace Ordovan
