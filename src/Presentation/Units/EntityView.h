#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <unordered_map>
#include <vector>

#include "Definitions/GameDefinition.h"
#include "Engine/Math.h"
#include "Engine/Scene/Component.h"
#include "Input/Contracts.h"
#include "Match/Picture/HarvesterSnapshot.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Units/HeldUnit.h"

namespace Ordovan::Presentation {

class EntityVisual;

/// Where on a unit or building something belongs.
enum class Anchor : std::uint8_t {
    /// The middle of its body: what is shot at.
    Middle,
    /// Where its shots leave; the middle when it has no gun.
    Muzzle,
    /// Just above it: bars and badges.
    Top
};

/// Shows every unit and building that the player's team knows of, moves them smoothly from one picture of the match to
/// the next, and tells others where each is drawn. It stands at the world's origin.
///
///     auto& entities = node.Add<EntityView>(blueprint.FlightHeight());
///     entities.Present(view);                     // as often as there is a new one
class EntityView final : public Engine::Component, public Input::IVisibleEntityProvider {
public:
    static constexpr int Order = 10;

    /// Aircraft are drawn at `flightHeight` at least. What harvesters bring from `blueCrystal` is blue.
    explicit EntityView(Engine::Node& node, double flightHeight = GameDefinition::Default.AirCruiseHeight,
                        std::vector<Match::CellCoordinate> blueCrystal = {});
    ~EntityView() override;

    /// It shows from the next Update on.
    void Present(std::shared_ptr<const Match::ViewProjection> view) { next_ = std::move(view); }

    /// What pictures don't tell: the player's own harvesters at work, and what they carry. All others look empty.
    void ShowHarvesters(const std::vector<Match::HarvesterSnapshot>& harvesters);

    /// Everything shown, for pointing and selecting, where it is drawn in this frame.
    const std::vector<Input::VisibleEntity>& GetVisibleEntities() const override;

    /// As it is shown now, also when the newest picture has lost it; null when it isn't shown.
    std::shared_ptr<const Match::ViewEntity> LastSeen(const Match::EntityKey& key) const;
    /// Null when it isn't shown.
    const EntityVisual* Find(const Match::EntityKey& key) const;
    /// None when it isn't shown.
    std::optional<Engine::Vector3> TryGetAnchor(const Match::EntityKey& key, Anchor anchor = Anchor::Middle) const;
    /// Radius of the circle that the entity fills; 0 when it isn't shown.
    float RadiusOf(const Match::EntityKey& key) const;
    /// The node that moves with it; null when it isn't shown.
    Engine::Node* VisualRoot(const Match::EntityKey& key) const;
    /// The part that turns to its target; null when it has none.
    Engine::Node* Turret(const Match::EntityKey& key) const;
    /// It has fired: guns kick back. False when it isn't shown.
    bool NotifyShot(const Match::EntityKey& key);

    void Hold(const std::optional<HeldUnit>& unit) { held_ = unit; }
    bool IsHeld(const Match::EntityKey& key) const { return held_ && held_->Key == key; }
    /// The player looks through its eyes, and has a muzzle flash of their own.
    bool IsSeenFromWithin(const Match::EntityKey& key) const { return IsHeld(key) && held_->Muzzle; }

    /// Calls `visit` with the newest record and the visual of each that is shown.
    void Visit(const std::function<void(const Match::ViewEntity&, const EntityVisual&)>& visit) const;

    /// Through whose eyes all this is seen.
    int ViewerTeam() const { return viewerTeam_; }

    int RenderedCount() const { return static_cast<int>(order_.size()); }
    /// Known, but not yet built: many newcomers are spread over several frames.
    int PendingCount() const { return static_cast<int>(entities_.size() - order_.size()); }

    void Update() override;

private:
    struct Entity {
        std::shared_ptr<const Match::ViewEntity> Now;
        /// None while it waits its turn.
        std::unique_ptr<EntityVisual> Visual;
        /// The last picture that had it.
        std::int64_t Seen = 0;
    };

    void Apply(const Match::ViewProjection& view);
    Engine::Vector3 PlaceOf(const Match::ViewEntity& entity) const;
    void Show(Entity& entity);
    void CreateWaiting();
    /// For those of its own side who come near.
    void OpenGates();
    void Animate();
    /// Where its target is drawn.
    std::optional<Engine::Vector3> AimOf(const Match::ViewEntity& entity) const;

    std::shared_ptr<const Match::ViewProjection> next_;
    std::unordered_map<Match::EntityKey, Entity> entities_;
    /// Those with a visual, as they came.
    std::vector<Entity*> order_;
    std::vector<Match::EntityKey> waiting_;
    /// How many pictures were shown.
    std::int64_t applied_ = 0;
    double matchTime_ = 0;
    int viewerTeam_ = 0;
    float flightHeight_;
    std::vector<Match::CellCoordinate> blueCrystal_;
    std::optional<HeldUnit> held_;
    mutable std::vector<Input::VisibleEntity> visible_;
    mutable bool visibleIsOld_ = false;
};

}  // namespace Ordovan::Presentation
