#pragma once

#include <vector>

#include "Match/Picture/ViewProjection.h"
#include "Presentation/Sound/AudioManager.h"

namespace Ordovan::Presentation {

/// The fighting as far as the player sees it: shots where they are fired, blasts when and where they land, alarms and
/// promotions.
class BattleNoise {
public:
    explicit BattleNoise(AudioManager& audio) : audio_(audio) {}

    /// Each new picture once; `before` is the one before it.
    void Present(const Match::ViewProjection& view, const Match::ViewProjection& before);
    /// Each frame: missiles land.
    void Update();

private:
    struct Blast {
        std::string_view Cue;
        Engine::Vector3 Place;
        /// On the scene's clock, which stands still with the match.
        double At;
    };

    void HearShot(const Match::ProjectedReadout& shot, const Match::ViewProjection& view);
    void HearDanger(const Match::ProjectedReadout& hit);
    void HearLoss(const Match::ProjectedReadout& loss, const Match::ViewProjection& before);
    /// Anybody's: an enemy who has learnt to fight is news, too.
    void HearPromotions(const Match::ViewProjection& view, const Match::ViewProjection& before);
    void HearStrike(const Match::AbilityReadout& strike);
    void Play(std::string_view cue, const Match::WorldPosition& place);
    void PlayIn(double seconds, std::string_view cue, const Match::WorldPosition& place);

    AudioManager& audio_;
    std::vector<Blast> blasts_;
};

}  // namespace Ordovan::Presentation
