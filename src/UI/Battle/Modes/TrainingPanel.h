#pragma once

#include "UI/Battle/BattlePanel.h"
#include "UI/Look/Pieces/Question.h"

namespace Ordovan::UI {

/// Leads through the lesson of a training match: a card says what to do, and a beacon shows where.
class TrainingPanel final : public BattlePanel {
public:
    explicit TrainingPanel(const BattleDesk& desk);

    void Update() override;

private:
    void Congratulate();
    void ReportSelection(const Match::TrainingSnapshot& lesson);
    void ShowStep(const Match::TrainingSnapshot& lesson);
    void ShowStatus(const Match::TrainingSnapshot& lesson);
    void AskToRestart();
    /// Whoever has to go somewhere sees where, and who is to go.
    void LookAtPlaces(const Match::TrainingSnapshot& lesson);
    /// False while they are covered.
    bool LookAt(const std::vector<Match::WorldPosition>& places) const;
    /// What a step speaks of, the most important place first.
    std::vector<Match::WorldPosition> PlacesOf(const Match::TrainingSnapshot& lesson) const;
    std::optional<Match::WorldPosition> PlaceOf(Name building) const;
    Match::WorldPosition NearestSoldier(const Match::WorldPosition& goal) const;
    /// Where a harvester is seen; while none is, the refinery that it comes to.
    std::optional<Match::WorldPosition> HarvesterOrRefinery() const;
    /// Where the first harvester digs, or is on its way back.
    std::optional<Match::WorldPosition> HarvestingGround() const;

    const BattleDesk& desk_;
    /// Null in any other kind of match; then there is nothing here.
    Match::TrainingLesson* lesson_;
    OwnedCanvas canvas_;
    Engine::Image* card_ = nullptr;
    Engine::Label* progress_ = nullptr;
    Phrase* title_ = nullptr;
    Phrase* body_ = nullptr;
    Phrase* status_ = nullptr;
    Engine::Element* row_ = nullptr;
    std::optional<Question> question_;
    bool isPraised_ = false;
    /// When hands were last at work on the panels, or placed something.
    std::optional<double> atWorkAt_;
};

}  // namespace Ordovan::UI
