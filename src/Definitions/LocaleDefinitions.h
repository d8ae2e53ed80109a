#pragma once

// What the game says, in each of its languages. The texts stand in EnglishTexts.cpp and RomanianTexts.cpp; both hold
// the same keys. Fill the places {0}, {1} of a text with FormatText from Base/Text.h.
//
//     FormatText(LocaleDefinitions::GetText(UiLocale::Ro, "repairCost"), {ToText(price)})

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Ordovan {

enum class UiLocale : std::int32_t { En, Ro };

struct LocaleText {
    std::string_view Id;
    std::string_view Text;
};

/// Throws ArgumentError for a control character, or a line feed where the screen has one line.
void Validate(const LocaleText& text);

namespace LocaleDefinitions {

std::optional<std::string_view> TryGet(UiLocale locale, std::string_view key);
/// The text in this language, else in English, else the key itself.
std::string GetText(UiLocale locale, std::string_view key);
/// By key.
const std::vector<LocaleText>& All(UiLocale locale);

/// The tables as translators write them.
std::vector<LocaleText> EnglishTexts();
std::vector<LocaleText> RomanianTexts();

}  // namespace LocaleDefinitions

}  // namespace Ordovan
