#include "Rules/Support/SupportRules.h"

#include <algorithm>
#include <cmath>

#include "Definitions/GameDefinition.h"
#include "Match/Economy/BuildingPrices.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

constexpr const GameDefinition& Tuning = GameDefinition::Default;
/// Hit points that are too few to count.
constexpr double Grace = 1e-6;

bool IsDamaged(const EntityState& entity) {
    return entity.IsAlive() && entity.HitPoints < entity.MaxHitPoints;
}

double MissingHitPoints(const EntityState& entity) {
    return entity.MaxHitPoints - entity.HitPoints;
}

/// Whom a provider may help: its owner's, but not itself when it is a unit.
bool IsInReach(const EntityState& provider, const EntityState& patient, double reach) {
    return patient.Owner == provider.Owner && IsDamaged(patient) &&
           GroundDistance(provider.Position, patient.Position) <= reach &&
           (patient.Key != provider.Key || provider.Key.Kind == EntityKind::Building);
}

/// The one with the least of its health; of two equal ones the older. Null when nobody needs help.
EntityState* FindWorst(std::vector<EntityState>& patients, const EntityState& provider, double reach) {
    EntityState* worst = nullptr;
    double least = 1;
    for (EntityState& patient : patients) {
        const double health = patient.HitPoints / patient.MaxHitPoints;
        if (health < least && IsInReach(provider, patient, reach)) {
            worst = &patient;
            least = health;
        }
    }
    return worst;
}

}  // namespace

struct SupportRules::Ward {
    Patients Infantry;
    Patients Vehicles;
    Patients Buildings;
};

SupportRules::SupportRules(EconomyRules& economy, const BuildingRules& buildings, CombatRules& combat)
    : authority_(economy.Authority()), economy_(economy), buildings_(buildings), combat_(combat) {}

bool SupportRules::IsFinished(const EntityKey& building) const {
    const auto snapshot = buildings_.TryGetBuildingSnapshot(building);
    return snapshot && snapshot->IsBuilt;
}

double SupportRules::PriceFor(const EntityState& building) const {
    return RepairPriceFor(FactionCatalog::FactionOf(authority_.State(), building.Owner), building.DefinitionId,
                          building.HitPoints / building.MaxHitPoints);
}

SafeRefusal SupportRules::Validate(const CommandExecution& execution) {
    const EntityKey& target = std::get<Payload::Entity>(execution.Request.Payload).Target;
    const EntityState building = *authority_.State().TryGetEntity(target);
    if (!IsDamaged(building) || !IsFinished(target)) {
        return SafeRefusal::InvalidPlacement;
    }
    if (paidRepairs_.contains(target)) {
        return SafeRefusal::ProducerUnavailable;
    }
    return economy_.HasCredits(building.Owner, PriceFor(building)) ? SafeRefusal::None
                                                                   : SafeRefusal::InsufficientCredits;
}

void SupportRules::Commit(const CommandExecution& execution) {
    const EntityState building =
        *authority_.State().TryGetEntity(std::get<Payload::Entity>(execution.Request.Payload).Target);
    economy_.RemoveCredits(building.Owner, PriceFor(building));
    const double missing = MissingHitPoints(building);
    paidRepairs_[building.Key] = {building.Owner, missing, missing / Tuning.BuildingRepairDuration, authority_.Now()};
}

void SupportRules::Tick(double dt) {
    AdvancePaidRepairs();
    const auto entities = authority_.State().SnapshotEntities();
    HelpOthers(*entities, dt);
    TriggerMines(*entities);
}

void SupportRules::AdvancePaidRepairs() {
    for (auto entry = paidRepairs_.begin(); entry != paidRepairs_.end();) {
        entry = Advance(entry->first, entry->second, authority_.Now()) ? std::next(entry) : paidRepairs_.erase(entry);
    }
}

bool SupportRules::Advance(const EntityKey& key, PaidRepair& repair, double now) {
    auto building = authority_.State().TryGetLiving(key);
    if (!building || building->Owner != repair.Owner) {
        return false;
    }
    const double due = repair.Rate * (now - repair.AdvancedAt);
    const double amount = std::min({due, repair.Remaining, MissingHitPoints(*building)});
    // Many small steps don't add up to exactly what was missing.
    building->HitPoints =
        amount > MissingHitPoints(*building) - Grace ? building->MaxHitPoints : building->HitPoints + amount;
    authority_.TryUpdateEntity(*building);
    repair.Remaining -= amount;
    repair.AdvancedAt = now;
    return repair.Remaining > Grace && IsDamaged(*building);
}

