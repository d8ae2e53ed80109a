#pragma once

// The players of this server, in one file: accounts, who is signed in, and what their matches have earned. Of
// passwords, tokens and codes it keeps only what recognises them.
//
// Everything that writes or checks a password takes its time: call it from the Worker. The other questions are quick;
// ask them through another store on the same folder. Throws IoError when the disk fails or is full; then nothing has
// changed.

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <variant>

#include "Base/UtcTime.h"
#include "Match/Progress/OnlineRewardRules.h"
#include "Networking/Wire/AccountText.h"
#include "Networking/Wire/ProgressText.h"
#include "Server/Accounts/Database.h"

namespace Ordovan::Server {

enum class AccountRefusal { NameIsTaken, ServerIsFull };

class AccountStore {
public:
    /// In the folder.
    static constexpr const char* File = "accounts.db";
    static constexpr int MaxAccounts = 64;
    /// The oldest gives way.
    static constexpr int MaxSessions = 8;
    using Clock = std::function<std::int64_t()>;

    /// Several may be open on one folder, also in several programs.
    explicit AccountStore(const std::filesystem::path& folder, Clock clock = UtcNow);

    // For the Worker

    std::variant<Networking::NewAccount, AccountRefusal> Register(std::string_view username, std::string_view password);
    std::optional<Networking::SessionGrant> SignIn(std::string_view username, std::string_view password);
    /// The old token stays good until the new one is used: an answer may get lost.
    std::optional<Networking::SessionGrant> Refresh(std::string_view refreshToken);
    void SignOut(std::string_view accessToken);
    /// Ends all sessions and spends the code.
    bool Recover(std::string_view username, std::string_view recoveryCode, std::string_view newPassword);
    /// False for a wrong password.
    bool Delete(std::int64_t owner, std::string_view password);
    /// For whoever runs the server. False without such an account.
    bool Remove(std::string_view username);
    /// What a match was worth to a player; counts once.
    void Award(const Match::MatchStamp& match, std::int64_t owner, Match::OnlineMatchFacts facts);

    // Quick questions

    /// What the line for friends ends with: only who knows it makes an account.
    SecretText Secret();
    bool IsSecret(std::string_view tried);
    /// Lines that were sent before are of no use for new accounts any more.
    void RenewSecret();
    /// All who have an account, by name.
    std::vector<Networking::Identity> Accounts();
    /// Who has signed in with this.
    std::optional<Networking::Identity> Find(std::string_view accessToken);
    /// Whether Refresh would take it now.
    bool CanRefresh(std::string_view refreshToken);
    Networking::OnlineProfile Profile(std::int64_t owner);
    /// From 1 on.
    Networking::LeaderboardPage Leaderboard(int page);

private:
    std::optional<Networking::Identity> FindAccount(std::int64_t owner);
    /// `parent` is the session that this one replaces, or 0.
    Networking::SessionGrant Open(std::int64_t owner, std::int64_t parent);

    Clock clock_;
    Database database_;
};

}  // namespace Ordovan::Server
