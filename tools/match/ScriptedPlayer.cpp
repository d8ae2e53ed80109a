/*
 * Drives a human's seat from code. Play runs with each step of the match, but takes a new picture
 * and calls Act only when the pause is over. The helpers then read that one picture, so all
 * decisions of a look rest on the same moment, and orders leave through the seat. There is no
 * picture before the first look, so the helpers that read it belong inside Act.
 */
#include "ScriptedPlayer.h"

#include <algorithm>

#include "Definitions/FactionDefinitions.h"
#include "Match/Entities/IdsOf.h"
#include "Match/Map/FindAround.h"
#include "Rules/MatchRules.h"

namespace Ordovan::Tools {

using namespace Match;
using namespace Rules;
namespace {

constexpr int SiteRings = 20;

}  // namespace

ScriptedPlayer::ScriptedPlayer(Hosting::MatchSession& match, std::int64_t owner, double firstLookAt, double pause)
    : match_(match), seat_(match, owner), nextLookAt_(firstLookAt), pause_(pause) {}

void ScriptedPlayer::Play() {
    if (match_.Rules().Clock.Now >= nextLookAt_) {
        // Counted from now and not from the time that was due, so a long step is not followed by a
        // burst of looks.
        nextLookAt_ = match_.Rules().Clock.Now + pause_;
        picture_ = seat_.TakePicture();
        Act();
    }
}

int ScriptedPlayer::Count(std::string_view building) const {
    // Includes buildings that are still going up, which the picture lists with IsBuilt unset.
    return static_cast<int>(std::ranges::count(*picture_->Buildings, Name(building), &BuildingSnapshot::DefinitionId));
}

std::vector<EntityKey> ScriptedPlayer::Own(std::string_view unitType) const {
    std::vector<EntityKey> units;
    for (const auto& entity : *picture_->View->Entities) {
        if (entity->Owner == seat_.Owner() && entity->DefinitionId == Name(unitType)) {
            units.push_back(entity->Key);
        }
    }
    return units;
}

bool ScriptedPlayer::IsEnemy(const ViewEntity& entity) const {
    // Team 0 is nobody's enemy.
    return entity.Team != 0 && entity.Team != seat_.Team();
}

WorldPosition ScriptedPlayer::StartOf(bool isOwn) const {
    const auto& sites = match_.Rules().Setup.Blueprint->BaseSites();
    // With isOwn false this is the first site of any other team. The blueprint must hold a
    // matching site, as the result is used unchecked.
    return std::ranges::find_if(sites, [&](const BaseSite& site) { return (site.TeamId == seat_.Team()) == isOwn; })
        ->Position;
}

bool ScriptedPlayer::IsShortOfPower() const {
    return picture_->Economy.EnergyConsumed > picture_->Economy.EnergyProduced;
}

bool ScriptedPlayer::TryBuild(std::string_view building) {
    if (picture_->Buildings->empty() ||
        picture_->Economy.Credits < FactionDefinitions::Building(picture_->Player.Faction, building).Cost) {
        return false;
    }
    // The colour under the pointer tells where it can stand.
    const auto home =
        std::ranges::find(*picture_->Buildings, Name("ConstructionYard"), &BuildingSnapshot::DefinitionId);
    // Without a yard, the first building listed is the centre of the search.
    const CellRectangle& yard = (home == picture_->Buildings->end() ? picture_->Buildings->begin() : home)->Footprint;
    const auto site = FindAround({yard.X, yard.Z}, 1, SiteRings, [&](CellCoordinate cell) {
        // Asks the match's current rules and not the picture, which knows nothing of free ground.
        return match_.Rules().Buildings.CheckPlacement(seat_.Owner(), building, cell) == SafeRefusal::None;
    });
    if (site) {
        Order(CommandKind::PlaceBuilding, Payload::Placement{std::string(building), site->X, site->Z});
    }
    return site.has_value();
}

bool ScriptedPlayer::TryTrain(std::string_view unit, std::size_t queue) {
    const UnitDefinition& definition = FactionDefinitions::Unit(picture_->Player.Faction, unit);
    const ProductionQueueSnapshot* shortest = nullptr;
    for (const ProductionQueueSnapshot& each : *picture_->Queues) {
        const auto building = picture_->View->Find(each.BuildingKey);
        // Finds the shortest queue with room; on a tie the earlier one stays. With a limit of 2,
        // lengths 2, 1 and 1 choose the second.
        if (building && building->DefinitionId == definition.ProducedAt && each.Items.size() < queue &&
            (!shortest || each.Items.size() < shortest->Items.size())) {
            shortest = &each;
        }
    }
    if (!shortest || picture_->Economy.Credits < definition.Cost) {
        return false;
    }
    Order(CommandKind::ProduceUnit, Payload::Production{shortest->BuildingKey, std::string(unit)});
    return true;
}

void ScriptedPlayer::Send(CommandKind march, const std::vector<EntityKey>& units, const WorldPosition& place) {
    std::vector<std::int64_t> ids = IdsOf(units);
    // The first units in the list are kept. Without the minimum, resize would fill a short list up
    // with zeros as ids.
    ids.resize(std::min(ids.size(), static_cast<std::size_t>(CoreLimits::MaxSelection)));
    Order(march, Payload::UnitsAt{std::move(ids), place});
}

}  // namespace Ordovan::Tools
