#include "UI/Battle/Selection/OrderHint.h"

#include <algorithm>

#include "Base/Text.h"
#include "Definitions/BuildingDefinitions.h"
#include "Input/OrderPoints.h"
#include "Match/Economy/BuildingPrices.h"
#include "Match/Economy/Takeover.h"
#include "Match/Map/BlueCrystal.h"
#include "UI/Battle/Map/ControlPointHint.h"
#include "UI/Language/Players.h"
#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

using Engine::Vector2;
using Match::EntityKind;

namespace {

/// Only what it says takes time to find out: the card itself never lags behind the pointer.
constexpr double Period = 0.05;
constexpr double ReachOfPoint = 10;
constexpr double ReachOfCrate = 4;

}  // namespace

OrderHint::OrderHint(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Order hint", desk.Look.Touch ? Layer::Hints : Layer::Placement)),
      card_(desk.Look.AddPanel(*canvas_, Engine::Placement::At(Engine::Anchor::BottomLeft, {0, 0}, {0, 0}))),
      name_(desk.Look.AddLabel(card_, Type::Caption)),
      order_(desk.Look.AddPhrase(card_, Type::Heading, "")),
      blueCells_(Match::SelectBlueCrystal(*desk.Match.Map())) {
    card_.SetFit(true, true);
    card_.SetPointerTarget(false);
    name_.SetColor(Palette::Bright);
    card_.SetActive(false);
}

void OrderHint::Update() {
    if (const double now = desk_.Now(); now >= nextLook_) {
        nextLook_ = now + Period;
        Tell(Find());
    }
    if (card_.IsSelfActive()) {
        const Vector2 pointer = desk_.Controls.PointerPosition() / canvas_->Scale();
        card_.SetPosition(glm::max(desk_.Look.Touch ? AboveFinger(pointer) : BesidePointer(pointer), Vector2(0)));
    }
}

void OrderHint::Tell(const std::optional<Hint>& hint) {
    card_.SetActive(hint.has_value());
    if (hint) {
        name_.SetActive(!hint->Name.empty());
        name_.SetText(hint->Name);
        order_.SetActive(!hint->Order.empty());
        order_.SetKey(hint->Order);
        order_.SetColor(hint->Color);
    }
}

Vector2 OrderHint::AboveFinger(Vector2 finger) const {
    constexpr float Fingertip = 44;
    return glm::min(finger + Vector2(-card_.Size().x / 2, Fingertip), canvas_->Size() - card_.Size());
}

Vector2 OrderHint::BesidePointer(Vector2 pointer) const {
    const HudLayout layout = desk_.LayoutOn(*canvas_);
    Vector2 corner = pointer + Vector2(18, -18 - card_.Size().y);
    // The sidebar and its handle would cover it, and so would an alert.
    const Engine::Placement handle = layout.SidebarHandle(false);
    corner.x = std::min(corner.x, canvas_->Size().x + handle.Position.x - handle.Size.x - card_.Size().x);
    const float alertTop = canvas_->Size().y + layout.Alert().Position.y;
    if (corner.y < alertTop && corner.y + card_.Size().y > alertTop - layout.Alert().Size.y) {
        corner.y = std::max(pointer.y, alertTop) + 8;
    }
    const Engine::Rectangle commands = layout.Commands();
    const bool isOverCommands = !desk_.Controls.Selection.IsEmpty() && corner.y < commands.Y + commands.Height &&
                                corner.x < commands.X + commands.Width && corner.x + card_.Size().x > commands.X;
    if (isOverCommands) {
        corner.y = std::max(pointer.y, commands.Y + commands.Height) + 8;
    }
    const Engine::Placement economy = layout.Economy();
    const float top = canvas_->Size().y + economy.Position.y - economy.Size.y;
    corner.y = std::min(corner.y, top - 8 - card_.Size().y);
    return corner;
}

std::optional<OrderHint::Hint> OrderHint::Find() const {
    const Input::PlayerControls& controls = desk_.Controls;
    if (controls.Tool() || controls.DragBox().IsActive) {
        return std::nullopt;
    }
    const auto key = controls.PointedAt();
    const auto entity = key && key->Kind != EntityKind::Resource ? desk_.Match.Picture()->View->Find(*key) : nullptr;
    // Others are attacked or followed at once, whatever the next click was to be.
    const bool isOfOthers = entity && entity->Owner != desk_.Match.Picture()->Player.Owner;
    if (auto next = FindNext(); next && !isOfOthers) {
        return next;
    }
    if (entity) {
        return Describe(*entity);
    }
    auto place = FindPlace();
    if (place && !desk_.Look.Touch && !controls.Selection.SelectedUnits().empty()) {
        place->Order = "moveHint";
        place->Color = Palette::Good;
    }
    return place && (!place->Name.empty() || !place->Order.empty()) ? place : std::nullopt;
}

std::optional<OrderHint::Hint> OrderHint::FindNext() const {
    const Input::PlayerControls& controls = desk_.Controls;
    const bool isOnGround = controls.IsPointing() && !desk_.Look.Ui.IsOverInterface(controls.PointerPosition());
    if (!controls.Orders.IsNextSpecial() || !isOnGround || desk_.Look.Touch) {
        return std::nullopt;
    }
    Hint hint{.Name = desk_.Look.Ui.GamepadInUse() ? "" : Text("nextLetGo"), .Color = desk_.Look.Accent};
    const Input::OrderModifiers& next = controls.Orders.Next;
    hint.Order = next.AttackMove ? "nextAttackMove" : next.Reverse ? "nextReverse" : "nextQueued";
    return hint;
}

OrderHint::Hint OrderHint::Describe(const Match::ViewEntity& entity) const {
    const Match::PlayerSeat& player = desk_.Match.Picture()->Player;
    const bool commands = !desk_.Controls.Selection.SelectedUnits().empty();
    Hint hint;
    if (entity.Owner != player.Owner) {
        hint.Name = NameOfOthers(entity);
    } else if (!commands || desk_.Look.Touch) {
        hint.Name = NameOf(entity.Faction, entity.DefinitionId);
    }
    if (!hint.Name.empty() && entity.DefinitionId == Match::McvConfig::YardId &&
        Match::IsContest(desk_.Match.Picture()->Kind)) {
        hint.Name += "\n" + AboutText(entity.Faction, entity.DefinitionId);
    }
    const BuildingDefinition* building = BuildingDefinitions::TryGet(entity.DefinitionId);
    // Nobody can shoot at a mine: whoever is sent there walks onto it.
    const bool isMine = building && building->IsMine;
    if (entity.Owner != player.Owner && entity.Team != player.Team && !isMine) {
        const bool isForTaking =
            building && Match::IsForTaking(*building) &&
            desk_.Controls.Selecting.IsAnySelected([](const UnitDefinition& unit) { return unit.IsEngineer; });
        hint.Order = isForTaking ? "captureHint" : "attackHint";
        hint.Color = isForTaking ? Palette::Warning : Palette::Bad;
    } else if (entity.Owner == player.Owner &&
               UnitDefinitions::Has(entity.DefinitionId, &UnitDefinition::IsTransport)) {
        hint.Order = "loadHint";
        hint.Color = desk_.Look.Accent;
    } else if (commands && !desk_.Look.Touch) {
        hint.Order = "moveHint";
        hint.Color = Palette::Good;
    }
    return hint;
}

std::string OrderHint::NameOfOthers(const Match::ViewEntity& entity) const {
    const Match::TrainingLesson* lesson = desk_.Match.Lesson();
    if (lesson && entity.Key == lesson->Snapshot().Scenario.Outpost) {
        return Text("training_outpost");
    }
    std::string name = NameOf(entity.Faction, entity.DefinitionId);
    if (const std::string player = NameOf(*desk_.Match.Picture(), entity.Owner); !player.empty()) {
        // Three friends with one faction differ only in their colours.
        name += " · " + player;
    }
    const BuildingDefinition* building = BuildingDefinitions::TryGet(entity.DefinitionId);
    if (entity.Owner == 0 && building && building->NeutralIncome > 0) {
        const double income = Match::IncomeOf(*building, desk_.Match.Picture()->Kind);
        name += "\n" + Text("derrickHint", {CreditsText(income), NameOf(desk_.Look.Side, "Engineer")});
    }
    return name;
}

/// What the map itself offers to hold.
std::optional<OrderHint::Hint> OrderHint::FindPlace() const {
    const Input::PlayerControls& controls = desk_.Controls;
    const Vector2 pointer = controls.PointerPosition();
    const auto ground = controls.IsInputReady() && controls.IsPointing() && !desk_.Look.Ui.IsOverInterface(pointer)
                            ? desk_.Scene.Camera.TryScreenToGround(pointer)
                            : std::nullopt;
    if (!ground) {
        return std::nullopt;
    }
    const Match::ViewProjection& view = *desk_.Match.Picture()->View;
    for (const Match::ControlPointSnapshot& point : *view.ControlPoints) {
        if (Match::GroundDistance(point.Center, *ground) < ReachOfPoint) {
            return Hint{.Name = Text(HintOf(point.Kind))};
        }
    }
    if (desk_.Scene.Fog.Hides(*ground)) {
        return Hint{};
    }
    for (const Match::CrateSnapshot& crate : *view.Crates) {
        if (Match::GroundDistance(crate.Position, *ground) < ReachOfCrate) {
            return Hint{.Name = crate.Kind == Match::CrateKind::Credits
                                    ? Text("creditsCrateHint", {CreditsText(Match::CreditsInCrate)})
                                    : Text("repairCrateHint")};
        }
    }
    const auto structure = FindStructure(*ground);
    return structure ? structure : FindCrystal(*ground);
}

std::optional<OrderHint::Hint> OrderHint::FindStructure(const Match::WorldPosition& ground) const {
    const Match::ViewProjection& view = *desk_.Match.Picture()->View;
    const std::string engineer = NameOf(desk_.Look.Side, "Engineer");
    if (const auto* house = Input::GarrisonAt(view, ground)) {
        return Hint{.Name = house->State == Match::StructureState::Ruin ? Text("ruinHint", {engineer})
                                                                        : Text("garrisonHint")};
    }
    const auto* bridge = Input::BridgeAt(view, ground);
    return bridge && bridge->Destroyed ? std::optional(Hint{.Name = Text("brokenBridgeHint", {engineer})})
                                       : std::nullopt;
}

OrderHint::Hint OrderHint::FindCrystal(const Match::WorldPosition& ground) const {
    const double size = desk_.Match.Map()->GridSize();
    const Match::CellCoordinate cell{static_cast<int>(ground.X / size), static_cast<int>(ground.Z / size)};
    const bool isGrown = std::ranges::any_of(*desk_.Match.Picture()->Crystal, [&](const auto& crystal) {
        return crystal.Cell == cell && crystal.Amount > 0;
    });
    if (!isGrown) {
        return {};
    }
    return Hint{.Name = std::ranges::count(blueCells_, cell)
                            ? Text("blueCrystalHint")
                            : Text("crystalHint", {NameOf(desk_.Look.Side, "Harvester")})};
}

}  // namespace Ordovan::UI
