#include "Rules/Battlefield/Strikes/StrikeRules.h"

#include <algorithm>
#include <numbers>

#include "Base/Trigonometry.h"
#include "Rules/State/FactionCatalog.h"

namespace Ordovan::Rules {
namespace {

/// Many small steps don't add up to exactly the time that was set.
constexpr double Grace = 1e-8;

/// Syndicate nukes are weaker, but poison the ground.
constexpr double PoisonousNukeShare = 0.6;

}  // namespace

struct StrikeRules::Strike {
    std::string_view Name;
    CommandKind Kind;
    std::string_view Building;
    /// Seconds between two of them, and from the order to the ground.
    double Cooldown;
    double Delay;
    StrikeEvent Launch;
    StrikeEvent Landing;
    /// None for soldiers.
    std::optional<DamageCause> Blast{};
    double Damage = 0;
    double Radius = 0;

    bool IsSuperweapon() const { return Kind == CommandKind::IonStrike; }
};

const std::vector<StrikeRules::Strike>& StrikeRules::All() {
    constexpr const GameDefinition& game = GameDefinition::Default;
    static const std::vector<Strike> strikes{
        {"ion", CommandKind::IonStrike, "CommunicationsCenter", game.IonCooldown, game.IonDelay, StrikeEvent::IonBeacon,
         StrikeEvent::IonStrike, DamageCause::IonStrike, game.IonDamage, game.IonRadius},
        {"nuke", CommandKind::IonStrike, "NuclearSilo", game.NukeCooldown, game.NukeDelay, StrikeEvent::NukeLaunch,
         StrikeEvent::Nuke, DamageCause::Nuke, game.NukeDamage, game.NukeRadius},
        {"airdrop", CommandKind::Airdrop, "Airfield", game.AirdropCooldown, game.AirdropDelay, StrikeEvent::AirdropDrop,
         StrikeEvent::AirdropLanded}};
    return strikes;
}

const StrikeRules::Strike& StrikeRules::Find(const CommandRequest& request) {
    return *std::ranges::find_if(All(), [&](const Strike& each) {
        return each.Kind == request.Kind &&
               (!each.IsSuperweapon() || each.Name == std::get<Payload::At>(request.Payload).Strike);
    });
}

StrikeRules::StrikeRules(EconomyRules& economy, const BuildingRules& buildings, CombatRules& combat,
                         ToxicZoneRules& toxicZones)
    : authority_(economy.Authority()),
      economy_(economy),
      buildings_(buildings),
      combat_(combat),
      toxicZones_(toxicZones) {}

std::optional<double> StrikeRules::ReadyAt(std::int64_t owner, const Strike& strike) const {
    const auto readyAt = readyAt_.find({owner, strike.Name});
    if (readyAt != readyAt_.end()) {
        return readyAt->second;
    }
    return strike.IsSuperweapon() ? std::nullopt : std::optional(0.0);
}

bool StrikeRules::HasPowerFor(std::int64_t owner, const Strike& strike) const {
    return !strike.IsSuperweapon() || economy_.GetEnergyMultiplier(owner) >= 1;
}

SafeRefusal StrikeRules::Check(std::int64_t owner, const Strike& strike) const {
    if (!buildings_.HasFinished(owner, strike.Building)) {
        return SafeRefusal::MissingPrerequisites;
    }
    if (!HasPowerFor(owner, strike)) {
        return SafeRefusal::LowPower;
    }
    const auto readyAt = ReadyAt(owner, strike);
    return readyAt && authority_.Now() >= *readyAt - Grace ? SafeRefusal::None : SafeRefusal::AbilityCharging;
}

SafeRefusal StrikeRules::Validate(const CommandExecution& execution) {
    const Strike& strike = Find(execution.Request);
    const SafeRefusal refusal = Check(execution.Actor->Owner(), strike);
    const bool isCrowded = !strike.Blast && !HasRoomFor(GameDefinition::Default.AirdropCount);
    return refusal == SafeRefusal::None && isCrowded ? SafeRefusal::UnitLimit : refusal;
}

void StrikeRules::Commit(const CommandExecution& execution) {
    const double now = authority_.Now();
    const Strike& strike = Find(execution.Request);
    const std::int64_t owner = execution.Actor->Owner();
    const WorldPosition target = std::get<Payload::At>(execution.Request.Payload).Position;
    const double impactAt = now + strike.Delay;
    coming_.Add(impactAt, [this, &strike, owner, target] { Land(strike, owner, target); });
    readyAt_[{owner, strike.Name}] = now + strike.Cooldown;
    readouts_.push_back({strike.Kind, owner, target, now, impactAt, strike.Launch, LaunchSite(owner, strike),
                         FactionCatalog::FactionOf(authority_.State(), owner)});
}

std::optional<WorldPosition> StrikeRules::LaunchSite(std::int64_t owner, const Strike& strike) const {
    if (strike.Blast != DamageCause::Nuke) {
        return std::nullopt;
    }
    for (const BuildingSnapshot& building : buildings_.SnapshotBuildings()) {
        if (building.Owner == owner && building.DefinitionId == strike.Building && building.IsBuilt) {
            return building.Footprint.Centre(authority_.State().GridSize());
        }
    }
    return std::nullopt;
}

void StrikeRules::Land(const Strike& strike, std::int64_t owner, const WorldPosition& target) {
    if (strike.Blast) {
        Blast(strike, owner, target);
    } else if (dismissed_.contains(owner)) {
        return;
    } else {
        DropSoldiers(owner, target);
    }
    readouts_.push_back({strike.Kind,
                         owner,
                         target,
                         authority_.Now(),
                         authority_.Now(),
                         strike.Landing,
                         {},
                         FactionCatalog::FactionOf(authority_.State(), owner)});
}

void StrikeRules::Blast(const Strike& strike, std::int64_t owner, const WorldPosition& target) {
    const bool isPoisonous =
        strike.Blast == DamageCause::Nuke && FactionCatalog::FactionOf(authority_.State(), owner) == Faction::Syndicate;
    combat_.ApplyAreaDamage(owner, target, strike.Radius, strike.Damage * (isPoisonous ? PoisonousNukeShare : 1),
                            *strike.Blast);
    if (isPoisonous) {
        toxicZones_.Add(owner, target, strike.Radius);
    }
}

void StrikeRules::DropSoldiers(std::int64_t owner, const WorldPosition& target) {
    const GameDefinition& game = GameDefinition::Default;
    for (int soldier = 1; soldier <= game.AirdropCount; ++soldier) {
        const double angle = 2 * std::numbers::pi * soldier / game.AirdropCount;
        LandSoldier(owner, game.AirdropUnit,
                    {Clamp(target.X + game.AirdropRadius * Cos(angle), 0, authority_.State().MapWidth()), 0,
                     Clamp(target.Z + game.AirdropRadius * Sin(angle), 0, authority_.State().MapHeight())});
    }
}

void StrikeRules::Tick(double dt) {
    const double now = authority_.Now();
    for (const RosterEntry& player : authority_.State().Roster()) {
        for (const Strike& strike : All()) {
            if (!strike.IsSuperweapon()) {
                continue;
            }
            const bool hasBuilding = buildings_.HasFinished(player.Owner, strike.Building);
            const auto readyAt = readyAt_.find({player.Owner, strike.Name});
            if (readyAt == readyAt_.end()) {
                if (hasBuilding) {
                    // The first superweapon has to be charged, too.
                    readyAt_[{player.Owner, strike.Name}] = now + strike.Cooldown;
                }
            } else if (now < readyAt->second && !(hasBuilding && HasPowerFor(player.Owner, strike))) {
                readyAt->second += dt;
            }
        }
    }
}

std::vector<AbilitySnapshot> StrikeRules::Snapshot(std::int64_t owner) const {
    std::vector<AbilitySnapshot> snapshots;
    for (const Strike& strike : All()) {
        const SafeRefusal refusal = Check(owner, strike);
        const auto readyAt = ReadyAt(owner, strike);
        snapshots.push_back({.Owner = owner,
                             .Kind = strike.Kind,
                             .Ability = std::string(strike.Name),
                             .ReadyAt = readyAt.value_or(authority_.Now() + strike.Cooldown),
                             .Available = refusal == SafeRefusal::None,
                             .Reason = refusal,
                             .Initialized = readyAt.has_value(),
                             .Unlocked = refusal != SafeRefusal::MissingPrerequisites});
    }
    return snapshots;
}

}  // namespace Ordovan::Rules
