#include <gtest/gtest.h>

#include "Rules/EconomyFixture.h"
#include "Rules/Production/ProductionRules.h"
#include "UI/Battle/Base/OfferCards.h"

namespace Ordovan::UI {
namespace {

using namespace Match;
using namespace Rules;

class NoSpawns final : public IProductionSpawnSink {
    void OnUnitSpawned(const EntityKey&, const EntityKey&, const WorldPosition&) override {}
};

/// A base under the real rules, as its owner is shown it.
class OffersTests : public ::testing::Test, protected EconomyFixture {
protected:
    OffersTests() : EconomyFixture({.Economy = {.StartingCredits = 20000, .StartingMaxStorage = 50000}}) {
        Router.RegisterHandler(CommandKind::ProduceUnit, Production);
        Router.RegisterHandler(CommandKind::PlaceBuilding, Buildings);
    }

    EntityKey Build(std::string_view type, std::int64_t owner = PlayerOwner) {
        const int row = owner == PlayerOwner ? 4 : 60;
        const int place = builtOf_[owner]++;
        return Grant(owner, type, {4 + place % 12 * 7, row + place / 12 * 6});
    }
    PlayerPicture See(std::int64_t owner = PlayerOwner) const {
        PlayerPicture picture{.Player = {.Owner = owner, .Faction = Authority.State().FindPlayer(owner)->Faction},
                              .View = std::make_shared<const ViewProjection>(),
                              .Economy = *Economy.GetSnapshot(owner)};
        std::vector<BuildingSnapshot> buildings = Buildings.SnapshotBuildings();
        std::erase_if(buildings, [&](const BuildingSnapshot& building) { return building.Owner != owner; });
        std::vector<ProductionQueueSnapshot> queues = Production.SnapshotAll();
        std::erase_if(queues, [&](const ProductionQueueSnapshot& queue) {
            return std::ranges::find(buildings, queue.BuildingKey, &BuildingSnapshot::Key) == buildings.end();
        });
        picture.Buildings = std::make_shared<const std::vector<BuildingSnapshot>>(std::move(buildings));
        picture.Queues = std::make_shared<const std::vector<ProductionQueueSnapshot>>(std::move(queues));
        return picture;
    }
    Offer Find(Menu menu, Name id, std::int64_t owner = PlayerOwner) const {
        const auto offers = OffersOf(See(owner), menu);
        return *std::ranges::find(offers, id, &Offer::Id);
    }
    EntityKey ProducerOf(Menu menu, const std::optional<EntityKey>& selected = {}) const {
        return QueueOf(See(), menu, selected)->BuildingKey;
    }
    CommandResult Train(const EntityKey& producer, Name unit, const ActorHandle& actor) {
        Clock.Now += 1;
        return Command(actor, CommandKind::ProduceUnit, Payload::Production{producer, unit.ToString()});
    }

    /// The rules themselves are asked for each offer.
    void CompareWithRules(std::int64_t owner, const ActorHandle& actor) {
        for (int i = 0; i < MenuCount; ++i) {
            const auto menu = static_cast<Menu>(i);
            for (std::size_t row = 0; row < OffersOf(See(owner), menu).size(); ++row) {
                const PlayerPicture picture = See(owner);
                const Offer offer = OffersOf(picture, menu)[row];
                SafeRefusal verdict = Buildings.CheckPlacement(owner, offer.Id, {80, 40});
                if (IsForUnits(menu)) {
                    const ProductionQueueSnapshot* queue = QueueOf(picture, menu);
                    verdict = queue ? Train(queue->BuildingKey, offer.Id, actor).Reason : SafeRefusal::None;
                    const bool isElsewhere = !queue || verdict == SafeRefusal::ProducerUnavailable;
                    verdict = isElsewhere ? SafeRefusal::MissingPrerequisites : verdict;
                }
                EXPECT_EQ(verdict == SafeRefusal::InvalidPlacement ? SafeRefusal::None : verdict, offer.Refusal)
                    << offer.Id.Text();
            }
        }
    }

