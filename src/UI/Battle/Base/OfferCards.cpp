#include "UI/Battle/Base/OfferCards.h"

#include <algorithm>
#include <cmath>

#include "Base/Text.h"
#include "Definitions/FactionDefinitions.h"
#include "UI/Look/Pictures/HudIconFallback.h"

namespace Ordovan::UI {

using namespace Engine;
using Match::SafeRefusal;

namespace {

/// "+100" or "-30"; empty for what neither makes nor takes any.
std::string PowerText(const BuildingDefinition& building) {
    const auto power = static_cast<int>(building.EnergyProduction - building.EnergyConsumption);
    return power == 0 ? "" : (power > 0 ? "+" : "") + ToText(power);
}

/// Time and, for a building, what it does to the power.
std::string NoteOf(const Offer& offer, Faction faction) {
    const BuildingDefinition* building = FactionDefinitions::TryBuilding(faction, offer.Id);
    const std::string power = building ? PowerText(*building) : "";
    const std::string time = ToText(std::max(1.0, RoundHalfToEven(offer.Seconds))) + "s";
    return power.empty() ? time : time + " · ⚡" + power;
}

std::string FactsOf(const Offer& offer, Faction faction) {
    if (const UnitDefinition* unit = FactionDefinitions::TryUnit(faction, offer.Id)) {
        return unit->Damage > 0 ? Text("unitFacts", {PointsText(unit->Hp), PointsText(unit->Damage),
                                                     PointsText(unit->Range), PointsText(unit->Speed)})
                                : Text("unarmedFacts", {PointsText(unit->Hp), PointsText(unit->Speed)});
    }
    const BuildingDefinition& building = FactionDefinitions::Building(faction, offer.Id);
    std::string facts = Text("buildingFacts", {PointsText(building.Hp)});
    if (building.IsDefense) {
        facts = Text("defenseFacts",
                     {PointsText(building.Hp), PointsText(building.DefenseDamage), PointsText(building.DefenseRange)});
    }
    if (building.ProvidesStorage > 0) {
        facts += " · " + Text("storageFact", {CreditsText(building.ProvidesStorage)});
    }
    return facts;
}

ItemCard::State StateOf(SafeRefusal refusal) {
    switch (refusal) {
        case SafeRefusal::None:
            return ItemCard::State::Available;
        case SafeRefusal::InsufficientCredits:
            return ItemCard::State::TooDear;
        default:
            return ItemCard::State::Locked;
    }
}

/// Its name, and what it costs or requires.
std::string TipOf(const Offer& offer, Faction faction) {
    const std::string name = NameOf(faction, offer.Id);
    const std::string price = ToText(std::floor(offer.Price));
    switch (StateOf(offer.Refusal)) {
        case ItemCard::State::Available:
            return name + " · " + Text("offerPrice", {price});
        case ItemCard::State::TooDear:
            return name + "\n" + Text("offerTooDear", {price, ToText(offer.Credits)});
        default:
            return name + "\n" + WhyNot(offer, faction);
    }
}

std::string HintOf(const Offer& offer, Faction faction, std::string_view takeBackHint) {
    std::string hint = TipOf(offer, faction) + "\n" + AboutText(faction, offer.Id) + "\n" + FactsOf(offer, faction);
    if (StateOf(offer.Refusal) == ItemCard::State::Locked) {
        // The card itself says only what is missing.
        hint += "\n" + CreditsText(offer.Price) + " · " + NoteOf(offer, faction);
    }
    if (offer.IsStuck) {
        hint += "\n" + Text("noRoomFor", {NameOf(faction, offer.Id)});
    }
    if (offer.Ordered > 0 && UnitDefinitions::TryGet(offer.Id)) {
        hint += "\n" + Text(takeBackHint);
    }
    return hint;
}

}  // namespace

std::string WhyNot(const Offer& offer, Faction faction) {
    if (offer.Missing.empty()) {
        return offer.HasMost ? Text("command_noMoreOfThese") : RefusalText(offer.Refusal);
    }
    std::string names;
    for (const Name building : offer.Missing) {
        names += (names.empty() ? "" : " & ") + NameOf(faction, building);
    }
    return Text("requires") + " " + names;
}

OfferCards::OfferCards(const Look& look, Element& parent) : look_(look), list_(look.AddList(parent)) {}

void OfferCards::Show(std::vector<Offer> offers) {
    if (!std::ranges::equal(offers, offers_, {}, &Offer::Id, &Offer::Id)) {
        list_.Content().DestroyChildren();
        list_.SetPosition(1);
        cards_.clear();
        for (const Offer& offer : offers) {
            Add(offer);
        }
    } else {
        for (std::size_t i = 0; i < offers.size(); ++i) {
            if (offers[i] != offers_[i]) {
                Fill(*cards_[i], offers[i]);
            }
        }
    }
    offers_ = std::move(offers);
}

void OfferCards::Add(const Offer& offer) {
    const std::size_t place = cards_.size();
    const bool isUnit = UnitDefinitions::TryGet(offer.Id);
    const Sprite picture = look_.Icons.For(offer.Id, look_.Side);
    ItemCard& card = look_.AddCard(list_.Content(), offer.Id, picture, [this, place] { Ordered(offers_[place]); });
    if (!picture) {
        card.SetLetters(isUnit ? HudIconFallback::Unit(offer.Id) : HudIconFallback::Building(offer.Id));
    }
    if (isUnit) {
        card.OnTakeBack = [this, place] { TakenBack(offers_[place]); };
    }
    card.SetName(NameOf(look_.Side, offer.Id));
    card.SetChosen(offer.Id == chosen_);
    cards_.push_back(&card);
    Fill(card, offer);
}

void OfferCards::Fill(ItemCard& card, const Offer& offer) const {
    const ItemCard::State state = StateOf(offer.Refusal);
    const bool isLocked = state == ItemCard::State::Locked;
    card.SetState(state);
    card.SetDetail(isLocked ? WhyNot(offer, look_.Side) : "$ " + CreditsText(offer.Price));
    card.SetNote(isLocked ? "" : NoteOf(offer, look_.Side));
    card.SetCount(offer.Ordered);
    card.SetProgress(offer.Ordered > 0 ? std::optional(static_cast<float>(offer.Progress)) : std::nullopt,
                     offer.IsStuck);
    card.SetHint(HintOf(offer, look_.Side, look_.ForHands("takeBackHint")));
}

void OfferCards::Choose(Name id) {
    if (chosen_ != id) {
        chosen_ = id;
        for (std::size_t i = 0; i < cards_.size(); ++i) {
            cards_[i]->SetChosen(offers_[i].Id == id);
        }
    }
}

}  // namespace Ordovan::UI
