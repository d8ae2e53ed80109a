#include "Bootstrap/Online/ProgressWindow.h"

#include "Base/Text.h"
#include "Match/Progress/OnlineRewardRules.h"

namespace Ordovan::Bootstrap {

using namespace Engine;
using Networking::LeaderboardPage;
using Networking::OnlineAward;
using Networking::OnlineProfile;
using Networking::OnlineProgress;
using Networking::OnlineStats;
using UI::Text;
using UI::Type;

namespace {

std::string StatsText(std::string_view mode, const OnlineStats& stats) {
    return Text("progress_stats", {Text(mode), ToText(stats.Matches), ToText(stats.Wins), ToText(stats.Losses)});
}

/// `progress` is null for who is signed out.
std::string AwardText(const OnlineProgress* progress, const Match::MatchStamp& ended) {
    using Status = OnlineAward::Status;
    if (!progress || !progress->Trouble().empty()) {
        return Text("progress_awardUnknown");
    }
    const std::optional<OnlineAward> award = progress->Profile() ? progress->Profile()->Latest : std::nullopt;
    if (!award || award->Match != ended || award->Now == Status::Pending) {
        return Text("progress_awardWaiting");
    }
    switch (award->Now) {
        case Status::Ineligible:
            return Text("progress_awardNone");
        case Status::Unavailable:
            return Text("progress_awardUnknown");
        default:
            return Text("progress_award", {ToText(award->Xp)});
    }
}

std::string ProfileText(const OnlineProfile& profile) {
    return Text("progress_profileTitle") + "\n" +
           Text("progress_level", {ToText(profile.Level()), ToText(profile.TotalXp)}) + "\n" +
           StatsText("profileMode_pvp", profile.Pvp) + "\n" + StatsText("profileMode_coop", profile.Coop) + "\n" +
           Text("progress_separate");
}

}  // namespace

ProgressWindow::ProgressWindow(const UI::Look& look, Networking::Online& online, std::optional<Match::MatchStamp> ended,
                               int page)
    : look_(look), online_(online), ended_(ended), window_(look, "progress_title", 480) {
    Element& body = window_.Body();
    pages_ = &UI::ChoiceRow::AddTo(body, look, {"progress_profile", "progress_top25", "progress_top50"},
                                   [this](int chosen) { Ask(chosen); });
    text_ = &look.AddLabel(body, Type::Body);
    table_ = &look.AddColumn(body);
    table_->SetActive(false);
    summary_ = &look.AddLabel(body, Type::Caption);
    look.AddDivider(body);
    state_ = &look.AddPhrase(body, Type::Caption, "progress_loading");
    look.AddButton(body, "progress_refresh", [this] { Ask(page_); });
    window_.Open();
    Ask(page);
}

void ProgressWindow::Ask(int page) {
    page_ = page;
    pages_->SetChosen(page);
    window_.SetTitle(page == 0 ? "progress_title" : "progress_board");
    if (OnlineProgress* progress = online_.Progress()) {
        progress->Open(page);
    }
    Update();
}

void ProgressWindow::ShowBoard(const std::optional<LeaderboardPage>& board) {
    if (shown_ == board) {
        return;
    }
    shown_ = board;
    table_->DestroyChildren();
    table_->SetActive(board.has_value());
    if (!board) {
        return;
    }
    int rank = board->FirstRank();
    for (const LeaderboardPage::Row& each : board->Rows) {
        Element& row = look_.AddRow(*table_);
        const auto addCell = [&](Type type, const std::string& text, float width) {
            Label& cell = look_.AddLabel(row, type);
            cell.SetText(text);
            cell.SetSizeHint(width > 0 ? SizeHint{.MinWidth = width, .PreferredWidth = width}
                                       : SizeHint{.PreferredWidth = 0, .FlexibleWidth = 1});
            cell.SetAlign(width > 0 ? Anchor::Right : Anchor::Left);
        };
        addCell(Type::SmallFigure, ToText(rank++) + ".", 28);
        addCell(Type::Body, each.Name, 0);
        addCell(Type::Caption, Text("profileLevel", {ToText(Match::OnlineRewardRules::LevelForXp(each.TotalXp))}), 70);
        addCell(Type::SmallFigure, Text("progress_xp", {ToText(each.TotalXp)}), 80);
    }
}

void ProgressWindow::Update() {
    const OnlineProgress* progress = online_.Progress();
    std::string text;
    std::optional<LeaderboardPage> board;
    std::string_view state = "progress_signIn";
    if (progress) {
        if (page_ == 0 && progress->Profile()) {
            text = ProfileText(*progress->Profile());
        } else if (page_ != 0 && progress->Board() && progress->Board()->Number == page_) {
            board = progress->Board();
            text = Text(board->Rows.empty() ? "progress_nobody" : "progress_basis");
        }
        state = progress->IsBusy() ? "progress_loading"
                                   : (progress->Trouble().empty() ? "progress_confirmed" : progress->Trouble());
    }
    if (page_ == 0 && ended_) {
        text += (text.empty() ? "" : "\n\n") + AwardText(progress, *ended_);
    }
    const int total = progress && progress->Board() ? progress->Board()->Total : 0;
    pages_->ButtonOf(LeaderboardPage::Count)
        .SetInteractable(page_ == LeaderboardPage::Count || total > LeaderboardPage::Size);
    summary_->SetActive(page_ != 0);
    summary_->SetText(board ? Text("progress_page", {ToText(page_), ToText(board->Total)})
                            : Text("progress_noPage", {ToText(page_)}));
    state_->SetKey(state);
    text_->SetText(text);
    ShowBoard(board);
    window_.Fit();
}

}  // namespace Ordovan::Bootstrap