SupportRules::Ward SupportRules::FindPatients(const std::vector<EntityState>& entities) const {
    Ward ward;
    for (const EntityState& entity : entities) {
        if (!IsDamaged(entity)) {
            continue;
        }
        if (entity.Key.Kind == EntityKind::Building) {
            if (IsFinished(entity.Key)) {
                ward.Buildings.push_back(entity);
            }
        } else if (const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId); unit && !unit->IsAir) {
            (unit->Category == UnitCategory::Infantry ? ward.Infantry : ward.Vehicles).push_back(entity);
        }
    }
    return ward;
}

void SupportRules::HelpOthers(const std::vector<EntityState>& entities, double dt) {
    help_.clear();
    Ward ward = FindPatients(entities);
    for (const EntityState& provider : entities) {
        if (!provider.IsAlive()) {
            continue;
        }
        if (provider.Key.Kind == EntityKind::Unit) {
            HelpAsUnit(provider, ward, dt);
        } else if (provider.Key.Kind == EntityKind::Building) {
            HelpAsBuilding(provider, ward, dt);
        }
    }
}

void SupportRules::HelpAsUnit(const EntityState& provider, Ward& ward, double dt) {
    const UnitDefinition* unit = UnitDefinitions::TryGet(provider.DefinitionId);
    if (!unit || (!unit->Heals && !unit->Repairs) || IsPassive(provider.Key)) {
        return;
    }
    if (unit->Heals) {
        if (EntityState* patient = PickInfantry(provider, ward.Infantry)) {
            Help(provider, *patient, Tuning.HealRate, dt);
        }
    }
    if (unit->Repairs) {
        EntityState* patient = FindWorst(ward.Vehicles, provider, Tuning.RepairRadius);
        patient = patient ? patient : FindWorst(ward.Buildings, provider, Tuning.RepairRadius);
        if (patient) {
            Help(provider, *patient, Tuning.RepairVehicleFractionPerSecond * patient->MaxHitPoints, dt);
        }
    }
}

void SupportRules::HelpAsBuilding(const EntityState& provider, Ward& ward, double dt) {
    const BuildingDefinition* building = BuildingDefinitions::TryGet(provider.DefinitionId);
    if (!building || !building->RepairsUnits || !IsFinished(provider.Key)) {
        return;
    }
    for (Patients* patients : {&ward.Vehicles, &ward.Buildings}) {
        if (EntityState* patient = FindWorst(*patients, provider, Tuning.RepairRadius)) {
            Help(provider, *patient, Tuning.RepairRate, dt);
        }
    }
}

EntityState* SupportRules::PickInfantry(const EntityState& healer, Patients& infantry) {
    if (const auto preferred = PreferredHealTarget(healer.Key)) {
        const auto patient = std::ranges::find(infantry, *preferred, &EntityState::Key);
        if (patient != infantry.end() && IsInReach(healer, *patient, Tuning.HealRadius)) {
            return &*patient;
        }
    }
    return FindWorst(infantry, healer, Tuning.HealRadius);
}

void SupportRules::Help(const EntityState& provider, EntityState& patient, double rate, double dt) {
    patient.HitPoints = std::min(patient.MaxHitPoints, patient.HitPoints + rate * dt);
    authority_.TryUpdateEntity(patient);
    const UnitDefinition* unit = UnitDefinitions::TryGet(provider.DefinitionId);
    help_[patient.Key] = {.Recipient = patient.Key,
                          .Owner = patient.Owner,
                          .Provider = provider.Key,
                          .IsHealing = unit && unit->Heals,
                          .RemainingSeconds = MissingHitPoints(patient) / rate};
}

void SupportRules::TriggerMines(const std::vector<EntityState>& entities) {
    for (const EntityState& entity : entities) {
        const BuildingDefinition* definition =
            entity.Key.Kind == EntityKind::Building ? BuildingDefinitions::TryGet(entity.DefinitionId) : nullptr;
        if (definition && definition->IsMine && IsFinished(entity.Key)) {
            combat_.TriggerMine(entity.Key);
        }
    }
}

std::vector<SupportSnapshot> SupportRules::SnapshotSupport() const {
    const MatchState& state = authority_.State();
    std::map<EntityKey, SupportSnapshot> running = help_;
    for (const auto& [building, repair] : paidRepairs_) {
        running[building] = {
            .Recipient = building, .Owner = repair.Owner, .RemainingSeconds = repair.Remaining / repair.Rate};
    }
    const auto isOf = [&](std::int64_t owner, const EntityKey& key) {
        const auto entity = state.TryGetLiving(key);
        return entity && entity->Owner == owner;
    };
    std::vector<SupportSnapshot> snapshots;
    for (const auto& [recipient, help] : running) {
        if (isOf(help.Owner, recipient) && IsDamaged(*state.TryGetEntity(recipient)) &&
            (!help.Provider || isOf(help.Owner, *help.Provider))) {
            snapshots.push_back(help);
        }
    }
    return snapshots;
}

}  // namespace Ordovan::Rules
