#include "UI/Battle/ConnectionNotice.h"

#include "UI/Look/HudLayout.h"

namespace Ordovan::UI {

ConnectionNotice::ConnectionNotice(const BattleDesk& desk)
    : desk_(desk),
      canvas_(desk.Look.AddCanvas("Connection", Layer::Alarms)),
      panel_(desk.Look.AddPanel(canvas_->SafeArea(), {})),
      text_(desk.Look.AddPhrase(panel_, Type::Heading, "")) {
    text_.SetAlign(Engine::Anchor::Center);
    panel_.SetFit(false, true);
    panel_.SetActive(false);
    canvas_->OnResize = [this] { panel_.SetPlacement(HudLayout::For(desk_.Look, *canvas_).Connection()); };
    canvas_->OnResize();
}

void ConnectionNotice::Update() {
    const Match::ConnectionState state = desk_.Match.Connection();
    panel_.SetActive(state != Match::ConnectionState::Connected);
    if (state != Match::ConnectionState::Connected) {
        const bool isLost = state == Match::ConnectionState::Lost;
        text_.SetKey(isLost ? "connectionLost" : "connectionReconnecting");
        panel_.SetShape({.Radius = 6, .Line = isLost ? Palette::Bad : Palette::Warning, .Shadow = 10});
    }
}

}  // namespace Ordovan::UI
