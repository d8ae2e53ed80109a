#include "UI/Battle/Base/BuildingActions.h"

#include <algorithm>
#include <cmath>

#include "Base/Text.h"
#include "Definitions/FactionDefinitions.h"
#include "Match/Economy/BuildingPrices.h"

namespace Ordovan::UI {

using namespace Match;

namespace {

/// The circle that shows where new units will gather has this radius.
constexpr double RallyRadius = 6;

/// The question before selling stands there for so long. Who taps again at once hasn't read it yet.
constexpr double AskSeconds = 2;
constexpr double ReadSeconds = 0.5;

Engine::Element& AddRow(const Look& look, Engine::Element& section) {
    look.AddDivider(section);
    return look.AddRow(section);
}

}  // namespace

std::optional<OwnBuilding> OwnBuilding::Find(const PlayerPicture& picture, const EntityKey& key) {
    const auto own = std::ranges::find(*picture.Buildings, key, &BuildingSnapshot::Key);
    const auto entity = own == picture.Buildings->end() ? nullptr : picture.View->Find(key);
    if (!entity || !entity->IsAlive) {
        return std::nullopt;
    }
    const BuildingDefinition& definition = FactionDefinitions::Building(picture.Player.Faction, own->DefinitionId);
    OwnBuilding building{.Key = key};
    if (IsForSale(definition)) {
        building.Refund = RefundFor(definition);
    }
    building.IsRepairing = std::ranges::any_of(*picture.View->OwnSupport, [&](const SupportSnapshot& support) {
        return support.Recipient == key && support.IsRepairing() && !support.Provider;
    });
    building.Health = entity->HealthFraction;
    if (building.Health < 1) {
        building.RepairPrice = RepairPriceFor(picture.Player.Faction, own->DefinitionId, building.Health);
        building.CanRepair = own->IsBuilt && !building.IsRepairing;
    }
    building.HasRallyPoint = own->IsBuilt && !UnitDefinitions::ProducedAt(own->DefinitionId).empty();
    return building;
}

BuildingActions::BuildingActions(const BattleDesk& desk, Engine::Element& parent, TargetTool& target)
    : desk_(desk),
      target_(target),
      section_(desk.Look.AddColumn(parent)),
      row_(AddRow(desk.Look, section_)),
      sell_(desk.Look.AddButton(row_, Glyph::Sell, "sellHint", [this] { Sell(); })),
      repair_(desk.Look.AddButton(row_, "repair", [this] { Submit(CommandKind::RepairBuilding); })),
      rally_(desk.Look.AddButton(row_, Glyph::Flag, "rallyHint", [this] { ChooseRallyPoint(); })) {
    if (desk.Look.Touch) {
        repair_.SetGlyph(Glyph::Repair);
        rally_.SetKey("act_rally");
    } else {
        sell_.Share();
        repair_.Share();
    }
    row_.SetPointerTarget(true);
    section_.SetActive(false);
}

void BuildingActions::Show(const std::optional<OwnBuilding>& building) {
    if (building == shown_) {
        return;
    }
    const bool isOther = !building || !shown_ || building->Key != shown_->Key;
    if (isOther && target_.Purpose() == RallyPurpose) {
        desk_.Controls.DropTool();
    }
    shown_ = building;
    if (!building) {
        askedAt_.reset();
        return;
    }
    sell_.SetActive(building->Refund.has_value());
    sell_.SetHint(Text("sellHint", {ToText(building->Refund.value_or(0))}));
    if (isOther) {
        AskToSell(false);
    }
    const std::string price = ToText(building->RepairPrice);
    repair_.SetCaption(building->IsRepairing ? Text("repair") + "…" : Text("repairCost", {price}));
    repair_.SetHint(Text("repairHint", {price, ToText(std::floor(building->Health * 100))}));
    repair_.SetInteractable(building->CanRepair);
    rally_.SetActive(building->HasRallyPoint);
}

void BuildingActions::Stack(bool stacked) {
    using namespace Engine;
    row_.SetLayout(stacked ? StackLayout{.Spacing = 4, .ExpandWidth = true}
                           : StackLayout{.Direction = Axis::Horizontal, .Spacing = 8, .Align = Anchor::Left});
    section_.Find("Divider")->SetActive(!stacked);
    // Not where a finger has just placed something: its next tap would sell.
    sell_.SetSiblingIndex(stacked ? 2 : 0);
    rally_.SetSiblingIndex(stacked ? 0 : 2);
}

void BuildingActions::Update() {
    // For fingers, what is aimed has its buttons there.
    section_.SetActive(shown_ && !desk_.IsFingerPlacing());
    if (askedAt_ && desk_.Now() > *askedAt_ + AskSeconds) {
        AskToSell(false);
    }
}

void BuildingActions::Sell() {
    if (askedAt_ && desk_.Now() < *askedAt_ + ReadSeconds) {
        return;
    }
    const bool isSure = !desk_.Look.Touch || askedAt_;
    AskToSell(!isSure);
    if (isSure) {
        Submit(CommandKind::SellBuilding);
    }
}

void BuildingActions::AskToSell(bool asking) {
    askedAt_ = asking ? std::optional(desk_.Now()) : std::nullopt;
    sell_.SetCaption(asking ? Text("sellConfirm") : "$+" + ToText(shown_->Refund.value_or(0)));
    sell_.SetChosen(asking);
}

void BuildingActions::Submit(CommandKind kind) const {
    desk_.Match.Submit(kind, Payload::Entity{shown_->Key});
}

void BuildingActions::ChooseRallyPoint() {
    target_.Arm(std::string(RallyPurpose), RallyRadius, [this, building = shown_->Key](const WorldPosition& place) {
        desk_.Match.Submit(CommandKind::SetRallyPoint, Payload::BuildingAt{building, place});
    });
}

}  // namespace Ordovan::UI
