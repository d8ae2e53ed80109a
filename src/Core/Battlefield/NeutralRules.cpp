#include "Core/Battlefield/NeutralRules.h"

#include <algorithm>

#include "Core/Battlefield/V8Config.h"
#include "Core/Economy/FactionCatalog.h"

namespace Ordovan::Core {
namespace {

/// From the building's edge.
constexpr double Reach = 10;

}  // namespace

NeutralRules::NeutralRules(EconomyRules& economy, ProductionRules& production, const TeamVisibility& visibility)
    : match_(economy.Authority(), [this] { captures_.clear(); }),
      economy_(economy),
      production_(production),
      visibility_(visibility) {
    RequireSameMatch(match_.Stamp(), production.Stamp(), "ProductionRules", "production");
    RequireSameMatch(match_.Stamp(), visibility.Stamp(), "TeamVisibility", "visibility");
}

bool NeutralRules::IsPossible(const EntityKey& key, const Capture& capture) const {
    const MatchState& state = match_.State();
    const auto engineer = state.TryGetLiving(key);
    const auto building = state.TryGetLiving(capture.Building);
    if (!match_.IsCurrent() || !match_.Authority().Admitted(capture.Actor) || !engineer || !building) {
        return false;
    }
    const int team = capture.Actor->Team();
    const BuildingDefinition* definition =
        FactionCatalog::TryBuildingFor(state, building->Owner, building->DefinitionId);
    return engineer->Owner == capture.Actor->Owner() && V8Config::IsEngineer(engineer->DefinitionId) &&
           building->Owner == capture.BuildingOwner && state.TeamOf(building->Owner) != team && definition &&
           !definition->IsMine && economy_.Buildings().TryGetBuildingSnapshot(building->Key) &&
           visibility_.IsVisible(team, *building);
}

bool NeutralRules::TryBeginCapture(const ActorHandle& actor, const EntityKey& engineer, const EntityKey& building) {
    const auto target = match_.State().TryGetLiving(building);
    const Capture capture{actor, building, target ? target->Owner : 0};
    if (!IsPossible(engineer, capture)) {
        return false;
    }
    captures_[engineer] = capture;
    return true;
}

bool NeutralRules::IsInReach(const EntityKey& key, const WorldPosition& place) const {
    const auto building = economy_.Buildings().TryGetBuildingSnapshot(key);
    if (!building) {
        return false;
    }
    const double cell = match_.State().GridSize();
    const double half = std::max(building->Footprint.Width, building->Footprint.Height) * cell / 2;
    return GroundDistance(building->Footprint.Centre(cell), place) <= half + Reach;
}

void NeutralRules::Tick() {
    // Who takes a building spoils it for those who come later.
    for (const auto& [engineer, capture] : std::map(captures_)) {
        if (!IsPossible(engineer, capture)) {
            captures_.erase(engineer);
        } else if (IsInReach(capture.Building, match_.State().TryGetEntity(engineer)->Position)) {
            captures_.erase(engineer);
            TakeOver(engineer, capture);
        }
    }
}

void NeutralRules::TakeOver(const EntityKey& engineer, const Capture& capture) {
    const std::int64_t owner = capture.Actor->Owner();
    if (!economy_.Buildings().TryTransferOwnership(match_.Stamp(), capture.Building, capture.BuildingOwner, owner)) {
        return;
    }
    production_.ClearQueue(capture.Building);
    match_.Authority().RemoveEntity(engineer);
    // Power and storage change hands at once.
    economy_.EconomyTick(0);
    const auto building = match_.State().TryGetEntity(capture.Building);
    const BuildingDefinition* definition =
        building ? FactionCatalog::TryBuildingFor(match_.State(), owner, building->DefinitionId) : nullptr;
    if (definition && definition->CaptureBonus > 0) {
        economy_.AddCredits(owner, definition->CaptureBonus);
    }
}

std::vector<NeutralCaptureSnapshot> NeutralRules::SnapshotCaptures() const {
    std::vector<NeutralCaptureSnapshot> snapshots;
    for (const auto& [engineer, capture] : captures_) {
        if (IsPossible(engineer, capture)) {
            snapshots.push_back({.Stamp = match_.Stamp(),
                                 .Engineer = engineer,
                                 .Target = capture.Building,
                                 .Owner = capture.Actor->Owner()});
        }
    }
    return snapshots;
}

}  // namespace Ordovan::Core
