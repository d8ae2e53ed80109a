#include <cmath>
#include <gmock/gmock.h>

#include "Match/Entities/SupplyConfig.h"
#include "UI/Battle/Selection/SelectionFacts.h"
#include "UI/Language/Language.h"

namespace Ordovan::UI {
namespace {

using Match::EntityKey;
using Match::EntityKind;
using State = SelectionFacts::Ability::State;

constexpr std::int64_t Player = 1001;
constexpr std::int64_t Enemy = 2001;

/// A view that holds what a test puts there; all of it is selected.
class SelectionFactsTests : public testing::Test {
protected:
    EntityKey Add(Name definition, std::int64_t owner = Player, int rank = 0, bool garrisoned = false) {
        const EntityKey key{{}, EntityKind::Unit, ++lastId_};
        Match::ViewEntity unit;
        unit.Key = key;
        unit.Owner = owner;
        unit.Team = owner == Player ? 1 : 2;
        unit.DefinitionId = definition;
        unit.IsAlive = true;
        unit.HealthFraction = 0.5;
        unit.Rank = rank;
        unit.IsGarrisoned = garrisoned;
        entities_.push_back(std::make_shared<const Match::ViewEntity>(unit));
        selection_.SelectUnit(key, true);
        return key;
    }

    EntityKey AddAlone(Name definition) {
        selection_.Clear();
        return Add(definition);
    }

    std::optional<SelectionFacts> Facts() {
        View.Entities = Share(entities_);
        Match::PlayerPicture picture;
        picture.Player = {Player, 1};
        picture.View = std::make_shared<const Match::ViewProjection>(View);
        return SelectionFacts::Of(picture, selection_);
    }

    SelectionFactsTests() { View.ServerTime = 100; }

