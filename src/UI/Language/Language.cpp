#include "UI/Language/Language.h"

#include <algorithm>
#include <tuple>

#include "Base/Numbers.h"
#include "Base/Text.h"
#include "Definitions/FactionDefinitions.h"

namespace Ordovan::UI {

namespace {

UiLocale& Current() {
    static UiLocale language = UiLocale::En;
    return language;
}

std::string_view KeyOf(Match::SafeRefusal refusal) {
    using Match::SafeRefusal;
    switch (refusal) {
        case SafeRefusal::InsufficientCredits:
            return "command_insufficientCredits";
        case SafeRefusal::MissingPrerequisites:
            return "command_missingPrerequisites";
        case SafeRefusal::InvalidPlacement:
            return "command_invalidPlacement";
        case SafeRefusal::ProducerUnavailable:
            return "command_producerUnavailable";
        case SafeRefusal::AbilityCharging:
            return "command_abilityCharging";
        case SafeRefusal::LowPower:
            return "command_lowPower";
        case SafeRefusal::UnitLimit:
            return "command_unitLimit";
        case SafeRefusal::BuildingLimit:
            return "command_buildingLimit";
        case SafeRefusal::NotForTaking:
            return "command_notForTaking";
        case SafeRefusal::OutOfTheirPower:
            return "command_outOfTheirPower";
        case SafeRefusal::None:
            break;
    }
    return {};
}

/// Which form of a word goes with a number: "1 veteran", "2 veterani", "20 de veterani".
std::size_t FormFor(std::int64_t number) {
    if (number == 1) {
        return 0;
    }
    const std::int64_t tail = number % 100;
    const bool isFew = number == 0 || (tail >= 1 && tail <= 19);
    return CurrentLanguage() == UiLocale::En || isFew ? 1 : 2;
}

/// Puts the right form in each place such as {0|veteran|veterans}.
std::string ChooseForms(std::string text, std::initializer_list<std::string_view> arguments) {
    for (std::size_t bar = text.find('|'); bar != text.npos; bar = text.find('|', bar)) {
        const std::size_t open = text.rfind('{', bar);
        const std::size_t close = text.find('}', bar);
        const auto index = ParseNumber<std::size_t>(std::string_view(text).substr(open + 1, bar - open - 1));
        std::string number(arguments.begin()[index.value()]);
        std::erase_if(number, [](char character) { return character == ',' || character == '.'; });
        std::size_t first = bar + 1;
        for (std::size_t form = FormFor(ParseNumber<std::int64_t>(number).value_or(0)); form > 0; --form) {
            first = text.find('|', first) + 1;
        }
        const std::string word = text.substr(first, std::min(text.find('|', first), close) - first);
        text.replace(open, close + 1 - open, word);
        bar = open;
    }
    return text;
}

}  // namespace

UiLocale CurrentLanguage() {
    return Current();
}

void SetLanguage(UiLocale language) {
    if (std::exchange(Current(), language) != language) {
        LanguageChanged().Raise();
    }
}

Event<>& LanguageChanged() {
    static auto& changed = *new Event<>();
    return changed;
}

std::string Text(std::string_view key, std::initializer_list<std::string_view> arguments) {
    return FormatText(ChooseForms(LocaleDefinitions::GetText(CurrentLanguage(), key), arguments), arguments);
}

bool HasText(std::string_view key) {
    return LocaleDefinitions::TryGet(CurrentLanguage(), key).has_value();
}

std::string Capitals(std::string_view text) {
    std::string capitals;
    for (std::size_t offset = 0; offset < text.size();) {
        const char32_t letter = DecodeUtf8(text, offset).value();
        const bool isLatin = (letter >= U'a' && letter <= U'z') || letter == U'â' || letter == U'î';
        const bool isRomanian = letter == U'ă' || letter == U'ș' || letter == U'ț';
        AppendUtf8(capitals, letter - (isLatin ? 32 : isRomanian ? 1 : 0));
    }
    return capitals;
}

std::string NameOf(Faction faction, std::string_view definitionId) {
    return FactionDefinitions::DisplayName(faction, definitionId, CurrentLanguage());
}

std::string AboutText(Faction faction, std::string_view definitionId) {
    return Text("about_" + std::string(definitionId),
                {NameOf(faction, "Harvester"), NameOf(faction, "ConstructionYard"), NameOf(faction, "MCV")});
}

std::string SaveText(std::string_view trouble) {
    const std::string_view state = trouble == "save_recovered"     ? "saveState_saved"
                                   : trouble == "save_foreign"     ? "saveState_foreign"
                                   : trouble == "save_unavailable" ? "saveState_unavailable"
                                                                   : "saveState_error";
    return Text(state) + "\n" + Text(trouble);
}

std::string RefusalText(Match::SafeRefusal refusal) {
    return Text(KeyOf(refusal));
}

std::string RefusalKey(Match::SafeRefusal refusal, Match::CommandKind order) {
    using enum Match::CommandKind;
    using enum Match::SafeRefusal;
    constexpr std::tuple<Match::CommandKind, Match::SafeRefusal, std::string_view> special[] = {
        {ProduceUnit, UnitLimit, "command_noMoreOfThese"},
        {LoadTransport, ProducerUnavailable, "command_onlySoldiers"},
        {LoadTransport, UnitLimit, "command_noSeat"},
        {LoadTransport, OutOfTheirPower, "command_cantLeave"},
        {AttackTarget, ProducerUnavailable, "command_cantLeave"},
        {AttackStructure, ProducerUnavailable, "command_cantLeave"},
        {EnterStructure, UnitLimit, "command_noRoomInside"},
        {UnloadTransport, ProducerUnavailable, "command_nobodyAboard"},
        {UnloadTransport, InvalidPlacement, "command_noWayOut"},
        {UnloadTransport, MissingPrerequisites, "command_noDecoy"},
        {Move, InvalidPlacement, "command_noWay"},
        {RepairBuilding, InvalidPlacement, "command_nothingToRepair"},
        {RepairBuilding, ProducerUnavailable, "command_inRepair"},
        {Move, OutOfTheirPower, "command_cantLeave"},
        {AttackMove, OutOfTheirPower, "command_cantLeave"},
        {ReverseMove, OutOfTheirPower, "command_cantLeave"},
        {QueueMove, OutOfTheirPower, "command_cantLeave"},
        {Scatter, OutOfTheirPower, "command_cantLeave"},
        {EnterStructure, OutOfTheirPower, "command_cantLeave"}};
    for (const auto& [when, why, key] : special) {
        if (when == order && why == refusal) {
            return std::string(key);
        }
    }
    return std::string(KeyOf(refusal));
}

std::string PointsText(double points) {
    const double whole = std::round(points);
    return ToText(ToIntSaturated(points > 0 ? std::max(1.0, whole) : whole));
}

std::string CreditsText(double amount) {
    const char group = CurrentLanguage() == UiLocale::Ro ? '.' : ',';
    std::string digits = ToText(std::max(0, ToIntSaturated(std::floor(amount))));
    for (auto end = static_cast<std::ptrdiff_t>(digits.size()) - 3; end > 0; end -= 3) {
        digits.insert(static_cast<std::size_t>(end), 1, group);
    }
    return digits;
}

std::string MinutesText(double seconds) {
    const auto whole = static_cast<std::int64_t>(std::ceil(std::max(0.0, seconds)));
    const std::string rest = ToText(whole % 60);
    return ToText(whole / 60) + (rest.size() < 2 ? ":0" : ":") + rest;
}

}  // namespace Ordovan::UI
