#include "Rules/ReclaimCommands.h"

#include <algorithm>

#include "Match/Economy/SpoilsConfig.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Rules {

std::vector<EntityState> ReclaimCommands::EngineersOf(const CommandExecution& execution) const {
    std::vector<EntityState> engineers;
    for (const EntityKey& key : execution.OwnedSelection) {
        const auto unit = execution.State.TryGetLiving(key);
        if (unit && UnitDefinitions::Has(unit->DefinitionId, &UnitDefinition::IsEngineer)) {
            engineers.push_back(*unit);
        }
    }
    return engineers;
}

std::vector<EntityState> ReclaimCommands::FreeEngineersOf(const CommandExecution& execution) const {
    std::vector<EntityState> engineers = EngineersOf(execution);
    std::erase_if(engineers, [this](const EntityState& engineer) {
        return rules_.Orders.Book.Doing<Task::Reclaim>(engineer.Key) != nullptr;
    });
    return engineers;
}

std::optional<WreckSnapshot> ReclaimCommands::FindWreck(const EntityState& engineer) const {
    std::vector<WreckSnapshot> wrecks = rules_.Wrecks.Snapshot();
    for (const Reclaimer& other : rules_.Reclaimers.Snapshot()) {
        std::erase_if(wrecks, [&](const WreckSnapshot& wreck) { return wreck.Id == other.Wreck; });
    }
    const WreckSnapshot* wreck =
        SpoilsConfig::FindReclaimable(wrecks, engineer.Position, SpoilsConfig::ReclaimSearchRadius);
    return wreck ? std::optional(*wreck) : std::nullopt;
}

SafeRefusal ReclaimCommands::Validate(const CommandExecution& execution) {
    if (EngineersOf(execution).empty()) {
        return SafeRefusal::MissingPrerequisites;
    }
    const std::vector<EntityState> engineers = FreeEngineersOf(execution);
    if (engineers.empty()) {
        return SafeRefusal::None;
    }
    if (!rules_.Economy.HasCredits(execution.Actor->Owner(), SpoilsConfig::ReclaimMinArmCredits)) {
        return SafeRefusal::InsufficientCredits;
    }
    const auto hasWork = [this](const EntityState& engineer) { return FindWreck(engineer).has_value(); };
    return std::ranges::any_of(engineers, hasWork) ? SafeRefusal::None : SafeRefusal::ProducerUnavailable;
}

void ReclaimCommands::Commit(const CommandExecution& execution) {
    OrderBook& book = rules_.Orders.Book;
    const std::vector<EntityState> engineers = FreeEngineersOf(execution);
    if (engineers.empty()) {
        for (const EntityState& engineer : EngineersOf(execution)) {
            book.Finish(engineer.Key);
        }
    }
    for (const EntityState& engineer : engineers) {
        const auto wreck = FindWreck(engineer);
        if (wreck && book.Doing<Task::Deed>(engineer.Key)) {
            // The rest of his orders still stands.
            book.Change(engineer.Key, rules_.Reclaimers.OrderFor(*wreck, engineer));
        } else if (wreck) {
            book.Give(engineer.Key, rules_.Reclaimers.OrderFor(*wreck, engineer));
        }
    }
}

void ReclaimCommands::PassOrdersOn(const EntityKey& engineer, const EntityKey& vehicle) {
    OrderBook& book = rules_.Orders.Book;
    const UnitRecord* record = book.Find(engineer);
    const UnitDefinition& definition = UnitDefinitions::Get(rules_.State().TryGetEntity(vehicle)->DefinitionId);
    if (!record || definition.IsHarvester) {
        return;
    }
    for (const UnitOrder& order : record->Next) {
        const auto* move = order.As<Task::Move>();
        const auto* escort = order.As<Task::Escort>();
        if (escort || (move && order.BuildingAt && definition.Damage > 0)) {
            const WorldPosition& place = escort ? escort->Shown : move->Shown;
            book.Append(vehicle, {Task::AttackMove{place}, place});
        } else if (move) {
            book.Append(vehicle, {Task::Move{.Shown = move->Shown}, order.TargetPos});
        }
    }
}

}  // namespace Ordovan::Rules
