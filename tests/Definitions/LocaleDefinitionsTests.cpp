/*
 * Keeps the English and Romanian texts in step: the same ids in the same order, the same places to
 * fill in, and no empty text. Further tests tie the tables to the units and buildings a player can
 * order, and fix how lookup and validation treat unknown keys and control characters.
 */
#include <algorithm>
#include <gtest/gtest.h>
#include <string>

#include "Base/Errors.h"
#include "Definitions/BuildingDefinitions.h"
#include "Definitions/LocaleDefinitions.h"

namespace Ordovan {

using LocaleDefinitions::All;
using LocaleDefinitions::GetText;

namespace {

/// "{0}{1}" for a text with two places, in any order. Forms such as {0|veteran|veterans} each language has as it needs.
std::string Places(std::string_view text) {
    std::vector<std::string> places;
    for (std::size_t open = text.find('{'); open != text.npos; open = text.find('{', open + 1)) {
        const std::string_view place = text.substr(open, text.find('}', open) - open + 1);
        if (place.find('|') == place.npos) {
            places.emplace_back(place);
        }
    }
    // Word order differs between languages: "{1} of {0}" and "{0}: {1}" both end as "{0}{1}". A
    // place used twice counts twice.
    std::ranges::sort(places);
    std::string all;
    for (const std::string& place : places) {
        all += place;
    }
    return all;
}

}  // namespace

TEST(LocaleDefinitions, BothLanguagesSayTheSame) {
    const auto& english = All(UiLocale::En);
    const auto& romanian = All(UiLocale::Ro);
    // This has to stop the test, since the loop reads both tables by the English row count.
    ASSERT_EQ(english.size(), romanian.size());
    for (std::size_t row = 0; row < english.size(); ++row) {
        EXPECT_EQ(english[row].Id, romanian[row].Id);
        EXPECT_EQ(Places(english[row].Text), Places(romanian[row].Text)) << english[row].Id;
        EXPECT_FALSE(english[row].Text.empty() || romanian[row].Text.empty()) << english[row].Id;
    }
}

TEST(LocaleDefinitions, WhateverAMenuOffersIsExplained) {
    const auto check = [](Name id) {
        EXPECT_TRUE(LocaleDefinitions::TryGet(UiLocale::En, "about_" + id.ToString())) << id.Text();
    };
    for (const BuildingDefinition& building : BuildingDefinitions::All()) {
        // Units are checked at every building that produces them, even one the player cannot
        // build; the building's own text is needed only if he can.
        std::ranges::for_each(UnitDefinitions::ProducedAt(building.Id), check);
        if (building.PlayerCanBuild) {
            check(building.Id);
        }
    }
}

TEST(LocaleDefinitions, RomanianUsesCommasBelow) {
    for (const LocaleText& text : All(UiLocale::Ro)) {
        // The letters with a cedilla look almost like those with a comma below but are different
        // characters, so a slip is hard to see by eye.
        for (const char* cedilla : {"ş", "ţ", "Ş", "Ţ"}) {
            EXPECT_EQ(text.Text.find(cedilla), std::string_view::npos) << text.Id;
        }
    }
}

TEST(LocaleDefinitions, AnUnknownKeyIsItsOwnText) {
    EXPECT_EQ(GetText(UiLocale::Ro, "victory"), "VICTORIE");
    EXPECT_EQ(GetText(UiLocale::En, "victory"), "VICTORY");
    // Keys are case-sensitive. GetText falls back to the key itself, while TryGet reports that
    // there is none.
    EXPECT_EQ(GetText(UiLocale::Ro, "Victory"), "Victory");
    EXPECT_EQ(LocaleDefinitions::TryGet(UiLocale::En, "Victory"), std::nullopt);
}

TEST(LocaleDefinitions, LineFeedsOnlyWhereThereIsRoom) {
    EXPECT_NO_THROW(Validate(LocaleText{"modeBlitz", "Blitz\nNo XP"}));
    EXPECT_THROW(Validate(LocaleText{"victory", "Well\ndone"}), ArgumentError);
    // A tab is refused even in a text that may hold a line feed.
    EXPECT_THROW(Validate(LocaleText{"modeBlitz", "Blitz\tNo XP"}), ArgumentError);
}

}  // namespace Ordovan
