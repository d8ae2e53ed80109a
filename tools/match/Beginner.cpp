#include "Beginner.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Definitions/BuildingDefinitions.h"
#include "Definitions/UnitDefinitions.h"
#include "Match/Entities/GroundVector.h"
#include "Match/Entities/IdsOf.h"
#include "Match/Map/FindAround.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Tools {

using namespace Match;
using namespace Rules;
namespace {

/// Between two things that the beginner does.
constexpr double Pause = 6;
constexpr std::size_t Soldiers = 4;
constexpr std::size_t Tanks = 12;
/// With so few, an attack is over.
constexpr std::size_t TooFew = 3;
/// An enemy so near to a building is one that the beginner minds.
constexpr double HomeRadius = 50;
constexpr int SiteRings = 20;

}  // namespace

void Beginner::Play() {
    if (match_.Rules().Clock.Now < nextLookAt_) {
        return;
    }
    nextLookAt_ = match_.Rules().Clock.Now + Pause;
    picture_ = seat_.TakePicture();
    if (!TryBuild()) {
        TryTrain();
    }
    LeadTanks();
}

bool Beginner::Owns(std::string_view type) const {
    return std::ranges::count(*picture_->Buildings, Name(type), &BuildingSnapshot::DefinitionId) > 0;
}

std::vector<EntityKey> Beginner::Own(std::string_view unitType) const {
    std::vector<EntityKey> units;
    for (const auto& entity : *picture_->View->Entities) {
        if (entity->Owner == seat_.Owner() && entity->DefinitionId == Name(unitType)) {
            units.push_back(entity->Key);
        }
    }
    return units;
}

bool Beginner::TryBuild() {
    const auto wanted = [&]() -> std::string_view {
        if (picture_->Economy.EnergyConsumed > picture_->Economy.EnergyProduced) {
            return "PowerPlant";
        }
        constexpr std::array<std::string_view, 4> base{"PowerPlant", "Refinery", "Barracks", "WarFactory"};
        const auto missing = std::ranges::find_if(base, [&](std::string_view type) { return !Owns(type); });
        return missing == base.end() ? "" : *missing;
    }();
    const bool isBuilding = !std::ranges::all_of(*picture_->Buildings, &BuildingSnapshot::IsBuilt);
    if (wanted.empty() || isBuilding || picture_->Buildings->empty() ||
        picture_->Economy.Credits < BuildingDefinitions::Get(wanted).Cost) {
        return false;
    }
    // The colour under the pointer tells where it can stand.
    const auto home =
        std::ranges::find(*picture_->Buildings, Name("ConstructionYard"), &BuildingSnapshot::DefinitionId);
    const CellRectangle& yard = (home == picture_->Buildings->end() ? picture_->Buildings->begin() : home)->Footprint;
    const auto site = FindAround({yard.X, yard.Z}, 1, SiteRings, [&](CellCoordinate cell) {
        return match_.Rules().Buildings.CheckPlacement(seat_.Owner(), wanted, cell) == SafeRefusal::None;
    });
    if (site) {
        seat_.Submit(CommandKind::PlaceBuilding, Payload::Placement{std::string(wanted), site->X, site->Z});
    }
    return site.has_value();
}

bool Beginner::TryTrain() {
    const std::string_view wanted = Own("Minigunner").size() < Soldiers && !Owns("WarFactory") ? "Minigunner"
                                    : Own("Harvester").empty()                                 ? "Harvester"
                                                                                               : "MediumTank";
    const UnitDefinition& unit = UnitDefinitions::Get(wanted);
    for (const ProductionQueueSnapshot& queue : *picture_->Queues) {
        const auto building = picture_->View->Find(queue.BuildingKey);
        if (building && building->DefinitionId == unit.ProducedAt && queue.Items.empty() &&
            picture_->Economy.Credits >= unit.Cost) {
            seat_.Submit(CommandKind::ProduceUnit, Payload::Production{queue.BuildingKey, std::string(wanted)});
            return true;
        }
    }
    return false;
}

void Beginner::LeadTanks() {
    const std::vector<EntityKey> tanks = Own("MediumTank");
    isAttacking_ = isAttacking_ ? tanks.size() >= TooFew : tanks.size() >= Tanks;
    if (tanks.empty()) {
        return;
    }
    if (isAttacking_) {
        if (const auto target = FindTarget(picture_->View->Find(tanks.front())->Position)) {
            Send(tanks, *target);
        }
    } else if (const auto intruder = FindIntruder()) {
        Send(tanks, *intruder);
    }
}

std::optional<WorldPosition> Beginner::FindIntruder() const {
    for (const auto& entity : *picture_->View->Entities) {
        const bool isEnemy = entity->Team != 0 && entity->Team != seat_.Team() && entity->Key.Kind == EntityKind::Unit;
        if (isEnemy && std::ranges::any_of(*picture_->View->Entities, [&](const auto& own) {
                return own->Owner == seat_.Owner() && own->Key.Kind == EntityKind::Building &&
                       GroundDistance(own->Position, entity->Position) < HomeRadius;
            })) {
            return entity->Position;
        }
    }
    return std::nullopt;
}

std::optional<WorldPosition> Beginner::FindTarget(const WorldPosition& from) const {
    std::optional<WorldPosition> nearest;
    for (const auto& entity : *picture_->View->Entities) {
        // Derricks are left to engineers.
        const bool isTarget = entity->Team != 0 && entity->Team != seat_.Team() &&
                              entity->Key.Kind == EntityKind::Building && entity->DefinitionId != "OilDerrick";
        if (isTarget && (!nearest || GroundDistance(entity->Position, from) < GroundDistance(*nearest, from))) {
            nearest = entity->Position;
        }
    }
    if (nearest) {
        return nearest;
    }
    for (const BaseSite& site : match_.Rules().Setup.Blueprint->BaseSites()) {
        if (site.TeamId != seat_.Team()) {
            return site.Position;
        }
    }
    return std::nullopt;
}

void Beginner::Send(const std::vector<EntityKey>& units, const WorldPosition& place) {
    std::vector<std::int64_t> ids = IdsOf(units);
    ids.resize(std::min(ids.size(), static_cast<std::size_t>(CoreLimits::MaxSelection)));
    seat_.Submit(CommandKind::AttackMove, Payload::UnitsAt{std::move(ids), place});
}

}  // namespace Ordovan::Tools
