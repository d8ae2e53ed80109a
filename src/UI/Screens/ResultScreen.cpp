#include "UI/Screens/ResultScreen.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "Base/Enums.h"
#include "Base/Text.h"
#include "UI/Screens/MatchResult.h"

namespace Ordovan::UI {

using namespace Engine;
using Match::MatchKind;

namespace {

struct Headline {
    std::string_view Key;
    Color Tone;
};

/// Else somebody left or never came before anything could happen, and there was no battle to win or lose. Or nobody can
/// tell the player how it ended.
bool WasPlayed(const MatchReport& report) {
    return !report.IsOnline || (report.Seconds >= 1 && report.Verdict);
}

Headline HeadlineOf(const MatchReport& report) {
    if (!WasPlayed(report)) {
        return {"result_unplayed", Palette::Bright};
    }
    if (report.Verdict) {
        return {MatchResultPresenter::GetOutcomeTitle(report.Verdict->Outcome),
                MatchResultPresenter::GetOutcomeColor(report.Verdict->Outcome)};
    }
    return {report.Kind == MatchKind::Training ? "training_final_title" : "hub_sandbox", Palette::Bright};
}

/// Empty where the outcome says it all.
std::string_view ReasonOf(const MatchReport& report) {
    if (!report.Verdict) {
        return report.IsOnline ? "result_away" : report.Kind == MatchKind::Training ? "training_final_body" : "";
    }
    if (report.Verdict->Reason == "bases") {
        return report.Verdict->Outcome == Match::MatchOutcome::Victory ? "blitz_reason_bases" : "";
    }
    if (report.Verdict->Reason == "abandon" && report.Verdict->Outcome == Match::MatchOutcome::Victory) {
        // Those who have left are named below.
        return "";
    }
    constexpr std::pair<std::string_view, std::string_view> reasons[] = {{"timeout", "blitz_reason_timeout"},
                                                                         {"abandon", "blitz_reason_abandon"},
                                                                         {"connection", "result_connection"},
                                                                         {"absent", "result_absent"}};
    const auto found =
        std::ranges::find(reasons, report.Verdict->Reason, &std::pair<std::string_view, std::string_view>::first);
    return found == std::end(reasons) ? "" : found->second;
}

std::string RewardText(const MatchReport::Reward& reward) {
    constexpr EnumTable<Match::LocalAwardStatus, std::string_view> refusals{
        {"", "profileRewardNone", "reward_unfinished", "reward_duplicate", "reward_dailyLimit", "reward_clock",
         "reward_overflow", "reward_invalid"}};
    if (reward.Status != Match::LocalAwardStatus::Awarded) {
        return Text(refusals[reward.Status]);
    }
    const std::string xp = ToText(reward.Xp);
    const std::string gain =
        reward.LevelBefore == reward.LevelAfter
            ? Text("profileRewardXp", {xp})
            : Text("profileRewardLevelUp", {xp, ToText(reward.LevelBefore), ToText(reward.LevelAfter)});
    return Text("reward_local", {gain});
}

/// A number, and below it what it counts.
void AddFact(const Look& look, Element& row, std::string_view key, const std::string& value) {
    Image& box = look.AddBox(row);
    // Phones are low.
    const float margin = look.Touch ? 4.0f : 5.0f;
    box.SetLayout(StackLayout{.Padding = {6, 6, margin, margin}, .Align = Anchor::Center, .ExpandWidth = true});
    box.SetSizeHint({.PreferredWidth = 0, .FlexibleWidth = 1});
    Label& number = look.AddLabel(box, look.Touch ? Type::SmallFigure : Type::Figure);
    number.SetText(value);
    number.SetAlign(Anchor::Center);
    look.AddPhrase(box, Type::Caption, key).SetAlign(Anchor::Center);
}

}  // namespace

ResultScreen::ResultScreen(const Look& look, const MatchReport& report, Actions actions)
    : canvas_(look.AddCanvas("Result", Layer::Screens)), actions_(std::move(actions)) {
    // The size of a phone, however it is held.
    Image& panel = look.AddSheet(look.AddScrim(*canvas_), Placement::At(Anchor::Center, {0, 0}, {380, 0}));
    Element& texts = look.AddColumn(panel);
    AddTexts(look, texts, report);
    const bool isLesson = report.Kind == MatchKind::Training;
    Element* row = nullptr;
    // Two side by side; of three, the first one stands alone.
    std::size_t most = actions_.PlayAgain && !isLesson ? 1 : 2;
    const auto addButton = [&](std::string_view text, const std::function<void()>& action, ButtonKind kind) {
        if (!row || row->Children().size() == most) {
            most = row ? 2 : most;
            row = &look.AddRow(panel);
        }
        PushButton& button = look.AddButton(*row, text, action, kind);
        button.Share();
        if (kind == ButtonKind::Primary) {
            look.Ui.BringGamepad(button);
        }
    };
    if (isLesson) {
        addButton("training_final_easyAi", actions_.PlayOn, ButtonKind::Primary);
    }
    if (actions_.PlayAgain) {
        addButton(isLesson ? "training_final_replay" : "solo_replay", actions_.PlayAgain,
                  isLesson ? ButtonKind::Plain : ButtonKind::Primary);
    } else {
        addButton("lobby_onlineProfile", actions_.OpenProgress, ButtonKind::Primary);
    }
    addButton("hub_return", actions_.Leave, ButtonKind::Plain);
    if (actions_.PlayAgain) {
        addButton(report.IsOnline ? "lobby_onlineProfile" : "profileOpen",
                  report.IsOnline ? actions_.OpenProgress : actions_.OpenProfile, ButtonKind::Quiet);
    }
    canvas_->KeepPlaced([this, &panel, &texts, roomy = std::get<StackLayout>(panel.GetLayout())] {
        // On the lowest phones, everything moves together.
        const bool isLow = canvas_->SafeArea().Size().y < 360;
        StackLayout layout = roomy;
        if (isLow) {
            layout.Spacing = layout.Padding.Top = layout.Padding.Bottom = 6;
        }
        panel.SetLayout(layout);
        texts.SetLayout(StackLayout{.Spacing = isLow ? 3.0f : 8.0f, .ExpandWidth = true});
    });
    canvas_->SetInteractable(false);
    canvas_->OnKey = [this, isLesson](Key key) {
        if (deafSeconds_ > 0) {
            return true;
        }
        if (key == Key::Enter || key == Key::PadEnter) {
            (isLesson ? actions_.PlayOn : actions_.PlayAgain ? actions_.PlayAgain : actions_.OpenProgress)();
        } else if (key == Key::Escape) {
            actions_.Leave();
        }
        return true;
    };
}

void ResultScreen::Update(float seconds) {
    deafSeconds_ -= seconds;
    canvas_->SetInteractable(deafSeconds_ <= 0);
}

void ResultScreen::AddTexts(const Look& look, Element& panel, const MatchReport& report) {
    const Headline headline = HeadlineOf(report);
    Label& title = look.AddPhrase(panel, Type::Title, headline.Key);
    if (report.Verdict && !look.Touch) {
        title.SetFontSize(40);
    }
    title.SetAlign(Anchor::Center);
    title.SetColor(headline.Tone);
    const auto addLine = [&](const std::string& text, Type type) {
        Label& line = look.AddLabel(panel, type);
        line.SetText(text);
        line.SetAlign(Anchor::Center);
    };
    if (const auto reason = ReasonOf(report); !reason.empty()) {
        addLine(Text(reason), Type::Body);
    }
    if (report.IsOnline) {
        // Close to each other: with many departures, a phone has just enough room.
        std::string lines;
        for (const std::string& departure : report.Departures) {
            lines += departure + "\n";
        }
        lines += report.Verdict ? Text("result_online") + "\n" : "";
        addLine(lines + Text("result_onlineProgress"), Type::Caption);
    }
    const std::string time = MinutesText(std::floor(report.Seconds));
    if (!report.Verdict && !report.IsOnline) {
        addLine(Text("result_time") + " " + time, Type::Caption);
    } else if (WasPlayed(report)) {
        Element& row = look.AddRow(panel);
        AddFact(look, row, "result_time", time);
        AddFact(look, row, "score_kills", ToText(report.Score.Kills));
        AddFact(look, row, "score_losses", ToText(report.Score.Losses));
    }
    if (report.Earned) {
        addLine(RewardText(*report.Earned), Type::SmallFigure);
    } else if (!report.IsOnline) {
        // What a match with others has brought, the server tells.
        addLine(Text(report.Verdict                       ? "profileRewardNone"
                     : report.Kind == MatchKind::Training ? "training_noXp"
                                                          : "sandbox_noXP"),
                Type::Caption);
    }
    if (!report.Trouble.empty()) {
        Label& trouble = look.AddPhrase(panel, Type::Caption, report.Trouble);
        trouble.SetAlign(Anchor::Center);
        trouble.SetColor(Palette::Warning);
    } else if (report.Earned && report.Earned->Xp > 0) {
        look.AddPhrase(panel, Type::Caption, "profilePersistence_saved").SetAlign(Anchor::Center);
    }
}

}  // namespace Ordovan::UI
