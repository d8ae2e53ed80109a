#pragma once

#include <optional>

#include "Bootstrap/Battle.h"
#include "Networking/Services/Online.h"
#include "Networking/Services/Telemetry.h"

namespace Ordovan::Bootstrap {

/// Tells the server that the player is on how the game runs for them, if they have switched that on. It sees by itself
/// when matches begin and end.
class UsageReport {
public:
    UsageReport(const Stage& stage, const Presentation::RenderQualityController& quality, Networking::Online& online);

    /// Each frame; `battle` is null in the lobby.
    void Update(const Engine::Clock& time, const Battle* battle);

private:
    struct Course {
        Match::MatchStamp Stamp;
        std::string Mode;
        bool IsOnline = false;
        double Seconds = 0;
        std::optional<Match::MatchVerdict> Verdict{};
        int Step = -1;
    };

    void Greet();
    void Begin(const Match::PlayerPicture& picture, bool isOnline);
    void End();
    void Follow(const Match::PlayerPicture& picture, const Match::TrainingLesson* lesson);
    std::string Tier() const;

    const Stage& stage_;
    const Presentation::RenderQualityController& quality_;
    Networking::Online& online_;
    Networking::Telemetry telemetry_;
    /// When the game was ready, in seconds since it was started; players may allow reports much later.
    std::optional<double> readyAt_;
    bool hasGreeted_ = false;
    std::optional<Course> match_;
};

}  // namespace Ordovan::Bootstrap
