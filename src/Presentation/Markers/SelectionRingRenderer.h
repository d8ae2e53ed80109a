#pragma once

#include <functional>
#include <vector>

#include "Engine/Render/Components/MeshRenderer.h"
#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewRecords.h"
#include "Presentation/Markers/PlayerSelection.h"

namespace Ordovan::Presentation {

class EntityView;
class EntityVisual;

/// A ring under each selected unit and a frame around the selected building: green for the player's own, blue for
/// allies, red for all others. Soldiers in a house share a frame around it. Selected supply trucks also show how far
/// their supplies reach.
///
///     node.Add<SelectionRingRenderer>().Bind(selection, entityView);
class SelectionRingRenderer : public Engine::Component {
public:
    static constexpr int Order = 130;

    explicit SelectionRingRenderer(Engine::Node& node);

    /// `entities` must outlive the rings.
    void Bind(SelectionSource selection, const EntityView& entities);
    /// Reach of a supply truck; where this is missing or tells 0, the usual radius is drawn.
    std::function<double(const Match::EntityKey&)> SupplyRadius;

    /// Where the house stands that a soldier is in.
    std::function<std::optional<Engine::Bounds>(const Match::EntityKey&)> HouseOf;

    int ActiveRingCount() const { return rings_.Used + smallRings_.Used + frames_.Used; }
    int ActiveAuraRingCount() const { return auras_.Used; }

    void LateUpdate() override;

private:
    struct Pool {
        Engine::Mesh Shape;
        std::vector<Engine::MeshRenderer*> Rings{};
        int Used = 0;
    };

    void Show(const PlayerSelection& selection);
    void ShowUnit(const Match::ViewEntity& unit, const EntityVisual& visual, const Engine::Color& color);
    void ShowHouse(const Match::EntityKey& soldier, const Engine::Color& color);
    void Place(Pool& pool, const Engine::Vector3& at, const Engine::Vector2& reach, const Engine::Color& color);

    SelectionSource selection_;
    const EntityView* entities_ = nullptr;
    Engine::Material paint_;
    Pool rings_;
    /// For infantry: relatively wider, so that they are as thick.
    Pool smallRings_;
    Pool frames_;
    Pool auras_;
};

}  // namespace Ordovan::Presentation
