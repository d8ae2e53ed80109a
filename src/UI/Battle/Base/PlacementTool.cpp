#include "UI/Battle/Base/PlacementTool.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Match/Economy/BuildReach.h"
#include "Match/Map/FindAround.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using namespace Match;
using Engine::Vector2;

PlacementTool::PlacementTool(const BattleDesk& desk, PointerNote& note)
    : desk_(desk), note_(note), answers_(desk.Match.Answered.Subscribe([this](const CommandAnswer& answer) {
          if (answer.Kind == CommandKind::PlaceBuilding && answer.Result.Reason != SafeRefusal::None) {
              StopAwaiting();
          }
      })) {}

void PlacementTool::Arm(Name building) {
    desk_.Controls.Take(*this);
    StopAwaiting();
    desk_.Look.Ui.ReleaseGamepad();
    Show(std::nullopt);
    building_ = building;
    room_.reset();
    ShowReach();
    if (!desk_.Controls.IsPointing() || desk_.Look.Ui.GamepadInUse()) {
        desk_.Controls.MovePointer(FirstPlace());
    }
}

void PlacementTool::ShowReach() {
    const BuildingDefinition& placed = BuildingDefinitions::Get(building_);
    Room room;
    for (const BuildingSnapshot& own : *desk_.Match.Picture()->Buildings) {
        if (WidensBase(own.DefinitionId, own.IsBuilt)) {
            room.Reach.push_back(BuildRoomOf(own.Footprint, placed.FootprintX, placed.FootprintZ));
        }
        room.Taken.push_back(placed.IsWall ? own.Footprint : BuildGapOf(own.Footprint));
    }
    if (room != room_) {
        desk_.Scene.Cursor.SetReach(room.Reach, room.Taken);
        room_ = std::move(room);
    }
}

Vector2 PlacementTool::FirstPlace() const {
    const float scale = note_.Canvas().Scale();
    const Engine::Rectangle safe = desk_.Look.Ui.SafeArea();
    const HudLayout layout(Vector2(safe.Width, safe.Height) / scale, desk_.Look.Touch);
    const Engine::Rectangle free = layout.Free();
    // Its upper half has to be seen as well.
    constexpr float Half = 40;
    const Engine::Rectangle seen{safe.X + free.X * scale, safe.Y + free.Y * scale, free.Width * scale,
                                 (free.Height - Half) * scale};
    Vector2 middle = Vector2(safe.X, safe.Y) + layout.FirstPlace() * scale;
    while (desk_.Look.Ui.IsOverInterface(middle) && middle.y > seen.Y) {
        // The card of a lesson reaches down to it.
        middle.y -= 10 * scale;
    }
    const MapBlueprint& map = *desk_.Match.Map();
    const auto pixelOf = [&](const CellRectangle& site) {
        return desk_.Scene.Camera.TryWorldToScreen(site.Centre(map.GridSize()));
    };
    const auto isCellSeen = [&](int x, int z) {
        const auto pixel = pixelOf({x, z, 1, 1});
        return pixel && seen.Contains(*pixel) && !desk_.Look.Ui.IsOverInterface(*pixel);
    };
    const auto isSeen = [&](const CellRectangle& site) {
        const int right = site.X + site.Width - 1;
        const int far = site.Z + site.Height - 1;
        return isCellSeen(site.X, site.Z) && isCellSeen(right, site.Z) && isCellSeen(site.X, far) &&
               isCellSeen(right, far);
    };
    if (const auto site = FindSite(middle, isSeen)) {
        return *pixelOf(*site);
    }
    BringSiteTo(middle);
    return middle;
}

void PlacementTool::BringSiteTo(const Vector2& middle) const {
    const auto isAny = [](const CellRectangle&) { return true; };
    auto site = FindSite(middle, isAny);
    if (!site) {
        // Whoever looks at the battle builds at home all the same.
        desk_.Controls.Execute(Input::PlayerIntent::FocusHome);
        site = FindSite(middle, isAny);
    }
    if (site) {
        desk_.Scene.Camera.HoldBelow(site->Centre(desk_.Match.Map()->GridSize()), middle);
    }
}

std::optional<CellRectangle> PlacementTool::FindSite(const Vector2& middle,
                                                     const std::function<bool(const CellRectangle&)>& accepts) const {
    constexpr int Reach = 14;
    const BuildingDefinition& building = BuildingDefinitions::Get(building_);
    const auto point = desk_.Scene.Camera.TryScreenToGround(middle);
    if (!point) {
        return std::nullopt;
    }
    const auto cellsAt = [&](CellCoordinate cell) {
        return CellRectangle{cell.X, cell.Z, building.FootprintX, building.FootprintZ};
    };
    const CellRectangle cells = CellsAt(*desk_.Match.Map(), building, *point);
    const auto site = FindAround({cells.X, cells.Z}, 0, Reach, [&](CellCoordinate cell) {
        return accepts(cellsAt(cell)) && Check(cell) == SafeRefusal::None;
    });
    return site ? std::optional(cellsAt(*site)) : std::nullopt;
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
    return Site{cells, Check({cells.X, cells.Z})};
}

SafeRefusal PlacementTool::Check(CellCoordinate cell) const {
    return desk_.Sites.Check(*desk_.Match.Picture(), building_, cell);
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
    const bool goesOn = again || site->Refusal != SafeRefusal::None;
    if (!goesOn) {
        constexpr double LongestWait = 2;
        awaited_ = site->Cells;
        awaitedUntil_ = desk_.Now() + LongestWait;
    }
    return goesOn;
}

}  // namespace Ordovan::UI
