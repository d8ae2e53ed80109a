#pragma once

#include <memory>

#include "Bootstrap/Stage.h"
#include "Hosting/WatchedMatch.h"
#include "Insight.h"
#include "Presentation/BattleScene.h"
#include "Seat.h"

namespace Ordovan::Watch {

/// Two computer commanders fight, and the first one's picture of it is shown. The camera moves as in the game; Space
/// follows the fighting, F lifts the fog of war, I shows what players don't see, N goes to the next map and B to the
/// next biome.
class Spectator : public Engine::Component {
public:
    /// Before everything that shows the match.
    static constexpr int Order = 0;

    Spectator(Engine::Node& node, const Bootstrap::Stage& stage, const Seat& seat);

    void Update() override;
    void DrawOverlay() override;

private:
    void BeginMatch();
    void ReadKeys();
    void FollowFight();
    /// The army and the construction yard, so that every marker can be seen.
    Presentation::PlayerSelection Select() const;

    Bootstrap::Stage stage_;
    Seat seat_;
    Presentation::RenderQualityController& quality_;
    std::unique_ptr<Hosting::WatchedMatch> match_;
    Engine::Handle<Engine::Node> stand_;
    std::unique_ptr<Presentation::BattleScene> battle_;
    std::optional<Insight> insight_;
    double buildSeconds_ = 0;
    bool follows_;
    bool showsInsight_ = false;
};

}  // namespace Ordovan::Watch
