#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Base/Files.h"
#include "Base/TemporaryFolder.h"

namespace Ordovan {
namespace {

using Bytes = std::vector<std::uint8_t>;

class FilesTests : public testing::Test {
protected:
    TemporaryFolder folder;
    const std::filesystem::path current = folder.Path() / "current";
    const std::filesystem::path fresh = folder.Path() / "fresh";
    const std::filesystem::path backup = folder.Path() / "backup";
};

TEST_F(FilesTests, ReadsNoMoreThanTheLimit) {
    const Bytes bytes(100'000, 7);
    WriteFileDurably(current, bytes);
    EXPECT_EQ(ReadFile(current, 1'000'000), bytes);
    EXPECT_EQ(ReadFile(current, 70'000), Bytes(70'000, 7));
    WriteFileDurably(current, Bytes{1});
    EXPECT_EQ(ReadFile(current, 10), Bytes{1});
}

TEST_F(FilesTests, AMissingFileIsNoErrorButAnUnreadableOneIs) {
    EXPECT_EQ(ReadFile(current, 10), std::nullopt);
    EXPECT_THROW(ReadFile(folder.Path(), 10), IoError);
    EXPECT_THROW(WriteFileDurably(folder.Path() / "none" / "file", Bytes{1}), IoError);
    EXPECT_THROW(ReplaceFile(fresh, current), IoError);
}

TEST_F(FilesTests, ReplacingKeepsTheFormerFileAsTheBackup) {
    for (std::uint8_t version = 1; version <= 3; ++version) {
        WriteFileDurably(fresh, Bytes{version});
        ReplaceFile(fresh, current, backup);
        EXPECT_EQ(ReadFile(current, 10), Bytes{version});
        EXPECT_EQ(ReadFile(backup, 10), version == 1 ? std::nullopt : std::optional(Bytes{std::uint8_t(version - 1)}));
    }
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.Path()), {}), 2);
}

TEST_F(FilesTests, AFailedReplacementLeavesTheCurrentFile) {
    WriteFileDurably(current, Bytes{1});
    EXPECT_THROW(ReplaceFile(fresh, current, backup), IoError);
    EXPECT_EQ(ReadFile(current, 10), Bytes{1});
    EXPECT_EQ(ReadFile(backup, 10), std::nullopt);
}

}  // namespace
}  // namespace Ordovan
