#include "Networking/Services/OnlineProgress.h"

#include "Base/Errors.h"
#include "Base/Text.h"

namespace Ordovan::Networking {

void OnlineProgress::Open(int page) {
    page_ = page;
    trouble_ = {};
    if (page == 0) {
        profile_.reset();
    } else {
        board_.reset();
    }
    call_ = account_.Ask(page == 0 ? "/v1/profile" : "/v1/leaderboard?page=" + ToText(page));
}

void OnlineProgress::Update() {
    const auto answer = account_.Take(call_);
    if (!answer) {
        return;
    }
    if (answer->Failure != HttpFailure::None || answer->Status != 200) {
        trouble_ = "progress_unavailable";
        return;
    }
    try {
        if (page_ == 0) {
            profile_ = ReadProfile(answer->Body.View());
        } else {
            board_ = ReadLeaderboard(answer->Body.View(), page_);
        }
    } catch (const FormatError&) {
        trouble_ = "progress_rejected";
    }
}

}  // namespace Ordovan::Networking
