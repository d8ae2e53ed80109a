#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "Bootstrap/Stage.h"
#include "Presentation/BattleScene.h"
#include "Presentation/FirstPerson/FpsSeat.h"

namespace Ordovan::Practice {

/// What to act out, and when to take pictures.
struct DrillOrder {
    std::string Scene = "fight";
    std::string Biome = "temperate";
    /// Where on the map: base, crystal, blue, ruins, airfield, bridge edge or x,z.
    std::string Place = "base";
    Presentation::GraphicsQuality Quality = Presentation::GraphicsQuality::High;
    /// Whether the viewer's side is the Syndicate; the enemy is the other faction.
    bool IsSyndicate = false;
    double Hour = 14;
    std::vector<double> Moments{2};
    float Zoom = 90;
    /// How far to the right of the scene's middle and beyond it the camera looks.
    float Right = 0;
    float Beyond = 0;
    float Yaw = 0;
    Presentation::WeatherKind Weather = Presentation::WeatherKind::Clear;
    bool HasMist = false;
    bool HasIonStorm = false;
    /// Only what lies round the middle has been explored.
    bool HasFog = false;
    /// Drawn for measuring, after each picture.
    int Frames = 0;
    /// The unit whose eyes the picture is seen with, and how many degrees they look down. They turn with the yaw.
    std::string Seat;
    float Down = 0;
    std::string Out = "drill";

    /// One word of the command line. False if it means nothing.
    bool Read(std::string_view word);
};

/// A battle without rules: units go where the scene wants them, and things happen when it says so. It is shown with the
/// game's own picture.
class Drill : public Engine::Component {
public:
    /// Before everything that shows the match.
    static constexpr int Order = 0;

    Drill(Engine::Node& node, const Bootstrap::Stage& stage, const DrillOrder& order);

    /// Seconds since it began.
    double Time() const { return time_; }

    void Update() override;
    void LateUpdate() override;

private:
    struct Actor {
        Match::ViewEntity Now;
        std::function<void(Match::ViewEntity& self, double time)> Act;
    };
    struct Event {
        double At;
        std::function<void()> Happens;
    };

    Actor& Add(Name definition, double x, double z, int team = 1);
    Actor& Build(Name definition, double x, double z, double health = 1, int team = 1);
    void At(double time, std::function<void()> happens) { events_.push_back({time, std::move(happens)}); }
    void Shoot(const Match::EntityKey& attacker, const Match::EntityKey& target, Match::DamageCause weapon);
    void Destroy(const Match::EntityKey& victim);
    void Strike(Match::StrikeEvent event, double seconds, double x, double z);

    void Fight();
    /// Whoever has a target shoots at it, as often as their gun can.
    void OpenFire();
    void Siege();
    void March();
    /// One of each kind of aircraft is shot down after a second.
    void Crash();
    void Base();
    /// Soldiers in poison, and crystal that blows up.
    void Hazard();
    /// All kinds of soldiers of both sides: some run, some aim, some stand about, some fall.
    void Squad();
    /// Ten buildings, as a player has them after ten minutes.
    void Crowd();
    void Town();
    /// Each building at a fifth, a half and four fifths of its construction.
    void Works();
    /// Each kind of unit and building of both sides, for what a full view costs.
    void Muster();
    void Perish(double time);
    /// Sees the land round the stage.
    void Explore();

    std::shared_ptr<const Match::MapBlueprint> map_;
    Presentation::BattleScene battle_;
    SharedList<Match::ResourceCellSnapshot> crystal_;
    SharedList<Match::MatchPlayer> players_;
    Match::ViewProjection picture_;
    std::vector<std::unique_ptr<Actor>> actors_;
    std::vector<Event> events_;
    std::vector<Match::ProjectedReadout> readouts_;
    std::vector<Match::AbilityReadout> strikes_;
    std::optional<Presentation::FpsSeat> seat_;
    std::optional<Match::EntityKey> seated_;
    /// Degrees to the right and up.
    Engine::Vector2 look_;
    bool isSyndicate_;
    double start_;
    double time_ = 0;
    /// The middle of the scene on the map.
    Engine::Vector2 stage_;
};

}  // namespace Ordovan::Practice
