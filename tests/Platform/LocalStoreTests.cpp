/*
 * Puts LocalStore through what can happen to its folder: damaged, foreign and unreadable profiles,
 * blocked writes, two stores at once and a process killed while saving. The fixture gives each
 * test its own temporary folder, and a newly opened LocalStore shows what really reached the disk.
 * SaveTwice prepares the recovery tests: profile.json has both changes, and profile.prev.json only
 * the first.
 */
#include <csignal>
#include <fstream>
#include <gtest/gtest.h>
#include <random>
#include <sys/stat.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

#include "Base/TemporaryFolder.h"
#include "Platform/LocalStore.h"

namespace Ordovan::Platform {
namespace {

using Trouble = LocalStore::Trouble;

class LocalStoreTests : public testing::Test {
protected:
    void Spoil(const char* file, const std::string& text) { std::ofstream(folder.Path() / file) << text; }
    // A file that isn't there reads as an empty text.
    std::string Read(const char* file) const {
        std::ifstream stream(folder.Path() / file);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
    /// Two changes, one after the other.
    void SaveTwice() {
        LocalStore store(folder.Path());
        Win(store);
        ASSERT_TRUE(store.IsSaved());
        store.CompleteTraining();
        ASSERT_TRUE(store.IsSaved());
    }
    /// Brings 120 xp.
    void Win(LocalStore& store) {
        std::int64_t xp = 0;
        // The counter belongs to the test and not to a store, so wins in two stores don't share a
        // key.
        store.Award({.MatchKey = "match-" + std::to_string(++matches_),
                     .Kind = Match::MatchKind::Normal,
                     .Difficulty = "hard",
                     .Outcome = Match::LocalAwardOutcome::Win,
                     .Ended = true,
                     .Acted = true,
                     .ElapsedSeconds = 600,
                     .UtcDay = 20'000},
                    xp);
        EXPECT_EQ(xp, 120);
    }

    TemporaryFolder folder;

private:
    int matches_ = 0;
};

TEST_F(LocalStoreTests, KeepsWhatThePlayerHas) {
    SaveTwice();
    const LocalStore next(folder.Path());
    EXPECT_TRUE(next.Progress().TrainingCompleted);
    EXPECT_EQ(next.Progress().Level(), 2);
    EXPECT_TRUE(next.IsSaved());
    EXPECT_EQ(next.LastTrouble(), Trouble::None);
}

TEST_F(LocalStoreTests, ADamagedProfileGivesWayToTheOneBefore) {
    SaveTwice();
    const std::string whole = Read("profile.json");
    for (const std::string& damaged :
         {whole.substr(0, 5), whole.substr(0, whole.size() / 2), std::string(), "\xC3" + whole}) {
        Spoil("profile.json", damaged);
        LocalStore store(folder.Path());
        EXPECT_EQ(store.LastTrouble(), Trouble::Recovered);
        EXPECT_EQ(store.Progress().TotalXp, 120);
        // The training was the second change, so it is lost with the damaged file, while the 120
        // xp of the first come from the backup.
        EXPECT_FALSE(store.Progress().TrainingCompleted);
        // Saving after a recovery mustn't push the damaged file over the backup, as the next round
        // needs it again.
        ASSERT_TRUE(store.Flush());
        EXPECT_EQ(LocalStore(folder.Path()).Progress().TotalXp, 120);
    }
    // Four texts were damaged in turn, but this name keeps the first, 5 characters long; later
    // ones don't replace it.
    EXPECT_EQ(Read("profile.corrupt.json"), whole.substr(0, 5)) << "the damaged one is moved aside";
}

TEST_F(LocalStoreTests, ABackupThatCannotBeUsedIsMovedAside) {
    for (const std::string text : {R"({"schemaVer)", R"({"schemaVersion":2,"kind":"ov.localProfile"})"}) {
        SaveTwice();
        Spoil("profile.prev.json", text);
        LocalStore store(folder.Path());
        Win(store);
        EXPECT_TRUE(store.IsSaved());
        // The first round may have taken the plain name already, and then the second file gets a
        // number.
        EXPECT_TRUE(Read("profile.corrupt.json") == text || Read("profile.corrupt.1.json") == text) << text;
        EXPECT_NE(Read("profile.prev.json"), text);
    }
}

TEST_F(LocalStoreTests, TheProfileOfANewerGameIsLeftAlone) {
    // Two of the texts are cut short, yet the version 2 near the start is enough to tell them from
    // damage.
    for (const std::string text : {R"({"schemaVersion":2,"kind":"ov.localProfile"})", R"({"schemaVersion":2,"ki)",
                                   R"({ "schemaVersion": 2, "li)"}) {
        Spoil("profile.json", text);
        LocalStore store(folder.Path());
        EXPECT_EQ(store.LastTrouble(), Trouble::Foreign);
        store.CompleteTraining();
        EXPECT_FALSE(store.Flush());
        EXPECT_EQ(Read("profile.json"), text);
    }
}

TEST_F(LocalStoreTests, AFailedSaveIsTriedAgain) {
    SaveTwice();
    LocalStore store(folder.Path());
    // A folder where the temporary file belongs makes writing fail, even for root, whom file
    // permissions wouldn't stop.
    std::filesystem::create_directory(folder.Path() / "profile.json.tmp");
    Win(store);
    EXPECT_FALSE(store.IsSaved());
    EXPECT_EQ(store.LastTrouble(), Trouble::WriteFailed);
    // The second win is only in memory; the disk still has 120 and not 240.
    EXPECT_EQ(LocalStore(folder.Path()).Progress().TotalXp, 120);
    std::filesystem::remove(folder.Path() / "profile.json.tmp");
    EXPECT_TRUE(store.Flush());
    EXPECT_EQ(store.LastTrouble(), Trouble::None);
}

TEST_F(LocalStoreTests, TwoGamesAtOnceAddUp) {
    // Both stores are opened before either changes anything, so each has to save on top of what
    // the other wrote.
    LocalStore first(folder.Path());
    LocalStore second(folder.Path());
    Win(first);
    second.Keep({.Locale = "ro"});
    Win(second);
    first.CompleteTraining();
    // These settings leave the locale at its default, yet the ro kept by the other store must
    // survive.
    first.Keep({.MusicVolume = 500});
    first.Keep({.MusicVolume = 500, .VoiceVolume = 300});
    const LocalStore next(folder.Path());
    EXPECT_EQ(next.Progress().TotalXp, 240);
    EXPECT_EQ(next.Progress().Settings, (Match::LocalSettings{.Locale = "ro", .MusicVolume = 500, .VoiceVolume = 300}));
    EXPECT_TRUE(next.Progress().TrainingCompleted);
    EXPECT_TRUE(first.IsSaved() && second.IsSaved());
}

TEST_F(LocalStoreTests, WithoutAFolderThePlayerPlaysAllTheSame) {
    LocalStore store{{}};
    Win(store);
    EXPECT_EQ(store.Progress().TotalXp, 120);
    EXPECT_FALSE(store.Flush());
    EXPECT_EQ(store.LastTrouble(), Trouble::Unavailable);
}

TEST_F(LocalStoreTests, APipeInThePlaceOfTheProfileKeepsNobodyWaiting) {
    // Opening a pipe for reading normally waits until somebody opens it for writing, which would
    // hang the constructor.
    ASSERT_EQ(mkfifo((folder.Path() / "profile.json").c_str(), 0600), 0);
    LocalStore store(folder.Path());
    EXPECT_EQ(store.LastTrouble(), Trouble::ReadFailed);
    Win(store);
    EXPECT_FALSE(store.IsSaved());
    std::filesystem::remove(folder.Path() / "profile.json");
    EXPECT_TRUE(store.Flush());
    EXPECT_EQ(LocalStore(folder.Path()).Progress().TotalXp, 120);
}

TEST_F(LocalStoreTests, KilledAtAnyMomentItLosesNothing) {
    std::minstd_rand random(7);
    std::int64_t last = 0;
    for (int kill = 0; kill < 200; ++kill) {
        int confirmed[2];
        ASSERT_EQ(pipe(confirmed), 0);
        const pid_t writer = fork();
        if (writer == 0) {
            for (LocalStore store(folder.Path());;) {
                store.Keep({.MasterVolume = (store.Progress().Settings.MasterVolume + 1) % 1000});
                const std::int64_t revision = store.Progress().Revision;
                // A revision is reported only once it is saved, so whatever the parent reads from
                // the pipe must be on disk.
                if (!store.IsSaved() || write(confirmed[1], &revision, sizeof revision) != sizeof revision) {
                    // _exit runs no destructors or exit handlers, so the child doesn't clean up a
                    // test that the parent is still running.
                    _exit(1);
                }
            }
        }
        // If the parent kept its writing end, the read loop below would never meet the end of the
        // pipe.
        close(confirmed[1]);
        // Waits 0.5 to about 40.5 milliseconds, so that kills land at different points of a save.
        std::this_thread::sleep_for(std::chrono::microseconds(500 + random() % 40000));
        ::kill(writer, SIGKILL);
        int status = 0;
        waitpid(writer, &status, 0);
        ASSERT_TRUE(WIFSIGNALED(status)) << "saving failed";
        for (std::int64_t revision = 0; read(confirmed[0], &revision, sizeof revision) == sizeof revision;) {
            last = revision;
        }
        close(confirmed[0]);
        const LocalStore found(folder.Path());
        ASSERT_EQ(found.LastTrouble(), Trouble::None);
        // The kill can fall between saving and reporting, so a newer revision than the last
        // reported is fine.
        ASSERT_GE(found.Progress().Revision, last) << "a change that was saved is gone";
        last = found.Progress().Revision;
    }
    // Zero would mean that no child ever got to save, and the rounds proved nothing.
    EXPECT_GT(last, 0);
}

}  // namespace
}  // namespace Ordovan::Platform
