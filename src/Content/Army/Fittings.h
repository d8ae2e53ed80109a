#pragma once

#include "Content/Paints.h"

namespace Ordovan::Content {

// What vehicles carry on their upper sides, where players look at them from. Each lies on the place that it is given.

/// A round lid with its hinge and a handle.
void AddHatch(ModelBuilder& vehicle, const Paint& paint, float width, const Engine::Vector3& at);
/// Slats across x over a dark gap.
void AddGrille(ModelBuilder& vehicle, const Engine::Vector2& size, int slats, const Engine::Vector3& at,
               const Engine::Vector3& angles = Engine::Vector3(0));
/// A fan under a ring, as engines that never cool down need it.
void AddFan(ModelBuilder& vehicle, float width, const Engine::Vector3& at);
/// A thin rod on a spring, leaning back.
void AddAntenna(ModelBuilder& vehicle, float height, const Engine::Vector3& foot);
/// Headlights in their guards, on both sides of the bow.
void AddHeadlights(ModelBuilder& vehicle, float x, const Engine::Vector3& at);
/// Cans, a box and a rolled cover side by side along x.
void AddStowage(ModelBuilder& vehicle, float width, const Engine::Vector3& at, float yaw = 0);
/// Two white bars and a spot: the sign of a company, read from above.
void AddMarking(ModelBuilder& vehicle, float size, const Engine::Vector3& at,
                const Engine::Vector3& angles = Engine::Vector3(0));
/// A row of tubes that throw smoke, pointing out to that side.
void AddSmokeTubes(ModelBuilder& vehicle, float side, const Engine::Vector3& at);
/// A gun along -z from `at`, with a sleeve at half its length and a brake at its mouth.
void AddGun(ModelBuilder& vehicle, float width, float length, const Engine::Vector3& at);

/// A driver's cab, its middle at `z`, with the windscreen in front.
void AddCab(ModelBuilder& truck, const Paint& paint, float width, float floor, float height, float z);
/// A lamp that warns of slow work and blinks. It is a part of its own, so it comes last.
void AddWarningLamp(ModelBuilder& vehicle, const Engine::Vector3& at);
/// Black and yellow, across.
void AddStripes(ModelBuilder& truck, float width, const Engine::Vector3& at);

}  // namespace Ordovan::Content
