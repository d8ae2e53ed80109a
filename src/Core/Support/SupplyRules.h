#pragma once

// Supply trucks: units near one fire faster, a deployed one also repairs them, and each hides up to three decoys.
//
//     SupplyRules supply(economy);
//     supply.Tick(0.5);
//     combat.Hooks().FireIntervalMultiplier = [&](const EntityKey& unit) { return supply.FireIntervalMultiplier(unit);
//     };
//
// When the match takes another identity, it starts afresh.

#include <cstdint>
#include <deque>
#include <limits>
#include <map>
#include <optional>
#include <vector>

#include "Core/Economy/EconomyRules.h"
#include "Core/Support/SupplyConfig.h"
#include "Core/Support/SupplyTruckSnapshot.h"

namespace Ordovan::Core {

/// A destroyed truck that is about to hurt its enemies.
struct SupplyBlast {
    std::int64_t Owner = 0;
    WorldPosition Center;
    double Radius = 0;
    double Damage = 0;

    bool operator==(const SupplyBlast&) const = default;
};

class SupplyRules {
public:
    /// Most blasts that wait at a time; further trucks go down quietly.
    static constexpr int MaxBlasts = 64;

    explicit SupplyRules(EconomyRules& economy);

    void Tick(double dt);

    // For combat

    /// Of the time between two shots: less than 1 for who has supplies.
    double FireIntervalMultiplier(const EntityKey& attacker) const;
    /// The truck that hastened them pays for them.
    void OnShotsFired(const EntityKey& attacker, int shots);
    /// Call it for every unit that was destroyed.
    void OnUnitDestroyed(const EntityState& destroyed);
    /// The oldest, once.
    std::optional<SupplyBlast> TryTakeBlast();

    /// A decoy, or a truck that is not ready to drive.
    bool IsImmobile(const EntityKey& unit) const;

    // "Use the ability of these units"

    /// Also for the order that names no ability.
    static bool IsSupplyAbility(std::string_view ability);
    SafeRefusal ValidateAbility(const CommandExecution& execution) const;
    /// Answers the trucks that begin to deploy and must stop.
    std::vector<EntityKey> CommitAbility(const CommandExecution& execution);

    // "Unload", told to a truck to set its decoys out, or to a decoy to get back into a truck

    bool HandlesUnload(const CommandExecution& execution) const;
    SafeRefusal ValidateUnload(const CommandExecution& execution) const;
    struct DecoyChanges {
        std::vector<EntityKey> Placed{};
        /// No longer in the match.
        std::optional<EntityKey> Packed{};
    };
    DecoyChanges CommitUnload(const CommandExecution& execution);

    /// By id.
    std::vector<SupplyTruckSnapshot> Snapshot() const;
    std::optional<SupplyTruckSnapshot> TryGet(const EntityKey& truck) const;

private:
    struct Truck {
        SupplyDeployState State = SupplyDeployState::Mobile;
        double TransitionEndsAt = 0;
        double Pool = SupplyConfig::MaxPool;
        int Cargo = 0;
        std::optional<double> ChargeEndsAt{};
        /// When it was last hit, or paid for a shot.
        double LastCombatAt = -std::numeric_limits<double>::infinity();
        /// As the last tick left them.
        double HitPoints = 0;
    };

    MatchAuthority& authority_;
    EconomyRules& economy_;
    std::map<EntityKey, Truck> trucks_;
    std::deque<SupplyBlast> blasts_;
    Subscription identity_;
};

}  // namespace Ordovan::Core
