/*
 * Runs the end of a building along a fixed timeline. Collapse copies the building into Solids,
 * starts a heap and has Blow schedule its blasts, fires and scorch mark with the kit. Update then
 * moves the heaps by their age: after the fuse they fall and raise dust, in the last seconds they
 * sink, and at the end of their life they are removed. The quality tier sets how many heaps there
 * may be and how long they last.
 */
#include "Presentation/Effects/Rubble.h"

#include "Base/Enums.h"
#include "Engine/Scene/Scene.h"
#include "Presentation/Effects/Kit/EffectKit.h"
#include "Presentation/Quality/GraphicsQuality.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

/// Blasts run through it before it gives way.
constexpr float FuseSeconds = 0.7f;
constexpr int Charges = 5;
constexpr double DustPeriod = 0.12;
constexpr float SinkSeconds = 4;
constexpr float SinkDepth = 4;

struct Endurance {
    std::size_t Most;
    float Seconds;
};

// The most heaps at once and their life in seconds, by quality.
constexpr EnumTable<RenderQuality, Endurance> Endurances{{{8, 15}, {16, 35}, {24, 60}}};

/// 1 is a barracks.
float SizeOf(float radius) {
    // A radius of 5.5 gives 0.5; from 16.5 on it stays at 1.5.
    return std::clamp(radius / 11, 0.35f, 1.5f);
}

// Steps of 137 degrees scatter the numbers around the middle: 0, 137, 274, 51, 188.
Vector3 Around(const Vector3& middle, std::int64_t number, float distance) {
    return middle + Engine::Rotation({0, static_cast<float>(number * 137 % 360), 0}) * Vector3(0, 0, distance);
}

}  // namespace

void Rubble::Collapse(const Node& building, float radius, std::uint32_t seed) {
    // At the limit the oldest heap goes at once, without sinking, to make room.
    if (heaps_.size() >= Endurances[CurrentTier(GetScene())].Most) {
        heaps_.erase(heaps_.begin());
    }
    heaps_.push_back({.Parts = std::make_unique<Solids>(GetNode(), building, seed),
                      .Place = building.Position(),
                      .Radius = radius,
                      .Start = GetScene().Time().Now});
    Blow(heaps_.back());
}

// The delayed calls take copies of place and size, never the heap itself: the vector may move it
// or drop it before they run.
void Rubble::Blow(const Heap& heap) {
    const float size = SizeOf(heap.Radius);
    const float life = Endurances[CurrentTier(GetScene())].Seconds;
    for (int i = 0; i < Charges; ++i) {
        const Vector3 at = Around(heap.Place, i, 0.55f * heap.Radius);
        // The charges go off at 0, 0.14, 0.28, 0.42 and 0.56 seconds, all before the big blast at
        // 0.7.
        kit_.After(FuseSeconds * static_cast<float>(i) / Charges,
                   [this, at, size, height = 2 + static_cast<float>(i % 3)] {
                       kit_.Explode(Blast::Vehicle, at + Vector3(0, height, 0), 0.7f * size);
                   });
        // Fires start two seconds after the fall begins and go out one by one: with a life of 60
        // they burn for 21 to about 50 seconds.
        kit_.After(FuseSeconds + 2, [this, at, size, seconds = life * (0.35f + 0.12f * static_cast<float>(i))] {
            kit_.Ignite(at + Vector3(0, 0.8f, 0), size, seconds);
        });
    }
    kit_.After(FuseSeconds, [this, place = heap.Place, size] {
        kit_.Explode(Blast::Fuel, place + Vector3(0, 2, 0), size);
        kit_.Marks.Scorch(place, 15 * size, GroundLevels::Floors);
    });
}

void Rubble::Update() {
    const double now = GetScene().Time().Now;
    const float life = Endurances[CurrentTier(GetScene())].Seconds;
    // Settled once for the whole loop, so that all heaps falling in this frame raise dust, not
    // just the first.
    const bool isDusty = now >= nextDust_;
    for (Heap& heap : heaps_) {
        const auto age = static_cast<float>(now - heap.Start);
        if (heap.Falls && age > FuseSeconds) {
            // False once all parts lie at rest. From then on the costly rebuilding of the mesh is
            // left out.
            heap.Falls = heap.Parts->Fall(age - FuseSeconds);
            if (isDusty) {
                nextDust_ = now + DustPeriod;
                RaiseDust(heap);
            }
        }
        if (age > life - SinkSeconds) {
            // With a life of 35, an age of 33 gives half the depth, 2.
            heap.Parts->Sink(SinkDepth * (age - life + SinkSeconds) / SinkSeconds);
        }
    }
    std::erase_if(heaps_, [&](const Heap& heap) { return now - heap.Start > life; });
}

void Rubble::RaiseDust(const Heap& heap) {
    // It rolls away on all sides.
    const float size = SizeOf(heap.Radius);
    // Moves the second puff on around the heap from one call to the next.
    ++round_;
    kit_.Smoke.Burst(Puff::Gust, heap.Place + Vector3(0, 0.8f, 0), 7, 2 * size);
    kit_.Smoke.Burst(Puff::Dust, Around(heap.Place, round_, 0.6f * heap.Radius) + Vector3(0, 1.5f, 0), 4, 3 * size);
}

}  // namespace Ordovan::Presentation
