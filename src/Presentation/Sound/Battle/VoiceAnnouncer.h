#pragma once

#include "Core/View/PlayerPicture.h"
#include "Presentation/Sound/Battle/Speaker.h"

namespace Ordovan::Presentation {

/// The calm voice of headquarters: it tells the player what has happened to what they own, as it sees from one picture
/// of the match to the next. How often a line may be heard stands in AudioDefinitions.
class VoiceAnnouncer {
public:
    VoiceAnnouncer(AudioManager& audio, const Core::PlayerSeat& player);

    void Begin() { speaker_.Say("GameStart"); }
    /// `before` is what the player saw last.
    void Present(const Core::PlayerPicture& picture, const Core::ViewProjection& before);
    /// An order is being carried out, or can't be.
    void Accept(Core::CommandKind order);
    void Refuse(Core::SafeRefusal reason);
    /// Each frame.
    void Update() { speaker_.Update(); }

private:
    void TellOfFights(const Core::ViewProjection& view, const Core::ViewProjection& before);
    void TellOfStrikes(const Core::ViewProjection& view, const Core::ViewProjection& before);
    void TellOfArmy(const Core::ViewProjection& view, const Core::ViewProjection& before);
    void TellOfBuilding(const Core::ViewEntity& building, const Core::ViewEntity* before,
                        const Core::ViewProjection& view);
    void TellOfPower(const Core::PlayerEconomySnapshot& economy);
    void TellOfEnd(const Core::PlayerPicture& picture);

    Core::PlayerSeat player_;
    Speaker speaker_;
    bool isPowerLow_ = false;
    bool hasEnded_ = false;
};

}  // namespace Ordovan::Presentation
