#pragma once

#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// The steps of the lesson, by what they are about.
enum class LessonStep { Select = 1, Attack, Build, Harvest, Recruit, Conquer };

/// What the lesson has its player build and train.
inline constexpr std::string_view LessonBuilding = "Barracks";
inline constexpr std::string_view LessonSoldier = "Minigunner";

/// The barracks that is ordered, but not finished.
std::optional<Match::EntityKey> FindRisingBarracks(const Match::PlayerPicture& picture);

/// The player is about to place what the lesson asks for.
bool HoldsLessonBuilding(const BattleDesk& desk);
/// They are about to place, or aim, anything else.
bool HoldsSomethingElse(const BattleDesk& desk);

/// Somebody is in training.
bool IsSoldierComing(const Match::PlayerPicture& picture);

/// Where on the battlefield the steps of the lesson take place.
class LessonPlaces {
public:
    LessonPlaces(const BattleDesk& desk, const Match::TrainingLesson& lesson) : desk_(desk), lesson_(lesson) {}

    /// Of the whole lesson; none before it is prepared.
    std::vector<Match::WorldPosition> All() const;
    /// Where the player has to look or click next; none when that is in the sidebar.
    std::optional<Match::WorldPosition> Of(LessonStep step);
    /// What is to be destroyed, if anything.
    std::optional<Match::WorldPosition> TargetOf(LessonStep step) const;
    std::optional<Match::WorldPosition> MarkedSoldier() const;
    std::optional<Match::WorldPosition> SoldierNear(const Match::WorldPosition& place) const;
    /// The cells on which a barracks can be built. They stay the same as long as they are free.
    std::optional<Match::CellRectangle> Site();

private:
    std::optional<Match::WorldPosition> Find(const Match::EntityKey& key) const;
    /// What the player has not discovered yet can't be asked where it is.
    std::optional<Match::WorldPosition> Find(const Match::EntityKey& key,
                                             Match::WorldPosition Match::TrainingAnchors::*otherwise) const;
    bool IsSoldierSelected() const;

    const BattleDesk& desk_;
    const Match::TrainingLesson& lesson_;
    std::optional<Match::CellCoordinate> site_;
};

}  // namespace Ordovan::UI
