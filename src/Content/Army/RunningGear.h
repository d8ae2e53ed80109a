#pragma once

#include "Content/ModelBuilder.h"

namespace Ordovan::Content {

/// Both tracks: the bands, which stay with the present part, and their cleats, which are parts of their own.
struct Tracks {
    /// Between the middles of the bands.
    float Gauge = 3;
    float Width = 0.9f;
    float Length = 5.6f;
    float Height = 1.2f;
    float Z = 0;
};
void AddTrackBands(ModelBuilder& vehicle, const Tracks& tracks);
void AddTreads(ModelBuilder& vehicle, const Tracks& tracks);

/// A pair of wheels, which roll about x: one part, or two if it is the front axle, whose wheels steer.
struct Axle {
    const char* Name = "Wheel";
    float Z = 0;
    /// Between the middles of the wheels.
    float Gauge = 2.6f;
    float Diameter = 1.2f;
    float Width = 0.55f;
};
void AddAxle(ModelBuilder& vehicle, const Axle& axle);

/// The crystal that a harvester carries, as one part.
void AddCargo(ModelBuilder& vehicle, const Engine::Vector3& at);

}  // namespace Ordovan::Content
