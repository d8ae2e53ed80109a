#include <gtest/gtest.h>
#include <set>

#include "Base/TemporaryFolder.h"
#include "Engine/Scene/Scene.h"
#include "Engine/System/Folders.h"
#include "Presentation/Sound/AudioManager.h"

namespace Ordovan::Presentation {
namespace {

using Engine::AssetFolder;
using Engine::AudioSource;

TEST(ClipLibraryTests, EveryCueHasItsRecordingsOnBothSides) {
    ClipLibrary clips(AssetFolder() / "sounds");
    for (const AudioCueDefinition& cue : AudioDefinitions::All()) {
        for (int number = 0; cue.Section != AudioCueSection::Music && number < cue.SourceVariants; ++number) {
            const Engine::AudioClip* clip = clips.Find(cue, number);
            ASSERT_TRUE(clip) << cue.Id << number;
            EXPECT_TRUE(clip->IsMono()) << clip->Name();
            const bool speaks = cue.Group == AudioGroup::Voice && !cue.Id.ends_with("Dog");
            EXPECT_EQ(clips.Find(cue, number, Faction::Syndicate) != clip, speaks) << cue.Id << number;
        }
    }
}

class AudioManagerTests : public testing::Test {
protected:
    std::vector<AudioSource*> Playing() {
        std::vector<AudioSource*> playing = scene.Root().FindAll<AudioSource>();
        std::erase_if(playing, [](const AudioSource* source) { return !source->IsPlaying(); });
        return playing;
    }

    /// Outlives whatever reads from it.
    const TemporaryFolder folder;
    Engine::Scene scene;
};

class CueTests : public AudioManagerTests {
protected:
    AudioManager& audio = scene.Root().AddChild("Sound").Add<AudioManager>(AssetFolder());
};

TEST_F(CueTests, ACueIsNotRepeatedTooSoon) {
    EXPECT_GT(audio.PlayCue("RankUp"), 0);
    scene.RunFrame(0.4);
    EXPECT_EQ(audio.PlayCue("RankUp"), 0);
    scene.RunFrame(0.2);
    EXPECT_GT(audio.PlayCue("RankUp"), 0);
    EXPECT_EQ(audio.PlayCue("NoSuchCue"), 0);
}

TEST_F(CueTests, ManyRiflesSoundLikeManyAndDrownNoBomb) {
    std::set<std::string> recordings;
    std::set<float> pitches;
    for (int i = 0; i < 30; ++i) {
        audio.PlayCue("Bullets", {0, 0, 0});
    }
    for (const AudioSource* source : Playing()) {
        recordings.insert(source->Clip->Name());
        pitches.insert(source->Pitch);
    }
    EXPECT_EQ(Playing().size(), 8u);
    EXPECT_EQ(pitches.size(), 8u);
    EXPECT_GT(recordings.size(), 3u);
    scene.RunFrame(0.25);
    for (int i = 0; i < 30; ++i) {
        audio.PlayCue("Bullets", {0, 0, 0});
    }
    EXPECT_EQ(Playing().size(), 16u);
    EXPECT_GT(audio.PlayCue("Bomb", {0, 0, 0}), 0) << "a rifle makes room";
}

TEST_F(CueTests, VoicesPushMusicBackAndBlastsTheOtherEffects) {
    const float music = audio.Volumes.Gain(AudioGroup::Music);
    const float effects = audio.Volumes.Gain(AudioGroup::Sfx);
    EXPECT_NEAR(music, 0.85 * 0.55, 1e-6);
    audio.PlayCue("LowPower");
    audio.PlayCue("Explosion", {0, 0, 0});
    scene.RunFrame(0.5);
    EXPECT_NEAR(audio.Volumes.Gain(AudioGroup::Music), 0.35 * music, 1e-6);
    EXPECT_NEAR(audio.Volumes.Gain(AudioGroup::Sfx), 0.6 * effects, 1e-6);
    EXPECT_NEAR(audio.Volumes.Gain(*AudioDefinitions::TryGet("Bomb")), effects, 1e-6);
    scene.RunFrame(2);
    scene.RunFrame(2);
    EXPECT_EQ(audio.Volumes.Gain(AudioGroup::Music), music);
}

class MusicTests : public AudioManagerTests {
protected:
    MusicTests() {
        for (const char* piece :
             {"PeaceTime_1", "PeaceTime_2", "Combat_1", "Combat_2", "Combat_3", "Combat_4", "Combat_5"}) {
            std::filesystem::copy_file(AssetFolder() / "sounds" / "loops" / "Wind_0.ogg",
                                       folder.Path() / (std::string(piece) + ".ogg"));
        }
    }

    GroupVolumes volumes;
    MusicPlayer& music = scene.Root().AddChild("Music").Add<MusicPlayer>(volumes, folder.Path());
};

TEST_F(MusicTests, CombatHasItsOwnUntilItHasBeenQuietForAWhile) {
    music.Play(MusicMood::Peace);
    EXPECT_EQ(music.Current().Id, "Music.PeaceTime.1");
    scene.RunFrame(3);
    music.NoteCombat();
    EXPECT_EQ(music.Current().Style, "Combat");
    EXPECT_EQ(Playing().size(), 2u) << "one fades out";
    scene.RunFrame(3);
    EXPECT_EQ(Playing().size(), 1u);
    scene.RunFrame(11);
    EXPECT_EQ(music.Current().Style, "Combat");
    scene.RunFrame(2);
    scene.RunFrame(1);
    EXPECT_EQ(music.Current().Id, "Music.PeaceTime.1") << "it goes on";
}

TEST_F(MusicTests, AFightMayBeginWithAnyPieceOfItsKind) {
    std::set<std::string_view> pieces;
    for (int fight = 0; fight < 200; ++fight) {
        music.Play(MusicMood::Combat);
        pieces.insert(music.Current().Id);
        music.Play(MusicMood::Peace);
    }
    EXPECT_EQ(pieces.size(), 5u);
}

TEST_F(MusicTests, ThePlayerStopsItAndSkipsPieces) {
    music.Play(MusicMood::Peace);
    music.SetStopped(true);
    scene.RunFrame(3);
    EXPECT_TRUE(Playing().empty());
    music.SetStopped(false);
    EXPECT_EQ(Playing().size(), 1u);
    music.SetStopped(true);
    scene.RunFrame(3);
    music.Next();
    EXPECT_EQ(music.Current().Id, "Music.PeaceTime.2");
    EXPECT_EQ(Playing().size(), 1u) << "whoever asks for a piece wants to hear it";
    EXPECT_FALSE(music.IsStopped());
    music.Previous();
    music.Previous();
    EXPECT_EQ(music.Current().Id, "Music.PeaceTime.4");
}

}  // namespace
}  // namespace Ordovan::Presentation
