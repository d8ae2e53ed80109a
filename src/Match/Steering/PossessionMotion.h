#pragma once

// How a unit moves that a player steers: on foot, on wheels and in the air. The match moves it by this, and so does the
// game of a player far away, until it hears where the match has the unit.
//
//     PossessionMotion motion(surroundings);
//     motion.Advance(unit, {definition, speed}, input, dt);      // changes the record alone

#include "Match/Picture/PlayerPicture.h"
#include "Match/Steering/PossessionGround.h"
#include "Match/Steering/PossessionInput.h"

namespace Ordovan::Match {

class PossessionMotion {
public:
    struct Drive {
        const UnitDefinition& Definition;
        /// World units a second at full throttle.
        double Speed = 0;
    };

    explicit PossessionMotion(const ISurroundings& surroundings) : Ground(surroundings), surroundings_(surroundings) {}

    void Advance(EntityState& unit, const Drive& drive, const PossessionInput& input, double dt);

    /// The gun of a ground vehicle, `dt` seconds later.
    static SteeredUnit::Gun TurnGun(SteeredUnit::Gun gun, const UnitDefinition& vehicle, const PossessionInput& input,
                                    double dt);

    PossessionGround Ground;

private:
    /// A short piece of its way.
    struct Piece {
        double Heading = 0;
        GroundVector Way;
    };

    Piece Plan(const EntityState& unit, const Drive& drive, const PossessionInput& input, double seconds) const;
    Piece Hover(const EntityState& unit, const Drive& drive, const PossessionInput& input, double seconds) const;
    Piece Fly(const EntityState& unit, const Drive& drive, const PossessionInput& input, double seconds) const;
    GroundVector ToMapCenter(const EntityState& unit) const;
    /// Near the edge, aircraft don't get their way.
    bool MustTurnBack(const EntityState& unit, double heading, double edge) const;

    const ISurroundings& surroundings_;
};

}  // namespace Ordovan::Match
