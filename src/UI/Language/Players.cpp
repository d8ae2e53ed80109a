#include "UI/Language/Players.h"

#include <algorithm>

#include "UI/Language/Language.h"

namespace Ordovan::UI {

using namespace Match;

namespace {

std::string_view KeyOf(const PlayerPicture& picture, const MissingPlayer& missing) {
    if (missing.SecondsLeft) {
        return picture.Phase == MatchPhase::Lobby ? "missing_awaited" : "missing_away";
    }
    return missing.IsLoading                ? "missing_loading"
           : missing.Reason.empty()         ? "missing_silent"
           : missing.Reason == "absent"     ? "missing_absent"
           : missing.Reason == "connection" ? "missing_tooLong"
                                            : "missing_left";
}

}  // namespace

std::string Listed(const std::vector<std::string>& names) {
    std::string text;
    for (const std::string& name : names) {
        text += (text.empty() ? "" : ", ") + name;
    }
    return text;
}

std::string NameOf(const PlayerPicture& picture, std::int64_t owner) {
    const auto player =
        std::ranges::find(*picture.Players, owner, [](const MatchPlayer& each) { return each.Seat.Owner; });
    return player == picture.Players->end() ? std::string() : player->Name;
}

std::string AbsenceText(const PlayerPicture& picture, const MissingPlayer& missing) {
    return Text(KeyOf(picture, missing),
                {NameOf(picture, missing.Owner), MinutesText(missing.SecondsLeft.value_or(0))});
}

std::vector<std::string> AbsenceTexts(const PlayerPicture& picture) {
    std::vector<std::string> texts;
    for (const MissingPlayer& missing : *picture.Missing) {
        // Once it is over, nobody is waited for any more.
        const bool counts = picture.Phase != MatchPhase::Ended || !missing.Reason.empty();
        if (counts && missing.Owner != picture.Player.Owner) {
            texts.push_back(AbsenceText(picture, missing));
        }
    }
    return texts;
}

}  // namespace Ordovan::UI
