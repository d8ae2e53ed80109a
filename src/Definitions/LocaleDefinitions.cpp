/*
 * Looks up the game's texts by key in one table for each language, and checks each text when its
 * table is built. Both tables are built at the first lookup in either language, so a bad text in
 * one stops lookups in the other too.
 */
#include "Definitions/LocaleDefinitions.h"

#include <algorithm>
#include <array>

#include "Base/Errors.h"
#include "Base/Text.h"
#include "Definitions/DefinitionTable.h"

namespace Ordovan {

namespace {

/// The only texts that are shown on several lines.
constexpr std::array<std::string_view, 5> SeveralLines{"derrickNeutral", "derrickNeutral_syndicate",
                                                       "hub_pvp_global_tile", "modeBlitz", "modeSandbox"};

const DefinitionTable<LocaleText>& Table(UiLocale locale) {
    static const auto& english =
        *new DefinitionTable<LocaleText>("Text not found: ", LocaleDefinitions::EnglishTexts());
    static const auto& romanian =
        *new DefinitionTable<LocaleText>("Text not found: ", LocaleDefinitions::RomanianTexts());
    return locale == UiLocale::Ro ? romanian : english;
}

}  // namespace

void Validate(const LocaleText& text) {
    // The loop has no step of its own: DecodeUtf8 has to move offset on.
    for (std::size_t offset = 0; offset < text.Text.size();) {
        const auto character = DecodeUtf8(text.Text, offset);
        if (character == U'\n') {
            // Tested before the control characters, since a line feed is one of them and would be
            // refused everywhere.
            if (std::ranges::find(SeveralLines, text.Id) == SeveralLines.end()) {
                throw ArgumentError("unexpected line feed in key: " + std::string(text.Id), "strings");
            }
        } else if (!character || IsControlCharacter(*character)) {
            throw ArgumentError("control character in key: " + std::string(text.Id), "strings");
        }
    }
}

namespace LocaleDefinitions {

std::optional<std::string_view> TryGet(UiLocale locale, std::string_view key) {
    const LocaleText* text = Table(locale).TryGet(key);
    return text ? std::optional(text->Text) : std::nullopt;
}

std::string GetText(UiLocale locale, std::string_view key) {
    if (const auto text = TryGet(locale, key)) {
        return std::string(*text);
    }
    // For English this repeats the failed lookup and ends at the key, so a missing text shows on
    // screen as its key.
    return std::string(TryGet(UiLocale::En, key).value_or(key));
}

const std::vector<LocaleText>& All(UiLocale locale) {
    return Table(locale).All();
}

}  // namespace LocaleDefinitions

}  // namespace Ordovan
