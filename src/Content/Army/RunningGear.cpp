/*
 * Adds what a vehicle stands on, and the crystal load, to a model that the caller has already
 * begun. Pieces join the part begun last, so AddTrackBands, which begins none, has to run while
 * the hull is still that part. The other functions begin parts of their own, and the caller must
 * begin another before adding anything that should not move with them. Both track functions need
 * the same Tracks, or the cleats do not lie on the bands.
 */
#include "Content/Army/RunningGear.h"

#include <string_view>

#include "Content/Army/Vehicles.h"
#include "Content/Landscape/Crystal.h"
#include "Content/Paints.h"
#include "Content/Shaping.h"

namespace Ordovan::Content {

using namespace Engine;

void AddTrackBands(ModelBuilder& vehicle, const Tracks& tracks) {
    // Rounding down keeps the wheels apart: a Length of 5.6 and a Height of 1.2 give 5.6 / 1.02,
    // so 5 wheels, 0.74 across and 1.1 apart. Length must be at least 1.7 times Height, since a
    // single wheel would make the step divide by zero.
    const int wheels = static_cast<int>(tracks.Length / (tracks.Height * 0.85f));
    const float step = (tracks.Length - tracks.Height) / static_cast<float>(wheels - 1);
    // From the side it is longest above the ground.
    const float end = tracks.Length / 2;
    const float high = tracks.Height;
    // Each point is a negated height and a place along z. The turn by -90 about z stands this
    // outline upright and lays the thickness of the prism along x.
    const Vector2 band[] = {{0, -end + 0.5f * high},
                            {0, end - 0.5f * high},
                            {-0.3f * high, end - 0.1f * high},
                            {-0.6f * high, end},
                            {-high, end - 0.3f * high},
                            {-high, -end + 0.3f * high},
                            {-0.6f * high, -end},
                            {-0.3f * high, -end + 0.1f * high}};
    const MeshData shape = Prism(band, tracks.Width);
    for (const float side : Sides) {
        const float x = side * tracks.Gauge / 2;
        vehicle.Add(Rubber, shape, Pose({x - tracks.Width / 2, 0, tracks.Z}, Rotation({0, 0, -90})));
        for (int wheel = 0; wheel < wheels; ++wheel) {
            const float z = tracks.Z - (tracks.Length - tracks.Height) / 2 + step * static_cast<float>(wheel);
            vehicle.Cylinder(Steel, {tracks.Height * 0.62f, 0.1f, tracks.Height * 0.62f},
                             {x + side * tracks.Width / 2, tracks.Height * 0.42f, z}, {0, 0, 90}, 1, 9);
        }
    }
}

void AddTreads(ModelBuilder& vehicle, const Tracks& tracks) {
    // As they run forward by one step, the first cleat must not leave the band.
    const float run = tracks.Length - tracks.Height * 0.68f - TreadStep;
    const int cleats = static_cast<int>(run / TreadStep);
    for (const float side : Sides) {
        vehicle.Begin(side < 0 ? "LeftTread" : "RightTread", {}, {side * tracks.Gauge / 2, tracks.Height, tracks.Z});
        for (int cleat = 0; cleat <= cleats; ++cleat) {
            // With cleats at 4, five of them lie from -1.5 to 2.5 steps. Run forward, towards -z,
            // by one step, they lie from -2.5 to 1.5, so both ends of the band keep the same
            // margin.
            const float z = TreadStep * (static_cast<float>(cleat) - static_cast<float>(cleats) / 2 + 0.5f);
            vehicle.Bar(DarkSteel, {tracks.Width + 0.06f, 0.12f, 0.26f}, {0, 0, z});
        }
    }
}

void AddAxle(ModelBuilder& vehicle, const Axle& axle) {
    // This compares text; == on the bare pointers would compare addresses.
    const bool steers = std::string_view(axle.Name) == "WheelFront";
    if (!steers) {
        vehicle.Begin(axle.Name, {}, {0, axle.Diameter / 2, axle.Z});
    }
    for (const float side : Sides) {
        float x = side * axle.Gauge / 2;
        if (steers) {
            // Each front wheel has its origin in its own middle, so that it steers on the spot.
            // Both parts bear the same name.
            vehicle.Begin(axle.Name, {}, {x, axle.Diameter / 2, axle.Z});
            x = 0;
        }
        const float face = x + side * axle.Width / 2;
        vehicle.Cylinder(Rubber, {axle.Diameter, axle.Width, axle.Diameter}, {x, 0, 0}, {0, 0, 90}, 1, 14);
        vehicle.Cylinder(DarkSteel, {axle.Diameter * 0.62f, 0.04f, axle.Diameter * 0.62f}, {face, 0, 0}, {0, 0, 90}, 1,
                         12);
        vehicle.Bar(Steel, {0.08f, axle.Diameter * 0.5f, axle.Diameter * 0.2f}, {face, 0, 0});
        vehicle.Bar(Steel, {0.08f, axle.Diameter * 0.2f, axle.Diameter * 0.5f}, {face, 0, 0});
    }
}

void AddCargo(ModelBuilder& vehicle, const Vector3& at) {
    for (const CrystalKind kind : {CrystalKind::Toxic, CrystalKind::Blue}) {
        vehicle.Begin(kind == CrystalKind::Toxic ? "HarvestedCrystals" : "HarvestedBlueCrystals", {}, at);
        for (int spike = 0; spike < 9; ++spike) {
            const float x = static_cast<float>(spike % 3 - 1) * 1.05f;
            const float z = static_cast<float>(spike / 3 - 1) * 1.2f;
            // Spike 5 stands at x 1.05 and z 0 and is 1.4 + 0.25 * (25 % 4) = 1.65 tall. Spike 4,
            // in the middle, has no offset and therefore no lean.
            const float tall = 1.4f + 0.25f * static_cast<float>(spike * 5 % 4);
            vehicle.Inlay(CrystalSpike(kind, spike, tall, 0.85f),
                          Pose({x, 0, z}, Rotation({x * 14, static_cast<float>(spike) * 40, z * 12})));
        }
    }
}

}  // namespace Ordovan::Content
