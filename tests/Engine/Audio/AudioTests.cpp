#include <fstream>
#include <gmock/gmock.h>

#include "Base/Errors.h"
#include "Base/TemporaryFolder.h"
#include "Engine/Audio/AudioMixer.h"
#include "Engine/Audio/Mp3Request.h"
#include "Engine/Scene/Scene.h"

namespace Ordovan::Engine {
namespace {

constexpr int Rate = 44'100;

AudioSamples MakeTone(double seconds) {
    AudioSamples tone;
    for (int i = 0; i < seconds * Rate; ++i) {
        tone.Values.push_back(static_cast<std::int16_t>(8000 * std::sin(i * 0.06)));
    }
    return tone;
}

/// Mean loudness of the left and the right channel.
Vector2 Loudness(const std::vector<float>& samples) {
    Vector2 sum(0);
    for (std::size_t i = 0; i < samples.size(); i += 2) {
        sum += Vector2(samples[i] * samples[i], samples[i + 1] * samples[i + 1]);
    }
    return glm::sqrt(sum / static_cast<float>(samples.size() / 2));
}

class AudioTests : public testing::Test {
protected:
    AudioTests() { source.Clip = tone; }

    /// What the ears hear of the source's next moments.
    Vector2 Hear() {
        mixer.Update();
        // The device fades every change in.
        mixer.Render(4096);
        return Loudness(mixer.Render(4096));
    }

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
    scene.RunFrame(0.2);
    EXPECT_FALSE(source.IsPlaying());

    source.Loop = true;
    source.Play();
    scene.RunFrame(10);
    EXPECT_TRUE(source.IsPlaying());
    place.SetActive(false);
    EXPECT_FALSE(source.IsPlaying());
    source.Play();
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTests, ASoundIsNotFinishedBeforeTheDeviceIs) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    source.Play();
    scene.RunFrame(1.1);
    EXPECT_TRUE(source.IsPlaying());
    mixer.Render(Rate + 1000);
    EXPECT_FALSE(source.IsPlaying());
}

TEST_F(AudioTests, AStoppedDeviceFinishesNothing) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    source.Play();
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
    source.Distance = std::make_shared<Rolloff>(Rolloff{.MaxDistance = 100, .Gains = {1, 0.5f, 0}});
    source.Play();

    place.SetLocalPosition({1, 0, 0});
    const Vector2 right = Hear();
    EXPECT_GT(right.y, 2 * right.x);
    ears.SetLocalRotation(Rotation({0, 180, 0}));
    const Vector2 left = Hear();
    EXPECT_GT(left.x, 2 * left.y);

    place.SetLocalPosition({-50, 0, 0});
    EXPECT_NEAR(Hear().y / right.y, 0.5f, 0.02f);
    place.SetLocalPosition({-100, 0, 0});
    EXPECT_NEAR(Hear().y, 0, 1e-5f);
    source.Placed = false;
    source.Volume = 0.25f;
    const Vector2 everywhere = Hear();
    EXPECT_GT(everywhere.x, 0.01f);
    EXPECT_NEAR(everywhere.x, everywhere.y, 1e-4f);
}

TEST_F(AudioTests, ADestroyedClipFallsSilent) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    auto clip = std::make_unique<AudioClip>("Short-lived", MakeTone(1));
    source.Clip = *clip;
    source.Play();
    EXPECT_GT(Hear().x, 0.01f);
    clip.reset();
    EXPECT_FALSE(source.IsPlaying());
    EXPECT_EQ(Hear().x, 0);
}

TEST_F(AudioTests, MoreSourcesThanVoicesStillPlayToTheirEnd) {
    ASSERT_TRUE(mixer.OpenOffline(Rate));
    for (int i = 0; i < AudioMixer::VoiceCount; ++i) {
        auto& other = place.Add<AudioSource>();
        other.Clip = tone;
        other.Play();
    }
    source.Play();
    EXPECT_TRUE(source.IsPlaying());
    scene.RunFrame(1.1);
    EXPECT_FALSE(source.IsPlaying());
}

TEST(AudioSamplesTests, MonoIsTheMeanOfBothChannels) {
    const AudioSamples stereo{.Rate = 8000, .Channels = 2, .Values = {100, 300, -32'768, -32'768}};
    EXPECT_THAT(stereo.ToMono().Values, testing::ElementsAre(200, -32'768));
    EXPECT_EQ(stereo.ToMono().Seconds(), stereo.Seconds());
}

/// Silent music: frames of 417 bytes, each 1152 samples long, with nothing behind their headers.
void WriteSilentMp3(const std::filesystem::path& path, int frames) {
    std::string frame("\xFF\xFB\x90\xC4", 4);
    frame.resize(417);
    std::ofstream file(path, std::ios::binary);
    for (int i = 0; i < frames; ++i) {
        file << frame;
    }
}

TEST(Mp3RequestTests, MusicIsDecodedBesideTheGame) {
    const TemporaryFolder folder;
    const auto path = folder.Path() / "music.mp3";
    WriteSilentMp3(path, 200);
    const AudioSamples samples = Mp3Request(path).Take();
    EXPECT_EQ(samples.Rate, Rate);
    EXPECT_EQ(samples.Channels, 1);
    EXPECT_NEAR(samples.Seconds(), 200 * 1152.0 / Rate, 0.1);
}

TEST(Mp3RequestTests, WhatIsNoMusicIsAnError) {
    const TemporaryFolder folder;
    EXPECT_THROW(Mp3Request(folder.Path() / "missing.mp3").Take(), IoError);
    std::ofstream(folder.Path() / "text.mp3") << "no music at all";
    EXPECT_THROW(Mp3Request(folder.Path() / "text.mp3").Take(), IoError);
}

}  // namespace
}  // namespace Ordovan::Engine
