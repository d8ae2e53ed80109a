#pragma once

// Medics, repair vehicles and service depots make units and buildings whole again, by themselves.
//
//     SupportRules support(authority, buildings, repairs);
//     support.Tick(0.5);

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "Match/Picture/SupportSnapshot.h"
#include "Rules/Support/PaidRepairs.h"

namespace Ordovan::Rules {

using namespace Match;

class SupportRules {
public:
    SupportRules(MatchAuthority& authority, const BuildingRules& buildings, const PaidRepairs& repairs)
        : authority_(authority), buildings_(buildings), repairs_(repairs) {}

    /// Units that it accepts don't help others: practice targets.
    std::function<bool(const EntityKey& provider)> IsPassive = [](const EntityKey&) { return false; };
    /// The unit that the player of a medic wants healed first, if any.
    std::function<std::optional<EntityKey>(const EntityKey& healer)> PreferredHealTarget = [](const EntityKey&) {
        return std::nullopt;
    };

    /// Whether a unit that helps others has nothing else to do, and may leave its place.
    std::function<bool(const EntityKey& provider)> IsFree = [](const EntityKey&) { return false; };
    /// Has it go there. False when no way leads there.
    std::function<bool(const EntityState& provider, const WorldPosition& place)> TrySend;
    /// Whether no enemy would shoot at it there, as far as its side sees.
    std::function<bool(const EntityState& provider, const WorldPosition& place)> IsSafe;

    void Tick(double dt);

    /// Whether a service depot repairs the vehicle: now, after others, or once it is built.
    bool IsAtDepot(const EntityState& vehicle) const;
    /// Whether a unit or a building has helped it in the last step.
    bool IsHelped(const EntityKey& unit) const { return help_.contains(unit); }
    /// Whether it heals or repairs somebody now.
    bool IsHelping(const EntityKey& provider) const;
    /// Everybody who is being healed or repaired, also for money, by recipient.
    std::vector<SupportSnapshot> SnapshotSupport() const;

private:
    /// Where a unit stood before it went to help somebody, and when it has last helped since then.
    struct Post {
        WorldPosition Place{};
        double HelpedAt = 0;
    };
    /// Damaged entities by key, kept up to date while they are helped.
    using Patients = std::vector<EntityState>;
    struct Ward;

    /// Also while it is being built.
    static bool IsDepot(const EntityState& entity);

    Ward FindPatients(const std::vector<EntityState>& entities) const;
    void HelpAsUnit(const EntityState& provider, Ward& ward, double dt);
    /// Takes a free unit to who needs its help nearby, and back when everybody there is well.
    void Visit(const EntityState& provider, const UnitDefinition& definition, Ward& ward, bool isHelping);
    void HelpAsBuilding(const EntityState& provider, Ward& ward, double dt);
    /// The preferred one if it needs help and is in reach, else whoever is worst off.
    EntityState* Pick(const EntityState& provider, Patients& patients, double reach,
                      const std::optional<EntityKey>& preferred) const;
    /// `rate` is in hit points a second.
    void Help(const EntityState& provider, EntityState& patient, double rate, double dt);

    MatchAuthority& authority_;
    const BuildingRules& buildings_;
    const PaidRepairs& repairs_;
    /// Of units that are away to help.
    std::map<EntityKey, Post> posts_;
    /// The vehicle that each depot has repaired last, as it left it.
    std::map<EntityKey, EntityState> begun_;
    /// What providers did in the last step, by recipient.
    std::map<EntityKey, SupportSnapshot> help_;
};

}  // namespace Ordovan::Rules
