#pragma once

// What a player calls down on any place of the map: the ion cannon, a nuke, or soldiers by air. Each takes its building
// and time to charge. Superweapons charge only as long as that building stands and has full power.
//
//     StrikeRules strikes(economy, buildings, combat, toxicZones);
//     strikes.LandSoldier = [&](std::int64_t owner, Name type, const WorldPosition& place) { ... };
//     router.RegisterHandler(CommandKind::IonStrike, strikes);
//     router.RegisterHandler(CommandKind::Airdrop, strikes);
//     strikes.Tick(0.5);

#include <functional>
#include <map>
#include <set>
#include <string_view>
#include <utility>
#include <vector>

#include "Match/Picture/AbilityRecords.h"
#include "Rules/Battlefield/Strikes/ToxicZoneRules.h"
#include "Rules/Construction/BuildingRules.h"
#include "Rules/Time/Timetable.h"

namespace Ordovan::Rules {

using namespace Match;

class StrikeRules final : public ICommandHandler {
public:
    StrikeRules(EconomyRules& economy, const BuildingRules& buildings, CombatRules& combat, ToxicZoneRules& toxicZones);

    /// Whether the match holds so many more.
    std::function<bool(int soldiers)> HasRoomFor = [](int) { return true; };
    /// Puts one down, if there is room.
    std::function<void(std::int64_t owner, Name type, const WorldPosition& place)> LandSoldier;

    SafeRefusal Validate(const CommandExecution& execution) override;
    void Commit(const CommandExecution& execution) override;

    /// The soldiers of this player stay away, those on their way too.
    void Dismiss(std::int64_t owner) { dismissed_.insert(owner); }

    /// Charges them.
    void Tick(double dt);
    /// Lets come down what is due.
    void Land() { coming_.Run(authority_.Now()); }

    /// What this player can call, and when.
    std::vector<AbilitySnapshot> Snapshot(std::int64_t owner) const;
    /// What was launched and what came down since the last call.
    std::vector<AbilityReadout> TakeReadouts() { return std::exchange(readouts_, {}); }

private:
    struct Strike;
    static const std::vector<Strike>& All();
    static const Strike& Find(const CommandRequest& request);

    /// None for a superweapon that has not begun to charge. Soldiers are ready as soon as their airfield stands.
    std::optional<double> ReadyAt(std::int64_t owner, const Strike& strike) const;
    bool HasPowerFor(std::int64_t owner, const Strike& strike) const;
    SafeRefusal Check(std::int64_t owner, const Strike& strike) const;
    /// Where the strike starts, if somebody could see that.
    std::optional<WorldPosition> LaunchSite(std::int64_t owner, const Strike& strike) const;

    void Land(const Strike& strike, std::int64_t owner, const WorldPosition& target);
    void Blast(const Strike& strike, std::int64_t owner, const WorldPosition& target);
    void DropSoldiers(std::int64_t owner, const WorldPosition& target);

    MatchAuthority& authority_;
    EconomyRules& economy_;
    const BuildingRules& buildings_;
    CombatRules& combat_;
    ToxicZoneRules& toxicZones_;
    /// When each strike is ready, on the match clock, by owner and name; from when a superweapon first charged, or
    /// soldiers were first called.
    std::map<std::pair<std::int64_t, std::string_view>, double> readyAt_;
    Timetable coming_;
    std::set<std::int64_t> dismissed_;
    std::vector<AbilityReadout> readouts_;
};

}  // namespace Ordovan::Rules
