#pragma once

#include "Match/PlayedMatch.h"
#include "Presentation/Markers/PlayerSelection.h"
#include "Presentation/Sound/AudioManager.h"
#include "Presentation/Sound/Battle/AnswersOfTroops.h"
#include "Presentation/Sound/Battle/BattleNoise.h"
#include "Presentation/Sound/Battle/MotorLoops.h"
#include "Presentation/Sound/Battle/Surroundings.h"
#include "Presentation/Sound/Battle/VoiceAnnouncer.h"

namespace Ordovan::Presentation {

/// Everything that is heard of one match, through the ears of its player. It comes and goes with the match. The ears
/// follow the main camera by themselves.
///
///     auto& sound = node.Add<BattleSound>(audio, *match.Map(), match.Picture()->Player);
///     sound.Present(*match.Picture());                                    // each frame
///     sound.Select(selection);
///     answers = match.Answered.Subscribe([&](const auto& answer) { sound.Report(answer); });
class BattleSound final : public Engine::Component {
public:
    /// After whatever moves the camera, and before the sounds are set.
    static constexpr int Order = 88;

    /// `audio` outlives it.
    BattleSound(Engine::Node& node, AudioManager& audio, const Match::MapBlueprint& map,
                const Match::PlayerSeat& player);

    /// What is the same as before costs nothing.
    void Present(const Match::PlayerPicture& picture);
    /// What the player has selected now.
    void Select(const PlayerSelection& selection);
    /// What became of one of the player's orders.
    void Report(const Match::CommandAnswer& answer);
    /// A wreck has brought the player credits.
    void ReportSalvage() { audio_.PlayCue("CashRegister"); }

    void LateUpdate() override;

private:
    void PlaceEars();

    AudioManager& audio_;
    Engine::Node& ears_;
    BattleNoise noise_;
    MotorLoops motors_;
    Surroundings surroundings_;
    VoiceAnnouncer announcer_;
    AnswersOfTroops troops_;
    std::shared_ptr<const Match::ViewProjection> view_;
    /// The player sees through the eyes of one of their units.
    bool isSteering_ = false;
};

}  // namespace Ordovan::Presentation
