#pragma once

// Infantry in the buildings of the landscape. All of them are ruins at first; an engineer rebuilds one, and then units
// of one team can move in. Inside they take less harm and shoot farther, until fire or explosions drive them out.
//
//     GarrisonRules garrisons(authority, blueprint);
//     GarrisonStructure* house = garrisons.Find(place, 2);
//     if (house && garrisons.UseOf(*house, rifleman) == GarrisonUse::Enter) garrisons.TryEnter(rifleman.Key, *house);

#include <functional>
#include <span>
#include <unordered_set>
#include <vector>

#include "Rules/Battlefield/Structures/GarrisonStructure.h"
#include "Rules/State/MatchAuthority.h"

namespace Ordovan::Rules {

using namespace Match;

/// What a structure is to a unit.
enum class GarrisonUse {
    Nothing,
    Enter,
    /// The unit could enter if this were no ruin.
    EnterOnceRepaired,
    /// Enemies hold it. Whoever is told to go there learns that only at the door.
    EnterOnceLeft,
    /// Its own side has taken all places.
    NoRoom,
    Repair
};

class GarrisonRules {
public:
    /// The blueprint must outlive the rules.
    GarrisonRules(MatchAuthority& authority, const MapBlueprint& blueprint);

    /// Where somebody can stand who is to come out at `place`.
    std::function<WorldPosition(const WorldPosition& place)> FindExit = [](const WorldPosition& place) {
        return place;
    };

    /// The one whose walls are at most `tolerance` away, of several the one with the nearest middle. Good for the whole
    /// match.
    GarrisonStructure* Find(const WorldPosition& place, double tolerance);
    GarrisonUse UseOf(const GarrisonStructure& structure, const EntityState& unit) const;
    /// Rebuilds the ruin and uses the engineer up. False when the engineer can't, or is too far away.
    bool TryRepair(const EntityKey& engineer, GarrisonStructure& structure);
    bool TryEnter(const EntityKey& unit, GarrisonStructure& structure);
    /// All soldiers of the same player come out of every structure that holds one of these. Friends stay.
    void Exit(std::span<const EntityKey> selection);

    bool IsGarrisoned(const EntityKey& unit) const { return garrisoned_.contains(unit); }
    /// The part of a hit's damage that gets through the walls around the victim.
    double DamageMultiplier(const EntityKey& victim, WeaponType weapon) const;
    double RangeMultiplier(const EntityKey& attacker) const;

    /// A shot at `target` landed.
    void OnImpact(const WorldPosition& center, WeaponType weapon, double splash, double rawDamage,
                  const EntityKey& target);
    void Tick();

    std::vector<GarrisonStructureSnapshot> Snapshot() const;

private:
    /// Those who have left the match make room.
    void ForgetMissing(GarrisonStructure& structure);
    void ApplyHits(GarrisonStructure& structure);
    /// Everybody comes out. Nobody keeps more than the part `healthCap` of their full hit points.
    void Evict(GarrisonStructure& structure, double healthCap = 1);
    void PutOutside(const EntityKey& unit, const GarrisonStructure& structure, double healthCap);
    std::int64_t OwnerOf(const EntityKey& unit) const;
    /// Gives each occupant a window of their own.
    void Arrange(const GarrisonStructure& structure);
    WorldPosition FindWindow(const GarrisonStructure& structure, const std::vector<WorldPosition>& taken) const;
    GarrisonStructureSnapshot Describe(const GarrisonStructure& structure) const;

    MatchAuthority& authority_;
    /// All structures of the map. The list never changes its size.
    std::vector<GarrisonStructure> structures_;
    /// The occupants of all structures.
    std::unordered_set<EntityKey> garrisoned_;
};

}  // namespace Ordovan::Rules