    Match::ViewProjection View;

private:
    std::vector<std::shared_ptr<const Match::ViewEntity>> entities_;
    Input::SelectionState selection_;
    std::int64_t lastId_ = 0;
};

TEST_F(SelectionFactsTests, NothingIsSaidOfNothing) {
    EXPECT_FALSE(Facts());
}

TEST_F(SelectionFactsTests, KindsAreCountedInTheOrderOfSelection) {
    Add("Minigunner");
    Add("HeavyTank", Player, 2);
    Add("Minigunner");
    const auto facts = Facts();
    ASSERT_EQ(2u, facts->Kinds.size());
    EXPECT_EQ("Minigunner", facts->Kinds[0].DefinitionId);
    EXPECT_EQ(2, facts->Kinds[0].Count);
    EXPECT_DOUBLE_EQ(0.5, facts->Kinds[0].Health);
    EXPECT_THAT(facts->Title, testing::HasSubstr("3"));
    EXPECT_FALSE(facts->Steerable);
}

TEST_F(SelectionFactsTests, AVeteranAloneHitsHarderAndOthersAreCounted) {
    Add("HeavyTank", Player, 2);
    const double damage = UnitDefinitions::Get("HeavyTank").Damage;
    const auto facts = Facts();
    EXPECT_THAT(facts->Title, testing::EndsWith("★★"));
    EXPECT_THAT(facts->Detail, testing::HasSubstr(std::to_string(std::lround(damage * 1.5)) + " (+50%)"));
    Add("HeavyTank");
    EXPECT_EQ(Facts()->Title, "2 × Heavy Tank (1 veteran)");
    Add("Minigunner", Player, 1);
    EXPECT_EQ(Facts()->Title, "Selected: 3 (2 veterans)");
}

TEST_F(SelectionFactsTests, SpecialUnitsTellTheirValuesAndBelowThemWhatOnlyTheyHave) {
    for (const auto& [type, values, below] : {std::tuple("APC", "Damage", "\nPassengers: 2 / 5"),
                                              {"SupplyTruck", "HP\u00A0300", "\nSupply 50%"},
                                              {"MCV", "HP\u00A01800", "\n[MCV]"},
                                              {"Engineer", "HP\u00A060", "\nReclaim: "},
                                              {"Decoy", "HP\u00A0120", "\n[DECOY]"}}) {
        const EntityKey unit = AddAlone(type);
        View.OwnTransports = Share<Match::TransportSnapshot>(
            {{.Transport = unit, .Passengers = std::vector<Match::PassengerSnapshot>(2)}});
        View.OwnReclaimArmed = Share<EntityKey>({unit});
        if (type == Match::SupplyConfig::TruckId) {
            View.SupplyTrucks = Share<Match::SupplyTruckSnapshot>({{.Truck = unit, .Pool = 500}});
        }
        EXPECT_THAT(Facts()->Detail, testing::StartsWith(values));
        EXPECT_THAT(Facts()->Detail, testing::HasSubstr(below));
    }
}

TEST_F(SelectionFactsTests, ABuildingTellsItsHealthItsPowerAndWhatItEarns) {
    const auto detailOf = [this](Name building) {
        Match::ViewEntity entity;
        entity.Key = {{}, EntityKind::Building, 1};
        entity.Owner = Player;
        entity.DefinitionId = building;
        entity.HealthFraction = 0.5;
        Input::SelectionState selection;
        selection.SelectBuilding(entity.Key);
        View.Entities = Share<std::shared_ptr<const Match::ViewEntity>>({std::make_shared<Match::ViewEntity>(entity)});
        return SelectionFacts::Of({.Player = {Player, 1}, .View = std::make_shared<const Match::ViewProjection>(View)},
                                  selection)
            ->Detail;
    };
    EXPECT_EQ(detailOf("PowerPlant"), "HP: 200 / 400  (50%)   Power: 100/0");
    EXPECT_EQ(detailOf("Barracks"), "HP: 300 / 600  (50%)   Power: 0/20");
    EXPECT_THAT(detailOf("OilDerrick"), testing::HasSubstr("\nIncome: "));
}

TEST_F(SelectionFactsTests, OnlyItsOwnerKnowsThatADecoyHarmsNobody) {
    Add(Match::SupplyConfig::DecoyId);
    EXPECT_THAT(Facts()->Detail, testing::HasSubstr(NameOf(Faction::Vanguard, Match::SupplyConfig::DecoyMimicId)));
    EXPECT_THAT(Facts()->Detail, testing::Not(testing::HasSubstr("85")));
}

TEST_F(SelectionFactsTests, OthersTakeNoOrders) {
    Add("Engineer", Enemy);
    const auto facts = Facts();
    EXPECT_FALSE(facts->TakesOrders || facts->CanUnload || facts->Steerable || facts->Power);
    EXPECT_TRUE(facts->Special.Empty());
}

TEST_F(SelectionFactsTests, OnlyThoseWhoFightOrHelpHaveAStance) {
    Add("Harvester");
    Add("Engineer");
    EXPECT_FALSE(Facts()->HasStance);
    Add("Medic");
    EXPECT_TRUE(Facts()->HasStance);
}

TEST_F(SelectionFactsTests, SoldiersInABuildingCanLeaveItButNotBeSteered) {
    Add("Minigunner", Player, 0, true);
    EXPECT_TRUE(Facts()->CanUnload);
    EXPECT_FALSE(Facts()->Steerable);
}

TEST_F(SelectionFactsTests, AnAbilityShowsWhatHappensFirst) {
    const EntityKey tired = Add("Minigunner");
    View.OwnUnitAbilities = Share(std::vector<Match::UnitAbilitySnapshot>{{.Unit = tired, .ReadyAt = 102.01}});
    EXPECT_EQ((SelectionFacts::Ability{"order_abilitySprint", State::Charging, 3}), Facts()->Power);

    const EntityKey running = Add("Minigunner");
    View.OwnUnitAbilities = Share(std::vector<Match::UnitAbilitySnapshot>{
        {.Unit = tired, .ReadyAt = 102.01}, {.Unit = running, .ActiveUntil = 100.2, .ReadyAt = 110}});
    EXPECT_EQ((SelectionFacts::Ability{"order_abilitySprint", State::Active, 1}), Facts()->Power);
}

TEST_F(SelectionFactsTests, EngineersReclaimOnceAllOfThemAreTold) {
    const EntityKey first = Add("Engineer");
    Add("Engineer");
    View.OwnReclaimArmed = Share(std::vector{first});
    EXPECT_EQ("Reclaim", Facts()->Special);
    EXPECT_FALSE(Facts()->IsSpecialOn);
    Add("MCV");
    EXPECT_EQ("DeployMcv", Facts()->Special);
    Add(Match::SupplyConfig::TruckId);
    EXPECT_EQ("LoadDecoy", Facts()->Special);
}

}  // namespace
}  // namespace Ordovan::UI
