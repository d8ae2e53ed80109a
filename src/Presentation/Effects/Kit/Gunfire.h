#pragma once

#include <vector>

#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"

namespace Ordovan::Presentation {

/// The light of guns and engines: flames that leave the muzzles, and what glows on its way. It never gets smaller on
/// the screen than an eye can see, however far away the camera is.
///
///     gunfire.Flash(muzzle, way, 1.6f);
///     gunfire.Trace(shell, way, Gunfire::Shell);   // anew in each frame
class Gunfire {
public:
    Gunfire(Engine::Node& node, Engine::AssetSet& assets);

    void Flash(const Engine::Vector3& at, const Engine::Vector3& way, float size);

    struct Tracer {
        float Length;
        float Width;
        Engine::Color Tint;
    };
    static constexpr Tracer Bullet{5, 0.3f, Engine::Color::Hex(0xFFE28A)};
    static constexpr Tracer Shell{6.5f, 0.75f, Engine::Color::Hex(0xFFB258)};
    /// The burning end of a rocket.
    static constexpr Tracer Rocket{3.5f, 1.1f, Engine::Color::Hex(0xFFA848)};
    /// Behind a jet.
    static constexpr Tracer Burner{4, 1.3f, Engine::Color::Hex(0xFFA860)};
    /// Its head is at `at`.
    void Trace(const Engine::Vector3& at, const Engine::Vector3& way, const Tracer& tracer);

    /// 1, and less near the eye: a soldier's own shots would hide their target.
    float ThinnessAt(const Engine::Vector3& at) const;

    /// Once a frame, after all of that.
    void Show();

private:
    struct Muzzle {
        Engine::Vector3 Place;
        Engine::Vector3 Way;
        float Size;
        double End;
    };

    struct Trail {
        Engine::Vector3 Head;
        Engine::Vector3 Way;
        Tracer Look;
    };

    void Show(const Muzzle& muzzle, float rest);
    void Show(const Trail& trail);
    /// How much larger something must be drawn there to be seen.
    float Growth(const Engine::Vector3& at) const;
    /// Across something long, as the camera sees it.
    Engine::Vector3 Side(const Engine::Vector3& at, const Engine::Vector3& way) const;

    Engine::Node& node_;
    Engine::QuadRenderer& light_;
    std::vector<Muzzle> muzzles_;
    std::vector<Trail> trails_;
    Engine::Vector3 eye_{0};
    Engine::Vector3 right_{1, 0, 0};
    Engine::Vector3 up_{0, 1, 0};
};

}  // namespace Ordovan::Presentation
