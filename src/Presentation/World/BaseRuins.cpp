#include "Presentation/World/BaseRuins.h"

#include "Content/ModelLibrary.h"
#include "Presentation/World/Chance.h"
#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;

BaseRuins::BaseRuins(Node& root, const Content::Model& weed)
    : floors_(Content::FindModel("OldFloor")->Strew(root)),
      bricks_(Content::FindModel("Litter_1")->Strew(root)),
      weeds_(weed.Strew(root)) {}

void BaseRuins::Show(const std::vector<BaseRuin>& ruins) {
    // They lie on the worn ground, and sink in as that turns green.
    constexpr float Lift = 0.14f;
    constexpr float FloorSize = 12;
    constexpr int MostWeeds = 26;
    std::vector<Matrix4> floors;
    std::vector<Matrix4> bricks;
    std::vector<Matrix4> weeds;
    Bounds around;
    for (const auto& [lot, overgrown] : ruins) {
        const float height = Lift * (1 - overgrown);
        if (lot.IsPaved) {
            const Vector2 size = 2.0f * lot.Half / FloorSize;
            floors.push_back(Pose({lot.Center.x, height, lot.Center.y}, Rotation({}), {size.x, 1, size.y}));
        }
        Chance chance(GroundNoise::Mix(static_cast<int>(lot.Center.x), static_cast<int>(lot.Center.y), 3));
        const auto strew = [&](std::vector<Matrix4>& things, int count, float low, float high) {
            for (int i = 0; i < count; ++i) {
                const float x = chance.Between(-1, 1) * lot.Half.x;
                const float z = chance.Between(-1, 1) * lot.Half.y;
                const float yaw = chance.Between(0, 360);
                things.push_back(Pose({lot.Center.x + x, height, lot.Center.y + z}, Rotation({0, yaw, 0}),
                                      Vector3(chance.Between(low, high))));
            }
        };
        strew(bricks, 7, 0.8f, 1.6f);
        strew(weeds, static_cast<int>(overgrown * MostWeeds), 0.6f, 1.3f);
        around.Grow(Bounds{Vector3(lot.Center.x - lot.Half.x, 0, lot.Center.y - lot.Half.y),
                           Vector3(lot.Center.x + lot.Half.x, 2, lot.Center.y + lot.Half.y)});
    }
    floors_.SetPoses(floors, around);
    bricks_.SetPoses(bricks, around);
    weeds_.SetPoses(weeds, around);
}

}  // namespace Ordovan::Presentation
