#pragma once

#include <optional>

#include "Bootstrap/Battle.h"
#include "Hosting/Start/MatchRequest.h"
#include "Networking/Services/Online.h"
#include "Networking/Services/Telemetry.h"

namespace Ordovan::Bootstrap {

/// Tells the server that the player is on how the game runs for them, if they have switched that on. It sees by itself
/// when matches begin and end.
class UsageReport {
public:
    /// All must outlive it.
    UsageReport(const Stage& stage, const UI::InterfaceKit& kit, const Presentation::RenderQualityController& quality,
                Networking::Online& online);

    /// Each frame; `battle` is null in the lobby. `terms` are those of a match that was made here.
    void Update(const Engine::Clock& time, const Battle* battle, const std::optional<Hosting::MatchRequest>& terms);
    /// The game ends: sends what is left.
    void Finish(double now);

private:
    struct Course {
        Match::MatchStamp Stamp;
        /// None for a match on a server.
        std::optional<Hosting::MatchRequest> Terms;
        std::string Mode;
        double Seconds = 0;
        bool IsOver = false;
        std::optional<Match::MatchVerdict> Verdict{};
        int Step = -1;
    };

    void Greet();
    void Begin(const Match::PlayerPicture& picture, const std::optional<Hosting::MatchRequest>& terms);
    void Leave();
    void End();
    void Follow(const Match::PlayerPicture& picture, const Match::TrainingLesson* lesson);
    std::string Tier() const;

    const Stage& stage_;
    const UI::InterfaceKit& kit_;
    const Presentation::RenderQualityController& quality_;
    Networking::Online& online_;
    Networking::Telemetry telemetry_;
    /// When the game was ready, in seconds since it was started; players may allow reports much later.
    std::optional<double> readyAt_;
    bool hasGreeted_ = false;
    std::optional<Course> match_;
    Subscription pausing_;
};

}  // namespace Ordovan::Bootstrap
