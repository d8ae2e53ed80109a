// A player far away steers a unit: what they see of it, beside where the match has it.

#include <deque>
#include <gtest/gtest.h>
#include <numbers>

#include "Hosting/HostedMatch.h"
#include "Hosting/Players/HumanSeat.h"
#include "Match/Steering/SteeringForecast.h"

namespace Ordovan::Hosting {

using namespace Match;
using namespace Rules;
namespace {

/// The match ticks 20 times a second, and sends a picture as soon as the last one was acknowledged; the player sees 60
/// frames a second.
struct DistantPlayer : HostedMatch {
    static constexpr int FramesPerTick = 3;
    static constexpr double Frame = 1.0 / 60;

    DistantPlayer(Name type, int framesEachWay, double x = 250) : HostedMatch(Ground()), Way(framesEachWay) {
        Match.Start();
        Unit = Add(Human, type, x, 250);
        EntityState turned = Entity(Unit);
        turned.HeadingRadians = std::numbers::pi;
        Match.Rules().Authority.TryUpdateEntity(turned);
        Seat.BeginSteering(Unit);
        Forecast.Correct(*Seat.TakePicture());
        Play({}, 60);
    }

    /// A rock that fills its cells from 324 to 330, and a gap between two others at 404 that orders lead nobody
    /// through.
    static MatchSetup Ground() {
        MapBlueprintParts parts = SmallBattlefield();
        parts.Obstacles = {{ObstacleKind::Rock, "Rock", 327, 256, 6, 40, 10, 2, true},
                           {ObstacleKind::Rock, "Rock", 396, 268, 5, 18, 10, 2, true},
                           {ObstacleKind::Rock, "Rock", 412, 268, 5, 18, 10, 2, true}};
        MatchSetup setup = SmallMatch();
        setup.Blueprint = std::make_shared<const MapBlueprint>(std::move(parts));
        return setup;
    }

    void Play(PossessionInput hands, int frames) {
        for (int end = Now + frames; Now < end; ++Now) {
            if (Now % FramesPerTick == 0) {
                while (!Inputs.empty() && Inputs.front().first <= Now) {
                    Seat.Steer(Inputs.front().second);
                    Inputs.pop_front();
                }
                Match.Advance(FramesPerTick * Frame);
                if (Now >= NextPicture) {
                    Pictures.emplace_back(Now + Way, Seat.TakePicture());
                    NextPicture = Now + std::max(6, 2 * Way);
                }
                hands.Seq = ++Sequence;
                Inputs.emplace_back(Now + Way, hands);
            }
            if (!Pictures.empty() && Pictures.front().first <= Now) {
                Forecast.Correct(*Pictures.front().second);
                Pictures.pop_front();
            }
            hands.Seq = Sequence;
            Forecast.Advance(hands, Frame);
            const WorldPosition before = Shown.Position;
            Forecast.Show(Shown);
            LongestStep = std::max(LongestStep, GroundDistance(before, Shown.Position));
        }
    }
    double Error() const { return GroundDistance(Shown.Position, Entity(Unit).Position); }

    int Way;
    HumanSeat Seat{Match, Human};
    SteeringForecast Forecast{Match.Rules().Setup.Blueprint};
    EntityKey Unit;
    SteeredUnit Shown;
    int Now = 0;
    int NextPicture = 0;
    std::int64_t Sequence = 0;
    std::deque<std::pair<int, PossessionInput>> Inputs;
    std::deque<std::pair<int, std::shared_ptr<const PlayerPicture>>> Pictures;
    double LongestStep = 0;
};

TEST(SteeringForecastTests, TheUnitAnswersAtOnceAndEndsWhereTheMatchHasIt) {
    for (const char* type : {"Minigunner", "MediumTank", "Gunship", "Fighter"}) {
        for (const int framesEachWay : {1, 3, 6, 12}) {
            SCOPED_TRACE(std::string(type) + " " + std::to_string(framesEachWay));
            DistantPlayer player(type, framesEachWay);
            const double speed = UnitDefinitions::Get(type).Speed;
            const WorldPosition start = player.Shown.Position;
            player.LongestStep = 0;
            player.Play({.MoveZ = 1}, 1);
            EXPECT_GT(player.Shown.Position.Z, start.Z + 0.5 * speed * DistantPlayer::Frame) << "in the next frame";
            player.Play({.MoveZ = 1}, 60);
            player.Play({.MoveX = 0.5, .MoveZ = 1, .YawRadians = 0.5}, 60);
            player.Play({.MoveZ = -1, .YawRadians = 1}, 60);
            EXPECT_LT(player.LongestStep, 1.5 * speed * DistantPlayer::Frame);
            if (!UnitDefinitions::Get(type).IsAir || UnitDefinitions::Get(type).Hovers) {
                player.Play({.YawRadians = 1}, 90);
                EXPECT_LT(player.Error(), 0.05);
            }
        }
    }
}

TEST(SteeringForecastTests, NobodyJumpsWhoRunsIntoOthersOrSqueezesBetweenRocks) {
    for (const double x : {250, 404}) {
        SCOPED_TRACE(x);
        DistantPlayer player("MediumTank", 12, x);
        player.Add(player.Human, "HeavyTank", 248, 270);
        player.LongestStep = 0;
        player.Play({.MoveZ = 1}, 120);
        player.Play({.MoveX = 1, .MoveZ = 1}, 30);
        player.Play({.MoveZ = 1}, 60);
        EXPECT_LT(player.LongestStep, 1);
    }
}

TEST(SteeringForecastTests, NobodyIsSeenInARock) {
    for (const char* type : {"Minigunner", "MediumTank"}) {
        DistantPlayer player(type, 12, 310);
        const bool walks = type == std::string_view("Minigunner");
        for (int i = 0; i < 200; ++i) {
            // Tanks turn towards it.
            player.Play({.MoveX = walks ? 1.0 : i < 60 ? 0.3 : 0, .MoveZ = walks ? 0 : 1.0}, 1);
            const auto& [x, y, z] = player.Shown.Position;
            ASSERT_FALSE(x > 324 && x < 330 && z < 276) << type << " " << i;
        }
    }
}

}  // namespace
}  // namespace Ordovan::Hosting
