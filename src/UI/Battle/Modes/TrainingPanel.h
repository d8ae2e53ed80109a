#pragma once

#include "UI/Battle/BattlePanel.h"
#include "UI/Look/Pieces/Question.h"

namespace Ordovan::UI {

/// Leads through the lesson of a training match: a card says what to do, and an arrow points to what it means.
class TrainingPanel final : public BattlePanel {
public:
    explicit TrainingPanel(const BattleDesk& desk);

    void Update() override;

private:
    Engine::Image& AddRing();
    /// Around the marked soldier, since others stand beside them, or where a building belongs.
    void Ring(const Match::TrainingSnapshot& lesson);
    void RingCells(const Match::CellRectangle& cells);
    /// Marks what is to be pressed.
    void Frame(const Engine::Selectable& control, float distance);
    void Congratulate();
    void ReportSelection(const Match::TrainingSnapshot& lesson);
    void ShowStep(const Match::TrainingSnapshot& lesson);
    void ShowStatus(const Match::TrainingSnapshot& lesson);
    void Retry();
    void AskToRestart();
    /// Ordered, but not finished.
    std::optional<Match::EntityKey> RisingBarracks() const;
    bool IsSoldierComing() const;
    void Explain(int step);
    /// The text for whatever the player has in their hands.
    std::string ForHands(const std::string& key) const;
    /// Brings what the step is about into the picture, beside this card.
    void ShowPlace();
    void LookAt(const Match::WorldPosition& place);

    /// What the step that is shown is about; none when that is in the sidebar.
    std::optional<Match::WorldPosition> PlaceOf(const Match::TrainingSnapshot& lesson);
    /// Where a barracks can be built.
    std::optional<Match::WorldPosition> Site();
    /// Both the soldiers and their target, which must not hide behind this card.
    void ShowFight(const std::optional<Match::WorldPosition>& soldier,
                   const std::optional<Match::WorldPosition>& target);
    std::optional<Match::WorldPosition> PlaceOf(const Match::EntityKey& key) const;
    /// What the player has not discovered yet can't be asked where it is.
    std::optional<Match::WorldPosition> PlaceOf(const Match::EntityKey& key,
                                                Match::WorldPosition Match::TrainingAnchors::*otherwise) const;
    std::optional<Match::WorldPosition> Outpost(const Match::TrainingSnapshot& lesson) const;
    std::optional<Match::WorldPosition> SoldierNear(const Match::WorldPosition& place) const;
    bool IsSoldierSelected() const;
    /// Whoever is to fight there has to be selected first.
    std::optional<Match::WorldPosition> SoldierOr(const std::optional<Match::WorldPosition>& goal) const;
    /// What is to be pressed in the sidebar: the card, the tab while its menu is closed, or what unfolds it.
    const Engine::Selectable* FindCard(const Match::TrainingSnapshot& lesson) const;
    void Point(const Match::TrainingSnapshot& lesson);
    /// An arrow to a place on the screen, or to the edge behind which it lies.
    void PointAt(const Engine::Vector2& place, float nod);

    const BattleDesk& desk_;
    /// Null in any other kind of match; then there is nothing here.
    Match::TrainingLesson* lesson_;
    OwnedCanvas canvas_;
    Engine::Image* card_ = nullptr;
    Engine::Label* progress_ = nullptr;
    Phrase* title_ = nullptr;
    Phrase* body_ = nullptr;
    Phrase* more_ = nullptr;
    Phrase* camera_ = nullptr;
    Phrase* status_ = nullptr;
    Engine::Element* row_ = nullptr;
    Engine::Image* arrow_ = nullptr;
    Engine::Image* ring_ = nullptr;
    Engine::Image* frame_ = nullptr;
    std::optional<Question> question_;
    /// Has been brought into the picture since the player took the building in their hand.
    bool isSiteShown_ = false;
    bool isPraised_ = false;
    int shownStep_ = 0;
    double shownAt_ = 0;
    std::optional<Match::CellCoordinate> site_;
    bool isForPad_ = false;
};

}  // namespace Ordovan::UI
