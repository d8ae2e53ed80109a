#include "Hosting/Modes/TrainingCoach.h"

#include "Rules/MatchRules.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;

namespace {

/// Steps that may be found done in one tick, one after the other.
constexpr int MaxStepsPerTick = 8;
/// The step on crystal stands at least for so long: a harvester may unload just as it begins.
constexpr double ReadSeconds = 5;

}  // namespace

TrainingCoach::TrainingCoach(MatchRules& rules)
    : rules_(rules),
      referee_(*rules.Training),
      field_(rules),
      commands_(rules.Router.Completed.Subscribe([this](const ActorContext& actor, const CommandRequest& request,
                                                        const CommandResult& result) {
          const bool isAttack = request.Kind == CommandKind::AttackMove || request.Kind == CommandKind::AttackTarget ||
                                request.Kind == CommandKind::AttackStructure;
          if (isAttack && actor.Owner() == rules_.Setup.HumanOwner && result.Status == CommandStatus::Accepted) {
              ReportAttack();
          }
      })),
      production_(rules.Arrivals.Produced.Subscribe(
          [this](const EntityKey& unit, const EntityKey& producer) { ReportProduced(unit, producer); })) {
    rules.Harvesters.DepositHook = [this](std::int64_t owner, double) {
        // What came earlier doesn't count, or nobody would ever see this step.
        const bool isDue = Snapshot().Step == static_cast<int>(TrainingProof::Economy);
        hasDeposited_ |= isDue && owner == rules_.Setup.HumanOwner;
    };
    // Newcomers don't know that one that they have moved waits for orders.
    rules.Harvesters.WaitsForOrders = false;
    // They are not sent into the dark.
    rules.Visibility.ExtraVisionSources.push_back([this] {
        const bool isSentOut = Snapshot().Step == static_cast<int>(TrainingProof::OutpostResolved);
        return isSentOut ? std::vector{field_.SightOfOutpost()} : std::vector<VisionSource>();
    });
}

void TrainingCoach::Start() {
    bool isReady = false;
    const bool ran = rules_.Faults.Guard("training ground", [&] {
        const auto scenario = field_.TryPrepare();
        isReady = scenario && referee_.BindScenario(*scenario);
    });
    if (!ran || !isReady) {
        referee_.GiveUp();
    }
}

void TrainingCoach::Tick() {
    for (int pass = 0; pass < MaxStepsPerTick; ++pass) {
        const TrainingSnapshot before = Snapshot();
        ReportState();
        if (field_.Anchors() && !field_.IsBaseWhole()) {
            referee_.ReportGapInBase();
        }
        referee_.Tick();
        ResetIfNeeded();
        const TrainingSnapshot after = Snapshot();
        if (after.Completed() || (after.Step == before.Step && after.Attempt == before.Attempt)) {
            break;
        }
    }
    if (Snapshot().Completed() && !completedAt_) {
        completedAt_ = rules_.Clock.Now;
    }
}

void TrainingCoach::ReportAttack() {
    const TrainingSnapshot lesson = Snapshot();
    referee_.Observe(lesson.Attempt, TrainingProof::Attack, lesson.Scenario.Target);
}

void TrainingCoach::ReportProduced(const EntityKey& unit, const EntityKey& producer) {
    const auto building = rules_.State().TryGetEntity(producer);
    if (building && building->DefinitionId == "Barracks") {
        referee_.Observe(Snapshot().Attempt, TrainingProof::UnitProduced, unit);
    }
}

void TrainingCoach::ReportState() {
    // The referee takes only what proves the current step.
    const TrainingSnapshot lesson = Snapshot();
    if (!readAt_ && lesson.Step == static_cast<int>(TrainingProof::Economy)) {
        readAt_ = rules_.Clock.Now + ReadSeconds;
    }
    for (const BuildingSnapshot& building : rules_.Buildings.SnapshotBuildings()) {
        if (building.Owner != rules_.Setup.HumanOwner || !building.IsBuilt) {
            continue;
        }
        if (building.DefinitionId == "Barracks") {
            referee_.Observe(lesson.Attempt, TrainingProof::BuildingCompleted, building.Key);
        } else if (building.DefinitionId == "Refinery" && hasDeposited_ && rules_.Clock.Now >= readAt_) {
            referee_.Observe(lesson.Attempt, TrainingProof::Economy, building.Key);
        }
    }
    referee_.Observe(lesson.Attempt, TrainingProof::OutpostResolved, lesson.Scenario.Outpost);
}

void TrainingCoach::ResetIfNeeded() {
    const TrainingSnapshot lesson = Snapshot();
    const auto plan = referee_.TryPlanReset(lesson.Attempt);
    if (!plan) {
        return;
    }
    bool isReset = false;
    const bool ran = rules_.Faults.Guard("training reset", [&] {
        const auto scenario = field_.TryRestore(*plan, lesson.Scenario);
        isReset = scenario && referee_.CommitReset(*plan, *scenario);
    });
    if (!ran || !isReset) {
        referee_.ReportResetFailed(lesson.Attempt);
    }
    rules_.RefreshFog();
}

bool TrainingCoach::IsOver() const {
    return completedAt_ && rules_.Clock.Now >= *completedAt_ + TrainingRules::CompleteDelaySeconds;
}

}  // namespace Ordovan::Hosting
