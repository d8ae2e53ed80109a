/*
 * Turns a step of the lesson into a position on the battlefield, using the current picture, the
 * selection and the scene's entities. Of picks what matters next and leaves the work to TargetOf,
 * SoldierNear, MarkedSoldier and Site. The lesson's own anchors stand in for targets and the
 * marked soldier while the scene has no position for them. Between calls just the building site is
 * remembered, so that it doesn't jump about.
 */
#include "UI/Battle/Modes/LessonPlaces.h"

#include <algorithm>

#include "Definitions/BuildingDefinitions.h"
#include "Match/Entities/McvConfig.h"
#include "Match/Map/FindAround.h"
#include "UI/Battle/Base/PlacementTool.h"

namespace Ordovan::UI {

using namespace Match;

// Of several unfinished ones, the first in the picture's order is taken.
std::optional<EntityKey> FindRisingBarracks(const PlayerPicture& picture) {
    const auto barracks = std::ranges::find_if(*picture.Buildings, [](const BuildingSnapshot& building) {
        return !building.IsBuilt && building.DefinitionId == LessonBuilding;
    });
    return barracks == picture.Buildings->end() ? std::nullopt : std::optional(barracks->Key);
}

bool HoldsLessonBuilding(const BattleDesk& desk) {
    // The cast gives null both without a tool and with one of another kind, so either counts as
    // not holding it.
    const auto* placement = dynamic_cast<const PlacementTool*>(desk.Controls.Tool());
    return placement && placement->Armed() == LessonBuilding;
}

bool HoldsSomethingElse(const BattleDesk& desk) {
    return desk.Controls.Tool() && !HoldsLessonBuilding(desk);
}

bool IsSoldierComing(const PlayerPicture& picture) {
    // One item in one queue is enough, whatever it is.
    return std::ranges::any_of(*picture.Queues,
                               [](const ProductionQueueSnapshot& queue) { return !queue.Items.empty(); });
}

std::vector<WorldPosition> LessonPlaces::All() const {
    const auto& anchors = lesson_.Anchors();
    return anchors ? std::vector{anchors->Squad, anchors->Target, anchors->Outpost} : std::vector<WorldPosition>();
}

// Not const, since Site() may store a new site.
std::optional<WorldPosition> LessonPlaces::Of(LessonStep step) {
    switch (step) {
        case LessonStep::Select:
            return MarkedSoldier();
        case LessonStep::Attack:
        case LessonStep::Conquer: {
            // Whoever is to fight there has to be selected first.
            const auto target = TargetOf(step);
            // While no soldier is selected, the answer is the one nearest to the target; once one
            // is, it changes to the target itself. If no soldier can be found, it is the target at
            // once.
            const auto soldier = target && !IsSoldierSelected() ? SoldierNear(*target) : std::nullopt;
            return soldier ? soldier : target;
        }
        case LessonStep::Build: {
            // A barracks that is already ordered comes before any free site.
            if (const auto barracks = FindRisingBarracks(*desk_.Match.Picture())) {
                return Find(*barracks);
            }
            // With touch, there is no site to show until some tool is in hand; otherwise it is
            // shown from the start.
            const auto site = desk_.Controls.Tool() || !desk_.Look.Touch ? Site() : std::nullopt;
            return site ? std::optional(site->Centre(desk_.Match.Map()->GridSize())) : std::nullopt;
        }
        case LessonStep::Harvest: {
            const auto& harvesters = *desk_.Match.Picture()->Harvesters;
            return harvesters.empty() ? std::nullopt : Find(harvesters.front().Key);
        }
        case LessonStep::Recruit:
            break;
    }
    return std::nullopt;
}

std::optional<WorldPosition> LessonPlaces::TargetOf(LessonStep step) const {
    const TrainingScenario scenario = lesson_.Snapshot().Scenario;
    return step == LessonStep::Attack    ? Find(scenario.Target, &TrainingAnchors::Target)
           : step == LessonStep::Conquer ? Find(scenario.Outpost, &TrainingAnchors::Outpost)
                                         : std::nullopt;
}

std::optional<WorldPosition> LessonPlaces::MarkedSoldier() const {
    return Find(lesson_.Snapshot().Scenario.MarkedUnit, &TrainingAnchors::Squad);
}

std::optional<WorldPosition> LessonPlaces::SoldierNear(const WorldPosition& place) const {
    std::optional<WorldPosition> nearest;
    for (const auto& [key, unit] : desk_.Controls.Selecting.OwnUnits()) {
        const auto there = unit->DefinitionId == LessonSoldier ? Find(key) : std::nullopt;
        // On equal distance the earlier one stays: of soldiers 30, 20 and 20 away, the second is
        // returned. Those without an anchor in the scene are skipped.
        if (there && !(nearest && GroundDistance(*nearest, place) <= GroundDistance(*there, place))) {
            nearest = there;
        }
    }
    return nearest;
}

std::optional<CellRectangle> LessonPlaces::Site() {
    // Cells around the construction yard.
    constexpr int Reach = 12;
    const auto isFree = [this](CellCoordinate cell) {
        return desk_.Sites.Check(*desk_.Match.Picture(), LessonBuilding, cell) == SafeRefusal::None;
    };
    const auto& buildings = *desk_.Match.Picture()->Buildings;
    const auto yard = std::ranges::find(buildings, Name(McvConfig::YardId), &BuildingSnapshot::DefinitionId);
    // A new search is made just when no site is remembered or the remembered one is refused by
    // now. Without a yard there is nothing to search around, and site_ stays as it was.
    if (yard != buildings.end() && !(site_ && isFree(*site_))) {
        site_ = FindAround({yard->Footprint.X, yard->Footprint.Z}, 0, Reach, isFree);
    }
    const BuildingDefinition& barracks = BuildingDefinitions::Get(LessonBuilding);
    return site_ ? std::optional(CellRectangle{site_->X, site_->Z, barracks.FootprintX, barracks.FootprintZ})
                 : std::nullopt;
}

std::optional<WorldPosition> LessonPlaces::Find(const EntityKey& key) const {
    // The height is that of the entity's top, not of the ground; LessonPointer halves it to ring a
    // soldier's middle.
    const auto anchor = desk_.Scene.Entities.TryGetAnchor(key, Presentation::Anchor::Top);
    return anchor ? std::optional(WorldPosition{anchor->x, anchor->y, anchor->z}) : std::nullopt;
}

std::optional<WorldPosition> LessonPlaces::Find(const EntityKey& key, WorldPosition TrainingAnchors::*otherwise) const {
    const auto seen = Find(key);
    const auto& anchors = lesson_.Anchors();
    // The position in the scene wins. Without one, the given member of the anchors is used, and
    // before the anchors exist the result is none.
    return seen || !anchors ? seen : std::optional((*anchors).*otherwise);
}

bool LessonPlaces::IsSoldierSelected() const {
    const auto units = desk_.Controls.Selecting.OwnUnits();
    // One soldier among the selected is enough. Keys that aren't among the player's own units are
    // passed over.
    return std::ranges::any_of(desk_.Controls.Selection.SelectedUnits(), [&](const EntityKey& key) {
        const auto unit = units.find(key);
        return unit != units.end() && unit->second->DefinitionId == LessonSoldier;
    });
}

}  // namespace Ordovan::UI
