#pragma once

#include "UI/Battle/BattlePanel.h"
#include "UI/Look/Pieces/Question.h"
#include "UI/Look/Pieces/Window.h"

namespace Ordovan::UI {

/// The tools of a sandbox match: units for either side in the middle of the screen, and the rules that can be lifted. A
/// button folds them away.
class SandboxPanel final : public BattlePanel {
public:
    explicit SandboxPanel(const BattleDesk& desk);

    void Update() override;

private:
    /// Where the layout has room for it.
    void AddPlaced(Engine::Element& element, float width);
    /// As high as its content, but not over the minimap.
    void FitList();
    void AddSpawning(Engine::Element& parent);
    void AskToReset();
    void AddOptions(Engine::Element& parent);
    /// A button for every kind.
    void AddUnits(Engine::Element& parent);
    void Choose(std::size_t unit);
    void Spawn(Match::SandboxSpawnSide side);
    /// Those of the player that have come after a unit.
    std::vector<Match::EntityKey> OwnSince(std::int64_t unit) const;
    /// Whoever was brought is the one to command next.
    void SelectArrived();

    const BattleDesk& desk_;
    /// Null in any other kind of match; then there is nothing here.
    Match::SandboxTools* tools_;
    OwnedCanvas canvas_;
    /// For fingers; it closes to show whom it has brought.
    std::optional<Window> window_;
    /// For the mouse.
    Engine::ScrollView* list_ = nullptr;
    Engine::Element* body_ = nullptr;
    Engine::Label* counts_ = nullptr;
    Engine::Label* answer_ = nullptr;
    std::vector<Engine::Button*> units_;
    Engine::Label* unit_ = nullptr;
    std::optional<Question> question_;
    /// The player's newest unit before others were brought; none while nobody is on the way.
    std::optional<std::int64_t> newest_;
};

}  // namespace Ordovan::UI
