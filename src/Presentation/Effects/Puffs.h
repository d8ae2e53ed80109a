#pragma once

#include <array>
#include <cstdint>

#include "Engine/Render/Components/ParticleEmitter.h"

namespace Ordovan::Presentation {

enum class Puff : std::uint8_t { Flash, Sparks, Fire, Flame, Smoke, Plume, Dust, Debris, Count };

/// Short bursts anywhere on the battlefield. All puffs of a kind come from one emitter, so that a whole battle draws
/// only a few.
///
///     puffs.Burst(Puff::Smoke, crater, 8);
class Puffs {
public:
    explicit Puffs(Engine::Node& node);

    /// `size` scales the particles, how far they fly and where they start; they leave along `way`.
    void Burst(Puff kind, const Engine::Vector3& at, int count, float size = 1,
               const Engine::Vector3& way = Engine::Vector3(0, 1, 0));
    void Clear();
    int LiveCount() const;

private:
    Engine::Material glow_;
    std::array<Engine::ParticleEmitter*, static_cast<std::size_t>(Puff::Count)> emitters_{};
};

}  // namespace Ordovan::Presentation
