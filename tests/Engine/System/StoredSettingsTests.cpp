#include <fstream>
#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Base/TemporaryFolder.h"
#include "Engine/System/StoredSettings.h"

namespace Ordovan::Engine {
namespace {

TEST(StoredSettingsTests, WhatWasFlushedIsThereAtTheNextStart) {
    const TemporaryFolder folder;
    const auto file = folder.Path() / "settings.txt";
    StoredSettings settings(file);
    settings.SetInt("ov.graphicsTier", -2);
    settings.SetFloat("ov.uiScale", 1.1f);
    settings.Flush();
    settings.SetInt("ov.graphicsTier", 7);

    const StoredSettings later(file);
    EXPECT_EQ(later.GetInt("ov.graphicsTier", 0), -2);
    EXPECT_EQ(later.GetFloat("ov.uiScale", 1), 1.1f);
    EXPECT_EQ(later.GetInt("ov.perfOverlay", 5), 5);
}

TEST(StoredSettingsTests, ADamagedValueReadsAsItsDefault) {
    const TemporaryFolder folder;
    const auto file = folder.Path() / "settings.txt";
    std::ofstream(file) << "ov.cameraShake yes\nov.uiScale 1.5\nov.half";
    const StoredSettings settings(file);
    EXPECT_EQ(settings.GetInt("ov.cameraShake", 1), 1);
    EXPECT_EQ(settings.GetFloat("ov.uiScale", 1), 1.5f);
}

TEST(StoredSettingsTests, AFailedFlushMayBeTriedAgain) {
    const TemporaryFolder folder;
    const auto later = folder.Path() / "later";
    StoredSettings settings(later / "settings.txt");
    settings.SetInt("a", 1);
    EXPECT_THROW(settings.Flush(), IoError);
    std::filesystem::create_directory(later);
    settings.Flush();
    EXPECT_EQ(StoredSettings(later / "settings.txt").GetInt("a", 0), 1);
}

}  // namespace
}  // namespace Ordovan::Engine
