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
    /// Puts it where the layout has room for it.
    void KeepPlaced(Engine::Element& element, float width);
    /// Makes it as high as its content, but not over the minimap.
    void FitList();
    void AddSpawning(Engine::Element& parent);
    /// A button for what ends this scene, once the player has confirmed it.
    PushButton& AddFarewell(std::string_view key, const std::function<void()>& act);
    void AddOptions(Engine::Element& parent);
    /// Adds a button for every kind.
    void AddUnits(Engine::Element& parent);
    void Choose(std::size_t unit);
    void Spawn(Match::SandboxSpawnSide side);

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
    Engine::Element* farewells_ = nullptr;
    PushButton* reset_ = nullptr;
    std::optional<Question> question_;
};

}  // namespace Ordovan::UI
