#include "Base/Enums.h"
#include "UI/Language/Language.h"
#include "UI/Look/LookFixture.h"

namespace Ordovan::UI {
namespace {

class LanguageTests : public LookFixture {
protected:
    ~LanguageTests() override { SetLanguage(UiLocale::En); }
};

TEST_F(LanguageTests, PhrasesFollowTheLanguage) {
    Phrase& phrase = look.AddPhrase(canvas, Type::Title, "victory");
    Phrase& number = look.AddPhrase(canvas, Type::Title, "");
    number.SetText("12");
    EXPECT_EQ(phrase.GetText(), "VICTORY");
    SetLanguage(UiLocale::Ro);
    EXPECT_EQ(phrase.GetText(), "VICTORIE");
    EXPECT_EQ(number.GetText(), "12");
    // Such as seconds in place of a word, until it is ready.
    phrase.SetText("3");
    SetLanguage(UiLocale::En);
    EXPECT_EQ(phrase.GetText(), "3");
    phrase.SetKey("victory");
    EXPECT_EQ(phrase.GetText(), "VICTORY");
    SetLanguage(UiLocale::Ro);
    EXPECT_EQ(Text("hub_roster_count", {"1", "2"}), "Jucători: 1/2");
}

TEST_F(LanguageTests, WordsGoWithTheirNumber) {
    EXPECT_EQ(Text("veterans", {"1"}), "(1 veteran)");
    EXPECT_EQ(Text("veterans", {"21"}), "(21 veterans)");
    SetLanguage(UiLocale::Ro);
    for (const auto& [number, words] : {std::pair("1", "1 victorie"),
                                        {"0", "0 victorii"},
                                        {"19", "19 victorii"},
                                        {"20", "20 de victorii"},
                                        {"101", "101 victorii"},
                                        {"1.200", "1.200 de victorii"}}) {
        EXPECT_EQ(Text("profileModeStats", {"AI", number, "2"}), "AI: " + std::string(words) + ", 2 înfrângeri");
    }
}

TEST_F(LanguageTests, CapitalsAreThoseOfBothLanguages) {
    EXPECT_EQ(Capitals("Online Commander [Alpha] · 3×"), "ONLINE COMMANDER [ALPHA] · 3×");
    EXPECT_EQ(Capitals("ăâîșț ĂÂÎȘȚ"), "ĂÂÎȘȚ ĂÂÎȘȚ");
}

TEST_F(LanguageTests, EveryRefusalIsExplained) {
    for (const Match::SafeRefusal refusal : AllOf<Match::SafeRefusal>()) {
        const std::string text = RefusalText(refusal);
        EXPECT_EQ(text.empty(), refusal == Match::SafeRefusal::None);
        EXPECT_FALSE(text.starts_with("command_")) << text;
        for (const Match::CommandKind order : AllOf<Match::CommandKind>()) {
            EXPECT_FALSE(Text(RefusalKey(refusal, order)).starts_with("command_"));
        }
    }
    EXPECT_EQ(Text(RefusalKey(Match::SafeRefusal::UnitLimit, Match::CommandKind::LoadTransport)),
              "All seats are taken");
    using enum Match::CommandKind;
    for (const Match::CommandKind attack : {AttackTarget, AttackStructure}) {
        EXPECT_EQ(RefusalKey(Match::SafeRefusal::ProducerUnavailable, attack),
                  RefusalKey(Match::SafeRefusal::OutOfTheirPower, Move))
            << "soldiers who are inside something";
    }
}

TEST_F(LanguageTests, CreditsAreWholeAndGrouped) {
    for (const auto& [amount, text] :
         {std::pair(1234.9, "1,234"), {-5.0, "0"}, {0.99, "0"}, {1000000.0, "1,000,000"}, {999.0, "999"}}) {
        EXPECT_EQ(CreditsText(amount), text);
    }
    SetLanguage(UiLocale::Ro);
    EXPECT_EQ(CreditsText(1234567), "1.234.567");
}

TEST_F(LanguageTests, PointsAreRoundedAndTheLivingHaveSome) {
    for (const auto& [points, text] : {std::pair(42.5, "43"), {42.4, "42"}, {0.01, "1"}, {0.0, "0"}, {-30.0, "-30"}}) {
        EXPECT_EQ(PointsText(points), text);
    }
}

}  // namespace
}  // namespace Ordovan::UI
