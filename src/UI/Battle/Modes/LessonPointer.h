#pragma once

#include "UI/Battle/Modes/LessonPlaces.h"

namespace Ordovan::UI {

/// Points to what a step of the lesson means: an arrow to where it is, a ring around it, a frame around what is to be
/// pressed. As a step begins, it brings its place into the picture.
///
///     pointer.Update(LessonStep::Build);      // each frame
///     pointer.Hide();                         // while nothing is explained
class LessonPointer {
public:
    /// `card` explains the step; nothing that counts may lie behind it.
    LessonPointer(const BattleDesk& desk, const Match::TrainingLesson& lesson, Engine::Canvas& canvas,
                  const Engine::Element& card);

    void Update(LessonStep step);
    void Hide();
    /// The player wants to see it once more.
    void ShowPlace();

private:
    Engine::Image& AddRing() const;
    void Begin(LessonStep step);
    /// Brings a place into the middle of what the panels leave free.
    void LookAt(const Match::WorldPosition& place);
    /// Where a spot of the canvas is on the screen.
    Engine::Vector2 OnScreen(const Engine::Vector2& spot) const;
    /// Moves the picture until a place lies at a spot of the canvas.
    void HoldAt(const Match::WorldPosition& place, const Engine::Vector2& spot);

    /// Sets the marked soldier off from others beside them.
    void RingSoldier();
    void RingSite();
    /// The site of a building that the player has just taken in their hand must be seen, and a gamepad begins there.
    void FollowHand(const Match::WorldPosition& site);
    void Frame(const Engine::Selectable& control, float distance);
    /// What is to be pressed in the sidebar: the card, the tab while its menu is closed, or what unfolds it.
    const Engine::Selectable* FindControl() const;
    /// An arrow to a place on the screen, or to the edge behind which it lies.
    void PointAt(const Engine::Vector2& place, float nod);

    const BattleDesk& desk_;
    LessonPlaces places_;
    Engine::Canvas& canvas_;
    const Engine::Element& card_;
    Engine::Image& arrow_;
    Engine::Image& ring_;
    Engine::Image& frame_;
    /// Whose place the player has been shown. None before the first one.
    std::optional<LessonStep> step_;
    /// The player had the building in their hand in the last frame.
    bool wasPlacing_ = false;
};

}  // namespace Ordovan::UI
