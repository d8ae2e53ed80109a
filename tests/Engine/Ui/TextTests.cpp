#include "Base/Errors.h"
#include "Engine/Ui/UiFixture.h"

namespace Ordovan::Engine {
namespace {

class TextTests : public UiFixture {
protected:
    /// What stands on each line.
    std::vector<std::string> Break(std::string_view text, float width) {
        SizedFont& font = ui.Fonts().At({}, 14);
        const TextLines lines = BreakLines(text, font, width);
        std::vector<std::string> result;
        for (const TextLines::Line& line : lines.Lines) {
            const auto offsetOf = [&](std::uint32_t glyph) {
                return glyph < lines.Glyphs.size() ? lines.Glyphs[glyph].Offset : text.size();
            };
            result.emplace_back(
                text.substr(offsetOf(line.First), offsetOf(line.First + line.Count) - offsetOf(line.First)));
            EXPECT_TRUE(line.Width <= width + 1 || line.Count == 1) << result.back();
        }
        return result;
    }
};

TEST_F(TextTests, LinesBreakAfterBlanksAndLongWordsAnywhere) {
    using testing::ElementsAre;
    const float word = canvas.Add<Label>("Label").Measure("tanks").x;
    EXPECT_THAT(Break("Build more tanks", 1000), ElementsAre("Build more tanks"));
    EXPECT_THAT(Break("Build more tanks", word + 2), ElementsAre("Build ", "more ", "tanks"));
    EXPECT_THAT(Break("Build   ", word + 2), ElementsAre("Build   ")) << "blanks hang over the end";
    EXPECT_THAT(Break("One\n\nTwo", 1000), testing::SizeIs(3));
    EXPECT_THAT(Break("BuildBuildBuild", word + 2), testing::SizeIs(testing::Ge(3u)));
    EXPECT_THAT(Break("ab", 1), ElementsAre("a", "b"));
    EXPECT_THAT(Break("", 100), ElementsAre(""));
}

TEST_F(TextTests, TheBuiltInFontHasEveryLetterOfTheGame) {
    SizedFont& font = ui.Fonts().At({}, 14);
    for (const char32_t letter : std::u32string_view(U"·—…•×→▸◂≡✕ăâîșțĂÂÎȘȚ")) {
        EXPECT_NE(font.Find(letter).Index, 0u) << static_cast<unsigned>(letter);
    }
}

TEST_F(TextTests, MeasuresFollowTheTextAndHoldAtEveryScale) {
    Label& label = canvas.Add<Label>("Label", {}, "Harvesters");
    EXPECT_GT(label.Measure("Harvesters unload").x, label.PreferredWidth());
    EXPECT_LT(label.Measure("AV").x, label.Measure("A").x + label.Measure("V").x) << "kerning";
    const float width = label.PreferredWidth();
    for (const float scale : {0.75f, 1.3f, 2.0f, 3.0f}) {
        ui.SetScale(scale);
        EXPECT_NEAR(label.PreferredWidth(), width, width * 0.05f);
        label.SetSize({label.PreferredWidth(), 20});
        EXPECT_LT(label.PreferredHeight(label.Size().x), 20) << "a text fits the width that it prefers";
    }
}

TEST_F(TextTests, BestFitShrinksUntilTheTextFitsAndNoFurther) {
    const auto pixelsFor = [&](std::string_view text, Vector2 area) {
        const TextStyle style{.Size = 28, .SmallestSize = 14};
        return Typeset(ui.Fonts(), text, style, 1, area).Font->Pixels();
    };
    EXPECT_EQ(pixelsFor("VANGUARD", {400, 40}), 28);
    const int fitted = pixelsFor("VANGUARD", {110, 40});
    EXPECT_GT(fitted, 14);
    EXPECT_LT(fitted, 28);
    EXPECT_EQ(pixelsFor("VANGUARD VANGUARD VANGUARD", {60, 20}), 14);
}

TEST_F(TextTests, TruncationLeavesOutLinesWithoutRoom) {
    const auto shown = [&](bool truncate, float height) {
        return Typeset(ui.Fonts(), "1\n2\n3\n4", TextStyle{.Size = 14, .Truncate = truncate}, 1, {100, height})
            .ShownLines;
    };
    EXPECT_EQ(shown(true, 36), 2u);
    EXPECT_EQ(shown(true, 4), 1u) << "something is always read";
    EXPECT_EQ(shown(false, 4), 4u);
}

TEST_F(TextTests, AFontWithoutALetterTakesItFromTheBuiltInOne) {
    const std::string folder = "/usr/share/fonts/truetype/dejavu/";
    EXPECT_THROW(ui.LoadFont({.Regular = folder + "Missing.ttf"}), IoError);
    Font& font = ui.LoadFont({.Regular = folder + "DejaVuSansMono.ttf"});
    SizedFont& mono = ui.Fonts().At({.Font = font}, 14);
    EXPECT_EQ(mono.Find('i').Advance, mono.Find('W').Advance);
    SizedFont& bold = ui.Fonts().At({.Font = font, .Bold = true}, 14);
    EXPECT_TRUE(bold.Find('W').Style.MadeBold);
}

}  // namespace
}  // namespace Ordovan::Engine
