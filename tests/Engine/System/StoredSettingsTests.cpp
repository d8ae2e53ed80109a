/*
 * Tests the settings that the game keeps in a text file between runs. A test usually sets values,
 * flushes them and opens a second StoredSettings on the same temporary folder, which stands for
 * the next start. Values that were not flushed are lost, and several objects or processes may
 * share one folder without undoing each other's changes.
 */
#include <fstream>
#include <gtest/gtest.h>
#include <sys/wait.h>
#include <unistd.h>

#include "Base/Errors.h"
#include "Base/TemporaryFolder.h"
#include "Engine/System/StoredSettings.h"

namespace Ordovan::Engine {
namespace {

TEST(StoredSettingsTests, WhatWasFlushedIsThereAtTheNextStart) {
    const TemporaryFolder folder;
    StoredSettings settings(folder.Path());
    settings.SetInt("ov.graphicsTier", -2);
    settings.SetFloat("ov.uiScale", 1.1f);
    settings.SetText("ov.server", "friend.example:7717#key");
    settings.Flush();
    // Set after the flush, so the next start must still read -2.
    settings.SetInt("ov.graphicsTier", 7);

    const StoredSettings later(folder.Path());
    EXPECT_EQ(later.GetInt("ov.graphicsTier", 0), -2);
    EXPECT_EQ(later.GetFloat("ov.uiScale", 1), 1.1f);
    EXPECT_EQ(later.GetText("ov.server"), "friend.example:7717#key");
    // This key was never written, so the default comes back.
    EXPECT_EQ(later.GetInt("ov.perfOverlay", 5), 5);
}

TEST(StoredSettingsTests, TwoWindowsKeepWhatEachHasChanged) {
    const TemporaryFolder folder;
    StoredSettings one(folder.Path());
    StoredSettings other(folder.Path());
    one.SetInt("music", 3);
    one.SetInt("tier", 1);
    one.Flush();
    // This object was opened before the other one wrote anything, yet its flush must keep the
    // music value in the file.
    other.SetInt("tier", 2);
    other.Flush();
    one.SetInt("voices", 4);
    one.Flush();
    const StoredSettings later(folder.Path());
    EXPECT_EQ(later.GetInt("music", 0), 3);
    // The last flush of the first object must write only what changed since its previous one. Its
    // own old tier of 1 would otherwise replace the 2.
    EXPECT_EQ(later.GetInt("tier", 0), 2);
    EXPECT_EQ(later.GetInt("voices", 0), 4);
}

TEST(StoredSettingsTests, GamesThatWriteAtTheSameMomentLoseNothing) {
    const TemporaryFolder folder;
    constexpr int Games = 8;
    constexpr int Choices = 20;
    std::vector<pid_t> games;
    for (int game = 0; game < Games; ++game) {
        // Real processes are needed here, as a lock inside one process would not show whether
        // reading, merging and writing the file is one step for everyone.
        games.push_back(fork());
        if (games.back() == 0) {
            StoredSettings settings(folder.Path());
            for (int choice = 0; choice < Choices; ++choice) {
                // Each game has its own block of 20 keys: choice 5 of game 3 writes key 65. A
                // missing key therefore means that one game overwrote another's flush.
                settings.SetInt(std::to_string(game * Choices + choice), 1);
                settings.Flush();
            }
            // Leaves without running destructors or exit handlers, so the child does not clean up
            // the folder that the parent and the others still use.
            _exit(0);
        }
    }
    for (const pid_t game : games) {
        // Begins as 1, so that a failed wait does not look like a game that ended well.
        int status = 1;
        waitpid(game, &status, 0);
        EXPECT_EQ(status, 0);
    }
    const StoredSettings later(folder.Path());
    for (int choice = 0; choice < Games * Choices; ++choice) {
        EXPECT_EQ(later.GetInt(std::to_string(choice), 0), 1) << choice;
    }
}

TEST(StoredSettingsTests, ADamagedValueReadsAsItsDefault) {
    const TemporaryFolder folder;
    // One line has a word where a number is expected, and the last has neither a value nor a line
    // end. The good line between them must still be read.
    std::ofstream(folder.Path() / "settings.txt") << "ov.cameraShake yes\nov.uiScale 1.5\nov.half";
    const StoredSettings settings(folder.Path());
    EXPECT_EQ(settings.GetInt("ov.cameraShake", 1), 1);
    EXPECT_EQ(settings.GetFloat("ov.uiScale", 1), 1.5f);
}

TEST(StoredSettingsTests, AFailedFlushMayBeTriedAgain) {
    const TemporaryFolder folder;
    const auto later = folder.Path() / "later";
    StoredSettings settings(later);
    settings.SetInt("a", 1);
    // The folder does not exist yet, and Flush does not create it. The change must stay pending,
    // because the second Flush succeeds without another SetInt.
    EXPECT_THROW(settings.Flush(), IoError);
    std::filesystem::create_directory(later);
    settings.Flush();
    EXPECT_EQ(StoredSettings(later).GetInt("a", 0), 1);
}

TEST(StoredSettingsTests, WithoutAFolderNothingIsKept) {
    StoredSettings settings{{}};
    settings.SetInt("a", 1);
    // With an empty path this neither throws nor stores anything that the next object could find.
    settings.Flush();
    EXPECT_EQ(StoredSettings{{}}.GetInt("a", 0), 0);
}

}  // namespace
}  // namespace Ordovan::Engine
