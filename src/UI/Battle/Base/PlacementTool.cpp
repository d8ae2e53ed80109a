#include "UI/Battle/Base/PlacementTool.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Match/Economy/BuildReach.h"
#include "UI/Battle/Base/TargetTool.h"

namespace Ordovan::UI {

using namespace Match;
using Engine::Vector2;

PlacementTool::PlacementTool(const BattleDesk& desk, PointerNote& note)
    : desk_(desk), note_(note), answers_(desk.Match.Answered.Subscribe([this](const CommandAnswer& answer) {
          if (answer.Kind != CommandKind::PlaceBuilding) {
              return;
          }
          if (answer.Result.Reason != SafeRefusal::None) {
              StopAwaiting();
          } else if (isLast_ && building_ != Name()) {
              // It could be built after all, as when the last credits have just come in.
              desk_.Controls.DropTool();
          }
      })) {}

void PlacementTool::Arm(Name building) {
    desk_.Controls.Take(*this);
    StopAwaiting();
    desk_.Look.Ui.ReleaseGamepad();
    Show(std::nullopt);
    building_ = building;
    isLast_ = false;
    room_.reset();
    ShowReach();
    if (desk_.Look.Touch) {
        MoveToFirstPlace(desk_, note_.Canvas());
    }
}

void PlacementTool::ShowReach() {
    const BuildingDefinition& placed = BuildingDefinitions::Get(building_);
    const PlayerPicture& picture = *desk_.Match.Picture();
    Room room;
    const auto take = [&](const CellRectangle& footprint) {
        room.Taken.push_back(placed.IsWall ? footprint : BuildGapOf(footprint));
    };
    for (const BuildingSnapshot& own : *picture.Buildings) {
        if (WidensBase(own.DefinitionId, own.IsBuilt)) {
            room.Reach.push_back(BuildRoomOf(own.Footprint, placed.FootprintX, placed.FootprintZ));
        }
        take(own.Footprint);
    }
    for (const auto& entity : *picture.View->Entities) {
        const bool isFriends = entity->Key.Kind == EntityKind::Building && entity->IsAlive &&
                               entity->Team == picture.Player.Team && entity->Owner != picture.Player.Owner;
        const BuildingDefinition* building = isFriends ? BuildingDefinitions::TryGet(entity->DefinitionId) : nullptr;
        if (building) {
            take(CellsAt(*desk_.Match.Map(), *building, entity->Position));
        }
    }
    if (room != room_) {
        desk_.Scene.Cursor.SetReach(room.Reach, room.Taken);
        room_ = std::move(room);
    }
}

bool PlacementTool::IsHeldAt(const Vector2& pixel) const {
    const auto point = desk_.Scene.Camera.TryScreenToGround(pixel);
    if (!shown_ || !point) {
        return false;
    }
    // A fingertip is wider than a turret.
    const auto isWithin = [grid = desk_.Match.Map()->GridSize()](double place, int first, int length) {
        return place >= (first - 1) * grid && place <= (first + length + 1) * grid;
    };
    const CellRectangle& cells = shown_->Cells;
    return isWithin(point->X, cells.X, cells.Width) && isWithin(point->Z, cells.Z, cells.Height);
}

void PlacementTool::Drop() {
    Show(std::nullopt);
    if (awaited_) {
        desk_.Scene.Cursor.SetReach({}, {});
        desk_.Scene.Cursor.ShowBuilding(building_, desk_.Look.Side, *awaited_, true);
    }
    building_ = {};
}

void PlacementTool::Update() {
    if (building_ != Name()) {
        ShowReach();
    }
    if (!awaited_) {
        return;
    }
    const auto& buildings = *desk_.Match.Picture()->Buildings;
    const bool stands = std::ranges::count(buildings, *awaited_, &BuildingSnapshot::Footprint) > 0;
    if (stands || desk_.Controls.Tool() || desk_.Now() > awaitedUntil_) {
        StopAwaiting();
    }
}

void PlacementTool::StopAwaiting() {
    if (std::exchange(awaited_, std::nullopt)) {
        desk_.Scene.Cursor.Hide();
    }
}

CellRectangle PlacementTool::CellsAt(const MapBlueprint& map, const BuildingDefinition& building,
                                     const WorldPosition& point) {
    const auto lowest = [&](double place, int length, int cells) {
        const double cell = std::floor(place / map.GridSize() - length / 2.0 + 0.5);
        return static_cast<int>(std::clamp(cell, 0.0, std::max(0.0, static_cast<double>(cells - length))));
    };
    return {lowest(point.X, building.FootprintX, map.GridWidth()),
            lowest(point.Z, building.FootprintZ, map.GridHeight()), building.FootprintX, building.FootprintZ};
}

std::optional<PlacementTool::Site> PlacementTool::SiteAt(const Vector2& pointer) const {
    const auto point = desk_.Scene.Camera.TryScreenToGround(pointer);
    if (!point) {
        return std::nullopt;
    }
    const CellRectangle cells = CellsAt(*desk_.Match.Map(), BuildingDefinitions::Get(building_), *point);
    return Site{cells, desk_.HasRoomForBuildings()
                           ? desk_.Sites.Check(*desk_.Match.Picture(), building_, {cells.X, cells.Z})
                           : SafeRefusal::BuildingLimit};
}

void PlacementTool::Hover(const std::optional<Vector2>& pointer) {
    Show(pointer ? SiteAt(*pointer) : std::nullopt);
}

void PlacementTool::Show(const std::optional<Site>& site) {
    if (site == shown_) {
        return;
    }
    shown_ = site;
    if (site) {
        desk_.Scene.Cursor.ShowBuilding(building_, desk_.Look.Side, site->Cells, site->Refusal == SafeRefusal::None);
        // On touchscreens, PlaceButtons tell it.
        note_.Keep(desk_.Look.Touch ? "" : RefusalText(site->Refusal));
    } else {
        desk_.Scene.Cursor.Hide();
        note_.Keep({});
    }
}

bool PlacementTool::Use(const Vector2& pointer, bool again) {
    const auto site = SiteAt(pointer);
    if (!site) {
        return true;
    }
    // Also where it can't stand: the match is the one to refuse it.
    desk_.Match.Submit(CommandKind::PlaceBuilding,
                       Payload::Placement{building_.ToString(), site->Cells.X, site->Cells.Z});
    isLast_ = !again;
    const bool goesOn = again || site->Refusal != SafeRefusal::None;
    if (!goesOn) {
        constexpr double LongestWait = 2;
        awaited_ = site->Cells;
        awaitedUntil_ = desk_.Now() + LongestWait;
    }
    return goesOn;
}

}  // namespace Ordovan::UI
