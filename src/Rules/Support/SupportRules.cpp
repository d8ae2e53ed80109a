#include "Rules/Support/SupportRules.h"

#include <algorithm>
#include <utility>

#include "Definitions/GameDefinition.h"

namespace Ordovan::Rules {
namespace {

constexpr const GameDefinition& Tuning = GameDefinition::Default;
/// How far from its post a free unit helps others.
constexpr double VisitRadius = 60;
/// For so many seconds it then stays: under fire, they soon need it again.
constexpr double VisitSeconds = 5;

bool IsDamaged(const EntityState& entity) {
    return entity.IsAlive() && entity.HitPoints < entity.MaxHitPoints;
}

double MissingHitPoints(const EntityState& entity) {
    return entity.MaxHitPoints - entity.HitPoints;
}

/// Whom a provider may help: units their whole side, but not themselves, and depots their owner's.
bool IsInReach(const MatchState& state, const EntityState& provider, const EntityState& patient, double reach) {
    const bool isTheirs =
        provider.Key.Kind == EntityKind::Building
            ? patient.Owner == provider.Owner
            : patient.Key != provider.Key && state.TeamOf(patient.Owner) == state.TeamOf(provider.Owner);
    return isTheirs && IsDamaged(patient) && GroundDistance(provider.Position, patient.Position) <= reach;
}

bool IsHarvester(const EntityState& unit) {
    return UnitDefinitions::Has(unit.DefinitionId, &UnitDefinition::IsHarvester);
}

/// Nobody goes anywhere for a wall or a mine.
bool IsCheap(const EntityState& building) {
    const BuildingDefinition& definition = BuildingDefinitions::Get(building.DefinitionId);
    return definition.IsWall || definition.IsMine;
}

/// The one with the least of its health, first among the provider's own; of two equal ones the older. Null when nobody
/// needs help.
EntityState* FindWorst(
    const MatchState& state, std::vector<EntityState>& patients, const EntityState& provider, double reach,
    bool (*isLeftOut)(const EntityState& patient) = [](const EntityState&) { return false; }) {
    EntityState* worst = nullptr;
    std::pair least{true, 1.0};
    for (EntityState& patient : patients) {
        const std::pair choice{patient.Owner != provider.Owner, patient.HitPoints / patient.MaxHitPoints};
        if (choice < least && IsInReach(state, provider, patient, reach) && !isLeftOut(patient)) {
            worst = &patient;
            least = choice;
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

void SupportRules::Tick(double dt) {
    help_.clear();
    std::erase_if(posts_, [this](const auto& post) { return !authority_.State().TryGetLiving(post.first); });
    const auto entities = authority_.State().SnapshotEntities();
    Ward ward = FindPatients(*entities);
    for (const EntityState& provider : *entities) {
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

SupportRules::Ward SupportRules::FindPatients(const std::vector<EntityState>& entities) const {
    Ward ward;
    for (const EntityState& entity : entities) {
        if (!IsDamaged(entity)) {
            continue;
        }
        if (entity.Key.Kind == EntityKind::Building) {
            if (buildings_.IsFinished(entity.Key)) {
                ward.Buildings.push_back(entity);
            }
        } else if (const UnitDefinition* unit = UnitDefinitions::TryGet(entity.DefinitionId)) {
            (unit->Category == UnitCategory::Infantry ? ward.Infantry : ward.Vehicles).push_back(entity);
        }
    }
    return ward;
}

void SupportRules::HelpAsUnit(const EntityState& provider, Ward& ward, double dt) {
    const UnitDefinition* unit = UnitDefinitions::TryGet(provider.DefinitionId);
    if (!unit || (!unit->Heals && !unit->Repairs) || IsPassive(provider.Key)) {
        return;
    }
    EntityState* patient = nullptr;
    if (unit->Heals) {
        patient = Pick(provider, ward.Infantry, Tuning.HealRadius, PreferredHealTarget(provider.Key));
        if (patient) {
            Help(provider, *patient, Tuning.HealRate, dt);
        }
    } else {
        patient = FindWorst(authority_.State(), ward.Vehicles, provider, Tuning.RepairRadius);
        patient = patient ? patient : FindWorst(authority_.State(), ward.Buildings, provider, Tuning.RepairRadius);
        if (patient) {
            Help(provider, *patient, Tuning.RepairVehicleFractionPerSecond * patient->MaxHitPoints, dt);
        }
    }
    Visit(provider, *unit, ward, patient != nullptr);
}

void SupportRules::Visit(const EntityState& provider, const UnitDefinition& definition, Ward& ward, bool isHelping) {
    if (!IsFree(provider.Key)) {
        posts_.erase(provider.Key);
        return;
    }
    const auto post = posts_.find(provider.Key);
    const bool isAway = post != posts_.end();
    if (isHelping) {
        if (isAway) {
            TrySend(provider, provider.Position);
            post->second.HelpedAt = authority_.Now();
        }
        return;
    }
    EntityState home = provider;
    home.Position = isAway ? post->second.Place : provider.Position;
    // Harvesters come home by themselves: whoever shoots at one would draw all helpers out to its field.
    const EntityState* patient =
        FindWorst(authority_.State(), definition.Heals ? ward.Infantry : ward.Vehicles, home, VisitRadius, IsHarvester);
    if (!patient && definition.Repairs) {
        patient = FindWorst(authority_.State(), ward.Buildings, home, VisitRadius, IsCheap);
        // A building stands more than a truck, and is still there when the enemy has left.
        patient = patient && IsSafe(provider, patient->Position) ? patient : nullptr;
    }
    if (patient && TrySend(provider, patient->Position)) {
        posts_.try_emplace(provider.Key, Post{provider.Position});
    } else if (isAway && authority_.Now() >= post->second.HelpedAt + VisitSeconds) {
        TrySend(provider, home.Position);
        posts_.erase(post);
    }
}

void SupportRules::HelpAsBuilding(const EntityState& provider, Ward& ward, double dt) {
    if (!IsDepot(provider) || !buildings_.IsFinished(provider.Key)) {
        return;
    }
    // One vehicle after the other: a whole army needn't wait until all are repaired. Under fire, the worst comes first.
    const auto begun = begun_.find(provider.Key);
    const auto before = begun != begun_.end() ? authority_.State().TryGetLiving(begun->second.Key) : std::nullopt;
    const bool goesOn = before && before->HitPoints >= begun->second.HitPoints;
    EntityState* vehicle =
        Pick(provider, ward.Vehicles, Tuning.RepairRadius, goesOn ? std::optional(before->Key) : std::nullopt);
    if (vehicle) {
        Help(provider, *vehicle, Tuning.RepairRate, dt);
        begun_[provider.Key] = *vehicle;
    }
    if (EntityState* building = FindWorst(authority_.State(), ward.Buildings, provider, Tuning.RepairRadius)) {
        Help(provider, *building, Tuning.RepairRate, dt);
    }
}

bool SupportRules::IsDepot(const EntityState& entity) {
    return entity.IsAlive() && BuildingDefinitions::Has(entity.DefinitionId, &BuildingDefinition::RepairsUnits);
}

bool SupportRules::IsAtDepot(const EntityState& vehicle) const {
    const auto entities = authority_.State().SnapshotEntities();
    return IsDamaged(vehicle) && std::ranges::any_of(*entities, [&](const EntityState& entity) {
               return IsDepot(entity) && IsInReach(authority_.State(), entity, vehicle, Tuning.RepairRadius);
           });
}

EntityState* SupportRules::Pick(const EntityState& provider, Patients& patients, double reach,
                                const std::optional<EntityKey>& preferred) const {
    const MatchState& state = authority_.State();
    const auto patient = preferred ? std::ranges::find(patients, *preferred, &EntityState::Key) : patients.end();
    return patient != patients.end() && IsInReach(state, provider, *patient, reach)
               ? &*patient
               : FindWorst(state, patients, provider, reach);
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

bool SupportRules::IsHelping(const EntityKey& provider) const {
    return std::ranges::any_of(help_, [&](const auto& help) { return help.second.Provider == provider; });
}

std::vector<SupportSnapshot> SupportRules::SnapshotSupport() const {
    const MatchState& state = authority_.State();
    std::map<EntityKey, SupportSnapshot> running = help_;
    for (const SupportSnapshot& repair : repairs_.Snapshot()) {
        running[repair.Recipient] = repair;
    }
    const auto isOf = [&](std::int64_t owner, const EntityKey& key) {
        const auto entity = state.TryGetLiving(key);
        return entity && entity->Owner == owner;
    };
    std::vector<SupportSnapshot> snapshots;
    for (const auto& [recipient, help] : running) {
        if (isOf(help.Owner, recipient) && IsDamaged(*state.TryGetEntity(recipient)) &&
            (!help.Provider || state.TryGetLiving(*help.Provider))) {
            snapshots.push_back(help);
        }
    }
    return snapshots;
}

}  // namespace Ordovan::Rules
