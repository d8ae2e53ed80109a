/*
 * Checks which material role a name or a paint leads to, and that built models carry that role's
 * gleam. The first test goes from names to roles. The second goes from a grain and a paint,
 * through ModelBuilder, to the bytes stored in a vertex, and compares them with the role's
 * profile.
 */
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Content/MaterialProfiles.h"
#include "Content/ModelBuilder.h"

namespace Ordovan::Content {
namespace {

using namespace MaterialProfiles;

TEST(MaterialProfiles, FindTheRoleOfANamedMaterial) {
    // Map styles are matched as whole names, in capitals or small letters; an unknown or empty one
    // has no role, without a fallback.
    EXPECT_EQ(TryRoleForMapStyle("BRIDGE"), MaterialRole::BuildingConcrete);
    EXPECT_EQ(TryRoleForMapStyle("cloth"), MaterialRole::ClothInfantry);
    EXPECT_FALSE(TryRoleForMapStyle("Metal Roof"));
    EXPECT_FALSE(TryRoleForMapStyle(""));

    struct Case {
        const char* Name;
        MaterialRole Vehicle;
        MaterialRole Building;
        MaterialRole Infantry;
    };
    // A name without a known word falls back to the default of its kind. Where several words fit,
    // the order decides: "gunmetal_frame" is a barrel even on buildings, though it contains
    // "metal", and "Window_Frame_Steel" is glass there, not a metal roof. Infantry knows no glass,
    // so that name ends as cloth.
    const Case cases[] = {
        {"", MaterialRole::VehicleHull, MaterialRole::BuildingConcrete, MaterialRole::ClothInfantry},
        {"Brick", MaterialRole::VehicleHull, MaterialRole::BuildingConcrete, MaterialRole::ClothInfantry},
        {"Steel_Beam", MaterialRole::VehicleHull, MaterialRole::MetalRoof, MaterialRole::ClothInfantry},
        {"Metal_Roof", MaterialRole::VehicleHull, MaterialRole::MetalRoof, MaterialRole::WeaponBarrel},
        {"gunmetal_frame", MaterialRole::WeaponBarrel, MaterialRole::WeaponBarrel, MaterialRole::WeaponBarrel},
        {"Window_Frame_Steel", MaterialRole::Glass, MaterialRole::Glass, MaterialRole::ClothInfantry},
    };
    for (const Case& row : cases) {
        EXPECT_EQ(ClassifyVehicleMaterial(row.Name), row.Vehicle) << row.Name;
        EXPECT_EQ(ClassifyBuildingMaterial(row.Name), row.Building) << row.Name;
        EXPECT_EQ(ClassifyInfantryMaterial(row.Name), row.Infantry) << row.Name;
    }
    // The six roles used above fill the values 0 to 5, so 6 is the first without a profile.
    EXPECT_THROW(Get(static_cast<MaterialRole>(6)), ArgumentRangeError);
}

TEST(MaterialProfiles, EachModelGleamsAsWhatItIsMadeOf) {
    const auto gleamOf = [](Grain grain, const Paint& paint) {
        ModelBuilder builder(grain);
        builder.Begin("Body");
        builder.Bar(paint, Engine::Vector3(1), Engine::Vector3(0));
        // One paint covers the whole bar, so its first vertex can speak for all of it. It is
        // copied, as Take's result is gone after this line.
        const Engine::MeshVertex corner = builder.Take()[0].Shape.Vertices[0];
        return std::pair<int, int>(corner.Metallic, corner.Smoothness);
    };
    const auto bytes = [](MaterialRole role) {
        // Profiles hold shares and vertices hold bytes: a share of 0.5 gives 127.5, which rounds
        // to 128.
        return std::pair<int, int>(std::lround(255 * Get(role).Metallic), std::lround(255 * Get(role).Smoothness));
    };
    constexpr Paint Plain{{1, 1, 1}};
    constexpr Paint Steel{.Tone = {1, 1, 1}, .Material = "Metal"};
    EXPECT_EQ(gleamOf(Grain::Plates, Plain), bytes(MaterialRole::VehicleHull));
    EXPECT_EQ(gleamOf(Grain::Panels, Plain), bytes(MaterialRole::BuildingConcrete));
    EXPECT_EQ(gleamOf(Grain::Cloth, Plain), bytes(MaterialRole::ClothInfantry));
    // The same metal paint takes its role from the grain: a roof on panels, a barrel on cloth.
    EXPECT_EQ(gleamOf(Grain::Panels, Steel), bytes(MaterialRole::MetalRoof));
    EXPECT_EQ(gleamOf(Grain::Cloth, Steel), bytes(MaterialRole::WeaponBarrel));
    EXPECT_EQ(gleamOf(Grain::Panels, {{1, 1, 1}, ModelFinish::Glass}), bytes(MaterialRole::Glass));
    EXPECT_EQ(gleamOf(Grain::Plates, {{1, 1, 1}, ModelFinish::Solid, true}), bytes(MaterialRole::ClothInfantry))
        << "tarpaulins and rubber are dull on tanks, too";
    EXPECT_EQ(gleamOf(Grain::Plates, {{1, 1, 1}, ModelFinish::Glow}), std::pair(0, 0));
}

}  // namespace
}  // namespace Ordovan::Content
