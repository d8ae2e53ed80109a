/*
 * Tests how AudioSource and AudioMixer play clips and streams, and how VorbisFile decodes. The
 * fixture has a scene with one source and a tone of one second. Two clocks matter: RunFrame moves
 * the scene's time, Render moves that of an offline device and returns what it would have played.
 * Loudness per channel then tells from which side, and how strongly, a source is heard.
 */
#include <cstdlib>
#include <fstream>
#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Base/TemporaryFolder.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Audio/VorbisFile.h"
#include "Engine/Scene/Scene.h"
#include "Engine/System/Folders.h"

namespace Ordovan::Engine {
namespace {

constexpr int Rate = 44'100;

AudioSamples MakeTone(double seconds) {
    AudioSamples tone;
    for (int i = 0; i < seconds * Rate; ++i) {
        // A step of 0.06 radians at 44,100 values a second is a tone of about 421 Hz. A peak of
        // 8000 is about a quarter of the 16-bit range.
        tone.Values.push_back(static_cast<std::int16_t>(8000 * std::sin(i * 0.06)));
    }
    return tone;
}

/// Mean loudness of the left and the right channel.
Vector2 Loudness(const std::vector<float>& samples) {
    // Left and right samples alternate, so half the size is the number of moments. The result is
    // the root of the mean square, which keeps the two halves of a wave from cancelling out.
    Vector2 sum(0);
    for (std::size_t i = 0; i < samples.size(); i += 2) {
        sum += Vector2(samples[i] * samples[i], samples[i + 1] * samples[i + 1]);
    }
    return glm::sqrt(sum / static_cast<float>(samples.size() / 2));
}

class AudioTests : public testing::Test {
protected:
    // The members declared below exist by the time this body runs, so the source can be given its
    // clip here.
    AudioTests() { source.Clip = tone; }

    /// What the ears hear of the source's next moments.
    Vector2 Hear() {
        mixer.Update();
        // The device fades every change in.
        mixer.Render(4096);
        // Only this second block is measured. Each block is 4096 samples per channel, about 93 ms
        // at this rate, which leaves the fade in the first.
        return Loudness(mixer.Render(4096));
    }

    // Declared before the scene, so it is destroyed after it: the clip outlives the sources that
    // play it.
    AudioClip tone{"Tone", MakeTone(1)};
    Scene scene;
    AudioMixer& mixer = scene.Shared<AudioMixer>();
    Node& place = scene.Root().AddChild("Place");
    AudioSource& source = place.Add<AudioSource>();
};

TEST_F(AudioTests, WithoutADeviceSoundsLastAsLongAsTheyWould) {
    source.Play();
    scene.RunFrame(0.9);
    mixer.Update();
    EXPECT_TRUE(source.IsPlaying());
    // No device is open, so scene time alone ends the tone: 0.9 + 0.2 seconds is past its one
    // second.
    scene.RunFrame(0.2);
    EXPECT_FALSE(source.IsPlaying());

    source.Loop = true;
    source.Play();
    scene.RunFrame(10);
    EXPECT_TRUE(source.IsPlaying());
    place.SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    // Play on an inactive node does not start anything.
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTests, ASoundIsNotFinishedBeforeTheDeviceIs) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    source.Play();
    scene.RunFrame(1.1);
    // The scene is past the tone's end, but the device has not rendered any of it yet.
    EXPECT_TRUE(source.IsPlaying());
    mixer.Render(Rate + 1000);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTests, AStoppedDeviceFinishesNothing) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    source.Play();
    // The device gets more than the tone's length, but the scene then only half a second, so the
    // source must still count as playing.
    mixer.Render(Rate + 1000);
    scene.RunFrame(0.5);
    EXPECT_TRUE(source.IsPlaying());
}

TEST_F(AudioTests, PlacedSoundsComeFromTheirSideAndFadeByTheCurve) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    Node& ears = scene.Root().AddChild("Ears");
    ears.Add<AudioListener>();
    source.Placed = true;
    source.Loop = true;
    // The gains are spread evenly over the distance: 1 at the ears, 0.5 at 50 and 0 at 100.
    source.Distance = std::make_shared<Rolloff>(Rolloff{.MaxDistance = 100, .Gains = {1, 0.5f, 0}});
    source.Play();

    place.SetLocalPosition({1, 0, 0});
    const Vector2 right = Hear();
    EXPECT_GT(right.y, 2 * right.x);
    // The source stays where it is. Turning the ears by half a circle puts it on their left.
    ears.SetLocalRotation(Rotation({0, 180, 0}));
    const Vector2 left = Hear();
    EXPECT_GT(left.x, 2 * left.y);

    place.SetLocalPosition({-50, 0, 0});
    // With the ears still turned, negative x is on their right, so the same channel is compared.
    // The gain is 0.5 here and was 0.99 at distance 1, a ratio of about 0.505.
    EXPECT_NEAR(Hear().y / right.y, 0.5f, 0.02f);
    place.SetLocalPosition({-100, 0, 0});
    EXPECT_NEAR(Hear().y, 0, 1e-5f);
    // The source still stands where it was silent a moment ago; once it is not placed, its
    // position no longer counts.
    source.Placed = false;
    source.Volume = 0.25f;
    const Vector2 everywhere = Hear();
    EXPECT_GT(everywhere.x, 0.01f);
    EXPECT_NEAR(everywhere.x, everywhere.y, 1e-4f);
}

