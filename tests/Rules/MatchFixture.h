#pragma once

// A small match that runs, for the tests and benchmarks of every rule: the player and an ally against an enemy, on
// 768 x 768 units of nothing.
//
//     class SellTests : public ::testing::Test, protected MatchFixture { ... };
//
//     Router.RegisterHandler(CommandKind::SellBuilding, rules);
//     const EntityKey plant = AddBuilding(PlayerOwner, 100, 100, "PowerPlant");
//     EXPECT_EQ(Command(Player, CommandKind::SellBuilding, Payload::Entity{plant}).Status,
//               CommandStatus::Accepted);

#include <functional>
#include <stdexcept>
#include <utility>

#include "Rules/Commands/CommandRouter.h"
#include "Rules/State/MatchAuthority.h"

namespace Ordovan::Rules {

/// Knows every definition and sees every target, unless a test says otherwise.
class TestPolicy final : public ICommandPolicy {
public:
    bool HasDefinition(EntityKind kind, std::string_view definitionId) override {
        return !KnowsDefinition || KnowsDefinition(kind, definitionId);
    }
    bool IsTargetVisible(const ActorContext&, const EntityState&) override { return TargetsVisible; }

    std::function<bool(EntityKind, std::string_view)> KnowsDefinition;
    bool TargetsVisible = true;
};

class MatchFixture {
public:
    static constexpr std::int64_t PlayerOwner = 1;
    static constexpr std::int64_t AllyOwner = 2;
    static constexpr std::int64_t EnemyOwner = 3;

    /// `enemies`: who plays against the computer.
    explicit MatchFixture(MatchKind kind = MatchKind::Normal, ActorNamespace enemies = ActorNamespace::Human)
        : Authority(Clock,
                    {{PlayerOwner, 1, enemies},
                     {AllyOwner, 1, enemies},
                     {EnemyOwner, 2, ActorNamespace::Ai, true, Faction::Syndicate}},
                    {.Kind = kind, .ContentRevision = "3", .RulesRevision = "1.1.0"}, SeededIds(1)) {
        Authority.Start();
    }

    EntityKey AddUnit(std::int64_t owner, double x, double z, Name definition = "HeavyTank", double hitPoints = 100) {
        return Add(EntityKind::Unit, owner, x, z, definition, hitPoints);
    }
    EntityKey AddBuilding(std::int64_t owner, double x, double z, Name definition = "PowerPlant",
                          double hitPoints = 500) {
        return Add(EntityKind::Building, owner, x, z, definition, hitPoints);
    }
    /// The record as it is now; throws when it is gone.
    EntityState Entity(const EntityKey& key) const { return Authority.State().TryGetEntity(key).value(); }
    bool Exists(const EntityKey& key) const { return Authority.State().TryGetEntity(key).has_value(); }
    /// None are left to whoever is gone.
    double HitPoints(const EntityKey& key) const { return Exists(key) ? Entity(key).HitPoints : 0; }
    void MoveTo(const EntityKey& key, double x, double z) {
        EntityState entity = Entity(key);
        entity.Position = {x, 0, z};
        Change(entity);
    }
    void SetHitPoints(const EntityKey& key, double hitPoints) {
        EntityState entity = Entity(key);
        entity.HitPoints = hitPoints;
        Change(entity);
    }

    CommandRequest Request(CommandKind kind, CommandPayload payload) {
        const MatchStamp& stamp = Authority.State().Stamp();
        return {stamp.MatchUid, stamp.Epoch, ++lastSequence_, kind, std::move(payload)};
    }
    CommandResult Submit(const ActorHandle& actor, CommandKind kind, CommandPayload payload) {
        return Router.Submit(actor, Request(kind, std::move(payload)));
    }
    /// Submits and runs one command: what became of it in the end.
    CommandResult Command(const ActorHandle& actor, CommandKind kind, CommandPayload payload) {
        const CommandResult submitted = Submit(actor, kind, std::move(payload));
        return submitted.Status == CommandStatus::Queued ? Router.Drain().back() : submitted;
    }

    MatchClock Clock;
    MatchAuthority Authority;
    TestPolicy Policy;
    Faults CommandFaults{"OV Host"};
    CommandRouter Router{Authority, Policy, CommandFaults};
    ActorHandle Player = Authority.IssueActor(PlayerOwner, Authority.State().FindPlayer(PlayerOwner)->Namespace);
    ActorHandle Ally = Authority.IssueActor(AllyOwner, Authority.State().FindPlayer(AllyOwner)->Namespace);
    ActorHandle Enemy = Authority.IssueActor(EnemyOwner, ActorNamespace::Ai);

private:
    void Change(const EntityState& entity) {
        if (!Authority.TryUpdateEntity(entity)) {
            throw std::logic_error("The match refused a change of the test.");
        }
    }
    EntityKey Add(EntityKind kind, std::int64_t owner, double x, double z, Name definition, double hitPoints) {
        const auto key = Authority.TryAddEntity(kind, definition, owner, {x, 0, z}, hitPoints, hitPoints);
        if (!key) {
            throw std::logic_error("The match refused an entity of the test.");
        }
        return *key;
    }

    std::int64_t lastSequence_ = 0;
};

}  // namespace Ordovan::Rules
