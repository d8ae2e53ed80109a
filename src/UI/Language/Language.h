#pragma once

// What panels say, in the language of the player. Texts stand in Definitions/EnglishTexts.cpp and RomanianTexts.cpp.
//
//     label.SetText(Text("incomeLine", {ToText(income)}));       // "Income: +12 credits/sec"
//     listening_ = LanguageChanged().Subscribe([this] { Refresh(); });
//
// What a panel says once and for all is a Phrase, which follows the language by itself.

#include <initializer_list>
#include <string>
#include <string_view>

#include "Base/Event.h"
#include "Definitions/Faction.h"
#include "Definitions/LocaleDefinitions.h"
#include "Match/Commands/Commands.h"

namespace Ordovan::UI {

UiLocale CurrentLanguage();
void SetLanguage(UiLocale language);
Event<>& LanguageChanged();

/// The text of a key with its places {0}, {1} filled in. What has no text stands for itself.
std::string Text(std::string_view key, std::initializer_list<std::string_view> arguments = {});
bool HasText(std::string_view key);

/// In capital letters, those of Romanian too.
std::string Capitals(std::string_view text);

/// What the player calls a unit or a building.
std::string NameOf(Faction faction, std::string_view definitionId);
/// What it is for, in a sentence. Some speak of the harvester or of the yard.
std::string AboutText(Faction faction, std::string_view definitionId);
/// Whether the player's profile is kept, and why not. `trouble` is the text on the latter.
std::string SaveText(std::string_view trouble);
/// Why an order was refused; empty when it wasn't.
std::string RefusalText(Match::SafeRefusal refusal);
/// Of a text that fits the order: a full transport isn't a full army.
std::string RefusalKey(Match::SafeRefusal refusal, Match::CommandKind order);
/// What a unit or a building has of something, everywhere alike: 42.5 is "43". Whoever still lives has at least "1".
std::string PointsText(double points);
/// Whole credits, never below 0: "1,234", or "1.234" in Romanian.
std::string CreditsText(double amount);
/// Begun seconds as minutes and seconds: 60.2 is "1:01".
std::string MinutesText(double seconds);

}  // namespace Ordovan::UI
