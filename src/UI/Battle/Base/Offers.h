#pragma once

// What the player can build and train now, and what keeps them from the rest: the sidebar's menus as the rules see
// them.
//
//     for (const Offer& offer : OffersOf(picture, Menu::Vehicles)) AddCard(offer);
//     for (const UnitInWorks& unit : WorksOf(picture, Menu::Vehicles)) AddRow(unit);

#include <optional>
#include <vector>

#include "Match/Picture/PlayerPicture.h"

namespace Ordovan::UI {

enum class Menu { Buildings, Defenses, Infantry, Vehicles, Aircraft };
inline constexpr int MenuCount = 5;

constexpr bool IsForUnits(Menu menu) {
    return menu >= Menu::Infantry;
}

/// The name of the button that opens it, and the key of what that says.
constexpr std::string_view TabOf(Menu menu) {
    constexpr std::string_view tabs[MenuCount] = {"menuBuildings", "menuDefenses", "menuInfantry", "menuVehicles",
                                                  "menuAircraft"};
    return tabs[static_cast<std::size_t>(menu)];
}

struct Offer {
    Name Id;
    /// As the player's faction pays and waits.
    double Price = 0;
    double Seconds = 0;
    /// What the player would be told now; None when they can have it.
    Match::SafeRefusal Refusal{};
    /// They have as many of this kind as anybody may.
    bool HasMost = false;
    /// Buildings that have to be finished first.
    std::vector<Name> Missing{};
    /// What the player has, when that is too little.
    double Credits = 0;
    /// Buildings that grow, or units in the works.
    int Ordered = 0;
    /// How far the one that is ready next has come, from 0 to 1.
    double Progress = 0;
    /// It is finished, and finds no room to come out.
    bool IsStuck = false;

    bool operator==(const Offer&) const = default;
};

/// Buildings by their price, units as their producer lists them; it stays the same all match long.
std::vector<Offer> OffersOf(const Match::PlayerPicture& picture, Menu menu,
                            const std::optional<Match::EntityKey>& preferred = {});

/// Where new units of the menu are trained: at the preferred building if it does that, else at the one with the lowest
/// id. Without a vehicle factory, a refinery still sends harvesters. Null for none.
const Match::ProductionQueueSnapshot* QueueOf(const Match::PlayerPicture& picture, Menu menu,
                                              const std::optional<Match::EntityKey>& preferred = {});

struct UnitInWorks {
    Match::EntityKey Building;
    /// In the building's queue, from 1.
    int Place = 0;
    Match::ProductionItemSnapshot Item;
};

std::vector<UnitInWorks> UnitsIn(const Match::ProductionQueueSnapshot& queue);
/// What is in the works there and, among the vehicles, at every refinery.
std::vector<UnitInWorks> WorksOf(const Match::PlayerPicture& picture, Menu menu,
                                 const std::optional<Match::EntityKey>& preferred = {});

/// The menu in which a building's units are; none if it trains nobody.
std::optional<Menu> MenuOf(Name building);

}  // namespace Ordovan::UI
