#pragma once

#include <array>
#include <cstdint>

#include "Engine/Render/Components/ParticleEmitter.h"
#include "Engine/Render/Resources/AssetSet.h"

namespace Ordovan::Presentation {

enum class Puff : std::uint8_t {
    // These are light
    Flash,
    Sparks,
    /// Glowing bits that rise from a fire.
    Embers,
    /// Sparks of those who repair.
    Welding,
    Healing,

    // These are billows in the light of the day, and the first four of them burn
    /// A ball of fire that bursts and turns to soot.
    Fire,
    /// What leaves a flamethrower.
    Flame,
    /// What burns on a roof or a wreck.
    Blaze,
    /// What a burning piece leaves in the air.
    Trail,
    Smoke,
    /// Rises high from what burns, and leans with the wind.
    Plume,
    /// The cloud of a nuclear blast or of what fell from the sky: bright, slow, and there for long.
    Cloud,
    Exhaust,
    /// Leaves chimneys: white, so that nobody takes it for a fire.
    Steam,
    Dust,
    /// Runs along the ground, away from a blast or a rotor.
    Gust,
    /// Clods and splinters that fall back to the ground.
    Debris,
    /// Poison.
    Vapor,
    Count
};

/// Short bursts anywhere on the battlefield. All puffs of a kind come from one emitter, so that a whole battle draws
/// only a few.
///
///     puffs.Burst(Puff::Smoke, crater, 8);
class Puffs {
public:
    Puffs(Engine::Node& node, Engine::AssetSet& assets);

    /// What is stirred up from the ground looks like it.
    void SetEarth(const Engine::Color& earth);
    Engine::Color Earth() const { return Emitter(Puff::Dust).Tint.Min.WithAlpha(1); }

    /// `size` scales the particles, how far they fly and where they start; they leave along `way`.
    void Burst(Puff kind, const Engine::Vector3& at, int count, float size = 1,
               const Engine::Vector3& way = Engine::Vector3(0, 1, 0));
    int LiveCount() const;
    /// Of all billows around a place: 0 is clear air, 1 is as dark as it gets.
    float ThicknessAt(const Engine::Vector3& place) const;

    /// What all billows are drawn with, for those who draw their own among them.
    Engine::Material& Billows() const { return *smoke_; }

private:
    Engine::ParticleEmitter& Emitter(Puff kind) const { return *emitters_[static_cast<std::size_t>(kind)]; }

    Engine::Handle<Engine::Material> smoke_;
    std::array<Engine::ParticleEmitter*, static_cast<std::size_t>(Puff::Count)> emitters_{};
    /// Where puffs are spared, every second single one is left out.
    bool isOdd_ = false;
};

}  // namespace Ordovan::Presentation
