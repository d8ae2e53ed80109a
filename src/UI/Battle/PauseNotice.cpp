#include "UI/Battle/PauseNotice.h"

namespace Ordovan::UI {

using namespace Engine;

PauseNotice::PauseNotice(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Pause", Layer::Hud)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), Placement::At(Anchor::Top, {0, -12}, {240, 0}))) {
    desk.Look.AddPhrase(panel_, Type::Heading, "gamePaused").SetAlign(Anchor::Center);
    panel_.SetActive(false);
    canvas_->OnKey = [this](Key key) { return Hear(key); };
}

bool PauseNotice::Hear(Key key) {
    const bool isMeant = key == Key::Escape && desk_.Match.Picture()->Phase == Core::MatchPhase::Running;
    if (isMeant) {
        desk_.SetPaused(!desk_.IsPaused());
    }
    return isMeant;
}

}  // namespace Ordovan::UI