    NoSpawns Sink;
    ProductionRules Production{Economy, Buildings, Transports, Sink, {.AiDifficulty = "easy"}};

private:
    std::map<std::int64_t, int> builtOf_;
};

TEST_F(OffersTests, TheMenusSayWhatTheRulesSay) {
    for (const std::string_view next : {"", "PowerPlant", "ConstructionYard", "Barracks", "Refinery", "WarFactory",
                                        "CommunicationsCenter", "ServiceDepot", "Airfield"}) {
        if (!next.empty()) {
            Build(next);
            Build(next, EnemyOwner);
        }
        SCOPED_TRACE(next);
        CompareWithRules(PlayerOwner, Player);
        CompareWithRules(EnemyOwner, Enemy);
    }
}

TEST_F(OffersTests, PricesAreThoseOfTheFactionAndMustBePayable) {
    for (const std::int64_t owner : {PlayerOwner, EnemyOwner}) {
        Build("ConstructionYard", owner);
        Build("PowerPlant", owner);
        Economy.RemoveCredits(owner, Economy.GetCredits(owner) - 250);
    }
    const auto power = [&](std::int64_t owner) { return Find(Menu::Buildings, "PowerPlant", owner); };
    EXPECT_EQ(power(PlayerOwner).Price, 300);
    EXPECT_EQ(power(PlayerOwner).Refusal, SafeRefusal::InsufficientCredits);
    EXPECT_EQ(power(EnemyOwner).Price, 210);
    EXPECT_EQ(power(EnemyOwner).Refusal, SafeRefusal::None);
    CompareWithRules(PlayerOwner, Player);
    CompareWithRules(EnemyOwner, Enemy);
}

TEST_F(OffersTests, BuildingsAreSortedByPrice) {
    for (const std::int64_t owner : {PlayerOwner, EnemyOwner}) {
        for (const Menu menu : {Menu::Buildings, Menu::Defenses}) {
            EXPECT_TRUE(std::ranges::is_sorted(OffersOf(See(owner), menu), {}, &Offer::Price));
        }
    }
}

TEST_F(OffersTests, EveryMissingBuildingIsNamed) {
    Build("ConstructionYard");
    EXPECT_EQ(Find(Menu::Buildings, "NuclearSilo").Missing, (std::vector<Name>{"CommunicationsCenter", "Airfield"}));
    EXPECT_EQ(Find(Menu::Vehicles, "HeavyTank").Missing, (std::vector<Name>{"WarFactory", "ServiceDepot"}));
}

TEST_F(OffersTests, UnitsAreTrainedInTheSelectedBuildingOrInTheFirst) {
    Build("ConstructionYard");
    Build("PowerPlant");
    ASSERT_EQ(Command(Player, CommandKind::PlaceBuilding, Payload::Placement{"Barracks", 11, 8}).Status,
              CommandStatus::Accepted);
    EXPECT_FALSE(QueueOf(See(), Menu::Infantry)) << "it isn't built yet";
    const EntityKey first = Build("Barracks");
    const EntityKey second = Build("Barracks");
    const EntityKey factory = Build("WarFactory");
    Train(first, "Minigunner", Player);
    Train(second, "Minigunner", Player);
    Train(second, "Engineer", Player);
    Train(second, "Minigunner", Player);
    Production.Tick(1);
    EXPECT_EQ(ProducerOf(Menu::Infantry), first);
    EXPECT_EQ(ProducerOf(Menu::Infantry, factory), first);
    EXPECT_EQ(ProducerOf(Menu::Infantry, second), second);

    const Offer offer = Find(Menu::Infantry, "Minigunner");
    EXPECT_EQ(offer.Ordered, 1);
    EXPECT_NEAR(offer.Progress, 0.2, 1e-9);
    EXPECT_EQ(OffersOf(See(), Menu::Infantry, second).front().Ordered, 2);
}

TEST_F(OffersTests, HarvestersComeFromTheVehicleFactoryOnceThereIsOne) {
    const EntityKey refinery = Build("Refinery");
    EXPECT_EQ(ProducerOf(Menu::Vehicles), refinery);
    EXPECT_EQ(Find(Menu::Vehicles, "Harvester").Refusal, SafeRefusal::None);
    Train(refinery, "Harvester", Player);
    Train(refinery, "Harvester", Player);
    const EntityKey factory = Build("WarFactory");
    EXPECT_EQ(ProducerOf(Menu::Vehicles, refinery), factory);
    ASSERT_EQ(Train(factory, "Harvester", Player).Status, CommandStatus::Accepted);
    EXPECT_EQ(Find(Menu::Vehicles, "Harvester").Ordered, 3) << "those of the refinery are still in the works";
    std::vector<std::pair<EntityKey, int>> places;
    for (const UnitInWorks& unit : WorksOf(See(), Menu::Vehicles)) {
        places.emplace_back(unit.Building, unit.Place);
    }
    EXPECT_EQ(places, (std::vector<std::pair<EntityKey, int>>{{refinery, 1}, {refinery, 2}, {factory, 1}}));
    EXPECT_TRUE(WorksOf(See(), Menu::Infantry).empty());
}

TEST_F(OffersTests, SomeUnitsAreFew) {
    for (const char* type : {"Refinery", "WarFactory", "CommunicationsCenter"}) {
        Build(type);
    }
    EXPECT_EQ(Find(Menu::Vehicles, "MCV").Refusal, SafeRefusal::None);
    ASSERT_EQ(Train(ProducerOf(Menu::Vehicles), "MCV", Player).Status, CommandStatus::Accepted);
    EXPECT_EQ(Find(Menu::Vehicles, "MCV").Refusal, SafeRefusal::UnitLimit);
    EXPECT_EQ(WhyNot(Find(Menu::Vehicles, "MCV"), Faction::Vanguard), Text("command_noMoreOfThese"));
}

}  // namespace
}  // namespace Ordovan::UI
