#pragma once

// Carries out what a player does who steers a unit in first person: walks, drives or flies it, turns its gun, and fires
// or helps where the player aims. It lasts as long as the possession.
//
//     driver.Submit(input);     // whenever the player's hands move
//     driver.Step(dt);          // every frame

#include "Match/Picture/PlayerPicture.h"
#include "Match/Steering/PossessionMotion.h"
#include "Rules/Possession/MatchSurroundings.h"

namespace Ordovan::Rules {

using namespace Match;

class PossessionDriver {
public:
    /// The unit's orders end.
    PossessionDriver(const SteeringRules& rules, const EntityKey& unit);
    PossessionDriver(const PossessionDriver&) = delete;
    PossessionDriver& operator=(const PossessionDriver&) = delete;

    const EntityKey& Unit() const { return unit_; }
    /// False for broken input, for what comes late, and for what is meant for another unit.
    bool Submit(const PossessionInput& input);
    void Step(double dt);
    /// Nothing was heard of the player for a while: the unit stands still until there is new input.
    void ReleaseIntent();
    /// Where the unit will be if the player goes on like this.
    std::optional<WorldPosition> PlaceIn(double seconds) const;
    /// The player leaves: the unit follows orders again.
    void Leave();

    /// The number of the newest input, and how long it has been carried out; 0 before the first.
    std::int64_t LastInput() const { return lastSeq_.value_or(0); }
    double InputSeconds() const { return inputSeconds_; }
    /// World units a second; 0 for who can't move.
    double Speed() const;
    /// None unless it is a ground vehicle; without a turret, the hull aims.
    std::optional<SteeredUnit::Gun> TryGetTurret() const;
    /// Whom a medic's player wants healed.
    const std::optional<EntityKey>& HealFocus() const { return healFocus_; }

private:
    /// The unit during a step.
    struct Body {
        EntityState Unit;
        const UnitDefinition& Definition;
    };
    struct SightTarget {
        double Height = 0;
        /// How far off the line of sight still counts.
        double Tolerance = 0;
    };

    std::optional<Body> TryBody() const;

    /// Writes down where it has got to.
    bool Put(Body& body, const EntityState& moved);

    // Aiming
    WorldPosition EyesOf(const Body& body) const;
    WorldPosition Sight() const;
    /// The first on the line of sight. `look` tells what an entity offers to it, if anything.
    template <typename Look>
    std::optional<EntityKey> FindInSight(const Body& body, double range, const Look& look) const;
    std::optional<EntityKey> FindAircraft(const Body& body) const;
    std::optional<EntityKey> FindPatient(const Body& body) const;
    SteeredUnit::Gun TurretOf(const Body& body) const;
    void TurnTurret(const Body& body, double dt);
    bool IsGunOnTarget(const Body& body) const;

    // Acting
    void Act(Body& body);
    void StopFiring();
    void Capture(const Body& body);
    void FireGun(const Body& body);
    void FireFromAir(const Body& body);
    void Bite(Body& body);
    void LeapAt(Body& body, const WorldPosition& prey);

    const SteeringRules& rules_;
    EntityKey unit_;
    MatchSurroundings surroundings_;
    PossessionMotion motion_{surroundings_};
    std::optional<PossessionInput> input_;
    std::optional<std::int64_t> lastSeq_;
    double inputSeconds_ = 0;
    /// The trigger was pulled, and no shot came of it yet.
    bool isTriggerPulled_ = false;
    /// It was pulled since the last step, and may have been let go again.
    bool isPullNew_ = false;
    /// It may have been in a fight when its player took it over.
    bool isFiring_ = true;
    std::optional<SteeredUnit::Gun> turret_;
    std::optional<EntityKey> healFocus_;
    /// Where it was going. Harvesters go on there afterwards, since they work without being told each time.
    std::optional<UnitOrder> errand_;
};

}  // namespace Ordovan::Rules
