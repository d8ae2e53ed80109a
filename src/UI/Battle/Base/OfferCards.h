#pragma once

#include <functional>
#include <vector>

#include "Definitions/BuildingDefinitions.h"
#include "UI/Battle/Base/Offers.h"
#include "UI/Look/Look.h"

namespace Ordovan::UI {

/// One menu of the sidebar: a card for each building or unit. A click orders it, a right click takes one back.
class OfferCards {
public:
    OfferCards(const Look& look, Engine::Element& parent);

    std::function<void(const Offer&)> Ordered;
    std::function<void(const Offer&)> TakenBack;

    /// Cards stay as long as they offer the same things.
    void Show(std::vector<Offer> offers);
    /// Of all cards, in a list so wide.
    float HeightIn(float width) const { return list_.Content().PreferredHeight(width); }
    /// The one that is being placed; an empty name for none.
    void Choose(Name id);

private:
    void Add(const Offer& offer);
    void Fill(ItemCard& card, const Offer& offer) const;

    const Look& look_;
    Engine::ScrollView& list_;
    std::vector<Offer> offers_;
    std::vector<ItemCard*> cards_;
    Name chosen_;
};

/// Why an offer can't be had, in the player's words: "REQUIRES Refinery & Barracks".
std::string WhyNot(const Offer& offer, Faction faction);

}  // namespace Ordovan::UI
