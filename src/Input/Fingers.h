#pragma once

// What fingers mean on the battlefield. One moves the ground below it, two also turn it and bring it closer. A tap
// selects own units, and sends the selection anywhere else; a second one soon after selects all of a kind, or the whole
// army. One that rests also asks what lies there. What becomes a click goes into the frame, as if by the mouse:
//
//     frame.Pointer = lastPointer;
//     fingers.Fill(frame, devices.Touches, tool, seconds);

#include <optional>
#include <vector>

#include "Engine/Ui/UserInterface.h"
#include "Input/GroundTool.h"
#include "Input/InputFrame.h"
#include "Input/Selector.h"

namespace Ordovan::Input {

class Fingers {
public:
    /// All must outlive it.
    Fingers(const PlayerBinding& player, const SelectionState& selection, Selector& selector,
            const Engine::UserInterface& ui)
        : player_(player), selection_(selection), selector_(selector), ui_(ui) {}

    /// A finger draws a box to select with, in place of moving the ground.
    bool DrawsBox = false;
    /// As with Shift: taps and boxes add to the selection, and orders come after those that were given before.
    bool Adds = false;

    void Fill(InputFrame& frame, const std::vector<Engine::Touch>& touches, const GroundTool* tool, float seconds);
    /// One rests on the ground and wants to know what lies there, until it is lifted.
    bool Asks() const { return !held_.empty() && gesture_ == Gesture::Ask; }
    /// Whatever is on the screen now means nothing any more.
    void Forget() { held_.clear(); }

private:
    enum class Gesture { Tap, Move, Box, Carry, Ask, Spent };
    struct Held {
        std::int64_t Id = 0;
        Engine::Vector2 Start{0};
        Engine::Vector2 Now{0};
    };

    void Begin(InputFrame& frame, const Engine::Touch& touch, const GroundTool* tool);
    void End(InputFrame& frame, const Engine::Touch& touch, const GroundTool* tool);
    void Drag(InputFrame& frame, const GroundTool* tool, float seconds);
    void Pinch(const Held& before, const Held& beforeOther);
    void Tap(InputFrame& frame, const GroundTool* tool);
    /// Takes hold of the ground below them, anew whenever their number changes.
    void Grip();
    Engine::Vector2 Middle() const;
    bool HasMoved() const;
    /// A tap there is an order to the selection.
    bool IsOrder(const VisibleEntity* picked) const;
    bool TakesOrders() const;

    const PlayerBinding& player_;
    const SelectionState& selection_;
    Selector& selector_;
    const Engine::UserInterface& ui_;

    /// Those that came down on the ground: at most two.
    std::vector<Held> held_;
    Gesture gesture_ = Gesture::Tap;
    std::optional<Match::WorldPosition> ground_;
    /// From the finger to what it carries.
    Engine::Vector2 grip_{0};
    float restedSeconds_ = 0;
    /// Degrees that two fingers have turned; small ones are no wish to turn the view.
    float turned_ = 0;
    double clock_ = 0;
    double lastGroundTap_ = -10;
};

}  // namespace Ordovan::Input
