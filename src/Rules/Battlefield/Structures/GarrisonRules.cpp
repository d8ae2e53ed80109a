#include "Rules/Battlefield/Structures/GarrisonRules.h"

#include <algorithm>
#include <utility>

#include "Definitions/DamageDefinitions.h"
#include "Match/Entities/GroundVector.h"
#include "Rules/Battlefield/Structures/FindShape.h"
#include "Rules/Battlefield/Structures/StructureConfig.h"

namespace Ordovan::Rules {
namespace {

/// Between two soldiers in a house.
constexpr double LeastDistance = 1;

}  // namespace

GarrisonRules::GarrisonRules(MatchAuthority& authority, const MapBlueprint& blueprint) : authority_(authority) {
    const auto& obstacles = blueprint.Obstacles();
    for (std::size_t i = 0; i < obstacles.size(); ++i) {
        const auto landmark = obstacles[i].Kind == ObstacleKind::Custom
                                  ? MapFeatureLayout::TryParseLandmark(obstacles[i].Name)
                                  : std::nullopt;
        if (landmark && StructureConfig::IsGarrisonRole(landmark->Role)) {
            structures_.emplace_back(static_cast<int>(i), landmark->Role, obstacles[i]);
        }
    }
}

GarrisonStructure* GarrisonRules::Find(const WorldPosition& place, double tolerance) {
    return FindShape(structures_, place, tolerance);
}

GarrisonUse GarrisonRules::UseOf(const GarrisonStructure& structure, const EntityState& unit) const {
    const int team = authority_.State().TeamOf(unit.Owner);
    if (team == 0 || !unit.IsAlive() || IsGarrisoned(unit.Key)) {
        return GarrisonUse::Nothing;
    }
    if (UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsEngineer)) {
        return structure.IsRuin() ? GarrisonUse::Repair : GarrisonUse::Nothing;
    }
    if (!UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::CanGarrison)) {
        return GarrisonUse::Nothing;
    }
    if (structure.IsRuin()) {
        return GarrisonUse::EnterOnceRepaired;
    }
    if (!structure.Occupants.empty() && authority_.State().TeamOf(structure.OccupantOwner) != team) {
        return GarrisonUse::EnterOnceLeft;
    }
    return structure.IsFull() ? GarrisonUse::NoRoom : GarrisonUse::Enter;
}

bool GarrisonRules::TryRepair(const EntityKey& engineer, GarrisonStructure& structure) {
    const auto unit = authority_.State().TryGetLiving(engineer);
    if (!unit || UseOf(structure, *unit) != GarrisonUse::Repair || !structure.IsInReach(unit->Position) ||
        !authority_.RemoveEntity(engineer)) {
        return false;
    }
    structure.HitPoints = structure.MaxHitPoints;
    return true;
}

bool GarrisonRules::TryEnter(const EntityKey& key, GarrisonStructure& structure) {
    const auto unit = authority_.State().TryGetLiving(key);
    if (!unit || UseOf(structure, *unit) != GarrisonUse::Enter || !structure.IsInReach(unit->Position)) {
        return false;
    }
    if (structure.Occupants.empty()) {
        structure.OccupantOwner = unit->Owner;
    }
    structure.Occupants.insert(std::ranges::upper_bound(structure.Occupants, key), key);
    garrisoned_.insert(key);
    Arrange(structure);
    return true;
}

void GarrisonRules::Exit(std::span<const EntityKey> selection) {
    for (GarrisonStructure& structure : structures_) {
        std::vector<EntityKey>& occupants = structure.Occupants;
        const auto selected = std::ranges::find_first_of(occupants, selection);
        if (selected == occupants.end()) {
            continue;
        }
        const auto isFriends = [this, owner = OwnerOf(*selected)](const EntityKey& unit) {
            return OwnerOf(unit) != owner;
        };
        const auto leaving = std::ranges::stable_partition(occupants, isFriends);
        for (const EntityKey& unit : leaving) {
            PutOutside(unit, structure, 1);
        }
        occupants.erase(leaving.begin(), leaving.end());
        structure.OccupantOwner = occupants.empty() ? 0 : OwnerOf(occupants.front());
        Arrange(structure);
    }
}

std::int64_t GarrisonRules::OwnerOf(const EntityKey& unit) const {
    const auto soldier = authority_.State().TryGetLiving(unit);
    return soldier ? soldier->Owner : 0;
}

void GarrisonRules::Arrange(const GarrisonStructure& structure) {
    std::vector<WorldPosition> taken;
    for (const EntityKey& occupant : structure.Occupants) {
        if (auto unit = authority_.State().TryGetLiving(occupant)) {
            taken.push_back(FindWindow(structure, taken));
            unit->Position = {taken.back().X, unit->Position.Y, taken.back().Z};
            authority_.TryUpdateEntity(*unit);
        }
    }
}

