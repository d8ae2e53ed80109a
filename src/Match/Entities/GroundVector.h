#pragma once

// A way over the ground, and how it becomes a heading: a unit with heading h faces (-sin h, -cos h) in (x, z).
//
//     const auto way = GroundVector::Between(tank.Position, goal);
//     tank.HeadingRadians = way.Heading();
//     tank.Position = GroundVector::Facing(tank.HeadingRadians).Scaled(speed * dt).From(tank.Position);

#include <cmath>

#include "Base/Trigonometry.h"
#include "Match/Entities/Entity.h"

namespace Ordovan::Match {

struct GroundVector {
    double X = 0;
    double Z = 0;

    static GroundVector Between(const WorldPosition& from, const WorldPosition& to) {
        return {to.X - from.X, to.Z - from.Z};
    }
    /// One unit long, the way that somebody with this heading looks.
    static GroundVector Facing(double headingRadians) { return {-Sin(headingRadians), -Cos(headingRadians)}; }

    double Length() const { return std::sqrt(X * X + Z * Z); }
    /// The heading of somebody who looks this way, in radians.
    double Heading() const { return Atan2(-X, -Z); }
    GroundVector Scaled(double factor) const { return {X * factor, Z * factor}; }
    /// As far of it as `longest` reaches.
    GroundVector AtMost(double longest) const {
        const double length = Length();
        return length > longest ? Scaled(longest / length) : *this;
    }
    /// From +x towards +z.
    GroundVector Turned(double radians) const {
        const double cosine = Cos(radians);
        const double sine = Sin(radians);
        return {X * cosine - Z * sine, X * sine + Z * cosine};
    }
    /// Above 0 when the other way leads forward too, below 0 when it leads back.
    double Dot(const GroundVector& other) const { return X * other.X + Z * other.Z; }
    WorldPosition From(const WorldPosition& place) const { return {place.X + X, place.Y, place.Z + Z}; }
};

}  // namespace Ordovan::Match
