#include <algorithm>
#include <array>
#include <gtest/gtest.h>
#include <span>

#include "Presentation/Units/Glide.h"

namespace Ordovan::Presentation {
namespace {

using Engine::Vector3;

constexpr float Pace = 12;
constexpr double FrameSeconds = 1.0 / 60;

/// Some news of the match: seconds after those before it, and how old they are.
struct News {
    double Gap = 0;
    double Age = 0;
};

/// 300 ms there and back, as measured.
constexpr auto FarAway = std::to_array<News>({{0.38}, {0.34}, {0.42}, {0.35}, {0.33}, {0.29}, {0.27}, {0.42},
                                              {0.35}, {0.39}, {0.37}, {0.26}, {0.60}, {0.30}, {0.27}, {0.41},
                                              {0.40}, {0.33}, {0.35}, {0.24}, {0.33}, {0.32}, {0.33}, {0.40}});

/// 100 ms there and back, but now and then something comes 200 ms late: the news, or also the answer to those before.
constexpr auto Bumpy = [] {
    std::array<News, 60> all{};
    all.fill({0.12, 0.05});
    all[5] = {0.32, 0.25};
    all[55] = {0.52, 0.25};
    return all;
}();

/// A unit as it is drawn while pictures come over such a line.
class SlowLineTests : public ::testing::TestWithParam<std::span<const News>> {
protected:
    /// For each frame, its match time and where the unit is drawn. `placeAt` says where it is in truth.
    template <typename PlaceAt, typename Look>
    void Play(double seconds, const PlaceAt& placeAt, const Look& look) {
        Glide glide;
        double heardAt = 0;
        double heard = 0;
        std::size_t count = 0;
        for (double now = 0; now < seconds; now += FrameSeconds) {
            if (const News& next = GetParam()[count]; heardAt + next.Gap <= now) {
                heardAt += next.Gap;
                heard = heardAt - next.Age;
                count = (count + 1) % GetParam().size();
            }
            // Also the picture that the player has already: another unit may have answered their hands.
            glide.MoveTo(placeAt(heard), heard);
            look(now, glide.Advance(static_cast<float>(FrameSeconds)));
        }
    }
};

INSTANTIATE_TEST_SUITE_P(Lines, SlowLineTests,
                         ::testing::Values(std::span<const News>(FarAway), std::span<const News>(Bumpy)));

TEST_P(SlowLineTests, UnitsMarchEvenly) {
    float before = 0;
    int frames = 0;
    int standing = 0;
    int rest = 0;
    int longest = 0;
    float fastest = 0;
    Play(
        20, [](double time) { return Vector3(Pace * time, 0, 0); },
        [&](double now, const Vector3& at) {
            const float pace = (at.x - before) / static_cast<float>(Pace * FrameSeconds);
            before = at.x;
            if (now > 2) {
                ++frames;
                rest = pace < 0.1f ? rest + 1 : 0;
                standing += pace < 0.1f ? 1 : 0;
                longest = std::max(longest, rest);
                fastest = std::max(fastest, pace);
                EXPECT_LT(now * Pace - at.x, Pace) << "more than a second behind";
            }
        });
    EXPECT_LT(standing, 0.03 * frames);
    EXPECT_LE(longest * FrameSeconds, 0.1);
    EXPECT_LT(fastest, 1.8f);
}

TEST_P(SlowLineTests, UnitsStopWhereTheyShouldAndTurnOnTheirWay) {
    // Ahead, then to the side, then it stands.
    const auto placeAt = [](double time) {
        const auto way = static_cast<float>(Pace * std::min(time, 6.0));
        return Vector3(std::min(way, 3 * Pace), 0, std::max(way - 3 * Pace, 0.0f));
    };
    constexpr float Rounding = 1e-4f;
    Vector3 before(0);
    Play(8, placeAt, [&](double now, const Vector3& at) {
        EXPECT_GE(at.x, before.x - Rounding) << now;
        EXPECT_GE(at.z, before.z - Rounding) << now;
        EXPECT_LE(at.x, 3 * Pace + Rounding) << now;
        EXPECT_LE(at.z, 3 * Pace + Rounding) << now;
        before = at;
    });
    EXPECT_EQ(before, placeAt(8));
}

TEST(GlideTests, NobodyGoesBackWhileTheServerIsSilent) {
    constexpr float Frame = 1.0f / 30;
    Glide glide;
    for (int i = 0; i <= 20; ++i) {
        glide.MoveTo({static_cast<float>(i), 0, 0}, 0.1 * i);
        glide.Advance(3 * Frame);
    }
    float before = 0;
    for (int i = 0; i < 600; ++i) {
        const float now = glide.Advance(Frame).x;
        EXPECT_GE(now, before);
        before = now;
    }
    EXPECT_EQ(before, 20);
}

}  // namespace
}  // namespace Ordovan::Presentation