WorldPosition GarrisonRules::FindWindow(const GarrisonStructure& structure,
                                        const std::vector<WorldPosition>& taken) const {
    const auto isFree = [&](const WorldPosition& window) {
        return std::ranges::none_of(
            taken, [&](const WorldPosition& other) { return GroundDistance(window, other) < LeastDistance; });
    };
    const auto slots = static_cast<std::size_t>(structure.Slots);
    for (std::size_t slot = 0; slot < slots; ++slot) {
        // Nobody looks out on a wall, or from so far behind one that short weapons couldn't get at him.
        const WorldPosition outside = FindExit(structure.OutsideFrom(structure.SlotAt(slot)));
        const WorldPosition window = GroundVector::Between(outside, structure.WindowTo(outside))
                                         .AtMost(StructureConfig::EnterReachPadding)
                                         .From(outside);
        // From ground behind the next house, it would lie in that one.
        if (structure.DistanceTo(window) == 0 && isFree(window)) {
            return window;
        }
    }
    // There are more soldiers than such windows.
    std::size_t slot = 0;
    while (slot + 1 < slots && !isFree(structure.SlotAt(slot))) {
        ++slot;
    }
    return structure.SlotAt(slot);
}

void GarrisonRules::Evict(GarrisonStructure& structure, double healthCap) {
    structure.OccupantOwner = 0;
    for (const EntityKey& unit : std::exchange(structure.Occupants, {})) {
        PutOutside(unit, structure, healthCap);
    }
}

void GarrisonRules::PutOutside(const EntityKey& key, const GarrisonStructure& structure, double healthCap) {
    garrisoned_.erase(key);
    if (auto unit = authority_.State().TryGetLiving(key)) {
        unit->HitPoints = std::min(unit->HitPoints, std::max(1.0, healthCap * unit->MaxHitPoints));
        const WorldPosition outside = structure.OutsideFrom(unit->Position);
        unit->Position = FindExit(outside);
        authority_.TryUpdateEntity(*unit);
    }
}

double GarrisonRules::DamageMultiplier(const EntityKey& victim, WeaponType weapon) const {
    if (weapon == WeaponType::Flame || !IsGarrisoned(victim)) {
        return 1;
    }
    return weapon == WeaponType::Claws ? 0 : StructureConfig::OccupantDamageMultiplier;
}

double GarrisonRules::RangeMultiplier(const EntityKey& attacker) const {
    return IsGarrisoned(attacker) ? StructureConfig::OccupantRangeMultiplier : 1;
}

void GarrisonRules::OnImpact(const WorldPosition& center, WeaponType weapon, double splash, double rawDamage,
                             const EntityKey& target) {
    const bool isFire = weapon == WeaponType::Flame;
    if (!isFire && !StructureConfig::IsStructureDamageWeapon(weapon)) {
        return;
    }
    const double radius = std::max(StructureConfig::MinStructureSplash, splash);
    const double damage = DamageDefinitions::CalculateDamage(rawDamage, weapon, ArmorType::Building);
    const bool isAimedInside = isFire && IsGarrisoned(target);
    for (GarrisonStructure& structure : structures_) {
        const bool isHit = isAimedInside ? std::ranges::binary_search(structure.Occupants, target)
                                         : structure.DistanceTo(center) <= radius;
        if (!isHit || structure.IsRuin()) {
            continue;
        }
        if (isFire) {
            structure.IsSetOnFire = true;
        } else {
            structure.PendingDamage += damage;
        }
    }
}

void GarrisonRules::Tick() {
    for (GarrisonStructure& structure : structures_) {
        ForgetMissing(structure);
        ApplyHits(structure);
    }
}

void GarrisonRules::ForgetMissing(GarrisonStructure& structure) {
    const auto isMissing = [this](const EntityKey& unit) {
        return !authority_.State().TryGetLiving(unit) && garrisoned_.erase(unit) > 0;
    };
    if (std::erase_if(structure.Occupants, isMissing) > 0) {
        structure.OccupantOwner = structure.Occupants.empty() ? 0 : structure.OccupantOwner;
        Arrange(structure);
    }
}

void GarrisonRules::ApplyHits(GarrisonStructure& structure) {
    if (std::exchange(structure.IsSetOnFire, false) && !structure.Occupants.empty()) {
        Evict(structure);
    }
    const double damage = std::exchange(structure.PendingDamage, 0);
    if (damage <= 0 || structure.IsRuin()) {
        return;
    }
    structure.HitPoints = std::max(0.0, structure.HitPoints - damage);
    if (structure.IsRuin()) {
        Evict(structure, StructureConfig::ExitHealthFraction);
    }
}

std::vector<GarrisonStructureSnapshot> GarrisonRules::Snapshot() const {
    std::vector<GarrisonStructureSnapshot> structures;
    std::ranges::transform(structures_, std::back_inserter(structures),
                           [this](const GarrisonStructure& structure) { return Describe(structure); });
    return structures;
}

GarrisonStructureSnapshot GarrisonRules::Describe(const GarrisonStructure& structure) const {
    return {.Index = structure.Index,
            .Role = structure.Role,
            .Center = structure.Center(),
            .SizeX = structure.Walls.SizeX,
            .SizeZ = structure.Walls.SizeZ,
            .Height = structure.Walls.Height,
            .State = structure.IsRuin() ? StructureState::Ruin : StructureState::Intact,
            .HitPoints = structure.HitPoints,
            .MaxHitPoints = structure.MaxHitPoints,
            .OccupantOwner = structure.OccupantOwner,
            .OccupantTeam = authority_.State().TeamOf(structure.OccupantOwner),
            .Occupants = structure.Occupants,
            .Slots = structure.Slots};
}

}  // namespace Ordovan::Rules
