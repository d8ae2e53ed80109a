/*
 * Binds names of landscape models to functions that build them. Each row of the table holds a
 * name, a function and mostly a number; the function passes that number to a maker of shapes,
 * together with a look where the maker needs one. The result then goes through Single, which
 * polishes it, or through Grained, which covers it with a grain instead. Small templates stand
 * between makers and table, because the makers take different arguments while the table needs one
 * signature. Nothing is built until somebody calls the function of a row.
 */
#include <array>

#include "Content/Grain.h"
#include "Content/Landscape/Blight.h"
#include "Content/Landscape/Camp.h"
#include "Content/Landscape/Rocks.h"
#include "Content/Landscape/Ruins.h"
#include "Content/Landscape/Trees.h"
#include "Content/ModelLibrary.h"

namespace Ordovan::Content {

using Engine::Color;
using Engine::MeshData;

namespace {

// Wraps one mesh as a model with a single part named Body. The other wrappers here end in this
// one, so the name and the plant flag are set in one place.
std::vector<ModelPart> Single(MeshData shape, bool isPlant = false) {
    std::vector<ModelPart> parts(1);
    parts[0].Name = "Body";
    parts[0].IsPlant = isPlant;
    // Has to come before the move, which leaves shape without its content.
    Polish(shape);
    parts[0].Shape = std::move(shape);
    return parts;
}

using Parts = std::vector<ModelPart>;

/// With a grain, which covers it as if it were so large.
Parts Grained(MeshData shape, Grain grain, int variant, const Engine::Vector3& size = Engine::Vector3(1)) {
    // Run on an empty mesh just to get the named part. The real shape is put in afterwards, so it
    // gets the grain and is not polished.
    Parts parts = Single({});
    // One is added so that variant 0 passes 1, variant 1 passes 2 and so on. Models with different
    // variants therefore get different numbers here.
    Engrain(shape, size, grain, static_cast<std::uint32_t>(variant) + 1, false);
    parts[0].Shape = std::move(shape);
    return parts;
}

// Same path as Single, but marks the part as a plant.
Parts Plant(MeshData shape) {
    return Single(std::move(shape), true);
}

// The looks go into the templates below by reference, as part of the type of recipe. That works
// only for objects with static storage, so they have to stay at namespace scope and cannot become
// locals of a function.
constexpr Leaves Snowy{Color::Hex(0x53706A), Color::Hex(0xF4F8FC)};
// Shared by Grass_temperate and the three rows of flowers, so a new colour here changes all four.
constexpr Leaves Meadow{Color::Hex(0x5F7A35), Color::Hex(0xA9B65C)};
constexpr Leaves Green{Color::Hex(0x41622E), Color::Hex(0x86A04A)};
constexpr Leaves Reed{Color::Hex(0x5C6B34), Color::Hex(0xC2B56A)};
constexpr Leaves Ripe{Color::Hex(0x7C8A3C), Color::Hex(0xD2C878)};
// Serves both Grass_straw and Grass_desert, which differ just in height: 1.3 against 0.7. Frost is
// shared in the same way by Grass_frost and Grass_arctic.
constexpr Leaves Straw{Color::Hex(0xA08A55), Color::Hex(0xD8C58A)};
constexpr Leaves Thorn{Color::Hex(0x6A6A40), Color::Hex(0xA8A165)};
constexpr Leaves Frost{Color::Hex(0x8A98A0), Color::Hex(0xEEF3F8)};
constexpr Leaves Juniper{Color::Hex(0x2B463D), Color::Hex(0x9DB3AE)};
// Used for the bush as well as the grass of the wasteland.
constexpr Leaves Sick{Color::Hex(0x45432E), Color::Hex(0x746D45)};

// What a shorter list leaves out falls back to the defaults of Stone. Slab puts its own values in
// place of Beds and Bare, so setting those here shows on the other rocks but not on slabs.
constexpr Stone Mossy{Color::Hex(0x8D887F), Color::Hex(0x9BA06E)};
constexpr Stone Grey{Color::Hex(0x85837C), Color::Hex(0x99A077)};
constexpr Stone Red{Color::Hex(0xCC8F66), Color::Hex(0xCFA673), 0.5f, 5};
constexpr Stone Snowed{Color::Hex(0x7E8794), Color::Hex(0xE9EFF6), 0.35f};
constexpr Stone Burnt{Color::Hex(0x5B5057), Color::Hex(0x84797F)};

// A biome and a number name each: Rock_arctic_1. The recipes of one kind differ only by what they are made of.
template <auto Make, const auto& Look>
Parts Planted(int variant) {
    // Look is taken as const auto&, so one template serves makers that want Leaves and makers that
    // want a single Color. The maker must accept the number first and the look second.
    return Plant(Make(variant, Look));
}
template <auto Make, const auto& Look>
Parts Laid(int variant) {
    // Takes the same arguments as Planted, but the part is not marked as a plant.
    return Single(Make(variant, Look));
}
template <auto Make, const Stone& Look>
Parts Rock(int variant) {
    // The makers of rocks return a mesh stretched into a box of one unit, which says nothing of
    // its size in the world. The grain is therefore laid as if the rock measured 20 by 12 by 20.
    return Grained(Make(variant, Look), Grain::Stone, variant, {20, 12, 20});
}
template <auto Make>
Parts Grown(int variant) {
    // For plants whose maker brings its own colours and needs just the number.
    return Plant(Make(variant));
}
template <const Leaves& Blades, int Decimetres>
Parts Tuft(int) {
    // The height is a whole number of tenths, so that it can be a template argument: 8 becomes 0.8
    // and 19 becomes 1.9. The number from the row is ignored.
    return Plant(Grass(Blades, Decimetres / 10.0f));
}

template <const Leaves& Blades, std::uint32_t Petals>
Parts InBloom(int) {
    // The petals come as a plain hex number and become a Color here, so a new kind of flower needs
    // no constant of its own. The number from the row is ignored, as in Tuft.
    return Plant(Flowers(Blades, Color::Hex(Petals)));
}

template <auto Make>
Parts Built(int variant) {
    // Asks at compile time whether the maker can be called with a number. The other branch is
    // dropped, so makers with and without an argument can share this template. Rows that give
    // false or true arrive as 0 or 1, and a maker that takes a bool gets them back as such.
    if constexpr (requires { Make(variant); }) {
        return Single(Make(variant));
    } else {
        return Single(Make());
    }
}

/// Of concrete, steel or tin.
template <auto Make, Grain Look = Grain::Panels>
Parts Paneled(int variant) {
    // The same choice as in Built. No size is passed on, so the grain is laid for Grained's
    // default of 1 in each direction.
    if constexpr (requires { Make(variant); }) {
        return Grained(Make(variant), Look, variant);
    } else {
        // The shape is the same for each number here, but the grain still gets the variant.
        return Grained(Make(), Look, variant);
    }
}

constexpr Leaves Needles{Color::Hex(0x2F5238), Color::Hex(0x5C8A4C)};
constexpr Leaves Summer{Color::Hex(0x45652F), Color::Hex(0x80994A)};
// A single Color, as for Charred: DeadTree takes that where Pine and Oak take Leaves.
constexpr Color Weathered = Color::Hex(0x8E8678);
constexpr Color Charred = Color::Hex(0x3E3833);

// The ground of the trenches. Loam serves temperate and river alike, and their rows pass the same
// numbers, so those two biomes get equal trenches.
constexpr Color Loam = Color::Hex(0x8A7050);
constexpr Color Sandy = Color::Hex(0xC39A66);
constexpr Color Frozen = Color::Hex(0xC9D0D6);
constexpr Color Ashen = Color::Hex(0x6B6055);

// The last number goes to the maker and need not match the one in the name: SnowPine_0 passes 3,
// so it does not repeat the number of Pine_0. Among the rocks, no two rows give the same maker the
// same number, so biomes differ in shape as well as colour; keep to that when adding one. Changing
// a number gives an existing name another shape. Rows without a number take the default of
// ModelRecipe.
constexpr ModelRecipe Recipes[] = {
    {"Pine_0", Planted<Pine, Needles>, 0},
    {"Pine_1", Planted<Pine, Needles>, 1},
    {"Pine_2", Planted<Pine, Needles>, 2},
    {"SnowPine_0", Planted<Pine, Snowy>, 3},
    {"SnowPine_1", Planted<Pine, Snowy>, 4},
    {"Oak_0", Planted<Oak, Summer>, 0},
    {"Oak_1", Planted<Oak, Summer>, 1},
    {"Oak_2", Planted<Oak, Summer>, 2},
    {"Birch_0", Grown<Birch>, 0},
    {"Birch_1", Grown<Birch>, 1},
    {"Palm_0", Grown<Palm>, 0},
    {"Palm_1", Grown<Palm>, 1},
    {"Cactus_0", Grown<Cactus>, 0},
    {"Cactus_1", Grown<Cactus>, 1},
    {"DeadTree_0", Planted<DeadTree, Weathered>, 0},
    {"DeadTree_1", Planted<DeadTree, Weathered>, 1},
    {"CharredTree_0", Planted<DeadTree, Charred>, 2},
    {"CharredTree_1", Planted<DeadTree, Charred>, 3},
    {"Bush_temperate", Planted<Bush, Green>, 0},
    {"Bush_desert", Planted<Scrub, Thorn>, 1},
    {"Bush_arctic", Planted<Bush, Juniper>, 2},
    {"Bush_wasteland", Planted<Scrub, Sick>, 3},
    {"Grass_temperate", Tuft<Meadow, 8>},
    {"Grass_reed", Tuft<Reed, 19>},
    {"Grass_tall", Tuft<Ripe, 15>},
    {"Grass_straw", Tuft<Straw, 13>},
    {"Grass_frost", Tuft<Frost, 11>},
    {"Flowers_white", InBloom<Meadow, 0xD6D3C2>},
    {"Flowers_yellow", InBloom<Meadow, 0xD9B840>},
    {"Flowers_red", InBloom<Meadow, 0xB84A34>},
    {"Grass_desert", Tuft<Straw, 7>},
    {"Grass_arctic", Tuft<Frost, 5>},
    {"Grass_wasteland", Tuft<Sick, 6>},
    {"Rock_temperate_0", Rock<Boulder, Mossy>, 0},
    {"Rock_temperate_1", Rock<Boulder, Mossy>, 1},
    {"Rock_temperate_2", Rock<Crag, Mossy>, 2},
    {"Rock_river_0", Rock<Boulder, Grey>, 3},
    {"Rock_river_1", Rock<Boulder, Grey>, 4},
    {"Rock_river_2", Rock<Crag, Grey>, 5},
    {"Rock_desert_0", Rock<Boulder, Red>, 12},
    {"Rock_desert_1", Rock<Crag, Red>, 13},
    {"Rock_desert_2", Rock<Boulder, Red>, 2},
    {"Rock_arctic_0", Rock<Boulder, Snowed>, 6},
    {"Rock_arctic_1", Rock<Crag, Snowed>, 7},
    {"Rock_arctic_2", Rock<Crag, Snowed>, 8},
    {"Rock_wasteland_0", Rock<Crag, Burnt>, 9},
    {"Rock_wasteland_1", Rock<Crag, Burnt>, 10},
    {"Rock_wasteland_2", Rock<Boulder, Burnt>, 11},
    {"Outcrop_temperate_0", Rock<Outcrop, Mossy>, 0},
    {"Outcrop_temperate_1", Rock<Outcrop, Mossy>, 1},
    {"Outcrop_temperate_2", Rock<Outcrop, Mossy>, 2},
    {"Slab_temperate_0", Rock<Slab, Mossy>, 0},
    {"Slab_temperate_1", Rock<Slab, Mossy>, 1},
    {"Slab_temperate_2", Rock<Slab, Mossy>, 2},
    {"Pebble_temperate", Rock<Pebble, Mossy>, 0},
    {"Outcrop_river_0", Rock<Outcrop, Grey>, 3},
    {"Outcrop_river_1", Rock<Outcrop, Grey>, 4},
    {"Outcrop_river_2", Rock<Outcrop, Grey>, 5},
    {"Slab_river_0", Rock<Slab, Grey>, 3},
    {"Slab_river_1", Rock<Slab, Grey>, 4},
    {"Slab_river_2", Rock<Slab, Grey>, 5},
    {"Pebble_river", Rock<Pebble, Grey>, 3},
    {"Outcrop_desert_0", Rock<Outcrop, Red>, 6},
    {"Outcrop_desert_1", Rock<Outcrop, Red>, 7},
    {"Outcrop_desert_2", Rock<Outcrop, Red>, 8},
    {"Slab_desert_0", Rock<Slab, Red>, 6},
    {"Slab_desert_1", Rock<Slab, Red>, 7},
    {"Slab_desert_2", Rock<Slab, Red>, 8},
    {"Pebble_desert", Rock<Pebble, Red>, 6},
    {"Outcrop_arctic_0", Rock<Outcrop, Snowed>, 9},
    {"Outcrop_arctic_1", Rock<Outcrop, Snowed>, 10},
    {"Outcrop_arctic_2", Rock<Outcrop, Snowed>, 11},
    {"Slab_arctic_0", Rock<Slab, Snowed>, 9},
    {"Slab_arctic_1", Rock<Slab, Snowed>, 10},
    {"Slab_arctic_2", Rock<Slab, Snowed>, 11},
    {"Pebble_arctic", Rock<Pebble, Snowed>, 9},
    {"Outcrop_wasteland_0", Rock<Outcrop, Burnt>, 12},
    {"Outcrop_wasteland_1", Rock<Outcrop, Burnt>, 13},
    {"Outcrop_wasteland_2", Rock<Outcrop, Burnt>, 14},
    {"Slab_wasteland_0", Rock<Slab, Burnt>, 12},
    {"Slab_wasteland_1", Rock<Slab, Burnt>, 13},
    {"Slab_wasteland_2", Rock<Slab, Burnt>, 14},
    {"Pebble_wasteland", Rock<Pebble, Burnt>, 12},
    {"House_0", Built<House>, 0},
    {"House_1", Built<House>, 1},
    {"House_2", Built<House>, 2},
    {"SnowHouse_0", Built<SnowHouse>, 0},
    {"SnowHouse_1", Built<SnowHouse>, 1},
    {"SnowHouse_2", Built<SnowHouse>, 2},
    {"BurntHouse_0", Built<BurntHouse>, 0},
    {"BurntHouse_1", Built<BurntHouse>, 1},
    {"BurntHouse_2", Built<BurntHouse>, 2},
    {"Adobe_0", Built<Adobe>, 0},
    {"Adobe_1", Built<Adobe>, 1},
    {"Adobe_2", Built<Adobe>, 2},
    {"RuinedHouse_0", Built<RuinedHouse>, 0},
    {"RuinedHouse_1", Built<RuinedHouse>, 1},
    {"RuinedHouse_2", Built<RuinedHouse>, 2},
    {"RuinedHouse_3", Built<RuinedHouse>, 3},
    {"RuinedHouse_4", Built<RuinedHouse>, 4},
    {"RuinedHouse_5", Built<RuinedHouse>, 5},
    {"RuinedHouse_6", Built<RuinedHouse>, 6},
    {"RuinedHouse_7", Built<RuinedHouse>, 7},
    {"Garrison", Paneled<Garrison>, 0},
    {"RuinedGarrison", Paneled<RuinedGarrison>, 0},
    {"WatchTower", Built<WatchTower>, false},
    {"RuinedWatchTower", Built<WatchTower>, true},
    {"Bunker", Paneled<Bunker>, false},
    {"RuinedBunker", Paneled<Bunker>, true},
    {"Hangar", Paneled<Hangar>, false},
    {"RuinedHangar", Paneled<Hangar>, true},
    {"ControlTower", Paneled<ControlTower>, false},
    {"RuinedControlTower", Paneled<ControlTower>, true},
    {"RadarDish", Paneled<RadarDish>},
    {"Generator", Paneled<Generator, Grain::Plates>},
    {"Tent", Built<Tent>},
    {"Trench_temperate", Laid<Trench, Loam>, 0},
    {"Trench_river", Laid<Trench, Loam>, 0},
    {"Trench_desert", Laid<Trench, Sandy>, 0},
    {"Trench_arctic", Laid<Trench, Frozen>, 0},
    {"Trench_wasteland", Laid<Trench, Ashen>, 0},
    {"SandbagWall", Built<SandbagWall>},
    {"Sandbags", Built<Sandbags>},
    {"TankWreck_0", Paneled<TankWreck, Grain::Plates>, 0},
    {"TankWreck_1", Paneled<TankWreck, Grain::Plates>, 1},
    {"TankWreck_2", Paneled<TankWreck, Grain::Plates>, 2},
    {"TankWreck_3", Paneled<TankWreck, Grain::Plates>, 3},
    {"PlaneWreck", Paneled<PlaneWreck, Grain::Plates>},
    {"WallFoot_0", Paneled<WallFoot>, 0},
    {"WallFoot_1", Paneled<WallFoot>, 1},
    {"WallFoot_2", Paneled<WallFoot>, 2},
    {"RazorWire_0", Built<RazorWire>},
    {"Litter_0", Built<Litter>, 0},
    {"Litter_1", Built<Litter>, 1},
    {"Litter_2", Built<Litter>, 2},
    {"Litter_3", Built<Litter>, 3},
    {"OldTrench_temperate_0", Laid<OldTrench, Loam>, 0},
    {"OldTrench_temperate_1", Laid<OldTrench, Loam>, 1},
    {"OldTrench_river_0", Laid<OldTrench, Loam>, 0},
    {"OldTrench_river_1", Laid<OldTrench, Loam>, 1},
    {"OldTrench_desert_0", Laid<OldTrench, Sandy>, 0},
    {"OldTrench_desert_1", Laid<OldTrench, Sandy>, 1},
    {"OldTrench_arctic_0", Laid<OldTrench, Frozen>, 0},
    {"OldTrench_arctic_1", Laid<OldTrench, Frozen>, 1},
    {"OldTrench_wasteland_0", Laid<OldTrench, Ashen>, 0},
    {"OldTrench_wasteland_1", Laid<OldTrench, Ashen>, 1},
    {"OldFloor", Paneled<OldFloor>},
    {"Stores_0", Built<Stores>, 0},
    {"Stores_1", Built<Stores>, 1},
    {"Stores_2", Built<Stores>, 2},
    {"Woodpile", Built<Woodpile>, 0},
    {"Well", Built<Well>},
    {"Cart", Built<Cart>},
    {"LampPost", Built<LampPost>},
    {"Kerb", Built<Kerb>},
    {"CarWreck_0", Paneled<CarWreck, Grain::Plates>, 0},
    {"CarWreck_1", Paneled<CarWreck, Grain::Plates>, 1},
    {"CarWreck_2", Paneled<CarWreck, Grain::Plates>, 2},
    {"CrushedCar_0", Paneled<CrushedCar, Grain::Plates>, 0},
    {"CrushedCar_1", Paneled<CrushedCar, Grain::Plates>, 1},
    {"Pylon", Built<Pylon>, false},
    {"BrokenPylon", Built<Pylon>, true},
    {"SulphurPool_0", Built<SulphurPool>, 0},
    {"SulphurPool_1", Built<SulphurPool>, 1},
    {"Runway", Paneled<Runway>},
};

}  // namespace

// The span looks straight into the constant table, which lives as long as the program, so callers
// may keep it.
std::span<const ModelRecipe> LandscapeRecipes() {
    return Recipes;
}

}  // namespace Ordovan::Content
