#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "Base/Bytes.h"
#include "Base/Sha256.h"

namespace Ordovan {
namespace {

TEST(Bytes, RecordsAreLittleEndianAndReadBack) {
    ByteWriter writer;
    writer.Write<std::uint16_t>(0x1234);
    writer.WriteText("ok");
    writer.Write(-2.5);
    EXPECT_THAT(std::span(writer.Bytes()).first(4), testing::ElementsAre(0x34, 0x12, 'o', 'k'));

    ByteReader reader(writer.Bytes());
    EXPECT_EQ(reader.Read<std::uint16_t>(), 0x1234);
    EXPECT_EQ(reader.ReadBytes(2)[1], 'k');
    EXPECT_EQ(reader.Read<double>(), -2.5);
    EXPECT_EQ(reader.Remaining(), 0u);
}

TEST(Bytes, ShortRecordsAreRefusedAndNothingIsConsumed) {
    const std::vector<std::uint8_t> three{1, 2, 3};
    ByteReader reader(three);
    EXPECT_THROW(reader.Read<std::int32_t>(), FormatError);
    EXPECT_THROW(reader.ReadBytes(static_cast<std::size_t>(-1)), FormatError);
    EXPECT_EQ(reader.Remaining(), 3u);
}

TEST(Sha256, KnownDigests) {
    const std::vector<std::uint8_t> abc{'a', 'b', 'c'};
    EXPECT_EQ(Sha256(abc), "ba7816bf8f01cfea414140de5dae2223b00361a396177a9cb410ff61f20015ad");
    EXPECT_EQ(Sha256({}), "e3b0c44298fc1c149afbf4c8996fb92427ae41e4649b934ca495991b7852b855");
    // Its end needs a block of its own.
    const std::vector<std::uint8_t> full(120, 'a');
    EXPECT_EQ(Sha256(full), "2f3d335432c70b580af0e8e1b3674a7c020d683aa5f73aaaedfdc55af904c21c");
}

}  // namespace
}  // namespace Ordovan
