/*
 * Holds the recipe for each kind of blast: bursts of puffs in steps, and a light, cinders, a
 * crater, a wave and a shake where it has them. LookOf hands out the entry, and the kit plays its
 * steps and scales them by the size of the blast.
 */
#include "Presentation/Effects/Kit/Blasts.h"

#include "Base/Enums.h"

namespace Ordovan::Presentation {

using namespace Engine;

namespace {

using Step = BlastLook::Step;

// Each step gives kind, count, size, delay in seconds and height.
constexpr Step Spark[] = {{Puff::Sparks, 4, 0.5f}, {Puff::Dust, 1, 0.5f}};
constexpr Step Shell[] = {{Puff::Flash, 2, 1.4f},  {Puff::Fire, 7, 0.75f},       {Puff::Sparks, 8, 0.9f},
                          {Puff::Debris, 6, 0.6f}, {Puff::Smoke, 3, 0.8f, 0.2f}, {Puff::Gust, 6, 0.6f}};
// The plume comes 0.6 seconds late and 2 units up. In a blast of size 1.3 it is 2.6 up, with puffs
// of 1.43, but their count and delay stay the same.
constexpr Step Vehicle[] = {{Puff::Flash, 4, 3},
                            {Puff::Fire, 18, 1.4f},
                            {Puff::Sparks, 26, 1.3f},
                            {Puff::Debris, 14, 1.1f},
                            {Puff::Gust, 14, 1.1f},
                            {Puff::Fire, 8, 1.2f, 0.15f, 1.5f},
                            {Puff::Smoke, 7, 1.5f, 0.35f, 1},
                            {Puff::Plume, 4, 1.1f, 0.6f, 2},
                            {Puff::Embers, 12, 1, 0.3f, 1}};
// Fire comes three times, each later and higher, so the ball seems to climb before smoke and plume
// take over.
constexpr Step Fuel[] = {{Puff::Flash, 6, 5},
                         {Puff::Fire, 30, 2.4f},
                         {Puff::Sparks, 40, 1.9f},
                         {Puff::Debris, 26, 1.7f},
                         {Puff::Gust, 26, 2},
                         {Puff::Fire, 16, 2.2f, 0.12f, 3},
                         {Puff::Fire, 12, 1.9f, 0.32f, 6},
                         {Puff::Smoke, 12, 2.6f, 0.5f, 3},
                         {Puff::Embers, 26, 2, 0.4f},
                         {Puff::Plume, 9, 2.1f, 0.7f, 4}};
constexpr Step Bomb[] = {{Puff::Flash, 5, 4},       {Puff::Fire, 22, 1.9f},          {Puff::Sparks, 26, 1.6f},
                         {Puff::Debris, 34, 1.6f},  {Puff::Gust, 24, 1.7f},          {Puff::Fire, 8, 1.6f, 0.15f, 3},
                         {Puff::Dust, 12, 3, 0.2f}, {Puff::Smoke, 10, 2.2f, 0.4f, 2}};
// Has no fire: the welding puffs take its place, a second time higher up.
constexpr Step Crystal[] = {{Puff::Flash, 4, 4},
                            {Puff::Welding, 90, 2.6f},
                            {Puff::Sparks, 20, 1.6f},
                            {Puff::Gust, 20, 1.6f},
                            {Puff::Debris, 24, 1.5f},
                            {Puff::Cloud, 7, 1.4f, 0.1f, 2},
                            {Puff::Welding, 40, 2, 0.2f, 4},
                            {Puff::Smoke, 6, 1.8f, 0.35f, 3}};

constexpr Color Blue{0.35f, 0.7f, 1};

// Stands in the order of Blast's values. What an entry leaves out stays 0 and is skipped, so a
// spark is nothing but its puffs.
constexpr EnumTable<Blast, BlastLook> Looks{{
    {.Steps = Spark},
    {.Steps = Shell, .Light = {.Range = 17, .Intensity = 45, .Seconds = 0.28f}, .Crater = 2.3f, .Wave = 5},
    {.Steps = Vehicle,
     .Light = {.Range = 32, .Intensity = 150, .Seconds = 0.6f},
     .Cinders = 5,
     .Crater = 4.5f,
     .Wave = 12,
     .Shake = 0.25f},
    {.Steps = Fuel,
     .Light = {.Range = 60, .Intensity = 420, .Seconds = 1},
     .Cinders = 9,
     .Crater = 8,
     .Wave = 24,
     .Shake = 0.5f},
    {.Steps = Bomb,
     .Light = {.Range = 44, .Intensity = 260, .Seconds = 0.6f},
     .Cinders = 6,
     .Crater = 7,
     .Wave = 18,
     .Shake = 0.3f},
    {.Steps = Crystal,
     .Light = {.Tint = Blue, .Range = 40, .Intensity = 260, .Seconds = 0.7f},
     .Crater = 7,
     .Wave = 20,
     .Shake = 0.3f},
}};

}  // namespace

// The entry lives as long as the program, which the kit relies on: its delayed steps keep
// references into the table.
const BlastLook& LookOf(Blast blast) {
    return Looks[blast];
}

}  // namespace Ordovan::Presentation
