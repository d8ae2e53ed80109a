#pragma once

#include <atomic>
#include <memory>
#include <optional>

#include "Base/Beside.h"
#include "Bootstrap/Stage.h"
#include "Hosting/WatchedMatch.h"
#include "Presentation/BattleScene.h"

namespace Ordovan::Bootstrap {

/// The view behind the lobby: a base at work on a peaceful afternoon, and a camera that circles it. On low quality both
/// rest, and the base does so after half an hour. It appears when it is ready, and goes with its node.
///
///     game.AddChild("Diorama").Add<Diorama>(stage);
class Diorama final : public Engine::Component {
public:
    Diorama(Engine::Node& node, const Stage& stage);
    ~Diorama() override;

    bool IsShown() const { return !building_; }

    /// What the camera does while the player meets others: it rises, or comes nearer.
    enum class Framing { Around, High, Near };
    void Frame(Framing framing) { framing_ = framing; }

    /// Whose base it is; it changes at once.
    void ShowSide(Faction side) { side_ = side; }

    void Update() override;

private:
    Gradual Build();
    void ContinueBuilding();
    void MoveCamera(float seconds);
    void Present();

    const Stage& stage_;
    /// Tells the other thread that nobody waits any more.
    std::shared_ptr<std::atomic<bool>> isDropped_ = std::make_shared<std::atomic<bool>>(false);
    Coming<std::unique_ptr<Hosting::WatchedMatch>> coming_;
    std::unique_ptr<Hosting::WatchedMatch> match_;
    std::optional<Presentation::BattleScene> scene_;
    std::optional<Gradual> building_;
    Framing framing_ = Framing::Around;
    Faction side_ = Faction::Vanguard;
    /// What was presented last, and of whose base.
    std::shared_ptr<const Match::PlayerPicture> shown_;
    Faction shownSide_ = Faction::Vanguard;
};

}  // namespace Ordovan::Bootstrap
