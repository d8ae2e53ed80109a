#include "UI/Language/Language.h"

#include <algorithm>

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
        case SafeRefusal::OnCrystal:
            return "command_onCrystal";
        case SafeRefusal::TooCloseToBuilding:
            return "command_tooClose";
        case SafeRefusal::TooFarFromBase:
            return "command_tooFar";
        case SafeRefusal::None:
            break;
    }
    return {};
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
    return FormatText(LocaleDefinitions::GetText(CurrentLanguage(), key), arguments);
}

std::string NameOf(Faction faction, std::string_view definitionId) {
    return FactionDefinitions::DisplayName(faction, definitionId, CurrentLanguage());
}

std::string RefusalText(Match::SafeRefusal refusal) {
    return Text(KeyOf(refusal));
}

std::string CreditsText(double amount) {
    std::string digits = ToText(std::max(0, ToIntSaturated(std::floor(amount))));
    for (auto end = static_cast<std::ptrdiff_t>(digits.size()) - 3; end > 0; end -= 3) {
        digits.insert(static_cast<std::size_t>(end), 1, ',');
    }
    return digits;
}

std::string MinutesText(double seconds) {
    const auto whole = static_cast<std::int64_t>(std::ceil(std::max(0.0, seconds)));
    const std::string rest = ToText(whole % 60);
    return ToText(whole / 60) + (rest.size() < 2 ? ":0" : ":") + rest;
}

}  // namespace Ordovan::UI
