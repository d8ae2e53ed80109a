/*
 * Draws gas that spreads over poisoned ground and thins out once the ground is free again. Cover
 * matches the zones of a picture with the banks kept here, Advance raises or lowers their
 * densities and drops the emptied ones, and AppendTriangles turns the rest into billows. No billow
 * is stored: each is worked out again from its number and the shared age, so drawing changes
 * nothing in the cloud.
 */
#include "Presentation/Effects/GasCloud.h"

#include "Engine/Scene/Scene.h"
#include "Match/Picture/ViewLimits.h"
#include "Presentation/Effects/Kit/BillowPainter.h"
#include "Presentation/Quality/GraphicsQuality.h"
#include "Presentation/World/Ground/GroundNoise.h"

namespace Ordovan::Presentation {

using namespace Engine;
using GroundNoise::Hash;

namespace {

constexpr float SecondsToSpread = 2.5f;
/// One billow, from its first shreds to its last.
constexpr float SecondsOfBillow = 11;
/// Of the ground, for each billow.
constexpr float AreaOfBillow = 18;
constexpr Vector3 Wind(0.9f, 0, 0.35f);
constexpr float Highest = 14;
/// What spreads, and what still leaves.
constexpr std::size_t MostBanks = 2 * Match::ViewLimits::ToxicZones;

constexpr Color Heavy = Color::Hex(0x7C7A16);
constexpr Color Light = Color::Hex(0xDED64E);

BillowPainter::Billow BillowAt(const Match::ToxicZoneSnapshot& ground, int number, float spread, float age) {
    // Each comes up again near by when it has gone.
    const float lives = age / SecondsOfBillow + Hash(number, 0, 1);
    // At age 22 with an offset of 0.25, lives is 2.25: life 2, a quarter of it over. Each life
    // draws new numbers, so the billow comes back changed.
    const int life = static_cast<int>(lives);
    const float share = lives - static_cast<float>(life);
    const auto draw = [&](std::uint32_t purpose) { return Hash(number, life, purpose); };
    // Spread evenly, as the seeds of a sunflower are.
    const float out = std::sqrt(spread);
    const float angle = 2.399963f * static_cast<float>(number) + 0.6f * draw(2);
    const float size = (0.8f + 0.5f * draw(3)) * (0.8f + 0.4f * share) * glm::mix(18.0f, 11.0f, out * out);
    const float off = out * (static_cast<float>(ground.Radius) - 0.3f * size);
    // It begins 5.5 seconds upwind of its place and ends as far downwind.
    const Vector3 way = Wind * (SecondsOfBillow * (share - 0.5f));
    const Vector3 foot(ground.Center.X, 0.22f * size, ground.Center.Z);
    // Alpha is 0 at both ends of a life, which hides the jump to the next one.
    return {
        .Number = number + 5 * life,
        .Center = foot + off * Vector3(std::cos(angle), 0, std::sin(angle)) + way,
        .Size = size,
        .Tint =
            Mix(Heavy, Light, 0.25f + 0.6f * draw(4)).WithAlpha(0.2f * Smooth(0, 0.4f, share) * Smooth(1, 0.6f, share)),
        .Worn = 0.3f * Smooth(0.5f, 1, share),
        .Roll = (draw(5) - 0.5f) * 0.3f * share,
        .Flatness = 0.62f};
}

}  // namespace

void GasCloud::Cover(const std::vector<Match::ToxicZoneSnapshot>& zones) {
    for (Bank& bank : banks_) {
        // Zones match by equality: one that no longer compares equal leaves as an old bank and
        // spreads as a new one.
        bank.Stays = std::ranges::find(zones, bank.Ground) != zones.end();
    }
    for (const Match::ToxicZoneSnapshot& zone : zones) {
        if (std::ranges::find(banks_, zone, &Bank::Ground) == banks_.end()) {
            banks_.push_back({zone});
        }
    }
    if (banks_.size() > MostBanks) {
        // Too many at once: those still leaving vanish without thinning out.
        std::erase_if(banks_, [](const Bank& bank) { return !bank.Stays; });
    }
    if (!banks_.empty()) {
        List();
    }
}

bool GasCloud::Advance(float seconds) {
    age_ += seconds;
    for (Bank& bank : banks_) {
        const float step = seconds / SecondsToSpread;
        bank.Density = std::clamp(bank.Density + (bank.Stays ? step : -step), 0.0f, 1.0f);
    }
    // A new bank has density 0 too, but it stays, so it isn't dropped before it has spread.
    std::erase_if(banks_, [](const Bank& bank) { return !bank.Stays && bank.Density <= 0; });
    return !banks_.empty();
}

Bounds GasCloud::WorldBounds() const {
    Bounds bounds;
    for (const Bank& bank : banks_) {
        const float reach = static_cast<float>(bank.Ground.Radius) + Highest;
        const Vector3 middle(bank.Ground.Center.X, 0, bank.Ground.Center.Z);
        bounds.Grow(Bounds{middle - Vector3(reach, 0, reach), middle + Vector3(reach, Highest, reach)});
    }
    return bounds;
}

void GasCloud::AppendTriangles(RenderFrame& frame) const {
    // Low quality makes do with half of them, each of them thicker.
    const float share = CurrentTier(GetScene()) == RenderQuality::Low ? 0.5f : 1;
    BillowPainter painter(frame, {.Gone = 4, .Whole = 16});
    for (const Bank& bank : banks_) {
        const auto radius = static_cast<float>(bank.Ground.Radius);
        // Radius 12 gives 25 billows, or 12 at low quality. Very small ground gives 0, and then
        // the loop doesn't divide by it.
        const auto count = static_cast<int>(3.14f * radius * radius / AreaOfBillow * share);
        for (int number = 0; number < count; ++number) {
            BillowPainter::Billow billow =
                BillowAt(bank.Ground, number, (static_cast<float>(number) + 0.5f) / static_cast<float>(count), age_);
            billow.Tint.A *= bank.Density / std::sqrt(share);
            painter.Add(billow);
        }
    }
}

}  // namespace Ordovan::Presentation
