// Each kind of unit is told everything that a player can say. Whoever thinks of situations one by one forgets some.

#include <gtest/gtest.h>

#include "Hosting/HostedMatch.h"
#include "Match/Map/MapFeatureLayout.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

constexpr WorldPosition Start{180, 0, 340};
constexpr WorldPosition There{252, 0, 340};

MatchSetup MatchWithObstacles() {
    MapBlueprintParts parts = SmallBattlefield();
    const std::string house = MapFeatureLayout::LandmarkName({.Role = LandmarkRole::CivilianBuilding}, 0);
    // Nobody gets there without looking for a way.
    parts.Obstacles = {{ObstacleKind::Rock, "", 220, 340, 8, 24, 4, 0, true},
                       {ObstacleKind::Custom, house, There.X, 400, 14, 14, 8, 0, true}};
    MatchSetup setup = SmallMatch();
    setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
    return setup;
}

class Listener : public HostedMatch {
public:
    explicit Listener(Name type) : HostedMatch(MatchWithObstacles()) {
        Match.Start();
        Match.Rules().Visibility.SetSandboxReveal(1, true);
        Unit = Add(Human, type, Start.X, Start.Z);
        // Harvesters would look for work.
        Order(CommandKind::Stop, Payload::Units{{Unit.Id}});
    }

    /// Somebody who stays and doesn't shoot.
    EntityKey AddTarget(Name type, std::int64_t owner) {
        if (BuildingDefinitions::TryGet(type)) {
            return *(Target = Match.Rules().Buildings.TryCreateStartingBuilding(owner, type, {30, 41}).value());
        }
        Target = Add(owner, type, There.X, There.Z);
        Match.Rules().Orders.Book.SetStance(*Target, UnitStance::Standground);
        return *Target;
    }
    /// Why it doesn't obey, if so.
    SafeRefusal Tell(CommandKind kind, CommandPayload payload) {
        Order(kind, std::move(payload));
        return Feedback.TakeAnswers().back().Result.Reason;
    }
    double Moved() const { return GroundDistance(Entity(Unit).Position, Start); }
    /// Also when it went aboard or was used up, or is back from a kill.
    bool HasDoneSomething() const { return !Exists(Unit) || Moved() > 8 || (Target && !Exists(*Target)); }

    EntityKey Unit;
    std::optional<EntityKey> Target;
};

TEST(OrderTableTests, EverybodyObeysOrThePlayerIsToldWhyNot) {
    const struct {
        const char* Order;
        CommandKind Kind;
        Name Target{};
        std::int64_t Owner = HostedMatch::Computer;
    } cases[] = {{"go there", CommandKind::Move},
                 {"fight its way there", CommandKind::AttackMove},
                 {"back up", CommandKind::ReverseMove},
                 {"enter a house", CommandKind::EnterStructure},
                 {"attack what may stand there", CommandKind::AttackStructure},
                 {"scatter", CommandKind::Scatter},
                 {"ride along", CommandKind::LoadTransport, "APC", HostedMatch::Human},
                 {"attack a soldier", CommandKind::AttackTarget, "Minigunner"},
                 {"attack a tank", CommandKind::AttackTarget, "MediumTank"},
                 {"attack an aircraft", CommandKind::AttackTarget, "Gunship"},
                 {"attack a building", CommandKind::AttackTarget, "PowerPlant"},
                 {"attack a wall", CommandKind::AttackTarget, "Wall"}};
    for (const UnitDefinition& type : UnitDefinitions::All()) {
        for (const auto& [order, kind, target, owner] : cases) {
            Listener match(type.Id);
            const std::vector<std::int64_t> unit{match.Unit.Id};
            const WorldPosition place = kind == CommandKind::EnterStructure ? WorldPosition{There.X, 0, 400} : There;
            const SafeRefusal refusal =
                match.Tell(kind, !target.Empty() ? Payload::UnitsTarget{unit, match.AddTarget(target, owner)}
                                 : kind == CommandKind::Scatter ? CommandPayload(Payload::Units{unit})
                                                                : Payload::UnitsAt{unit, place});
            match.Play(6);
            EXPECT_EQ(match.HasDoneSomething(), refusal == SafeRefusal::None)
                << type.Id.Text() << ", told to " << order << ": " << NameOf(refusal);
        }
    }
}

TEST(OrderTableTests, ToABuildingInTheFogGoWhoWouldAttackOrTakeItInSight) {
    for (const UnitDefinition& type : UnitDefinitions::All()) {
        Listener seeing(type.Id);
        const EntityKey plant = seeing.AddTarget("PowerPlant", HostedMatch::Computer);
        Listener guessing(type.Id);
        EXPECT_EQ(guessing.Tell(CommandKind::AttackStructure, Payload::UnitsAt{{guessing.Unit.Id}, There}),
                  seeing.Tell(CommandKind::AttackTarget, Payload::UnitsTarget{{seeing.Unit.Id}, plant}))
            << type.Id.Text();
    }
}

TEST(OrderTableTests, WhoeverIsToldAgainAndAgainDoesTheSame) {
    for (const Name type : {"Sniper", "MediumTank", "MCV"}) {
        for (const bool attacks : {false, true}) {
            double moved[2];
            for (const bool again : {false, true}) {
                Listener match(type);
                const std::vector<std::int64_t> unit{match.Unit.Id};
                const CommandKind kind = attacks ? CommandKind::AttackTarget : CommandKind::Move;
                const CommandPayload order =
                    attacks ? CommandPayload(Payload::UnitsTarget{
                                  unit, match.AddTarget("ConstructionYard", HostedMatch::Computer)})
                            : Payload::UnitsAt{unit, There};
                match.Tell(kind, order);
                for (int tenths = 0; tenths < 80; ++tenths) {
                    again ? match.Order(kind, order) : match.Play(0.1);
                }
                moved[again] = match.Moved();
            }
            EXPECT_NEAR(moved[1], moved[0], UnitDefinitions::Get(type).Speed / 2)
                << type.Text() << (attacks ? " attacks" : " moves");
        }
    }
}

}  // namespace
}  // namespace Ordovan::Hosting
