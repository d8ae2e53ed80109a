#pragma once

#include <array>
#include <vector>

#include "Engine/Scene/Component.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/Markers/GroundLines.h"
#include "Presentation/Markers/PlayerSelection.h"

namespace Ordovan::Presentation {

class EntityView;
class EntityVisual;

/// Shows on the ground what the selected units were told to do, where the player has just clicked, and where their base
/// is under attack.
///
///     auto& markers = node.Add<OrderMarkersRenderer>();
///     markers.Bind(selection, entityView);
///     markers.Present(view);                              // each new one
///     markers.NotifyOrder(point, attacks);                // for each order on the ground
class OrderMarkersRenderer : public Engine::Component {
public:
    static constexpr int Order = 120;

    explicit OrderMarkersRenderer(Engine::Node& node);

    /// `entities` must outlive the markers.
    void Bind(SelectionSource selection, const EntityView& entities);
    void Present(const Match::ViewProjection& view) { orders_ = view.OwnOrders; }
    /// The units that are selected now keep their lines a moment longer than the selection.
    void NotifyOrder(const Match::WorldPosition& point, bool attacks);
    void NotifyAlert(const Match::WorldPosition& point);

    int ActiveLines() const { return lines_.Count(); }
    int ActiveRings() const { return rings_.Count(); }
    int ActiveAlertPulses() const;

    void LateUpdate() override;

private:
    struct Pulse {
        Engine::Vector3 At{0};
        double Start = -100;
        bool Attacks = false;
    };

    double Now() const;
    /// In order, each once.
    std::vector<Match::EntityKey> UnitsToShow() const;
    void ShowOrders();
    void ShowOrder(const Match::OwnOrderSnapshot& order, const Engine::Vector3& from);
    /// Null for who isn't shown, or dead.
    const EntityVisual* FindAlive(const Match::EntityKey& key) const;
    void ShowTarget(const Engine::Vector3& at, float radius);
    void ShowClicks();
    void ShowAlerts();

    SelectionSource selection_;
    const EntityView* entities_ = nullptr;
    SharedList<Match::OwnOrderSnapshot> orders_ = EmptyList<Match::OwnOrderSnapshot>();

    GroundLines lines_;
    GroundLines rings_;
    GroundLines pulses_;
    std::array<Pulse, 6> clicks_;
    std::size_t nextClick_ = 0;
    std::array<Pulse, 3> alerts_;
    std::size_t nextAlert_ = 0;
    std::vector<Match::EntityKey> lingering_;
    double lingerUntil_ = -1;
};

}  // namespace Ordovan::Presentation
