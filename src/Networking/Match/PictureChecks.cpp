#include "Networking/Match/PictureChecks.h"

#include <cmath>
#include <functional>
#include <unordered_set>

#include "Networking/Wire/Fields.h"

namespace Ordovan::Networking {

using namespace Match;
namespace {

/// Longer than any match.
constexpr double MostSeconds = 86'400;
constexpr int MostRank = 255;

bool IsWithin(double value, double most) {
    return std::fabs(value) <= most;
}

bool IsNearMap(const WorldPosition& place) {
    return IsWithin(place.X, MostDistance) && IsWithin(place.Y, MostDistance) && IsWithin(place.Z, MostDistance);
}

bool IsPossible(const ViewEntity& entity, const MapBlueprint& map) {
    const WorldPosition& at = entity.Position;
    return at.X >= 0 && at.X <= map.MapWidth() && at.Z >= 0 && at.Z <= map.MapHeight() && IsNearMap(at) &&
           IsWithin(entity.Heading, MostAngle) && IsWithin(entity.SelectionRadius, MostDistance) &&
           entity.Rank <= MostRank && (!entity.AimPosition || IsNearMap(*entity.AimPosition)) &&
           (!entity.AimYaw || IsWithin(*entity.AimYaw, MostAngle));
}

/// Finds out what is the player's own, and no item of a list comes twice.
class OwnAffairs {
public:
    OwnAffairs(const ViewProjection& view, std::int64_t owner) {
        for (const auto& entity : *view.Entities) {
            if (entity->Owner != owner) {
                strange_.insert(entity->Key);
            }
        }
    }

    /// `keyOf` tells whom an item is about. That may have died meanwhile.
    template <typename Item, typename KeyOf>
    void Keep(SharedList<Item>& list, KeyOf keyOf) const {
        std::unordered_set<EntityKey> told;
        std::vector<Item> kept;
        for (const Item& item : *list) {
            const EntityKey& key = std::invoke(keyOf, item);
            if (!strange_.contains(key) && told.insert(key).second) {
                kept.push_back(item);
            }
        }
        if (kept.size() < list->size()) {
            list = Share(std::move(kept));
        }
    }

private:
    std::unordered_set<EntityKey> strange_;
};

}  // namespace

void RequirePossible(const PlayerPicture& picture, const ViewProjection& view, const MapBlueprint& map) {
    const int width = map.GridWidth();
    const int height = map.GridHeight();
    RequireSound(view.ServerTime <= MostSeconds && view.Fog.GridWidth == width && view.Fog.GridHeight == height);
    for (const auto& entity : *view.Entities) {
        RequireSound(IsPossible(*entity, map));
    }
    for (const BuildingSnapshot& building : *picture.Buildings) {
        const CellRectangle& ground = building.Footprint;
        RequireSound(ground.X + ground.Width <= width && ground.Z + ground.Height <= height);
    }
    for (const BridgeSnapshot& bridge : *view.Bridges) {
        RequireSound(static_cast<std::size_t>(bridge.Index) < map.Obstacles().size());
    }
}

void KeepOwnAffairs(PlayerPicture& picture, ViewProjection& view) {
    const OwnAffairs own(view, picture.Player.Owner);
    own.Keep(picture.Buildings, &BuildingSnapshot::Key);
    own.Keep(picture.Queues, &ProductionQueueSnapshot::BuildingKey);
    own.Keep(picture.Harvesters, &HarvesterSnapshot::Key);
    own.Keep(view.OwnSupport, &SupportSnapshot::Recipient);
    own.Keep(view.OwnCaptures, &NeutralCaptureSnapshot::Engineer);
    own.Keep(view.OwnTransports, &TransportSnapshot::Transport);
    own.Keep(view.OwnUnitAbilities, &UnitAbilitySnapshot::Unit);
    own.Keep(view.OwnOrders, &OwnOrderSnapshot::Unit);
    own.Keep(view.OwnReclaimArmed, std::identity());
}

}  // namespace Ordovan::Networking
