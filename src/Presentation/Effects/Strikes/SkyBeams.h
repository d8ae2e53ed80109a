#pragma once

#include <vector>

#include "Engine/Render/Components/QuadRenderer.h"
#include "Engine/Render/Resources/AssetSet.h"
#include "Engine/Scene/Component.h"

namespace Ordovan::Presentation {

/// Columns of light from the sky. Each goes by itself when its time is over.
class SkyBeams final : public Engine::Component {
public:
    static constexpr int Order = 20;

    struct Beam {
        Engine::Vector3 Foot{0};
        /// Seconds of the scene.
        double Start = 0;
        double End = 1;
        float FromWidth = 1;
        float ToWidth = 1;
        Engine::Color FromTint{};
        Engine::Color ToTint{};
        /// It circles its foot, and closes in on it.
        float Orbit = 0;
        float Angle = 0;
    };

    explicit SkyBeams(Engine::Node& node);

    void Add(const Beam& beam) { beams_.push_back(beam); }

    void Update() override;

private:
    void Draw(const Beam& beam, float share, const Engine::Vector3& eye);

    Engine::AssetSet assets_;
    Engine::QuadRenderer& light_;
    std::vector<Beam> beams_;
};

}  // namespace Ordovan::Presentation
