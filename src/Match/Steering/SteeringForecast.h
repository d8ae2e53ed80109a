#pragma once

#include <deque>

#include "Match/Picture/KnownGround.h"
#include "Match/Steering/PossessionMotion.h"

namespace Ordovan::Match {

/// Where the unit is that a player steers in a match far away. The match tells so late. Until it does, the unit goes
/// where the player's hands lead it, by the rules that the match has for it; what was wrong about that is mended
/// softly.
///
///     SteeringForecast forecast(match.Map());
///     forecast.Correct(picture);               // each new one in which the player steers
///     forecast.Advance(input, seconds);        // every frame
///     forecast.Show(*picture.Steered);
class SteeringForecast final : ISurroundings {
public:
    explicit SteeringForecast(std::shared_ptr<const MapBlueprint> map) : ground_(std::move(map)) {}
    SteeringForecast(const SteeringForecast&) = delete;
    SteeringForecast& operator=(const SteeringForecast&) = delete;

    void Correct(const PlayerPicture& picture);
    /// `input` has the number of the last one that was sent.
    void Advance(const PossessionInput& input, double seconds);
    /// Puts the unit where the player sees it.
    void Show(SteeredUnit& steered);

private:
    /// What the match has yet to confirm.
    struct Frame {
        PossessionInput Input;
        double Seconds = 0;
    };

    const OccupancyGrid& Grid() const override { return ground_.Grid(); }
    std::optional<CellRectangle> FootprintOf(std::int64_t occupant) const override {
        return ground_.FootprintOf(occupant);
    }
    void VisitUnitsNear(const WorldPosition& place, double reach, const Visitor& visit) const override;

    void ForgetConfirmed(const SteeredUnit& steered);
    void Move(const Frame& frame);
    std::optional<SteeredUnit::Gun> ShownGun() const;

    KnownGround ground_;
    SharedList<std::shared_ptr<const ViewEntity>> entities_;
    PossessionMotion motion_{*this};
    std::deque<Frame> frames_;
    /// Where it should be by now.
    EntityState unit_;
    const UnitDefinition* definition_ = nullptr;
    double speed_ = 0;
    /// From there to where the player sees it, and by how much it is turned.
    GroundVector aside_;
    double turn_ = 0;
    /// The same for the gun.
    std::optional<SteeredUnit::Gun> gun_;
    SteeredUnit::Gun gunTurn_;
};

}  // namespace Ordovan::Match
