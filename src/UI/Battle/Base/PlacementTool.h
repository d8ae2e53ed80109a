#pragma once

#include "UI/Battle/Base/PointerNote.h"
#include "UI/Battle/BattlePanel.h"

namespace Ordovan::UI {

/// Finds a place for a new building: it follows the pointer from cell to cell, says why it can't stand there, and is
/// ordered with a click.
///
///     placement.Arm("Barracks");      // from now on the mouse places it
class PlacementTool final : public Input::GroundTool {
public:
    PlacementTool(const BattleDesk& desk, PointerNote& note);
    /// Nothing of it stays on the ground.
    ~PlacementTool() override { desk_.Scene.Cursor.Hide(); }

    void Arm(Name building);
    /// Empty while nothing is placed.
    Name Armed() const { return building_; }
    /// Each frame.
    void Update();

    void Hover(const std::optional<Engine::Vector2>& pointer) override;
    bool Use(const Engine::Vector2& pointer, bool again) override;
    void Drop() override;
    bool WaitsForConsent() const override { return true; }
    bool IsHeldAt(const Engine::Vector2& pixel) const override;

    /// Why it can't stand where it is held now.
    Match::SafeRefusal Refusal() const { return shown_ ? shown_->Refusal : Match::SafeRefusal::InvalidPlacement; }

    /// The cells that a building takes when its middle is held over a point; always within the map.
    static Match::CellRectangle CellsAt(const Match::MapBlueprint& map, const BuildingDefinition& building,
                                        const Match::WorldPosition& point);

private:
    struct Site {
        Match::CellRectangle Cells;
        Match::SafeRefusal Refusal{};

        bool operator==(const Site&) const = default;
    };

    struct Room {
        std::vector<Match::CellRectangle> Reach;
        std::vector<Match::CellRectangle> Taken;

        bool operator==(const Room&) const = default;
    };

    /// The ground on which it may stand beside the buildings that there are.
    void ShowReach();
    std::optional<Site> SiteAt(const Engine::Vector2& pointer) const;
    void Show(const std::optional<Site>& site);
    void StopAwaiting();

    const BattleDesk& desk_;
    PointerNote& note_;
    Name building_;
    /// No other one is to follow what was ordered last.
    bool isLast_ = false;
    /// The ground that is shown; none before it is shown.
    std::optional<Room> room_;
    std::optional<Site> shown_;
    /// Ordered, and not yet in the picture: on a slow line that takes a moment, in which its shape holds the place.
    std::optional<Match::CellRectangle> awaited_;
    double awaitedUntil_ = 0;
    Subscription answers_;
};

}  // namespace Ordovan::UI
