#include "UI/Battle/Base/BuildingActions.h"

#include <algorithm>

#include "Definitions/FactionDefinitions.h"
#include "Match/Economy/BuildingPrices.h"

namespace Ordovan::UI {

using namespace Match;

namespace {

/// The circle that shows where new units will gather has this radius.
constexpr double RallyRadius = 6;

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
    OwnBuilding building{.Key = key, .Type = own->DefinitionId};
    if (IsForSale(definition)) {
        building.Refund = RefundFor(definition);
    }
    building.IsRepairing = std::ranges::any_of(*picture.View->OwnSupport, [&](const SupportSnapshot& support) {
        return support.Recipient == key && support.IsRepairing() && !support.Provider;
    });
    if (own->IsBuilt && entity->HealthFraction < 1 && !building.IsRepairing) {
        building.RepairPrice = RepairPriceFor(picture.Player.Faction, own->DefinitionId, entity->HealthFraction);
        building.IsRepairPayable = picture.Economy.Credits >= *building.RepairPrice;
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
      repair_(desk.Look.AddButton(row_, Glyph::Repair, "repairHint", [this] { Submit(CommandKind::RepairBuilding); })),
      rally_(desk.Look.AddButton(row_, Glyph::Flag, "rallyHint", [this] { ChooseRallyPoint(); })) {
    for (PushButton* button : {&sell_, &repair_, &rally_}) {
        button->Share();
    }
    if (desk.Look.Touch) {
        rally_.SetKey("act_rally");
    }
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
    section_.SetActive(building && building->HasActions());
    if (!building) {
        sellUntil_.reset();
        return;
    }
    sell_.SetActive(building->Refund.has_value());
    if (isOther) {
        AskToSell(false);
    }
    repair_.SetActive(building->RepairPrice || building->IsRepairing);
    repair_.SetCaption(building->IsRepairing ? "…" : CreditsText(building->RepairPrice.value_or(0)));
    repair_.SetInteractable(building->IsRepairPayable);
    rally_.SetActive(building->HasRallyPoint);
}

void BuildingActions::Update() {
    if (sellUntil_ && desk_.Now() > *sellUntil_) {
        AskToSell(false);
    }
}

void BuildingActions::Sell() {
    const bool isSure = sellUntil_.has_value();
    AskToSell(!isSure);
    if (isSure) {
        Submit(CommandKind::SellBuilding);
    }
}

void BuildingActions::AskToSell(bool asking) {
    constexpr double Seconds = 3;
    sellUntil_ = asking ? std::optional(desk_.Now() + Seconds) : std::nullopt;
    const std::string refund = CreditsText(shown_->Refund.value_or(0));
    if (desk_.Look.Touch) {
        // A finger sees no hint before it presses: it has to read what the sign means, in one word's room.
        sell_.SetCaption(asking ? "+" + refund + "?" : Text("act_sell"));
    } else {
        sell_.SetCaption(asking ? Text("sellConfirm", {refund}) : "+" + refund);
    }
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
