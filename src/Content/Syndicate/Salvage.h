#pragma once

// What everything of the Syndicate is put together from. It builds with what it finds: low, patched with plates that
// never match, armed with tusks and spikes, under sails in place of roofs.

#include "Content/Paints.h"

namespace Ordovan::Content {

/// What most of it was painted with, long ago.
inline constexpr Paint Ochre{Engine::Color::Hex(0xAE8C55)};
inline constexpr Paint Rust{.Tone = Engine::Color::Hex(0x93502E), .Material = "Concrete"};
inline constexpr Paint Iron{.Tone = Engine::Color::Hex(0x4A4440), .Material = "Iron"};
inline constexpr Paint Tin{.Tone = Engine::Color::Hex(0xA79D8B), .Material = "Corrugated sheet"};
inline constexpr Paint Bone{Engine::Color::Hex(0xE4D8B8), ModelFinish::Solid, true};
inline constexpr Paint Hide{Engine::Color::Hex(0x7B6849), ModelFinish::Solid, true};
inline constexpr Paint Earth{Engine::Color::Hex(0x8C7752), ModelFinish::Solid, true};
inline constexpr Paint DarkEarth{Engine::Color::Hex(0x6E5C41), ModelFinish::Solid, true};
inline constexpr Paint Ember{Engine::Color::Hex(0xFF9632), ModelFinish::Glow};

/// A curved horn, which tells the Syndicate from far above: beside the bow of a vehicle, at the corners of a yard.
struct Tusk {
    Engine::Vector3 Foot{0};
    /// Where it bends to; 0 is +z.
    float Yaw = 0;
    float Length = 1;
    /// Degrees from upright at its foot, and how many more it bends with each of its three pieces.
    float Lean = 10;
    float Curl = 22;
    /// Its lowest piece.
    Paint Root = TeamPaint;
};
void AddTusk(ModelBuilder& model, const Tusk& tusk);
/// One on each side of the bow, whose tip lies at -z.
void AddClaws(ModelBuilder& vehicle, float gauge, float length, const Engine::Vector3& at);

/// Along a line, all pointing where `angles` turn what is upright.
void AddSpikes(ModelBuilder& model, int count, const Engine::Vector3& from, const Engine::Vector3& to, float length,
               const Engine::Vector3& angles = Engine::Vector3(0));
/// Riveted plates side by side along x, lying flat before `angles` turn them.
void AddPatches(ModelBuilder& model, int count, const Engine::Vector2& size, const Engine::Vector3& at,
                const Engine::Vector3& angles = Engine::Vector3(0), std::uint32_t seed = 1);
/// Bars along z that stop rockets.
void AddCage(ModelBuilder& model, float length, float height, const Engine::Vector3& at, float lean = 0);
void AddDrum(ModelBuilder& model, const Paint& paint, const Engine::Vector3& foot, float size = 1);
/// Three strokes, as if a beast had struck it: the sign of the Syndicate on whatever players see from above.
void AddClawMark(ModelBuilder& model, float size, const Engine::Vector3& at,
                 const Engine::Vector3& angles = Engine::Vector3(0));
/// Tied on along x: a tyre, a rolled hide and a can.
void AddLoot(ModelBuilder& model, float width, const Engine::Vector3& at, float yaw = 0);
/// An engine that lies open: cylinders in two rows between its pipes, along z.
void AddEngineBlock(ModelBuilder& vehicle, float length, const Engine::Vector3& at);
/// A gun that widens toward its mouth, from `at` along -z.
void AddFlaredGun(ModelBuilder& model, float width, float length, const Engine::Vector3& at);

/// Cloth between four posts of different height. `size.y` is how much two of its corners lie above the others.
void AddSail(ModelBuilder& camp, const Paint& paint, const Engine::Vector3& size, const Engine::Vector3& at,
             float yaw = 0);
/// Heaped earth with a rough foot; `top` is the width of its upper side, as a share.
void AddMound(ModelBuilder& camp, const Paint& paint, const Engine::Vector3& size, const Engine::Vector3& at,
              float top = 0.6f, int sides = 9);

/// Begins a building: trodden earth over so many cells, with tusks at its corners and barricades between them.
ModelBuilder Yard(int cellsX, int cellsZ);

}  // namespace Ordovan::Content
