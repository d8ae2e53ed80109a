#include "Rules/Modes/TrainingRules.h"

#include <algorithm>

#include "Rules/State/LivingUnit.h"

namespace Ordovan::Rules {
namespace {

constexpr std::string_view Soldier = "Minigunner";
constexpr std::string_view OutpostType = "PowerPlant";
constexpr double RetryBackoffSeconds = 3;
constexpr double RetryingHintSeconds = 4;

}  // namespace

bool TrainingRules::Owns(std::int64_t owner, const EntityKey& key, std::string_view definitionId) const {
    const auto entity = authority_.State().TryGetLiving(key);
    return entity && entity->Owner == owner && (definitionId.empty() || entity->DefinitionId == definitionId);
}

std::vector<EntityKey> TrainingRules::Fighters() const {
    const auto entities = authority_.State().SnapshotEntities();
    std::vector<EntityKey> fighters;
    for (const EntityState& entity : *entities) {
        const UnitDefinition* unit = LivingUnit(entity);
        if (entity.Owner == human_ && unit && unit->Damage > 0 && !unit->IsHarvester) {
            fighters.push_back(entity.Key);
        }
    }
    return fighters;
}

bool TrainingRules::BindScenario(const TrainingScenario& scenario) {
    const auto target = authority_.State().TryGetLiving(scenario.Target);
    const RosterEntry* opponent = target ? authority_.State().FindPlayer(target->Owner) : nullptr;
    if (attempt_.Number > 0 || !Owns(human_, scenario.MarkedUnit, Soldier) ||
        scenario.Target.Kind != EntityKind::Unit || !opponent || opponent->Namespace != ActorNamespace::Ai ||
        !Owns(opponent->Owner, scenario.Outpost, OutpostType)) {
        return false;
    }
    scenario_ = scenario;
    opponent_ = opponent->Owner;
    // A match has one lesson.
    attempt_ = {.RunId = authority_.State().MatchUid(), .Number = 1};
    return true;
}

bool TrainingRules::Observe(const TrainingAttempt& attempt, TrainingProof proof, const EntityKey& subject) {
    if (!Accepts(attempt) || pendingReset_ || static_cast<int>(proof) != step_ || !Proves(proof, subject)) {
        return false;
    }
    if (proof == TrainingProof::Attack) {
        attackOrdered_ = true;
        needAttack_ = false;
        return true;
    }
    if (proof == TrainingProof::BuildingCompleted) {
        barracks_ = subject;
    }
    BeginStep(step_ + 1);
    return true;
}

bool TrainingRules::Proves(TrainingProof proof, const EntityKey& subject) const {
    switch (proof) {
        case TrainingProof::Selection:
            return subject == scenario_.MarkedUnit && Owns(human_, subject);
        case TrainingProof::Attack:
            return subject == scenario_.Target && Owns(opponent_, subject) && !attackOrdered_;
        case TrainingProof::BuildingCompleted:
            return Owns(human_, subject, "Barracks");
        case TrainingProof::Economy:
            return Owns(human_, subject, "Refinery") && HasBarracks();
        case TrainingProof::UnitProduced:
            return Owns(human_, subject, Soldier) && std::ranges::count(former_, subject) == 0 && HasBarracks();
        case TrainingProof::OutpostResolved:
            return subject == scenario_.Outpost && !Owns(opponent_, subject);
    }
    return false;
}

void TrainingRules::BeginStep(int step) {
    step_ = step;
    if (step_ == Steps) {
        return;
    }
    ++attempt_.Number;
    attackOrdered_ = false;
    needAttack_ = false;
    resetFailed_ = false;
    retryingUntil_.reset();
    former_ = Fighters();
    const auto proof = static_cast<TrainingProof>(step_);
    if (proof == TrainingProof::BuildingCompleted || proof == TrainingProof::UnitProduced) {
        pendingReset_ = TrainingResetReason::Prerequisite;
    }
}

void TrainingRules::Tick() {
    if (!IsTeaching()) {
        return;
    }
    now_ = authority_.Now();
    if (retryingUntil_ && now_ >= *retryingUntil_) {
        retryingUntil_.reset();
    }
    switch (static_cast<TrainingProof>(step_)) {
        case TrainingProof::Selection:
            if (MayReset() && !Owns(human_, scenario_.MarkedUnit)) {
                pendingReset_ = TrainingResetReason::Auto;
            }
            return;
        case TrainingProof::Attack:
            if (!Owns(opponent_, scenario_.Target)) {
                // Soldiers shoot by themselves at whoever is near. Once is enough to tell the player to order it.
                if (attackOrdered_ || needAttack_) {
                    return BeginStep(step_ + 1);
                }
                if (MayReset()) {
                    needAttack_ = true;
                    pendingReset_ = TrainingResetReason::TargetLost;
                }
                return;
            }
            break;
        case TrainingProof::Economy:
        case TrainingProof::UnitProduced:
            if (!HasBarracks()) {
                BeginStep(static_cast<int>(TrainingProof::BuildingCompleted));
            }
            return;
        case TrainingProof::OutpostResolved:
            break;
        default:
            return;
    }
    if (MayReset() && Fighters().empty()) {
        pendingReset_ = TrainingResetReason::Auto;
    }
}

void TrainingRules::ReportGapInBase() {
    const auto due = static_cast<TrainingProof>(step_);
    if (IsTeaching() && MayReset() && due >= TrainingProof::BuildingCompleted && due <= TrainingProof::UnitProduced) {
        pendingReset_ = TrainingResetReason::Prerequisite;
    }
}

bool TrainingRules::RequestRetry(const TrainingAttempt& attempt) {
    if (!Accepts(attempt) || pendingReset_) {
        return false;
    }
    pendingReset_ = TrainingResetReason::Manual;
    return true;
}

std::optional<TrainingResetPlan> TrainingRules::TryPlanReset(const TrainingAttempt& attempt) const {
    if (!Accepts(attempt) || !pendingReset_) {
        return std::nullopt;
    }
    const int current = step_ + 1;
    TrainingResetPlan plan{.Reason = *pendingReset_, .Attempt = attempt_, .RetryStep = current, .ResumeStep = current};
    if (plan.Reason == TrainingResetReason::TargetLost) {
        plan.RespawnTarget = true;
        return plan;
    }
    if (plan.Reason == TrainingResetReason::Prerequisite) {
        return plan;
    }
    switch (static_cast<TrainingProof>(step_)) {
        case TrainingProof::Selection:
        case TrainingProof::Attack:
            plan.RemoveCombatUnits = true;
            plan.SpawnSquad = SquadSize;
            plan.RestoreTargetHp = Owns(opponent_, scenario_.Target);
            plan.RespawnTarget = !plan.RestoreTargetHp;
            break;
        case TrainingProof::UnitProduced:
            plan.ResumeStep = HasBarracks() ? current : static_cast<int>(TrainingProof::BuildingCompleted) + 1;
            break;
        case TrainingProof::OutpostResolved:
            plan.SpawnSquad = std::max(0, SquadSize - static_cast<int>(Fighters().size()));
            plan.RestoreOutpostHp = Owns(opponent_, scenario_.Outpost);
            plan.RecreateOutpost = !plan.RestoreOutpostHp;
            break;
        default:
            break;
    }
    return plan;
}

bool TrainingRules::AcceptsScenario(const TrainingResetPlan& plan, const TrainingScenario& scenario) const {
    const bool hasNewSquad = plan.SpawnSquad > 0 && plan.RetryStep <= 2;
    return (scenario.MarkedUnit == scenario_.MarkedUnit ||
            (hasNewSquad && Owns(human_, scenario.MarkedUnit, Soldier))) &&
           (scenario.Target == scenario_.Target || (plan.RespawnTarget && Owns(opponent_, scenario.Target))) &&
           (scenario.Outpost == scenario_.Outpost ||
            (plan.RecreateOutpost && Owns(opponent_, scenario.Outpost, OutpostType)));
}

bool TrainingRules::CommitReset(const TrainingResetPlan& plan, const TrainingScenario& scenario) {
    if (!Accepts(plan.Attempt) || pendingReset_ != plan.Reason || !AcceptsScenario(plan, scenario)) {
        return false;
    }
    scenario_ = scenario;
    if (plan.Reason == TrainingResetReason::Manual || plan.Reason == TrainingResetReason::Auto) {
        BeginStep(plan.ResumeStep - 1);
    }
    if (plan.Reason == TrainingResetReason::Auto) {
        retryingUntil_ = now_ + RetryingHintSeconds;
    }
    pendingReset_.reset();
    resetFailed_ = false;
    return true;
}

bool TrainingRules::ReportResetFailed(const TrainingAttempt& attempt) {
    if (!Accepts(attempt) || !pendingReset_) {
        return false;
    }
    pendingReset_.reset();
    resetFailed_ = true;
    patienceUntil_ = now_ + RetryBackoffSeconds;
    return true;
}

TrainingSnapshot TrainingRules::Snapshot() const {
    return {.Valid = !isGivenUp_,
            .HasScenario = attempt_.Number > 0,
            .Attempt = attempt_,
            .Step = step_,
            .NeedAttack = needAttack_,
            .Retrying = retryingUntil_.has_value(),
            .ResetFailed = resetFailed_,
            .PendingReset = pendingReset_,
            .Scenario = scenario_};
}

}  // namespace Ordovan::Rules
