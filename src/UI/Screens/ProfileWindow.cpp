#include "UI/Screens/ProfileWindow.h"

#include "Base/Text.h"

namespace Ordovan::UI {

using Match::LocalProgress;
namespace OnlineRewardRules = Match::OnlineRewardRules;

ProfileWindow::ProfileWindow(const Look& look, const LocalProgress& progress, bool isSaved, std::string_view trouble)
    : window_(look, "profile_heading", 400) {
    Engine::Element& body = window_.Body();
    const auto addLine = [&](Type type, const std::string& text) { look.AddLabel(body, type).SetText(text); };
    look.AddPhrase(body, Type::Caption, "profileLocal");
    const int level = progress.Level();
    addLine(Type::Title, Text("profileLevel", {ToText(level)}));
    if (level < OnlineRewardRules::MaxLevel) {
        const std::int64_t begin = OnlineRewardRules::XpForLevel(level);
        const std::int64_t done = progress.TotalXp - begin;
        const std::int64_t needed = OnlineRewardRules::XpForLevel(level + 1) - begin;
        look.AddMeter(body).SetShare(static_cast<float>(done) / static_cast<float>(needed));
        addLine(Type::Body, Text("profileProgress", {ToText(done), ToText(needed)}));
    } else {
        addLine(Type::Body, Text("profileMaxLevel"));
    }
    addLine(Type::Body, Text("profileXp", {ToText(progress.TotalXp)}));
    addLine(Type::Body,
            Text("profileModeStats", {Text("profileMode_ai"), ToText(progress.Ai.Wins), ToText(progress.Ai.Losses)}));
    look.AddDivider(body);
    look.AddPhrase(body, Type::Caption, "profile_rank");
    look.AddPhrase(body, Type::Caption,
                   isSaved                         ? "profilePersistence_saved"
                   : trouble == "save_unavailable" ? "profile_offline"
                                                   : "profile_unsaved");
    if (!trouble.empty()) {
        look.AddPhrase(body, Type::Caption, trouble).SetColor(Palette::Warning);
    }
    window_.Open();
}

}  // namespace Ordovan::UI
