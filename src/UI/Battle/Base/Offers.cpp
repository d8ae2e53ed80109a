#include "UI/Battle/Base/Offers.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "Definitions/FactionDefinitions.h"
#include "Definitions/ModeDefinitions.h"
#include "Match/Entities/McvConfig.h"

namespace Ordovan::UI {

using namespace Match;

namespace {

/// Who trains what the menus of units hold.
constexpr std::pair<Menu, std::string_view> Producers[] = {
    {Menu::Infantry, "Barracks"}, {Menu::Vehicles, "WarFactory"}, {Menu::Aircraft, "Airfield"}};

std::string_view ProducerOf(Menu menu) {
    return std::ranges::find(Producers, menu, &std::pair<Menu, std::string_view>::first)->second;
}

bool IsDefensive(const BuildingDefinition& building) {
    return building.IsDefense || building.IsMine || building.IsWall;
}

std::vector<Name> ListItems(Menu menu) {
    if (IsForUnits(menu)) {
        return UnitDefinitions::ProducedAt(ProducerOf(menu));
    }
    std::vector<Name> items;
    for (const BuildingDefinition& building : BuildingDefinitions::All()) {
        if (building.PlayerCanBuild && IsDefensive(building) == (menu == Menu::Defenses)) {
            items.push_back(building.Id);
        }
    }
    return items;
}

const std::vector<Name>& ItemsOf(Menu menu) {
    static const auto& items = *[] {
        auto* all = new std::array<std::vector<Name>, MenuCount>;
        for (int i = 0; i < MenuCount; ++i) {
            (*all)[static_cast<std::size_t>(i)] = ListItems(static_cast<Menu>(i));
        }
        return all;
    }();
    return items[static_cast<std::size_t>(menu)];
}

bool HasFinished(const PlayerPicture& picture, Name type) {
    return std::ranges::any_of(*picture.Buildings, [&](const BuildingSnapshot& building) {
        return building.IsBuilt && building.DefinitionId == type;
    });
}

/// Whether a finished building of that type has the queue.
bool IsAt(const PlayerPicture& picture, const ProductionQueueSnapshot& queue, Name type) {
    const auto building = std::ranges::find(*picture.Buildings, queue.BuildingKey, &BuildingSnapshot::Key);
    return building != picture.Buildings->end() && building->IsBuilt && building->DefinitionId == type;
}

/// Of the preferred building if it is a finished one of that type, else of the one with the lowest id.
const ProductionQueueSnapshot* FindQueue(const PlayerPicture& picture, Name type,
                                         const std::optional<EntityKey>& preferred) {
    const ProductionQueueSnapshot* best = nullptr;
    for (const ProductionQueueSnapshot& queue : *picture.Queues) {
        if (!IsAt(picture, queue, type)) {
            continue;
        }
        if (queue.BuildingKey == preferred) {
            return &queue;
        }
        if (!best || queue.BuildingKey.Id < best->BuildingKey.Id) {
            best = &queue;
        }
    }
    return best;
}

/// Living ones and those in all queues.
std::ptrdiff_t CountOwn(const PlayerPicture& picture, Name unit) {
    auto count = std::ranges::count_if(*picture.View->Entities, [&](const auto& entity) {
        return entity->DefinitionId == unit && entity->Owner == picture.Player.Owner && entity->IsAlive;
    });
    for (const ProductionQueueSnapshot& queue : *picture.Queues) {
        count += std::ranges::count(queue.Items, unit, &ProductionItemSnapshot::UnitType);
    }
    return count;
}

void Require(Offer& offer, const PlayerPicture& picture, Name building) {
    if (!HasFinished(picture, building)) {
        offer.Missing.push_back(building);
    }
}

Offer OfferBuilding(const PlayerPicture& picture, Name id) {
    const BuildingDefinition& building = FactionDefinitions::Building(picture.Player.Faction, id);
    const double speed = picture.Kind == MatchKind::Blitz ? ModeDefinitions::Blitz.ConstructionSpeed : 1;
    Offer offer{.Id = id, .Price = building.Cost, .Seconds = building.BuildTime / speed};
    if (!picture.IsTechUnlocked) {
        Require(offer, picture, McvConfig::YardId);
        for (const Name needed : building.Prerequisites) {
            Require(offer, picture, needed);
        }
    }
    for (const BuildingSnapshot& own : *picture.Buildings) {
        if (own.DefinitionId == id && !own.IsBuilt) {
            ++offer.Ordered;
            offer.Progress = std::max(offer.Progress, own.BuildProgress);
        }
    }
    return offer;
}

Offer OfferUnit(const PlayerPicture& picture, Name id, const std::vector<UnitInWorks>& works) {
    const UnitDefinition& unit = FactionDefinitions::Unit(picture.Player.Faction, id);
    const double speed = picture.Kind == MatchKind::Blitz ? ModeDefinitions::Blitz.ProductionSpeed : 1;
    Offer offer{.Id = id,
                .Price = unit.Cost,
                .Seconds = unit.BuildTime / speed,
                .HasMost = unit.MaxPerOwner > 0 && CountOwn(picture, id) >= unit.MaxPerOwner};
    for (const auto& [building, place, item] : works) {
        if (item.UnitType == id) {
            ++offer.Ordered;
            offer.Progress = std::max(offer.Progress, item.ProgressFraction);
            offer.IsStuck |= item.BlockedByCapacity;
        }
    }
    if (!picture.IsTechUnlocked) {
        Require(offer, picture, unit.ProducedAt);
        for (const Name needed : unit.Prerequisites) {
            Require(offer, picture, needed);
        }
    } else if (!HasFinished(picture, unit.ProducedAt) && !HasFinished(picture, unit.AlsoProducedAt)) {
        offer.Missing.push_back(unit.ProducedAt);
    }
    return offer;
}

SafeRefusal Judge(const PlayerPicture& picture, const Offer& offer) {
    if (!offer.Missing.empty()) {
        return SafeRefusal::MissingPrerequisites;
    }
    if (offer.HasMost) {
        return SafeRefusal::UnitLimit;
    }
    return picture.Economy.Credits >= offer.Price ? SafeRefusal::None : SafeRefusal::InsufficientCredits;
}

}  // namespace

std::vector<Offer> OffersOf(const PlayerPicture& picture, Menu menu, const std::optional<EntityKey>& preferred) {
    std::vector<Offer> offers;
    offers.reserve(ItemsOf(menu).size());
    const auto works = IsForUnits(menu) ? WorksOf(picture, menu, preferred) : std::vector<UnitInWorks>();
    for (const Name id : ItemsOf(menu)) {
        Offer offer = IsForUnits(menu) ? OfferUnit(picture, id, works) : OfferBuilding(picture, id);
        offer.Refusal = Judge(picture, offer);
        if (offer.Refusal == SafeRefusal::InsufficientCredits) {
            offer.Credits = std::floor(picture.Economy.Credits);
        }
        offers.push_back(std::move(offer));
    }
    if (!IsForUnits(menu)) {
        std::ranges::sort(offers, {}, [](const Offer& offer) { return std::tuple(offer.Price, offer.Id.Text()); });
    }
    return offers;
}

const ProductionQueueSnapshot* QueueOf(const PlayerPicture& picture, Menu menu,
                                       const std::optional<EntityKey>& preferred) {
    const ProductionQueueSnapshot* queue = FindQueue(picture, ProducerOf(menu), preferred);
    return queue || menu != Menu::Vehicles ? queue : FindQueue(picture, "Refinery", preferred);
}

std::vector<UnitInWorks> UnitsIn(const ProductionQueueSnapshot& queue) {
    std::vector<UnitInWorks> units;
    for (int place = 0; const ProductionItemSnapshot& item : queue.Items) {
        units.push_back({queue.BuildingKey, ++place, item});
    }
    return units;
}

std::vector<UnitInWorks> WorksOf(const PlayerPicture& picture, Menu menu, const std::optional<EntityKey>& preferred) {
    std::vector<UnitInWorks> works;
    const auto add = [&](const ProductionQueueSnapshot& queue) {
        std::ranges::move(UnitsIn(queue), std::back_inserter(works));
    };
    const ProductionQueueSnapshot* open = QueueOf(picture, menu, preferred);
    for (const ProductionQueueSnapshot& queue : *picture.Queues) {
        if (menu == Menu::Vehicles && &queue != open && IsAt(picture, queue, "Refinery")) {
            add(queue);
        }
    }
    if (open) {
        add(*open);
    }
    return works;
}

std::optional<Menu> MenuOf(Name building) {
    const auto* found = std::ranges::find(Producers, building.Text(), &std::pair<Menu, std::string_view>::second);
    return found == std::end(Producers) ? std::nullopt : std::optional(found->first);
}

}  // namespace Ordovan::UI
