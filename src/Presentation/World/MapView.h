#pragma once

#include <memory>
#include <vector>

#include "Base/Gradual.h"
#include "Base/SharedList.h"
#include "Engine/Math.h"
#include "Engine/Scene/Component.h"
#include "Match/Map/MapBlueprint.h"
#include "Match/Picture/ResourceCellSnapshot.h"
#include "Match/Picture/ViewProjection.h"
#include "Presentation/World/MapDecor.h"

namespace Ordovan::Presentation {

class FogReveal;
class FogView;
class MapWorld;
class SoftHills;
struct Structure;

/// The battlefield itself: ground, water, bridges, rocks, ruins, trees and crystal. It stands at the world's origin;
/// x runs along the map's width, z along its height.
///
///     auto& map = node.Add<MapView>(blueprint);
///     map.Fog = fogView;
///     for (Gradual building = map.Build(); !building.Advance();) ShowProgress(building.Share());
///     map.Present(view);
///     map.ShowCrystal(picture.Crystal);
class MapView : public Engine::Component {
public:
    static constexpr int Order = 100;

    MapView(Engine::Node& node, std::shared_ptr<const Match::MapBlueprint> blueprint);
    ~MapView() override;

    /// Once, before the map is shown or asked. Throws InvalidOperationError for one that can't be drawn.
    Gradual Build();

    /// All that is left. The same list as before costs nothing.
    void ShowCrystal(const SharedList<Match::ResourceCellSnapshot>& cells);

    /// Height of the ground as it is drawn: 0 wherever units can go, and the apron's top on a base.
    float HeightAt(float x, float z) const;
    bool IsWaterAt(float x, float z) const;
    /// World units to the nearest shore: above 0 in the water, below 0 on land.
    float ShoreDistance(float x, float z) const;
    bool IsOnBridge(float x, float z) const;
    /// Whether a building that the player knows of takes this place, with its yard or the road to it.
    bool IsBuiltOn(float x, float z) const;
    /// Centre lines, for the minimap.
    const std::vector<std::vector<Engine::Vector2>>& Roads() const;
    /// What stands for an obstacle of the blueprint, by its index: a bridge, or a landmark, such as a building that
    /// infantry can hold. Null when there is none.
    const Structure* BridgeObject(int obstacle) const;
    const Structure* LandmarkObject(int obstacle) const;

    /// A great blast lays the woods flat.
    void Fell(const Engine::Vector3& center, float radius);
    /// A vehicle on its way there drives over what grows.
    void Trample(const Engine::Vector3& at, const Engine::Vector3& way);

    /// Crystal and scenery stay hidden until this has seen them; none shows everything.
    Engine::Handle<FogView> Fog;

    /// Rise with the map and are levelled where buildings stand; none leaves the land a plain.
    Engine::Handle<SoftHills> Hills;

    /// Where buildings stand, trees and grass make room.
    void Present(std::shared_ptr<const Match::ViewProjection> view) { view_ = std::move(view); }

    /// Trees and the like don't stand between an eye on the ground and what it follows. None brings them back.
    void KeepClear(const std::optional<MapDecor::Sight>& sight);

    void LateUpdate() override;

private:
    /// Plants make room for them, and the ground around them is trampled.
    void LookAtBuildings();

    std::unique_ptr<MapWorld> world_;
    /// None until the world is built.
    std::unique_ptr<FogReveal> reveal_;
    std::shared_ptr<const Match::ViewProjection> view_;
    std::vector<Lot> buildings_;
    double nextLook_ = 0;
};

}  // namespace Ordovan::Presentation
