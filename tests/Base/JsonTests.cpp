#include <gtest/gtest.h>

#include "Base/Errors.h"
#include "Base/Json.h"

namespace Ordovan {
namespace {

Json Read(std::string_view text) {
    return Json::Read(text, 4 << 20);
}

std::string Repeat(std::string_view part, std::size_t times) {
    std::string text;
    for (std::size_t i = 0; i < times; ++i) {
        text += part;
    }
    return text;
}

std::string Nested(std::size_t depth, std::string_view inside) {
    return Repeat("[", depth) + std::string(inside) + Repeat("]", depth);
}

/// An object of "0":0, "1":0 and so on.
std::string ObjectOf(std::size_t members) {
    std::string text = "{";
    for (std::size_t i = 0; i < members; ++i) {
        text += (i ? ",\"" : "\"") + std::to_string(i) + "\":0";
    }
    return text + '}';
}

TEST(JsonTests, WhatIsWrittenReadsBack) {
    const std::string strange = "\"\\/\n\x01 Größe 🛡";
    const std::string text = WriteJson([&](JsonWriter& json) {
        json.Add("text", strange).Add("literal", "a").Add("yes", true).Add("third", 1.0 / 3).Add("tiny", 5e-324);
        json.Add("last", MaxExactInteger).Add("none", std::optional<int>()).Add("some", std::optional(-7));
        json.Add("list", std::vector{1, 2}).Add("endless", std::numeric_limits<double>::infinity());
        json.AddObject("inner", [&] { json.Add("a", 1); }).Add("after", std::vector<std::string>{"x", "y"});
        json.AddObjects("objects", std::vector{3, 4}, [&](int item) { json.Add("item", item); });
    });
    const Json json = Read(text);
    EXPECT_EQ(json["text"].Text(), strange);
    EXPECT_EQ(json["literal"].Text(), "a");
    EXPECT_TRUE(json["yes"].Boolean());
    EXPECT_EQ(json["third"].Number(), 1.0 / 3);
    EXPECT_EQ(json["tiny"].Number(), 5e-324);
    EXPECT_EQ(json["last"].Integer(), MaxExactInteger);
    EXPECT_TRUE(json["none"].IsNull());
    EXPECT_TRUE(json["endless"].IsNull());
    EXPECT_EQ(json["some"].Int(-7, 0), -7);
    EXPECT_EQ(json["list"].Items()[1].Int(), 2);
    EXPECT_EQ(json["inner"]["a"].Int(), 1);
    EXPECT_EQ(json["after"].Items()[1].Text(), "y");
    EXPECT_EQ(json["objects"].Items()[1]["item"].Int(), 4);
}

TEST(JsonTests, ReadsWhatTheGrammarAllows) {
    for (const std::string& text : {
             std::string(" \t\r\n{ \"a\" : [ ] , \"b\" : { } } "),
             std::string("[0,-0,0.5,1e5,1E+5,1e-5,-12.5e-3,1e-400]"),
             std::string(R"(["\u0041\u00e9\/\ud83d\ude00\u0000\b"])"),
             std::string(R"({"a":0,"A":0})"),
             Nested(24, "1"),
             Nested(25, ""),
             '[' + Repeat("0,", 16'383) + "0]",
             ObjectOf(64),
             "{\"" + Repeat("k", 128) + "\":0}",
             '"' + Repeat("x", 8'192) + '"',
             '"' + Repeat("🛡", 4'096) + '"',
             "0." + Repeat("1", 62),
         }) {
        EXPECT_NO_THROW(Read(text)) << text.substr(0, 80);
    }
    // 1 + 10 + 10 * 16'384 = 163'851 values, and what is missing to 180'000.
    const std::string full = '[' + Repeat('[' + Repeat("0,", 16'383) + "0],", 10) + '[' + Repeat("0,", 16'147) + "0";
    EXPECT_NO_THROW(Read(full + "]]"));
    EXPECT_THROW(Read(full + ",0]]"), FormatError);
}

TEST(JsonTests, RefusesEverythingElse) {
    for (const std::string& text : {
             std::string(),
             std::string("\xEF\xBB\xBF{}"),
             std::string("{}\0", 3),
             std::string("{}\0{", 4),
             std::string("{}x"),
             std::string("\f0"),
             std::string("nullx"),
             std::string("True"),
             std::string("[1,]"),
             std::string("[,1]"),
             std::string("{\"a\":1,}"),
             std::string("{\"a\"}"),
             std::string("{'a':1}"),
             std::string("{a:1}"),
             std::string("[1"),
             std::string("// no\n1"),
             std::string("01"),
             std::string("+1"),
             std::string(".5"),
             std::string("1."),
             std::string("1e+"),
             std::string("-"),
             std::string("NaN"),
             std::string("1e400"),
             std::string("\"\t\""),
             std::string(R"("\x41")"),
             std::string(R"("\u041")"),
             std::string(R"("\ud83d")"),
             std::string(R"("\ude00")"),
             std::string(R"("\ud83d\u0041")"),
             std::string("\"\xC0\x80\""),
             std::string("\"\xED\xA0\x80\""),
             std::string(R"({"a":0,"a":0})"),
             Nested(25, "1"),
             Nested(26, ""),
             Nested(100'000, ""),
             '[' + Repeat("0,", 16'384) + "0]",
             ObjectOf(65),
             "{\"" + Repeat("k", 129) + "\":0}",
             '"' + Repeat("x", 8'193) + '"',
             '"' + Repeat("🛡", 4'097) + '"',
             "0." + Repeat("1", 63),
         }) {
        EXPECT_THROW(Read(text), FormatError) << testing::PrintToString(text.substr(0, 80));
    }
    EXPECT_NO_THROW(Json::Read("123", 3));
    EXPECT_THROW(Json::Read("123", 2), FormatError);
}

TEST(JsonTests, AValueIsOnlyWhatItWasWrittenAs) {
    const Json json = Read(R"({"whole":5,"point":5.0,"power":5e0,"text":"5","minus":-0,"long":9223372036854775808})");
    EXPECT_EQ(json["whole"].Integer(5, 5), 5);
    EXPECT_EQ(json["whole"].Number(), 5.0);
    EXPECT_EQ(json["minus"].Integer(), 0);
    EXPECT_TRUE(std::signbit(json["minus"].Number()));
    for (const char* key : {"point", "power", "text", "long"}) {
        EXPECT_THROW(json[key].Integer(), FormatError) << key;
    }
    EXPECT_THROW(json["whole"].Integer(6), FormatError);
    EXPECT_THROW(json["whole"].Number(0, 4.9), FormatError);
    EXPECT_THROW(json["whole"].Text(), FormatError);
    EXPECT_THROW(json["text"].Text(0), FormatError);
    EXPECT_THROW(json["text"].Boolean(), FormatError);
    EXPECT_THROW(json["text"].Items(), FormatError);
    EXPECT_THROW(json["text"]["a"], FormatError);
    EXPECT_THROW(json["absent"], FormatError);
}

TEST(JsonTests, AnObjectHasWhatIsExpected) {
    const Json json = Read(R"({"b":1,"a":null})");
    EXPECT_NO_THROW(json.Expect({"a", "b"}));
    EXPECT_NO_THROW(json.Expect({"a"}, {"b", "c"}));
    EXPECT_THROW(json.Expect({"a"}), FormatError);
    EXPECT_THROW(json.Expect({"a"}, {"c"}), FormatError);
    EXPECT_THROW(json.Expect({"a", "b", "c"}), FormatError);
    EXPECT_TRUE(json.HasOnly({"a", "b", "c"}));
    EXPECT_FALSE(json.HasOnly({"a"}));
    EXPECT_TRUE(json.Find("a")->IsNull());
    EXPECT_EQ(json.Find("c"), nullptr);
}

}  // namespace
}  // namespace Ordovan
