#include <gtest/gtest.h>

#include "Base/Text.h"

namespace Ordovan {
namespace {

TEST(Text, EveryLengthOfCharacterSurvivesEncoding) {
    for (const char32_t character :
         {U'\0', U'\x7F', U'\x80', U'\x7FF', U'\x800', U'\xD7FF', U'\xE000', U'\xFFFF', U'\x10000', U'\x10FFFF'}) {
        std::string text;
        AppendUtf8(text, character);
        std::size_t offset = 0;
        EXPECT_EQ(DecodeUtf8(text, offset), character);
        EXPECT_EQ(offset, text.size());
    }
}

TEST(Text, RefusesBytesThatAreNotUtf8) {
    const std::string_view wrong[] = {
        "\x80",              // a following byte alone
        "\xC3",              // cut off
        "\xE2\x82",          // cut off later
        "\xC3(",             // followed by something else
        "\xC0\x80",          // two bytes for one
        "\xE0\x80\xAF",      // three bytes for one
        "\xF0\x8F\xBF\xBF",  // four bytes for three
        "\xED\xA0\x80",      // half of a pair
        "\xF4\x90\x80\x80",  // beyond the last character
        "\xFF",
    };
    for (const std::string_view text : wrong) {
        EXPECT_FALSE(IsValidUtf8(text)) << testing::PrintToString(text);
        EXPECT_FALSE(IsValidUtf8("ok " + std::string(text)));
    }
    EXPECT_TRUE(IsValidUtf8("Größe 5 € 🛡"));
}

TEST(Text, LengthCountsUtf16Units) {
    EXPECT_EQ(Utf16Length(""), 0u);
    EXPECT_EQ(Utf16Length("Größe €"), 7u);
    EXPECT_EQ(Utf16Length("🛡a"), 3u);
    EXPECT_EQ(Utf16Length("a\xFF\xE2\x82z"), 5u);
}

TEST(Text, NumbersReadAsPeopleWriteThem) {
    EXPECT_EQ(ToText(100000.0), "100000");
    EXPECT_EQ(ToText(0.1), "0.1");
    EXPECT_EQ(ToText(-0.00001), "-0.00001");
    EXPECT_EQ(ToText(1e15), "1e+15");
    EXPECT_EQ(ToText(std::uint64_t{18446744073709551615u}), "18446744073709551615");
    EXPECT_EQ(ToText(2.5, 2), "2.50");
    for (const double value : {1.0 / 3, 999999999999999.9, 1.2345678901234567e-5, 5e-324, 1.7976931348623157e308}) {
        EXPECT_EQ(ParseNumber<double>(ToText(value)), value);
    }
}

TEST(Text, ParsesOnlyWholeNumbersThatFit) {
    EXPECT_EQ(ParseNumber<int>("-12"), -12);
    EXPECT_EQ(ParseNumber<double>("2.5e1"), 25.0);
    for (const std::string_view text : {"", " 1", "1 ", "+1", "1x", "2147483648", "1.5"}) {
        EXPECT_EQ(ParseNumber<int>(text), std::nullopt) << text;
    }
    for (const std::string_view text : {"inf", "-nan", "1e999", "1,5"}) {
        EXPECT_EQ(ParseNumber<double>(text), std::nullopt) << text;
    }
}

TEST(Text, FormatFillsNumberedPlaces) {
    EXPECT_EQ(FormatText("{1} beats {0}, {1}!", {"red", "blue"}), "blue beats red, blue!");
    EXPECT_EQ(FormatText("{0} {2} {} {name} {-1} {", {"a", "b"}), "a {2} {} {name} {-1} {");
    EXPECT_EQ(FormatText("{{0}}", {"a"}), "{a}");
    EXPECT_EQ(FormatText("{0}", {"{0}"}), "{0}");
}

TEST(TextTests, TrimmedTextKeepsWhatIsInside) {
    EXPECT_EQ(Trim(" \r\n a b\t"), "a b");
    EXPECT_EQ(Trim(" \n"), "");
    EXPECT_EQ(Trim("\uFEFF\u2068 \u00E0\u00A0b\u2069\r\n\u200B"), "\u00E0\u00A0b") << "what nobody sees";
}

}  // namespace
}  // namespace Ordovan
