#pragma once

#include "Content/Paints.h"

namespace Ordovan::Content {

inline constexpr float LargerThanLife = 1.22f;

inline constexpr Paint Skin{Engine::Color::Hex(0xE2AE86), ModelFinish::Solid, true};
inline constexpr Paint Boots{Engine::Color::Hex(0x3A342D)};
inline constexpr Paint Khaki{Engine::Color::Hex(0x8C875C)};
inline constexpr Paint Webbing{Engine::Color::Hex(0x5B5A43)};

/// What a soldier's hands hold, from the hip.
struct Grip {
    Engine::Vector3 Right{0.3f, 0.4f, -0.46f};
    Engine::Vector3 Left{0.2f, 0.42f, -0.95f};
};

/// Somebody who still lacks what makes their trade. Ends in the torso, whose origin is at the hip. Legs are best the
/// same for many, since alike parts are drawn together.
ModelBuilder Soldier(const Paint& trousers, const Paint& chest, const Grip& grip = {});
void Helmet(ModelBuilder& man, const Paint& paint);
/// What a soldier carries on their back.
void Backpack(ModelBuilder& man, const Paint& paint);

}  // namespace Ordovan::Content
