#pragma once

// Supply trucks: units near one fire faster, a deployed one also repairs them, and each hides up to three decoys.
//
//     SupplyRules supply(economy, buildings);
//     supply.Tick(0.5);
//     supply.OnShotsFired(tank, 3);

#include <cstdint>
#include <deque>
#include <optional>
#include <vector>

#include "Rules/Construction/BuildingRules.h"
#include "Rules/Support/SupplyAura.h"
#include "Rules/Support/SupplyTruck.h"

namespace Ordovan::Rules {

using namespace Match;

/// A destroyed truck that is about to hurt its enemies.
struct SupplyBlast {
    std::int64_t Owner = 0;
    WorldPosition Center;
    double Radius = 0;
    double Damage = 0;

    bool operator==(const SupplyBlast&) const = default;
};

class SupplyRules final : public ICommandHandler {
public:
    SupplyRules(EconomyRules& economy, const BuildingRules& buildings)
        : authority_(economy.Authority()), economy_(economy), buildings_(buildings), aura_(authority_) {}

    void Tick(double dt);

    // For combat

    /// What the time between two of the attacker's shots is multiplied by: less than 1 for who has supplies.
    double FireIntervalMultiplier(const EntityKey& attacker) const;
    /// The truck that hastened them pays for them.
    void OnShotsFired(const EntityKey& attacker, int shots);
    /// Call it for every unit that was destroyed.
    void OnUnitDestroyed(const EntityState& destroyed);
    /// Takes the oldest blast that nobody has taken yet.
    std::optional<SupplyBlast> TryTakeBlast();

    /// A decoy, or a truck that is not ready to drive.
    bool IsImmobile(const EntityKey& unit) const;

    // "Use the ability of these units"

    /// "SupplyDeploy", which is also meant when none is named, and "LoadDecoy".
    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    // "Unload", told to a truck to set its decoys out, or to a decoy to get back into a truck

    static bool HandlesUnload(const CommandExecution& execution);
    SafeRefusal ValidateUnload(const CommandExecution& execution) const;
    /// Answers the decoy that got back into a truck, and so left the match.
    std::optional<EntityKey> CommitUnload(const CommandExecution& execution);

    /// All supply trucks, by id.
    std::vector<SupplyTruckSnapshot> Snapshot() const;
    std::optional<SupplyTruckSnapshot> TryGet(const EntityKey& truck) const;

private:
    /// The record of a truck, also of one that no tick has met yet.
    const SupplyTruck& Find(const EntityKey& truck) const;
    void Advance(const EntityState& entity, SupplyTruck& truck, double dt, double now) const;

    SafeRefusal CheckLoading(std::int64_t owner, const std::vector<EntityKey>& trucks) const;
    void LoadDecoy(std::int64_t owner, const std::vector<EntityKey>& trucks);
    void ToggleDeployment(const std::vector<EntityKey>& trucks);
    /// The nearest that can take the decoy back.
    std::optional<EntityKey> FindTruckFor(const EntityState& decoy) const;
    /// The first free place around the truck.
    std::optional<WorldPosition> FindPlaceForDecoy(const EntityState& truck) const;
    void PlaceDecoys(const EntityState& entity);

    MatchAuthority& authority_;
    EconomyRules& economy_;
    const BuildingRules& buildings_;
    SupplyTrucks trucks_;
    SupplyAura aura_;
    std::deque<SupplyBlast> blasts_;
};

}  // namespace Ordovan::Rules
