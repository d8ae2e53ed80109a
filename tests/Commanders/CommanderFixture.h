/*
 * Lets a test step a computer commander through single decisions and read the orders it gave. The
 * commander sees the match through World and submits to Ingress, which records each request and
 * forwards building, selling and training to the real router. Decide runs one such round, and
 * Given, Built and Trained then read the recorded requests. The other orders are noted but not
 * carried out, so a test that needs a unit elsewhere moves it by hand.
 */
#pragma once

// A match in which the enemy's seat is played by a computer commander, one decision at a time.
//
//     class CaptureTests : public ::testing::Test, protected CommanderFixture { ... };
//
//     Decide();
//     EXPECT_EQ(Given(CommandKind::AttackMove).size(), 1u);

#include <algorithm>
#include <memory>
#include <string>
#include <vector>

#include "Commanders/BasicCommander.h"
#include "Rules/Construction/SellRules.h"
#include "Rules/EconomyFixture.h"

namespace Ordovan::Commanders {

/// Writes orders down, and passes on those that build, sell and train.
class RecordingIngress final : public ICommandIngress {
public:
    explicit RecordingIngress(CommandRouter& router) : router_(router) {}

    CommandResult Submit(const ActorHandle& actor, const CommandRequest& request) override {
        // Recorded before it is passed on, so a request the router turns down still counts as
        // given.
        Requests.push_back(request);
        // These kinds must match the handlers that CommanderFixture registers, since they alone
        // reach the router.
        if (request.Kind == CommandKind::PlaceBuilding || request.Kind == CommandKind::ProduceUnit ||
            request.Kind == CommandKind::SellBuilding) {
            return router_.Submit(actor, request);
        }
        CommandResult result;
        result.Status = Refuses ? CommandStatus::NoOp : CommandStatus::Queued;
        return result;
    }

    // Makes orders that aren't passed on come back as NoOp instead of Queued; building, selling
    // and training keep the router's own answer.
    bool Refuses = false;
    std::vector<CommandRequest> Requests;

private:
    CommandRouter& router_;
};

// Serves as its own spawn sink for Production, and ignores what it is told there.
class CommanderFixture : protected EconomyFixture, private IProductionSpawnSink {
protected:
    static constexpr std::int64_t Owner = EnemyOwner;
    static constexpr WorldPosition HumanBase{100, 0, 100};

    explicit CommanderFixture(AiPersonality personality = AiPersonality::Balanced,
                              AiDifficulty difficulty = AiDifficulty::Normal)
        : EconomyFixture({.Ground = GroundWithCrystal(), .Economy = {.StartingCredits = 20000}}),
          Commander_(std::make_unique<BasicCommander>(Enemy, Ingress, World, difficulty, personality)) {
        Router.RegisterHandler(CommandKind::PlaceBuilding, Buildings);
        Router.RegisterHandler(CommandKind::ProduceUnit, Production);
        Router.RegisterHandler(CommandKind::SellBuilding, Sales);
    }

    /// What the commander orders in its next decision, a second later.
    void Decide() {
        // The order matters: sight is brought up to date before the commander looks, old requests
        // are cleared so that Given tells of this decision alone, and the router is drained last
        // to carry out what was passed on.
        Clock.Now += 1;
        Visibility.Update();
        Ingress.Requests.clear();
        Commander_->Tick(Clock.Now);
        Router.Drain();
    }

    /// What the last decision's commands of this kind hold, as `Shape` when it is named.
    template <typename Shape = CommandPayload>
    std::vector<Shape> Given(CommandKind kind) const {
        std::vector<Shape> orders;
        for (const CommandRequest& request : Ingress.Requests) {
            if (request.Kind != kind) {
                continue;
            }
            if constexpr (std::is_same_v<Shape, CommandPayload>) {
                orders.push_back(request.Payload);
            } else {
                // Shape has to be the one that this kind of command carries, or std::get throws.
                orders.push_back(std::get<Shape>(request.Payload));
            }
        }
        return orders;
    }

    /// What was to be built or trained.
    std::vector<std::string> Built() const {
        std::vector<std::string> types;
        for (const auto& order : Given<Payload::Placement>(CommandKind::PlaceBuilding)) {
            types.push_back(order.BuildingType);
        }
        return types;
    }
    std::vector<std::string> Trained() const {
        std::vector<std::string> types;
        for (const auto& order : Given<Payload::Production>(CommandKind::ProduceUnit)) {
            types.push_back(order.UnitType);
        }
        return types;
    }

    void MoveTo(const EntityKey& unit, const WorldPosition& position) {
        // Entity's result is copied here, so the new position counts only once it is handed back
        // to Authority. The team's sight follows with the next Decide.
        EntityState moved = Entity(unit);
        moved.Position = position;
        Authority.TryUpdateEntity(moved);
    }

    ProductionRules Production{Economy, Buildings, Transports, *this};
    SellRules Sales{Economy, Buildings};
    TeamVisibility Visibility{Authority.State()};
    MapBlueprint Blueprint{[] {
        MapBlueprintParts ground = OpenGround();
        ground.BaseSites = {{2, {600, 0, 600}, 80}, {1, HumanBase, 80}};
        return ground;
    }()};
    // Refers to the members above and is used by Commander_ below, so the order of declaration is
    // also the order in which they must be built.
    AiWorldView World{Owner, Blueprint, Economy, Buildings, Production, Visibility};
    RecordingIngress Ingress{Router};

private:
    /// Enough for many harvesters, in a far corner.
    static MapBlueprintParts GroundWithCrystal() {
        MapBlueprintParts ground = OpenGround();
        for (int x = 0; x < 12; ++x) {
            ground.ResourceFields.push_back({x, 95, 300, 300});
        }
        return ground;
    }

    void OnUnitSpawned(const EntityKey&, const EntityKey&, const WorldPosition&) override {}

    std::unique_ptr<BasicCommander> Commander_;
};

}  // namespace Ordovan::Commanders
