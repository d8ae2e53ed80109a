#pragma once

#include "Networking/Services/Online.h"
#include "UI/Look/Look.h"

namespace Ordovan::Bootstrap {

/// What a player without a room can do: meet those of their last match again, open a room, or join one.
///
///     RoomEntrance entrance(look, window.Body(), online, RoomMode::Coop);
///     ...each frame: entrance.Update();
class RoomEntrance {
public:
    /// `wanted` is the mode that the player came for.
    RoomEntrance(const UI::Look& look, Engine::Element& parent, Networking::Online& online,
                 Networking::RoomMode wanted);
    RoomEntrance(const RoomEntrance&) = delete;
    RoomEntrance& operator=(const RoomEntrance&) = delete;

    void Update();

private:
    UI::PushButton& AddOpening(Engine::Element& row, Networking::RoomMode mode);

    const UI::Look& look_;
    Networking::Online& online_;
    Engine::Element& column_;
    UI::PushButton* again_ = nullptr;
    /// The mode that the player came for.
    UI::PushButton* open_ = nullptr;
    Engine::InputField* typedCode_ = nullptr;
    /// While the player waits to hear whether it is good.
    std::optional<SecretText> sentCode_;
};

}  // namespace Ordovan::Bootstrap
