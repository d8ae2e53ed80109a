#pragma once

#include "Content/Paints.h"

namespace Ordovan::Content {

inline constexpr float LargerThanLife = 1.22f;

inline constexpr Paint Skin{Engine::Color::Hex(0xDCA67E)};
inline constexpr Paint Boots{Engine::Color::Hex(0x3A342D)};
inline constexpr Paint Khaki{Engine::Color::Hex(0x8C875C)};

/// Somebody who still lacks what makes their trade. Ends in the torso, whose origin is at the hip.
ModelBuilder Soldier(const Paint& trousers, const Paint& chest);
void Helmet(ModelBuilder& man, const Paint& paint);

}  // namespace Ordovan::Content
