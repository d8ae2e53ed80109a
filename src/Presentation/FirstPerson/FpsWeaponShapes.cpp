/*
 * Builds the mesh of what a player sees of their own weapon out of small tables of parts.
 * ShapeOfWeapon lets WeaponOf, or GunOf for vehicles, choose a table with its resting place,
 * muzzle and flash, then turns each part into a slab, pipe, fist or lens and gives each hand a
 * sleeve and a cuff. Parts, muzzle and mesh share the weapon's own space, while Rest and the
 * elbows are measured from the eye. For the Syndicate, paints are exchanged and further parts may
 * be added.
 */
#include "Presentation/FirstPerson/FpsWeaponShapes.h"

#include <algorithm>
#include <cmath>
#include <span>
#include <utility>

#include "Content/Grain.h"
#include "Content/MaterialProfiles.h"

namespace Ordovan::Presentation {

using namespace Engine;
using Content::MaterialRole;
using Content::MaterialProfiles::Apply;

namespace {

// Paints double as keys: IsCloth chooses the material by them and Salvaged looks up its
// replacement by value, so two names with the same hex value would be treated alike.
constexpr Color Sleeve = Color::Hex(0x56614C);
constexpr Color Cuff = Color::Hex(0x3E4738);
constexpr Color Glove = Color::Hex(0x4B4238);
constexpr Color Steel = Color::Hex(0x666C72);
constexpr Color Dark = Color::Hex(0x3A3E43);
constexpr Color Wood = Color::Hex(0x7A5434);
constexpr Color Olive = Color::Hex(0x5A6844);
constexpr Color Mark = Color::Hex(0xC9A13B);
constexpr Color Fur = Color::Hex(0x4A3828);
constexpr Color White = Color::Hex(0xD8DCDD);
constexpr Color Green = Color::Hex(0x3E8F4E);
constexpr Color Red = Color::Hex(0xB5342C);
constexpr Color Rust = Color::Hex(0x93502E);
constexpr Color Rag = Color::Hex(0xB8985E);
constexpr Color Bone = Color::Hex(0xE4D8B8);

/// A box or, lying along the view, a tube: then Size is its two widths and its length. A hand holds what its longer
/// side runs along, and has its arm by itself; a lens bulges toward the eye.
struct Part {
    enum Kind { Box, Tube, RightHand, LeftHand, Glass } Is;
    Color Paint;
    Vector3 At;
    // Full extents, not halves. For Glass, z is how far it bulges to either side, as Lens makes
    // its sphere twice as deep.
    Vector3 Size;
    Vector3 Angles{0};
};

const Part Rifle[] = {
    {Part::RightHand, Glove, {0.006f, -0.068f, 0.13f}, {0.062f, 0.088f, 0.075f}, {-20, 0, 0}},
    {Part::LeftHand, Glove, {-0.018f, -0.035f, 0.35f}, {0.085f, 0.05f, 0.1f}, {0, 12, 0}},
    {Part::Box, Dark, {0, -0.02f, -0.03f}, {0.04f, 0.085f, 0.18f}, {4, 0, 0}},
    {Part::Box, Steel, {0, 0, 0.17f}, {0.046f, 0.074f, 0.25f}},
    {Part::Box, Dark, {0, 0.04f, 0.18f}, {0.026f, 0.012f, 0.27f}},
    {Part::Box, Dark, {0, -0.075f, 0.115f}, {0.034f, 0.1f, 0.042f}, {20, 0, 0}},
    {Part::Box, Steel, {0, -0.1f, 0.225f}, {0.032f, 0.14f, 0.052f}, {-12, 0, 0}},
    {Part::Box, Dark, {0, 0.006f, 0.37f}, {0.05f, 0.058f, 0.19f}},
    {Part::Tube, Dark, {0, 0.012f, 0.53f}, {0.02f, 0.02f, 0.2f}},
    {Part::Tube, Steel, {0, 0.012f, 0.61f}, {0.032f, 0.032f, 0.07f}},
    {Part::Box, Dark, {0, 0.045f, 0.455f}, {0.008f, 0.034f, 0.012f}},
    // A small sight
    {Part::Box, Steel, {0, 0.056f, 0.15f}, {0.03f, 0.022f, 0.06f}},
    {Part::Tube, Dark, {0, 0.084f, 0.155f}, {0.038f, 0.038f, 0.075f}},
    {Part::Tube, Steel, {0, 0.084f, 0.122f}, {0.044f, 0.044f, 0.012f}},
    {Part::Tube, Steel, {0, 0.084f, 0.186f}, {0.046f, 0.046f, 0.014f}},
    {Part::Tube, Steel, {0.023f, 0.084f, 0.155f}, {0.018f, 0.018f, 0.012f}, {0, 90, 0}},
    {Part::Glass, Dark, {0, 0.084f, 0.117f}, {0.035f, 0.035f, 0.008f}},
    // The window of the bolt, pins, a lever, slots of the handguard and rungs of the rail
    {Part::Box, Dark, {0.0235f, 0.012f, 0.2f}, {0.002f, 0.022f, 0.07f}},
    {Part::Tube, Steel, {-0.022f, -0.016f, 0.1f}, {0.011f, 0.011f, 0.006f}, {0, 90, 0}},
    {Part::Tube, Steel, {-0.022f, -0.02f, 0.25f}, {0.011f, 0.011f, 0.006f}, {0, 90, 0}},
    {Part::Box, Steel, {-0.025f, 0.004f, 0.12f}, {0.006f, 0.007f, 0.026f}, {18, 0, 0}},
    {Part::Box, Mark, {-0.0235f, 0.012f, 0.105f}, {0.002f, 0.004f, 0.004f}},
    {Part::Box, Steel, {-0.0235f, 0.012f, 0.32f}, {0.005f, 0.012f, 0.03f}},
    {Part::Box, Steel, {-0.0235f, 0.012f, 0.37f}, {0.005f, 0.012f, 0.03f}},
    {Part::Box, Steel, {-0.0235f, 0.012f, 0.42f}, {0.005f, 0.012f, 0.03f}},
    {Part::Box, Steel, {0, 0.048f, 0.21f}, {0.028f, 0.007f, 0.008f}},
    {Part::Box, Steel, {0, 0.048f, 0.23f}, {0.028f, 0.007f, 0.008f}},
    {Part::Box, Steel, {0, 0.048f, 0.25f}, {0.028f, 0.007f, 0.008f}},
    {Part::Box, Steel, {0, 0.048f, 0.27f}, {0.028f, 0.007f, 0.008f}},
    {Part::Box, Steel, {0, 0.048f, 0.29f}, {0.028f, 0.007f, 0.008f}},
};
/// Three barrels, fed by a belt from a box at its side.
const Part Minigun[] = {
    {Part::RightHand, Glove, {0.012f, -0.028f, -0.07f}, {0.062f, 0.088f, 0.07f}, {-8, 0, 0}},
    {Part::Box, Steel, {0.012f, -0.02f, -0.07f}, {0.032f, 0.13f, 0.03f}, {-8, 0, 0}},
    {Part::Box, Steel, {0.012f, 0.036f, -0.03f}, {0.032f, 0.02f, 0.1f}},
    {Part::LeftHand, Glove, {-0.098f, 0.012f, 0.42f}, {0.07f, 0.062f, 0.1f}, {0, 8, 0}},
    {Part::Tube, Dark, {-0.098f, 0.008f, 0.42f}, {0.034f, 0.034f, 0.17f}},
    {Part::Box, Steel, {-0.066f, 0.008f, 0.35f}, {0.07f, 0.022f, 0.022f}},
    {Part::Box, Dark, {0, 0, 0.14f}, {0.086f, 0.1f, 0.26f}},
    {Part::Box, Steel, {0, 0.055f, 0.15f}, {0.056f, 0.014f, 0.22f}},
    {Part::Box, Dark, {0, 0.075f, 0.07f}, {0.016f, 0.04f, 0.016f}},
    {Part::Box, Dark, {0, 0.075f, 0.23f}, {0.016f, 0.04f, 0.016f}},
    {Part::Box, Dark, {0, 0.1f, 0.15f}, {0.022f, 0.018f, 0.2f}},
    {Part::Box, Olive, {-0.1f, -0.045f, 0.13f}, {0.085f, 0.12f, 0.14f}},
    {Part::Tube, Mark, {-0.087f, 0.022f, 0.13f}, {0.015f, 0.015f, 0.07f}},
    {Part::Tube, Mark, {-0.071f, 0.028f, 0.13f}, {0.015f, 0.015f, 0.07f}},
    {Part::Tube, Mark, {-0.055f, 0.032f, 0.13f}, {0.015f, 0.015f, 0.07f}},
    {Part::Tube, Mark, {-0.039f, 0.034f, 0.13f}, {0.015f, 0.015f, 0.07f}},
    {Part::Tube, Steel, {0, 0, 0.33f}, {0.104f, 0.104f, 0.13f}},
    {Part::Tube, Steel, {0, 0.03f, 0.56f}, {0.034f, 0.034f, 0.4f}},
    {Part::Tube, Steel, {-0.026f, -0.015f, 0.56f}, {0.034f, 0.034f, 0.4f}},
    {Part::Tube, Steel, {0.026f, -0.015f, 0.56f}, {0.034f, 0.034f, 0.4f}},
    {Part::Tube, Dark, {0, 0, 0.5f}, {0.106f, 0.106f, 0.025f}},
    {Part::Tube, Dark, {0, 0, 0.72f}, {0.106f, 0.106f, 0.03f}},
};
// The eyepiece ends at z 0.08 - 0.05 / 2 = 0.055 and the lens is centred at 0.054, so its bulge of
// 0.004 stands out toward the eye. Moved forward by 0.005, it would vanish in the tube.
const Part SniperRifle[] = {
    {Part::RightHand, Glove, {0.006f, -0.068f, 0.11f}, {0.062f, 0.088f, 0.075f}, {-20, 0, 0}},
    {Part::LeftHand, Glove, {-0.018f, -0.04f, 0.39f}, {0.085f, 0.05f, 0.1f}, {0, 12, 0}},
    {Part::Box, Wood, {0, -0.028f, -0.03f}, {0.042f, 0.1f, 0.22f}, {4, 0, 0}},
    {Part::Box, Wood, {0, -0.016f, 0.3f}, {0.046f, 0.044f, 0.4f}},
    {Part::Box, Steel, {0, 0.014f, 0.18f}, {0.04f, 0.046f, 0.3f}},
    {Part::Tube, Dark, {0, 0.018f, 0.66f}, {0.02f, 0.02f, 0.52f}},
    {Part::Tube, Steel, {0, 0.018f, 0.9f}, {0.034f, 0.034f, 0.08f}},
    {Part::Tube, Dark, {0, 0.08f, 0.2f}, {0.04f, 0.04f, 0.26f}},
    {Part::Tube, Dark, {0, 0.08f, 0.35f}, {0.058f, 0.058f, 0.07f}},
    {Part::Tube, Dark, {0, 0.08f, 0.08f}, {0.05f, 0.05f, 0.05f}},
    {Part::Glass, Dark, {0, 0.08f, 0.054f}, {0.04f, 0.04f, 0.004f}},
    {Part::Box, Steel, {0, 0.048f, 0.14f}, {0.018f, 0.03f, 0.02f}},
    {Part::Box, Steel, {0, 0.048f, 0.28f}, {0.018f, 0.03f, 0.02f}},
};
// The long tube reaches from z -0.21 to 0.73, so part of it lies behind the origin. With a Rest at
// z 0.46, its near end is still 0.25 before the eye. That Rest isn't AtShoulder, which also keeps
// the Syndicate's wrapping off it.
const Part Launcher[] = {
    {Part::RightHand, Glove, {-0.01f, -0.085f, 0.23f}, {0.06f, 0.1f, 0.075f}, {-10, 0, 0}},
    {Part::LeftHand, Glove, {-0.035f, -0.05f, 0.46f}, {0.1f, 0.05f, 0.095f}, {0, 14, 0}},
    {Part::Tube, Olive, {0, 0.04f, 0.26f}, {0.12f, 0.12f, 0.94f}},
    {Part::Tube, Dark, {0, 0.04f, 0.74f}, {0.145f, 0.145f, 0.06f}},
    {Part::Tube, Mark, {0, 0.04f, 0.56f}, {0.123f, 0.123f, 0.025f}},
    {Part::Tube, Dark, {0, 0.04f, 0.38f}, {0.13f, 0.13f, 0.03f}},
    {Part::Box, Dark, {-0.085f, 0.09f, 0.34f}, {0.05f, 0.065f, 0.13f}},
    {Part::Glass, Dark, {-0.085f, 0.094f, 0.273f}, {0.034f, 0.036f, 0.004f}},
    {Part::Box, Dark, {0, -0.06f, 0.24f}, {0.035f, 0.1f, 0.045f}, {12, 0, 0}},
};
const Part GrenadeTube[] = {
    {Part::RightHand, Glove, {0.006f, -0.07f, 0.13f}, {0.062f, 0.088f, 0.075f}, {-20, 0, 0}},
    {Part::LeftHand, Glove, {-0.02f, -0.052f, 0.35f}, {0.095f, 0.05f, 0.1f}, {0, 12, 0}},
    {Part::Box, Wood, {0, -0.03f, -0.04f}, {0.045f, 0.1f, 0.2f}, {6, 0, 0}},
    {Part::Box, Steel, {0, -0.004f, 0.14f}, {0.05f, 0.07f, 0.18f}},
    {Part::Tube, Dark, {0, -0.005f, 0.255f}, {0.13f, 0.13f, 0.1f}},
    {Part::Tube, Olive, {0, 0.012f, 0.42f}, {0.066f, 0.066f, 0.26f}},
    {Part::Tube, Dark, {0, 0.012f, 0.56f}, {0.076f, 0.076f, 0.03f}},
    {Part::Box, Mark, {0, 0.055f, 0.53f}, {0.008f, 0.022f, 0.01f}},
};
const Part FlameGun[] = {
    {Part::RightHand, Glove, {0.006f, -0.07f, 0.12f}, {0.062f, 0.088f, 0.075f}, {-20, 0, 0}},
    {Part::LeftHand, Glove, {-0.018f, -0.045f, 0.36f}, {0.085f, 0.05f, 0.1f}, {0, 12, 0}},
    {Part::Box, Steel, {0, 0, 0.13f}, {0.045f, 0.06f, 0.2f}},
    {Part::Tube, Mark, {0, -0.055f, 0.25f}, {0.06f, 0.06f, 0.2f}},
    {Part::Tube, Dark, {0, 0.01f, 0.42f}, {0.03f, 0.03f, 0.4f}},
    {Part::Tube, Steel, {0, 0.01f, 0.6f}, {0.06f, 0.06f, 0.08f}},
    {Part::Tube, Dark, {0, -0.035f, 0.56f}, {0.016f, 0.016f, 0.12f}},
};
/// What medics carry.
const Part Kit[] = {
    {Part::RightHand, Glove, {0, 0, 0}, {0.066f, 0.07f, 0.1f}, {0, 78, 0}},
    {Part::Tube, Dark, {0, -0.008f, 0}, {0.026f, 0.026f, 0.17f}, {0, 90, 0}},
    {Part::Box, Dark, {-0.08f, -0.035f, 0}, {0.016f, 0.06f, 0.024f}},
    {Part::Box, Dark, {0.08f, -0.035f, 0}, {0.016f, 0.06f, 0.024f}},
    {Part::Box, White, {0, -0.135f, 0}, {0.28f, 0.15f, 0.1f}},
    {Part::Box, Steel, {0, -0.09f, 0}, {0.284f, 0.008f, 0.104f}},
    {Part::Box, Steel, {0.01f, -0.09f, -0.052f}, {0.024f, 0.03f, 0.008f}},
    {Part::Box, Green, {-0.07f, -0.138f, -0.052f}, {0.08f, 0.027f, 0.006f}},
    {Part::Box, Green, {-0.07f, -0.138f, -0.052f}, {0.027f, 0.08f, 0.006f}},
};
/// What engineers carry.
const Part Wrench[] = {
    {Part::RightHand, Glove, {0, 0, 0}, {0.07f, 0.1f, 0.075f}, {14, -14, 12}},
    {Part::Box, Mark, {0, 0, 0}, {0.034f, 0.17f, 0.026f}, {14, -14, 12}},
    {Part::Box, Steel, {-0.031f, 0.142f, 0.037f}, {0.03f, 0.15f, 0.018f}, {14, -14, 12}},
    {Part::Box, Steel, {-0.048f, 0.218f, 0.057f}, {0.1f, 0.036f, 0.03f}, {14, -14, 12}},
    {Part::Box, Steel, {-0.091f, 0.24f, 0.05f}, {0.026f, 0.06f, 0.03f}, {14, -14, 12}},
    {Part::Box, Steel, {-0.023f, 0.255f, 0.075f}, {0.03f, 0.06f, 0.03f}, {14, -14, 12}},
};
const Part Paws[] = {
    {Part::Box, Fur, {-0.2f, -0.15f, 0.35f}, {0.09f, 0.07f, 0.18f}, {-15, 12, 0}},
    {Part::Box, Fur, {0.2f, -0.15f, 0.35f}, {0.09f, 0.07f, 0.18f}, {-15, -12, 0}},
};
/// Over the gunner's sight.
const Part Barrel[] = {
    {Part::Box, Steel, {0, -0.2f, 0.5f}, {1.3f, 0.2f, 0.7f}, {6, 0, 0}},
    {Part::Box, Dark, {0, -0.06f, 0.85f}, {0.34f, 0.24f, 0.3f}},
    {Part::Tube, Steel, {0, -0.04f, 1.6f}, {0.15f, 0.15f, 1.4f}},
    {Part::Tube, Dark, {0, -0.04f, 2.32f}, {0.22f, 0.22f, 0.2f}},
};
/// The same, of heavy tanks that have two.
const Part TwinBarrels[] = {
    {Part::Box, Steel, {0, -0.2f, 0.5f}, {1.5f, 0.2f, 0.7f}, {6, 0, 0}},
    {Part::Box, Dark, {0, -0.07f, 0.85f}, {0.72f, 0.24f, 0.3f}},
    {Part::Tube, Steel, {-0.19f, -0.04f, 1.6f}, {0.15f, 0.15f, 1.4f}},
    {Part::Tube, Steel, {0.19f, -0.04f, 1.6f}, {0.15f, 0.15f, 1.4f}},
    {Part::Box, Dark, {-0.19f, -0.04f, 2.32f}, {0.24f, 0.19f, 0.22f}},
    {Part::Box, Dark, {0.19f, -0.04f, 2.32f}, {0.24f, 0.19f, 0.22f}},
};
/// The same, of vehicles that fire rockets: a box of them on either side.
const Part RocketPods[] = {
    {Part::Box, Steel, {0, -0.2f, 1}, {1, 0.08f, 0.3f}},
    {Part::Box, White, {-0.6f, -0.1f, 1.3f}, {0.38f, 0.36f, 1.3f}},
    {Part::Box, White, {0.6f, -0.1f, 1.3f}, {0.38f, 0.36f, 1.3f}},
    {Part::Box, Olive, {-0.6f, -0.1f, 1.25f}, {0.4f, 0.38f, 0.24f}},
    {Part::Box, Olive, {0.6f, -0.1f, 1.25f}, {0.4f, 0.38f, 0.24f}},
    {Part::Tube, Dark, {-0.69f, -0.02f, 0.65f}, {0.13f, 0.13f, 0.04f}},
    {Part::Tube, Dark, {-0.51f, -0.02f, 0.65f}, {0.13f, 0.13f, 0.04f}},
    {Part::Tube, Dark, {-0.69f, -0.19f, 0.65f}, {0.13f, 0.13f, 0.04f}},
    {Part::Tube, Dark, {-0.51f, -0.19f, 0.65f}, {0.13f, 0.13f, 0.04f}},
    {Part::Tube, Dark, {0.51f, -0.02f, 0.65f}, {0.13f, 0.13f, 0.04f}},
    {Part::Tube, Dark, {0.69f, -0.02f, 0.65f}, {0.13f, 0.13f, 0.04f}},
    {Part::Tube, Dark, {0.51f, -0.19f, 0.65f}, {0.13f, 0.13f, 0.04f}},
    {Part::Tube, Dark, {0.69f, -0.19f, 0.65f}, {0.13f, 0.13f, 0.04f}},
};
/// The same, of those who carry two missiles on rails.
const Part Missiles[] = {
    {Part::Box, Steel, {0, -0.3f, 1}, {0.9f, 0.1f, 0.5f}},
    {Part::Tube, White, {-0.4f, -0.08f, 1.6f}, {0.24f, 0.24f, 1.7f}},
    {Part::Tube, White, {0.4f, -0.08f, 1.6f}, {0.24f, 0.24f, 1.7f}},
    {Part::Tube, Red, {-0.4f, -0.08f, 2.5f}, {0.15f, 0.15f, 0.2f}},
    {Part::Tube, Red, {0.4f, -0.08f, 2.5f}, {0.15f, 0.15f, 0.2f}},
    {Part::Box, Red, {-0.4f, -0.08f, 0.95f}, {0.62f, 0.035f, 0.35f}, {0, 0, 45}},
    {Part::Box, Red, {-0.4f, -0.08f, 0.95f}, {0.62f, 0.035f, 0.35f}, {0, 0, -45}},
    {Part::Box, Red, {0.4f, -0.08f, 0.95f}, {0.62f, 0.035f, 0.35f}, {0, 0, 45}},
    {Part::Box, Red, {0.4f, -0.08f, 0.95f}, {0.62f, 0.035f, 0.35f}, {0, 0, -45}},
    {Part::Tube, Dark, {-0.4f, -0.08f, 0.74f}, {0.18f, 0.18f, 0.04f}},
    {Part::Tube, Dark, {0.4f, -0.08f, 0.74f}, {0.18f, 0.18f, 0.04f}},
};
/// The same, of vehicles that fire bullets.
const Part MachineGun[] = {
    {Part::Box, Dark, {0, -0.06f, 0.42f}, {0.17f, 0.15f, 0.5f}},
    {Part::Box, Steel, {0, 0.03f, 0.36f}, {0.11f, 0.03f, 0.34f}},
    {Part::Box, Olive, {-0.17f, -0.12f, 0.44f}, {0.16f, 0.2f, 0.26f}},
    {Part::Box, Mark, {-0.07f, -0.01f, 0.44f}, {0.08f, 0.02f, 0.1f}, {0, 0, -18}},
    {Part::Tube, Steel, {0, -0.04f, 0.86f}, {0.075f, 0.075f, 0.42f}},
    {Part::Tube, Dark, {0, -0.04f, 1.14f}, {0.036f, 0.036f, 0.34f}},
    {Part::Tube, Dark, {0, -0.04f, 1.29f}, {0.058f, 0.058f, 0.08f}},
    {Part::Box, Dark, {0, 0.0f, 1.04f}, {0.012f, 0.05f, 0.014f}},
};

/// What the Syndicate adds to any gun that is held in both hands: cloth and wire around it.
const Part Wrapping[] = {
    {Part::Box, Rag, {0, -0.004f, 0.29f}, {0.054f, 0.08f, 0.035f}, {0, 0, 7}},
    {Part::Box, Rag, {0, -0.002f, 0.08f}, {0.052f, 0.082f, 0.025f}, {0, 0, -5}},
    {Part::Box, Bone, {0.07f, -0.1f, 0.1f}, {0.014f, 0.07f, 0.014f}, {-20, 0, -24}},
    {Part::Box, Bone, {0.08f, -0.13f, 0.05f}, {0.014f, 0.07f, 0.014f}, {-20, 0, -24}},
};
/// In place of a magazine, and a mouth that is too wide for its barrel.
const Part Drum[] = {
    {Part::Tube, Rust, {0, -0.1f, 0.22f}, {0.15f, 0.15f, 0.07f}, {0, 90, 0}},
    {Part::Tube, Dark, {0, -0.1f, 0.22f}, {0.05f, 0.05f, 0.08f}, {0, 90, 0}},
    {Part::Tube, Rust, {0, 0.012f, 0.64f}, {0.05f, 0.05f, 0.06f}},
};

/// Found, not issued.
Color Salvaged(const Color& paint) {
    // Pairs of an issued paint and what takes its place. A paint that is missing here, such as
    // Wood or Mark, stays as it was issued.
    constexpr std::pair<Color, Color> Paints[] = {
        {Sleeve, Color::Hex(0x7B6849)}, {Cuff, Rag},   {Steel, Color::Hex(0x857A6A)},
        {Dark, Color::Hex(0x3F3833)},   {Olive, Rust}, {Glove, Color::Hex(0x5A4330)}};
    const auto found = std::ranges::find(Paints, paint, &std::pair<Color, Color>::first);
    return found != std::end(Paints) ? found->second : paint;
}

/// So far before the eye that both hands are in the picture.
constexpr Vector3 AtShoulder(0.19f, -0.175f, 0.46f);
/// Seen from the eye: far enough below the picture's edge that no arm ends within it.
constexpr Vector3 RightElbow(0.44f, -0.46f, 0.28f);
// Both elbows belong to the eye and not to the weapon, so wherever a weapon rests, its arms still
// come from below the picture. addArm takes Rest off them before use.
constexpr Vector3 LeftElbow(-0.14f, -0.46f, 0.34f);

// The rotation that lays +z along the given way. Yaw comes from x and z, pitch from the height
// over their common length; it is negated because a positive turn about x takes +z downward. A way
// of (0, 1, 1) gives a pitch of -45 and a yaw of 0.
Quaternion Toward(const Vector3& way) {
    return Rotation({-glm::degrees(std::atan2(way.y, glm::length(Vector2(way.x, way.z)))),
                     glm::degrees(std::atan2(way.x, way.z)), 0});
}

struct Weapon {
    // Only a view of one of the tables above, which live as long as the program; a table local to
    // a function would be gone too early.
    std::span<const Part> Parts;
    Vector3 Rest;
    Vector3 Muzzle;
    float Flash;
};

/// What a gunner sees of the vehicle's gun, as its model has it.
Weapon GunOf(const UnitDefinition& unit, Faction faction) {
    constexpr Vector3 BelowSight(0, -0.55f, 0.65f);
    if (unit.WeaponType == WeaponType::Bullets) {
        return {MachineGun, {0.05f, -0.34f, 0.35f}, {0, -0.04f, 1.36f}, 0.6f};
    }
    const bool isSyndicate = faction == Faction::Syndicate;
    // Must come before the next test, which takes AARockets of any faction and would give the
    // Syndicate pods instead of missiles.
    if (isSyndicate && unit.WeaponType == WeaponType::AARockets) {
        return {Missiles, BelowSight, {0.4f, -0.08f, 2.6f}, 1};
    }
    // The Syndicate's vehicles with a minimum range get pods too, whatever weapon they have
    // besides bullets; the same range on another faction's vehicle doesn't count.
    if (unit.WeaponType == WeaponType::AARockets || (isSyndicate && unit.MinRange > 0)) {
        return {RocketPods, BelowSight, {0.6f, -0.1f, 2}, 1};
    }
    // Depends on the unit's Id: under another one, a heavy tank would get a single barrel unless
    // it is a decoy. Syndicate vehicles never have two.
    const bool isTwin = !isSyndicate && (unit.IsDecoy || unit.Id == "HeavyTank");
    Weapon gun{Barrel, BelowSight, {0, -0.04f, 2.45f}, 1.4f};
    if (isTwin) {
        // Only the parts are exchanged: the muzzle stays at x 0, halfway between the barrels at
        // -0.19 and 0.19.
        gun.Parts = TwinBarrels;
    }
    return gun;
}

Weapon WeaponOf(const UnitDefinition& unit, Faction faction) {
    // Vehicles are asked first, since the switch below knows only what is carried: a vehicle with
    // AARockets would otherwise get the launcher and two hands.
    if (unit.Category == UnitCategory::Vehicle) {
        return GunOf(unit, faction);
    }
    switch (unit.WeaponType) {
        case WeaponType::Sniper:
            return {SniperRifle, AtShoulder, {0, 0.018f, 0.95f}, 0.4f};
        case WeaponType::Rockets:
        case WeaponType::AARockets:
            return {Launcher, {0.27f, -0.2f, 0.46f}, {0, 0.04f, 0.8f}, 0.6f};
        case WeaponType::Grenade:
            return {GrenadeTube, AtShoulder, {0, 0.012f, 0.6f}, 0.3f};
        case WeaponType::Flame:
            return {FlameGun, AtShoulder, {0, 0.01f, 0.65f}, 0};
        case WeaponType::Claws:
            return {Paws, {0, -0.25f, 0.35f}, {0, -0.05f, 0.45f}, 0};
        case WeaponType::None:
            return unit.IsEngineer ? Weapon{Wrench, {0.25f, -0.22f, 0.74f}, {0, 0, 0.3f}, 0}
                                   : Weapon{Kit, {0.24f, -0.12f, 0.76f}, {0, 0, 0.3f}, 0};
        // Bullets end up here, and so do weapon types without a case of their own, such as Cannon.
        // Drum counts on the Syndicate getting the rifle for bullets, as it is placed to cover
        // that gun's magazine.
        default:
            return faction == Faction::Syndicate ? Weapon{Rifle, AtShoulder, {0, 0.012f, 0.66f}, 0.3f}
                                                 : Weapon{Minigun, AtShoulder, {0, 0, 0.78f}, 0.35f};
    }
}

/// A weapon is small: its plates and scratches are finer than those of a tank.
constexpr Vector3 Fineness(9);

// Expects the paint as issued: Build passes it on before Salvaged has changed it. A glove or
// sleeve in its salvaged colour would no longer count as cloth.
bool IsCloth(const Color& paint) {
    return paint == Sleeve || paint == Cuff || paint == Glove || paint == Fur || paint == Rag;
}

MeshData Slab(const Vector3& size, bool isCloth, std::uint32_t seed) {
    // The bevel follows the thinnest side, so that thin plates keep their shape. A metal slab of
    // 0.046 by 0.074 by 0.25 gets 0.12 * 0.046 = 0.0055. Either share must stay below 0.5, or the
    // bevels of opposite edges would meet.
    const float edge = (isCloth ? 0.3f : 0.12f) * std::min({size.x, size.y, size.z});
    MeshData slab = MeshData::BeveledCube(size, edge);
    Content::Engrain(slab, Fineness, isCloth ? Content::Grain::Cloth : Content::Grain::Plates, seed, !isCloth);
    Apply(slab, isCloth ? MaterialRole::ClothInfantry : MaterialRole::WeaponBarrel);
    return slab;
}

/// Its curve is smooth, its ends are flat.
MeshData Pipe(const Vector3& size, std::uint32_t seed) {
    MeshData tube;
    // Cylinders stand, and are 2 tall.
    tube.Append(MeshData::Cylinder(18), Pose({0, 0, 0}, Rotation({90, 0, 0}), {size.x, size.z / 2, size.y}));
    Content::Engrain(tube, Fineness, Content::Grain::Plates, seed, false);
    Apply(tube, MaterialRole::WeaponBarrel);
    // The side's normals are pointed straight out from the axis, which hides the 18 facets. The
    // ends have normals along z and are left alone, so their rims stay sharp; this also spares a
    // vertex on the axis, where there is no direction to normalize. It is exact only for tubes as
    // wide as they are high, as those in the tables are.
    for (MeshVertex& vertex : tube.Vertices) {
        if (std::abs(vertex.Normal.z) < 0.5f) {
            vertex.Normal = glm::normalize(Vector3(vertex.Position.x, vertex.Position.y, 0));
        }
    }
    return tube;
}

/// Four fingers round whatever it holds, and a thumb across.
MeshData Fist(const Vector3& size, std::uint32_t seed) {
    constexpr int Fingers = 4;
    // The fingers are lined up along the longer of height and depth; equal sides count as lying.
    // The rifle's right hand, 0.088 by 0.075, is upright, and its left, 0.05 by 0.1, lies.
    const bool isUpright = size.y > size.z;
    const float length = isUpright ? size.y : size.z;
    const float width = length / Fingers;
    MeshData fist = Slab(size * Vector3(0.86f, isUpright ? 0.9f : 1, isUpright ? 1 : 0.9f), true, seed);
    for (int finger = 0; finger < Fingers; ++finger) {
        // Centres the four around the middle: a length of 0.088 makes each 0.022 wide and puts
        // them at -0.033, -0.011, 0.011 and 0.033. The 1.5 is (Fingers - 1) / 2 and must change
        // with that count.
        const float along = (static_cast<float>(finger) - 1.5f) * width;
        // The middle ones reach farthest.
        const float reach = finger == 0 || finger == Fingers - 1 ? 0.94f : 1.06f;
        const Vector3 joint = isUpright ? Vector3(size.x * reach, 0.92f * width, 0.6f * size.z)
                                        : Vector3(size.x * reach, 0.75f * size.y, 0.92f * width);
        const Vector3 at = isUpright ? Vector3(0, along, 0.3f * size.z) : Vector3(0, 0.3f * size.y, along);
        fist.Append(Slab(joint, true, seed + 1), Pose(at));
    }
    const Vector3 thumb(0.3f * size.x, 0.3f * length, 0.75f * length);
    fist.Append(Slab(thumb, true, seed), Pose({-0.42f * size.x, 0.5f * size.y, 0}, Rotation({14, 10, 0})));
    return fist;
}

/// Coated glass: the sky above in its upper half, a violet gleam below, and the sun.
MeshData Lens(const Vector3& size) {
    MeshData lens;
    // The turn puts the sphere's poles on the view axis. One half bulges toward the eye, and the
    // other is sunk in whatever holds the lens.
    lens.Append(MeshData::Sphere(18, 14), Pose({0, 0, 0}, Rotation({90, 0, 0}), {size.x, 2 * size.z, size.y}));
    Content::Polish(lens);
    Apply(lens, MaterialRole::Glass);
    for (MeshVertex& vertex : lens.Vertices) {
        const Vector2 at = Vector2(vertex.Position) / Vector2(size) * 2.0f;
        const Color deep = Mix(Color::Hex(0x16202B), Color::Hex(0x4A3560), glm::smoothstep(0.2f, 1.0f, -at.y));
        // The share of x tilts the horizon. Sky is full from 0.8 on, so the top at (0, 1) is all
        // sky, while the middle at (0, 0) has none and stays dark.
        const Color shown = Mix(deep, Color::Hex(0xA9CBD6), glm::smoothstep(0.25f, 0.8f, at.y + 0.35f * at.x));
        // The edges are given in falling order, so the result falls with the distance: 1 within
        // 0.12 of the spot, 0.5 at 0.23 and 0 beyond 0.34.
        const float sun = glm::smoothstep(0.34f, 0.12f, glm::distance(at, Vector2(-0.42f, 0.42f)));
        vertex.Color = Mix(shown, Color{}, sun).Packed();
        vertex.Finish = ModelFinish::Glass;
    }
    return lens;
}

/// Cloth round an arm, along z, that ends at the origin and is so wide there and at its other end.
MeshData ClothRound(float length, float front, float back, std::uint32_t seed) {
    MeshData cloth;
    // Only the ratio of the ends is built into the cylinder, and the scale brings it to size:
    // 0.076 in front and 0.13 at the back give 0.58. So back must not be 0. The turn brings the
    // cylinder's top to the front, and the shift by half the length leaves that end at z 0 with
    // the rest behind it.
    cloth.Append(MeshData::Cylinder(12, front / back),
                 Pose({0, 0, -length / 2}, Rotation({90, 0, 0}), {back, length / 2, back}));
    Content::Engrain(cloth, Fineness, Content::Grain::Cloth, seed, false);
    Apply(cloth, MaterialRole::ClothInfantry);
    return cloth;
}

MeshData Build(const Part& part, std::uint32_t seed) {
    switch (part.Is) {
        case Part::Tube:
            return Pipe(part.Size, seed);
        case Part::RightHand:
        case Part::LeftHand:
            return Fist(part.Size, seed);
        case Part::Glass:
            return Lens(part.Size);
        default:
            return Slab(part.Size, IsCloth(part.Paint), seed);
    }
}

}  // namespace

FpsWeaponShape ShapeOfWeapon(const UnitDefinition& unit, Faction faction) {
    const Weapon weapon = WeaponOf(unit, faction);
    FpsWeaponShape shape{.Rest = weapon.Rest, .Muzzle = weapon.Muzzle, .Flash = weapon.Flash};
    const bool isSalvaged = faction == Faction::Syndicate;
    // Counts up with each piece, so that the grain varies, and starts at 0 each time, so that a
    // weapon looks the same whenever it is built. A hand that comes first takes 1, its sleeve 2
    // and its cuff 3. A part put into the middle of a table changes the grain of those after it.
    std::uint32_t seed = 0;
    const auto paint = [&](const Color& issued) { return isSalvaged ? Salvaged(issued) : issued; };
    const auto addArm = [&](const Vector3& hand, const Vector3& elbow) {
        // Brings the elbow from the eye's space into the weapon's. For the rifle's right hand,
        // (0.44, -0.46, 0.28) less AtShoulder is (0.25, -0.285, -0.18); the way from there to the
        // hand is (-0.244, 0.217, 0.31) and the sleeve 0.45 long. Hand and elbow must not
        // coincide, as the cuff divides by this length.
        const Vector3 way = hand - (elbow - weapon.Rest);
        const float length = glm::length(way);
        const Quaternion turn = Toward(way);
        shape.Mesh.Append(ClothRound(length, 0.076f, 0.13f, ++seed), Pose(hand, turn), paint(Sleeve));
        // The cuff ends 0.035 short of the hand's middle and is wider than the sleeve there, or it
        // would sink into it.
        shape.Mesh.Append(ClothRound(0.06f, 0.096f, 0.104f, ++seed), Pose(hand - 0.035f * way / length, turn),
                          paint(Cuff));
    };
    const auto add = [&](std::span<const Part> parts) {
        for (const Part& part : parts) {
            // Glass gets the default colour in place of its paint, as Lens has coloured it already
            // and Salvaged must not change that.
            shape.Mesh.Append(Build(part, ++seed), Pose(part.At, Rotation(part.Angles)),
                              part.Is == Part::Glass ? Color{} : paint(part.Paint));
            if (part.Is == Part::RightHand || part.Is == Part::LeftHand) {
                addArm(part.At, part.Is == Part::RightHand ? RightElbow : LeftElbow);
            }
        }
    };
    add(weapon.Parts);
    // The resting place serves as the mark of the guns that the cloth is fitted to: rifle, sniper
    // rifle, grenade tube and flame gun. The comparison can be exact because WeaponOf copies this
    // same constant. A gun that is given a Rest of its own loses its wrapping.
    if (isSalvaged && weapon.Rest == AtShoulder) {
        add(Wrapping);
        // The rifle's magazine isn't taken out: the drum, 0.15 across and centred 0.005 from it,
        // is laid over it.
        if (unit.WeaponType == WeaponType::Bullets) {
            add(Drum);
        }
    }
    return shape;
}

}  // namespace Ordovan::Presentation
