#pragma once

#include "Match/Picture/PlayerPicture.h"
#include "Presentation/Sound/Battle/Speaker.h"

namespace Ordovan::Presentation {

/// The calm voice of headquarters: it tells the player what has happened to what they own, as it sees from one picture
/// of the match to the next. How often a line may be heard stands in AudioDefinitions.
class VoiceAnnouncer {
public:
    VoiceAnnouncer(AudioManager& audio, const Match::PlayerSeat& player);

    void Begin() { speaker_.Say("GameStart"); }
    /// `before` is what the player saw last.
    void Present(const Match::PlayerPicture& picture, const Match::ViewProjection& before);
    /// An order is being carried out, or can't be.
    void Accept(Match::CommandKind order);
    void Refuse(Match::SafeRefusal reason);
    /// Each frame.
    void Update() { speaker_.Update(); }

private:
    void TellOfFights(const Match::ViewProjection& view, const Match::ViewProjection& before);
    void TellOfStrikes(const Match::ViewProjection& view, const Match::ViewProjection& before);
    void TellOfArmy(const Match::ViewProjection& view, const Match::ViewProjection& before);
    void TellOfBuilding(const Match::ViewEntity& building, const Match::ViewEntity* before,
                        const Match::ViewProjection& view);
    void TellOfPower(const Match::PlayerEconomySnapshot& economy);
    void TellOfEnd(const Match::MatchVerdict& verdict);

    Match::PlayerSeat player_;
    Speaker speaker_;
    bool isPowerLow_ = false;
    bool hasEnded_ = false;
};

}  // namespace Ordovan::Presentation
