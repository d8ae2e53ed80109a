#include <csignal>
#include <fstream>
#include <gtest/gtest.h>
#include <random>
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
    std::string Read(const char* file) const {
        std::ifstream stream(folder.Path() / file);
        return {std::istreambuf_iterator<char>(stream), {}};
    }
    /// Two changes, one after the other.
    void SaveTwice() {
        LocalStore store(folder.Path());
        store.Progress.TotalXp = 100;
        ++store.Progress.Revision;
        ASSERT_TRUE(store.Flush());
        store.Progress.CompleteTraining();
        ASSERT_TRUE(store.Flush());
    }

    TemporaryFolder folder;
};

TEST_F(LocalStoreTests, KeepsWhatThePlayerHas) {
    SaveTwice();
    const LocalStore next(folder.Path());
    EXPECT_TRUE(next.Progress.TrainingCompleted);
    EXPECT_EQ(next.Progress.Level(), 2);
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
        EXPECT_EQ(store.Progress.TotalXp, 100);
        EXPECT_FALSE(store.Progress.TrainingCompleted);
        ASSERT_TRUE(store.Flush());
        EXPECT_EQ(LocalStore(folder.Path()).Progress.TotalXp, 100);
    }
    EXPECT_EQ(Read("profile.corrupt.json"), whole.substr(0, 5)) << "the damaged one is moved aside";
}

TEST_F(LocalStoreTests, TheProfileOfANewerGameIsLeftAlone) {
    for (const std::string text : {R"({"schemaVersion":2,"kind":"ov.localProfile"})", R"({"schemaVersion":2,"ki)"}) {
        Spoil("profile.json", text);
        LocalStore store(folder.Path());
        EXPECT_EQ(store.LastTrouble(), Trouble::Foreign);
        store.Progress.CompleteTraining();
        EXPECT_FALSE(store.Flush());
        EXPECT_EQ(Read("profile.json"), text);
    }
}

TEST_F(LocalStoreTests, AFailedSaveIsTriedAgain) {
    SaveTwice();
    LocalStore store(folder.Path());
    ++store.Progress.Revision;
    std::filesystem::create_directory(folder.Path() / "profile.json.tmp");
    EXPECT_FALSE(store.Flush());
    EXPECT_EQ(store.LastTrouble(), Trouble::WriteFailed);
    EXPECT_EQ(LocalStore(folder.Path()).Progress.TotalXp, 100);
    std::filesystem::remove(folder.Path() / "profile.json.tmp");
    EXPECT_TRUE(store.Flush());
    EXPECT_EQ(store.LastTrouble(), Trouble::None);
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
                ++store.Progress.Revision;
                if (!store.Flush() ||
                    write(confirmed[1], &store.Progress.Revision, sizeof(std::int64_t)) != sizeof(std::int64_t)) {
                    _exit(1);
                }
            }
        }
        close(confirmed[1]);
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
        ASSERT_GE(found.Progress.Revision, last) << "a change that was saved is gone";
        last = found.Progress.Revision;
    }
    EXPECT_GT(last, 0);
}

}  // namespace
}  // namespace Ordovan::Platform
