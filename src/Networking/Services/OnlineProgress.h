#pragma once

// What a player has reached online, and the board of the best. Read when somebody looks.
//
//     progress.Open(0);                  // the profile; 1 and 2 are the pages of the board
//     ...once a frame:
//     progress.Update();
//     if (progress.Profile()) Show(*progress.Profile());

#include <optional>
#include <string_view>

#include "Networking/Services/Account.h"
#include "Networking/Wire/ProgressText.h"

namespace Ordovan::Networking {

class OnlineProgress {
public:
    explicit OnlineProgress(Account& account) : account_(account) {}

    /// Reads the profile (0) or a page of the board anew, in place of whatever was asked before.
    void Open(int page);
    void Update();

    bool IsBusy() const { return call_.IsOpen(); }
    const std::optional<OnlineProfile>& Profile() const { return profile_; }
    const std::optional<LeaderboardPage>& Board() const { return board_; }
    /// The text on why there is nothing to see; empty when all is well.
    std::string_view Trouble() const { return trouble_; }

private:
    Account& account_;
    HttpCall call_;
    int page_ = 0;
    std::optional<OnlineProfile> profile_;
    std::optional<LeaderboardPage> board_;
    std::string_view trouble_;
};

}  // namespace Ordovan::Networking
