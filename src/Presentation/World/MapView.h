#pragma once

#include <memory>
#include <vector>

#include "Core/Economy/CrystalField.h"
#include "Core/Map/MapBlueprint.h"
#include "Core/Match/Roster.h"
#include "Engine/Math.h"
#include "Engine/Scene/Component.h"
#include "Presentation/ViewSource.h"

namespace Ordovan::Presentation {

class FogReveal;
class FogView;
class MapWorld;

/// The battlefield itself: ground, water, bridges, rocks, ruins, trees and crystal. It stands at the world's origin;
/// x runs along the map's width, z along its height.
///
///     auto& map = node.Add<MapView>();
///     map.Fog = fogView;
///     map.Follow([&] { return feed.Current(); });
///     map.Bind(stamp, blueprint);
///     map.UpdateResources(stamp, economy.SnapshotResources());     // twice a second
class MapView : public Engine::Component {
public:
    static constexpr int Order = 100;

    explicit MapView(Engine::Node& node);
    ~MapView() override;

    /// Builds the world of one match in place of the last one. Throws ArgumentError for an invalid stamp; then, as when
    /// the map is too large to draw, the last one stays.
    void Bind(const Core::MatchStamp& stamp, std::shared_ptr<const Core::MapBlueprint> blueprint);
    void Unbind();

    bool IsBound() const { return world_ != nullptr; }
    /// Whether Bind would only build the same again.
    bool Matches(const Core::MatchStamp& stamp, const std::string& blueprintHash) const;
    /// Null while unbound.
    const Core::MapBlueprint* Blueprint() const;

    /// All crystal that is left. False when it belongs to another match.
    bool UpdateResources(const Core::MatchStamp& stamp, const SharedList<Core::ResourceCellSnapshot>& cells);

    /// Where aircraft are drawn so that they clear every rock; 0 while unbound.
    double RecommendedAirRenderHeight() const;
    /// Of the ground as it is drawn, which is 0 wherever units can go, and the apron's top on a base.
    float HeightAt(float x, float z) const;
    bool IsWaterAt(float x, float z) const;
    /// Centre lines, for the minimap.
    const std::vector<std::vector<Engine::Vector2>>& Roads() const;
    /// What stands for an obstacle of the blueprint, by its index: a bridge, or a building that infantry can hold. Null
    /// when there is none.
    Engine::Node* BridgeObject(int obstacle) const;
    Engine::Node* FeatureHolder(int obstacle) const;

    /// Crystal and scenery stay hidden until this has seen them; none shows everything.
    Engine::Handle<FogView> Fog;

    /// Where buildings stand, trees and grass make room.
    void Follow(ViewSource source) { source_ = std::move(source); }

    void LateUpdate() override;
    void Destroyed() override;

private:
    void ClearBuildings();

    Core::MatchStamp stamp_;
    std::unique_ptr<MapWorld> world_;
    std::unique_ptr<FogReveal> reveal_;
    ViewSource source_;
    double nextLook_ = 0;
};

}  // namespace Ordovan::Presentation
