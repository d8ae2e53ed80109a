#pragma once

// Infantry in the buildings of the landscape. All of them are ruins at first; an engineer rebuilds one, and then units
// of one team can move in. Inside they take less harm and shoot farther, until fire or explosions drive them out.
//
//     GarrisonRules garrisons(authority, blueprint);
//     GarrisonStructure* house = garrisons.Find(place, 2);
//     if (house && garrisons.UseOf(*house, rifleman) == GarrisonUse::Enter) garrisons.TryEnter(rifleman.Key, *house);

#include <functional>
#include <map>
#include <span>
#include <vector>

#include "Core/Battlefield/GarrisonStructure.h"
#include "Core/Match/MatchBinding.h"

namespace Ordovan::Core {

/// What a structure is to a unit.
enum class GarrisonUse {
    Nothing,
    Enter,
    /// It could enter if this were no ruin.
    EnterOnceRepaired,
    Repair
};

class GarrisonRules {
public:
    GarrisonRules(MatchAuthority& authority, const MapBlueprint& blueprint);

    /// The nearest place to stand for somebody who leaves a structure.
    std::function<WorldPosition(const WorldPosition& place)> FindExit;

    /// The one whose walls are at most `tolerance` away, of several the one with the nearest middle. Good for the whole
    /// match.
    GarrisonStructure* Find(const WorldPosition& place, double tolerance);
    GarrisonUse UseOf(const GarrisonStructure& structure, const EntityState& unit) const;
    /// Uses the engineer up. False when it can't, or is too far away.
    bool TryRepair(const EntityKey& engineer, GarrisonStructure& structure);
    bool TryEnter(const EntityKey& unit, GarrisonStructure& structure);
    /// Empties every structure that holds one of these units of the owner.
    void Exit(std::int64_t owner, std::span<const EntityKey> selection);

    bool IsGarrisoned(const EntityKey& unit) const { return structureOf_.contains(unit); }
    /// Of what a hit takes.
    double DamageMultiplier(const EntityKey& victim, WeaponType weapon) const;
    double RangeMultiplier(const EntityKey& attacker) const;

    /// A shot at `target` landed.
    void OnImpact(const WorldPosition& center, WeaponType weapon, double splash, double rawDamage,
                  const EntityKey& target);
    /// It left the match.
    void ForgetUnit(const EntityKey& unit);
    void Tick();

    /// The same list while nothing changes.
    SharedList<GarrisonStructureSnapshot> Snapshot() const;

private:
    void PlaceOccupants(const GarrisonStructure& structure);
    /// Everybody out. With a `healthCap`, nobody keeps more than that part of his hit points.
    void Evict(GarrisonStructure& structure, double healthCap = 1);
    void PutOutside(const GarrisonStructure& structure, EntityState unit, double healthCap);
    void ApplyHits(GarrisonStructure& structure);

    MatchBinding match_;
    /// Never changes its size.
    std::vector<GarrisonStructure> structures_;
    std::map<EntityKey, GarrisonStructure*> structureOf_;
    /// None since the last change.
    mutable SharedList<GarrisonStructureSnapshot> snapshot_;
    Faults faults_{"OV Garrisons"};
};

}  // namespace Ordovan::Core
