#pragma once

#include <atomic>
#include <memory>
#include <optional>

#include "Base/Beside.h"
#include "Bootstrap/Stage.h"
#include "Hosting/WatchedMatch.h"
#include "Presentation/BattleScene.h"

namespace Ordovan::Bootstrap {

/// The view behind the lobby: a base at work, and a camera that circles it. It appears when it is ready, and goes with
/// its node.
///
///     game.AddChild("Diorama").Add<Diorama>(stage);
class Diorama final : public Engine::Component {
public:
    Diorama(Engine::Node& node, const Stage& stage);
    ~Diorama() override;

    bool IsShown() const { return !building_; }

    void Update() override;

private:
    Gradual Build();
    void ContinueBuilding();

    const Stage& stage_;
    /// Tells the other thread that nobody waits any more.
    std::shared_ptr<std::atomic<bool>> isDropped_ = std::make_shared<std::atomic<bool>>(false);
    Coming<std::unique_ptr<Hosting::WatchedMatch>> coming_;
    std::unique_ptr<Hosting::WatchedMatch> match_;
    std::optional<Presentation::BattleScene> scene_;
    std::optional<Gradual> building_;
};

}  // namespace Ordovan::Bootstrap
