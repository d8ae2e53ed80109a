#pragma once

#include <string>

#include "Engine/Ui/ImmediateLayer.h"
#include "Hosting/MatchSession.h"
#include "Presentation/Markers/GroundLines.h"

namespace Ordovan::Watch {

/// What players don't see of a match: the ways that units take, those of the stuck in red; the cells that no vehicle
/// can enter; and what the commanders have just decided.
class Insight {
public:
    /// Draws on the ground under `node`; both must outlive it.
    Insight(Engine::Node& node, const Hosting::MatchSession& match);

    /// Around this place; anew each frame.
    void Draw(const Engine::Vector3& focus);
    void Hide();
    /// Of each commander, on a new line.
    std::string Deeds() const;

private:
    void DrawWays();
    void DrawBlockedCells(const Engine::Vector3& focus);

    const Hosting::MatchSession& match_;
    Presentation::GroundLines ways_;
    Presentation::GroundLines cells_;
};

}  // namespace Ordovan::Watch