TEST_F(AudioTests, FromSpeakersBothEarsHearWhatIsAtTheSide) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    scene.Root().AddChild("Ears").Add<AudioListener>();
    source.Placed = true;
    source.Loop = true;
    source.Radius = 15;
    source.Play();
    place.SetLocalPosition({0, 0, 0});
    // The sound at the ears' own place is the yardstick for all distances below. No curve is set,
    // so distance alone must not make it quieter.
    const float near = glm::length(Hear());
    for (const float distance : {10.0f, 20.0f, 130.0f}) {
        for (const float angle : {0.0f, 45.0f, 90.0f, 135.0f}) {
            SCOPED_TRACE(testing::Message() << distance << " away, at " << angle);
            place.SetLocalPosition(Rotation({0, angle, 0}) * Vector3(0, 0, distance));
            const Vector2 ears = Hear();
            // The angles run from the front round the right side, so the left ear is the one
            // turned away. It must still get more than a quarter of what the right one hears.
            EXPECT_GT(ears.x, 0.25f * ears.y);
            EXPECT_NEAR(glm::length(ears) / near, 1, 0.15f) << "it is as loud as from elsewhere";
        }
    }
}

TEST_F(AudioTests, ADestroyedClipFallsSilent) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    auto clip = std::make_unique<AudioClip>("Short-lived", MakeTone(1));
    source.Clip = *clip;
    source.Play();
    EXPECT_GT(Hear().x, 0.01f);
    // The source still refers to the clip when it is destroyed, so it has to be stopped by then
    // and leave no sound behind.
    clip.reset();
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(Hear().x, 0);
}

TEST_F(AudioTests, MoreSourcesThanVoicesStillPlayToTheirEnd) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    // These sources are as many as there are voices, and they start first, so none is left for the
    // fixture's source.
    for (int i = 0; i < AudioMixer::VoiceCount; ++i) {
        auto& other = place.Add<AudioSource>();
        other.Clip = tone;
        other.Play();
    }
    source.Play();
    EXPECT_TRUE(source.IsPlaying());
    scene.RunFrame(1.1);
    // Nothing has been rendered, so this source ended by scene time, as it would without a device.
    EXPECT_FALSE(source.IsPlaying());
}

/// Half a minute of wind ships with the game.
std::filesystem::path Wind() {
    return AssetFolder() / "sounds" / "loops" / "Wind_0.ogg";
}

TEST(VorbisFileTests, PartsAreTheWhole) {
    const AudioSamples whole = VorbisFile::ReadAll(Wind());
    EXPECT_GT(whole.Seconds(), 5);
    VorbisFile file(Wind());
    std::vector<std::int16_t> parts;
    // An empty part marks the end of the file. Joined together, the parts must neither lose nor
    // repeat a sample where they meet.
    for (AudioSamples part = file.Read(0.5); !part.Values.empty(); part = file.Read(0.5)) {
        parts.insert(parts.end(), part.Values.begin(), part.Values.end());
    }
    EXPECT_EQ(parts, whole.Values);
}

TEST(VorbisFileTests, WhatIsNoSoundIsAnError) {
    const TemporaryFolder folder;
    EXPECT_THROW(VorbisFile(folder.Path() / "missing.ogg"), IoError);
    // The unnamed stream is closed at the end of this statement, so the text is on disk before it
    // is read.
    std::ofstream(folder.Path() / "text.ogg") << "no sound at all";
    EXPECT_THROW(VorbisFile::ReadAll(folder.Path() / "text.ogg"), IoError);
}

TEST_F(AudioTests, AStreamPlaysToItsEnd) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    source.Play(std::make_unique<AudioStream>(Wind()));
    const double seconds = VorbisFile::ReadAll(Wind()).Seconds();
    double heard = 0;
    Vector2 loudness(0);
    // Only audible blocks add to the time, so this limit ends the loop for a stream that keeps
    // sounding past twice its length.
    while (source.IsPlaying() && heard < 2 * seconds) {
        mixer.Update();
        const Vector2 now = Loudness(mixer.Render(Rate / 10));
        // Now and then the decoder is slower than this loop.
        heard += now.x > 0 ? 0.1 : 0;
        loudness = glm::max(loudness, now);
    }
    // Time is counted in blocks of 0.1 seconds, so three blocks may be missing or too many.
    EXPECT_NEAR(heard, seconds, 0.3);
    EXPECT_GT(loudness.x, 0.001f);
}

TEST_F(AudioTests, WhatLastsIsHeardAgainAtAnotherDevice) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    source.Loop = true;
    source.Play();
    EXPECT_GT(Hear().x, 0.01f);
    // Opening again replaces the device in mid-play. The looping source must be heard there
    // without another Play.
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    EXPECT_GT(Hear().x, 0.01f);
}

TEST_F(AudioTests, MusicWaitsForTheSystemsDevice) {
    if (!std::getenv("ALSOFT_DRIVERS")) {
        GTEST_SKIP() << "./test chooses a device that nobody hears.";
    }
    const double seconds = VorbisFile::ReadAll(Wind()).Seconds();
    // Starting 0.2 seconds before the end keeps the test short, as a system device plays in real
    // time.
    source.Play(std::make_unique<AudioStream>(Wind(), seconds - 0.2));
    mixer.Update();
    // With no device open yet, the stream must wait and not count as finished.
    EXPECT_TRUE(source.IsPlaying());
    mixer.Open();
    while (source.IsPlaying()) {
        mixer.Update();
    }
}

}  // namespace
}  // namespace Ordovan::Engine
