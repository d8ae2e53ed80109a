#pragma once

#include <functional>
#include <vector>

#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"
#include "Presentation/World/Ground/GroundLevels.h"

namespace Ordovan::Presentation {

/// What fights and columns leave on the ground: craters, scorched earth and the tracks of vehicles. They fade with
/// time; where there are too many, the oldest go first.
///
///     marks.Crater(place, 3);
///     marks.Track(wheelsBefore, wheelsNow);
class GroundMarks {
public:
    GroundMarks(Engine::Node& node, Engine::AssetSet& assets);

    /// Nothing marks water or the deck of a bridge.
    std::function<bool(float x, float z)> StaysClean;

    /// What wheels press down is a darker shade of it.
    void SetEarth(const Engine::Color& earth) { pressed_ = Engine::Mix(earth, {0, 0, 0}, 0.78f); }

    void Crater(const Engine::Vector3& at, float radius);
    /// Also on the floor of a ruin, which is higher than the ground.
    void Scorch(const Engine::Vector3& at, float radius, float level = GroundLevels::Decals);
    /// Land that a strike has burnt.
    void Char(const Engine::Vector3& at, float radius);

    /// The left and the right end of an axle.
    struct Axle {
        Engine::Vector3 Left;
        Engine::Vector3 Right;
    };
    /// What was pressed into the ground from one place to the next.
    void Track(const Axle& from, const Axle& to);

    int Count() const;

    /// Once a frame.
    void Fade();

private:
    /// Marks of one sort, in the order of their age.
    struct Sort {
        Engine::QuadRenderer& Shown;
        float Seconds;
        float FadeSeconds;
        float Strength;
        /// Clear in some places and faint in others.
        bool IsPatchy = false;
        std::vector<double> Born{};
        std::size_t Next = 0;
    };

    void Stamp(Sort& sort, const Engine::Rectangle& picture, const Engine::Vector3& at, float radius, float level);
    void Lay(Sort& sort, const Engine::Quad& quad, std::size_t most);
    static void Fade(Sort& sort, double now);

    Engine::Node& node_;
    Sort scars_;
    Sort burns_;
    Sort tracks_;
    Engine::Color pressed_{0.1f, 0.08f, 0.06f};
    double nextFade_ = 0;
};

}  // namespace Ordovan::Presentation
