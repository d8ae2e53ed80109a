#include "Presentation/World/Sky/SkyClouds.h"

#include "Engine/Geometry.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/SmokePictures.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/World/Chance.h"
#include "Presentation/World/Sky/Daylight.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

constexpr int Count = 22;
constexpr float MinOutside = 60;
constexpr float MaxOutside = 180;
constexpr float MinHeight = 45;
constexpr float MaxHeight = 90;
/// Units a second along the ring.
constexpr float LinearSpeed = 3;
/// From the middle of the largest cloud to its end.
constexpr float Reach = 75;

/// Whiter than the warm sun makes them. The moon must not make them the brightest thing in the land.
constexpr Color White{1.06f, 1.1f, 1.18f};
constexpr Color ByNight{0.5f, 0.5f, 0.52f};

/// A bank of `size`, flat below and thin toward its ends, around its middle.
std::vector<BillowPainter::Billow> Heap(Chance& chance, float size) {
    constexpr int Billows = 32;
    constexpr Color Belly = Color::Hex(0xB4BCC8);
    const float rise = chance.Between(0.8f, 1.1f);
    const Quaternion turn = glm::angleAxis(chance.Between(0, FullTurn), Vector3(0, 1, 0));
    std::vector<BillowPainter::Billow> heap;
    for (int i = 0; i < Billows; ++i) {
        // Spread evenly, as the seeds of a sunflower are.
        const float out = std::sqrt((static_cast<float>(i) + 0.5f) / Billows);
        const float angle = 2.399963f * static_cast<float>(i);
        const float width = 3.4f - 1.5f * out;
        const float up = 0.35f * width + (1 - out) * chance.Between(0, 1.3f);
        const Vector3 place(5 * out * std::cos(angle), rise * up, 3.2f * out * std::sin(angle));
        heap.push_back({.Number = chance.Below(1000),
                        .Center = turn * place * size,
                        .Size = width * size,
                        .Tint = Mix(Belly, {}, Smooth(0.2f, 1.6f, up)).WithAlpha(0.4f - 0.28f * out),
                        .Worn = 0.1f,
                        .Flatness = 0.75f});
    }
    return heap;
}

}  // namespace

SkyClouds::SkyClouds(Node& node, const Vector2& map, std::uint32_t seed)
    : LooseDrawable(node), map_(map), surface_("Clouds", MaterialRole::Smoke) {
    surface_.BaseMap = SmokePictures();
    surface_.Tiling = Vector2(SmokeSheet);
    // Behind all smoke.
    surface_.Queue = RenderQueue::Transparent - 2;
    Chance chance(seed);
    for (int i = 0; i < Count; ++i) {
        const float outside = chance.Between(MinOutside, MaxOutside);
        const float along = Perimeter(map_, outside) * (static_cast<float>(i) + chance.Between(0, 0.6f)) / Count;
        const float height = chance.Between(MinHeight, MaxHeight);
        const float size = chance.Between(7, 12);
        clouds_.push_back({outside, along, height, Heap(chance, size)});
    }
}

float SkyClouds::Perimeter(const Vector2& map, float outside) {
    return 2 * (map.x + map.y + 4 * outside);
}

Vector2 SkyClouds::RectPoint(float along, const Vector2& map, float outside) {
    const Vector2 sides = map + 2 * outside;
    const float half = sides.x + sides.y;
    const float way = glm::mod(along, 2 * half);
    // Along one side and then the next. The other half of the ring is the same, from the far corner back.
    const float rest = glm::mod(way, half);
    const Vector2 gone(std::min(rest, sides.x), std::max(rest - sides.x, 0.0f));
    return way < half ? gone - outside : map + outside - gone;
}

bool SkyClouds::Advance(float seconds) {
    isShown_ = CurrentTier(GetScene()) == RenderQuality::High;
    if (isShown_) {
        surface_.BaseColor = Mix(White, ByNight, GetScene().Shared<Nightfall>().Darkness);
        for (Cloud& cloud : clouds_) {
            cloud.Along += LinearSpeed * seconds;
        }
    }
    return true;
}

Bounds SkyClouds::WorldBounds() const {
    constexpr float Aside = MaxOutside + Reach;
    return {{-Aside, 0, -Aside}, {map_.x + Aside, MaxHeight + Reach, map_.y + Aside}};
}

void SkyClouds::AppendTriangles(RenderFrame& frame) const {
    BillowPainter painter(frame, {.Gone = 60, .Whole = 160});
    for (const Cloud& cloud : clouds_) {
        const Vector2 at = RectPoint(cloud.Along, map_, cloud.Outside);
        for (BillowPainter::Billow billow : cloud.Billows) {
            billow.Center += Vector3(at.x, cloud.Height, at.y);
            painter.Add(billow);
        }
    }
}

}  // namespace Ordovan::Presentation
