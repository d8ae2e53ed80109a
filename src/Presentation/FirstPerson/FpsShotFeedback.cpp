#include "Presentation/FirstPerson/FpsShotFeedback.h"

namespace Ordovan::Presentation {

FpsShotFeedback FpsShotFeedback::Collect(const std::vector<Match::ProjectedReadout>& readouts,
                                         const Match::EntityKey& attacker) {
    using Match::CombatReadoutKind;
    FpsShotFeedback feedback;
    for (const Match::ProjectedReadout& event : readouts) {
        if (event.Attacker == attacker) {
            feedback.Shots += event.Kind == CombatReadoutKind::Shot;
            feedback.Hits += event.Kind == CombatReadoutKind::Hit && event.Damage > 0;
            feedback.Kills += event.Kind == CombatReadoutKind::Destroyed;
        }
    }
    return feedback;
}

}  // namespace Ordovan::Presentation
