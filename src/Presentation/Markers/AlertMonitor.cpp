#include "Presentation/Markers/AlertMonitor.h"

#include <utility>

#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Presentation/Units/HomeGround.h"

namespace Ordovan::Presentation {

using namespace Match;

namespace {

constexpr double BaseFirstSeconds = 10;

using Victim = BaseAlert::Victim;

/// None for soldiers and tanks that are only hit, as they are there to fight, and for mines, which are there to go off.
std::optional<Victim> VictimOf(const ViewEntity& entity, bool isLost, std::int64_t viewer, int team) {
    if (BuildingDefinitions::Has(entity.DefinitionId, &BuildingDefinition::IsMine)) {
        return std::nullopt;
    }
    const UnitDefinition* unit =
        entity.Key.Kind == EntityKind::Unit ? UnitDefinitions::TryGet(entity.DefinitionId) : nullptr;
    if (entity.Key.Kind != EntityKind::Building && !(unit && unit->IsHarvester)) {
        return isLost && entity.Owner == viewer ? std::optional(Victim::Army) : std::nullopt;
    }
    if (entity.Owner != viewer) {
        return entity.Team == team ? std::optional(Victim::Ally) : std::nullopt;
    }
    return unit ? Victim::Harvester : Victim::Base;
}

}  // namespace

std::vector<BaseAlert> AlertMonitor::Process(const std::shared_ptr<const ViewProjection>& view, double now) {
    const auto before = std::exchange(last_, view);
    alerts_.clear();
    if (before) {
        FollowFights(*view, *before, now);
        FollowTakeovers(*view, *before, now);
    }
    std::vector<BaseAlert> found;
    for (const auto& [kind, alert] : alerts_) {
        found.push_back(alert);
    }
    return found;
}

void AlertMonitor::FollowFights(const ViewProjection& view, const ViewProjection& before, double now) {
    const HomeGround home(view, owner_);
    for (const ProjectedReadout& event : *view.Readouts) {
        // A storm is no attack: there is nobody to fight.
        const bool isStorm = event.Kind == CombatReadoutKind::Hit && event.Cause == DamageCause::Lightning;
        if (!event.Target || event.Kind == CombatReadoutKind::Shot || isStorm) {
            continue;
        }
        auto victim = before.Find(*event.Target);
        victim = victim ? victim : view.Find(*event.Target);
        if (!victim) {
            continue;
        }
        auto kind = VictimOf(*victim, event.Kind == CombatReadoutKind::Destroyed, owner_, view.ViewerTeam);
        if (!kind && home.IsAttackedBy(event, *victim)) {
            kind = Victim::Base;
        }
        if (kind || victim->Owner == owner_) {
            latest_ = event.Position.value_or(victim->Position);
        }
        if (kind) {
            Raise(*kind, victim->Owner, now);
        }
    }
}

void AlertMonitor::FollowTakeovers(const ViewProjection& view, const ViewProjection& before, double now) {
    if (view.Entities == before.Entities) {
        return;
    }
    for (const auto& entity : *view.Entities) {
        const bool isOthers = entity->Key.Kind == EntityKind::Building && entity->Owner != owner_;
        const auto former = isOthers ? before.Find(entity->Key) : nullptr;
        if (former && former->Owner == owner_) {
            latest_ = entity->Position;
            Raise(Victim::Taken, owner_, now);
        }
    }
}

/// At the latest place.
void AlertMonitor::Raise(Victim kind, std::int64_t owner, double now) {
    const auto [alert, isFirst] = alerts_.try_emplace(kind, BaseAlert{.Place = *latest_, .Of = kind, .Owner = owner});
    if (!isFirst) {
        ++alert->second.Count;
    }
    if (kind == Victim::Base || kind == Victim::Harvester || kind == Victim::Taken) {
        latestAtBase_ = latest_;
        baseHitAt_ = now;
    }
}

std::optional<WorldPosition> AlertMonitor::LastAlertPosition(double now) const {
    return latestAtBase_ && now - baseHitAt_ < BaseFirstSeconds ? latestAtBase_ : latest_;
}

}  // namespace Ordovan::Presentation
