#include "Server/Accounts/AccountStore.h"

#include <array>
#include <openssl/crypto.h>

#include "Base/Errors.h"
#include "Base/Tokens.h"
#include "Server/Accounts/Passwords.h"

namespace Ordovan::Server {

using namespace Networking;

namespace {

// The first files had these tables, but no version yet.
constexpr const char* FirstTables = R"(
    CREATE TABLE IF NOT EXISTS accounts (
        owner INTEGER PRIMARY KEY AUTOINCREMENT,
        id TEXT NOT NULL,
        username TEXT NOT NULL UNIQUE COLLATE NOCASE,
        password TEXT NOT NULL);
    CREATE TABLE IF NOT EXISTS recovery_codes (
        owner INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
        code TEXT NOT NULL,
        PRIMARY KEY (owner, code)) WITHOUT ROWID;
    CREATE TABLE IF NOT EXISTS sessions (
        session INTEGER PRIMARY KEY AUTOINCREMENT,
        owner INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
        parent INTEGER NOT NULL,
        access_token TEXT NOT NULL UNIQUE,
        access_expires INTEGER NOT NULL,
        refresh_token TEXT NOT NULL UNIQUE,
        refresh_expires INTEGER NOT NULL);
    CREATE TABLE IF NOT EXISTS awards (
        award INTEGER PRIMARY KEY AUTOINCREMENT,
        owner INTEGER NOT NULL REFERENCES accounts ON DELETE CASCADE,
        match TEXT NOT NULL,
        epoch INTEGER NOT NULL,
        generation INTEGER NOT NULL,
        mode INTEGER NOT NULL,
        day INTEGER NOT NULL,
        xp INTEGER NOT NULL,
        wins INTEGER NOT NULL,
        losses INTEGER NOT NULL,
        revision INTEGER NOT NULL,
        UNIQUE (match, owner));
)";

// It can be read again, since each start tells it to whoever runs the server.
constexpr const char* SecretForFriends = "CREATE TABLE invitation (token TEXT NOT NULL)";

constexpr std::array Steps{FirstTables, SecretForFriends};

// Only with a limit does SQLite empty the journal at the end: else it would be played over whatever accounts.db is put
// there next. With one below the 4 MB that the journal grows to, it would shrink in between, and not grow again on a
// full disk.
constexpr const char* Settings = R"(
    PRAGMA journal_mode = WAL;
    PRAGMA journal_size_limit = 5000000;
    PRAGMA synchronous = NORMAL;
    PRAGMA foreign_keys = ON;
)";

// After years, the leaderboard would else hold up all matches for a second or two. No step of its own: earlier servers
// go on with these files, too.
constexpr const char* AwardsByPlayer = "CREATE INDEX IF NOT EXISTS awards_by_player ON awards (owner, xp)";

constexpr std::int64_t AccessSeconds = 900;
constexpr std::int64_t RefreshSeconds = 604'800;

/// Who has written a code down may type it in small letters.
SecretText Capitals(std::string_view code) {
    WipedString capitals(code);
    for (char& letter : capitals) {
        letter = letter >= 'a' && letter <= 'z' ? static_cast<char>(letter - 'a' + 'A') : letter;
    }
    return SecretText(capitals);
}

constexpr std::int64_t Number(Match::OnlineRewardMode mode) {
    return static_cast<std::int64_t>(mode);
}

}  // namespace

AccountStore::AccountStore(const std::filesystem::path& folder, Clock clock)
    : clock_(std::move(clock)), database_(folder / File) {
    database_.Upgrade(Steps);
    database_.Execute(Settings);
    try {
        database_.Execute(AwardsByPlayer);
    } catch (const IoError&) {
        // Matches can be played on a full disk, too. The next start tries again.
    }
    database_.Change("INSERT INTO invitation SELECT ? WHERE NOT EXISTS (SELECT * FROM invitation)",
                     FreshToken().View());
}

std::variant<NewAccount, AccountRefusal> AccountStore::Register(std::string_view username, std::string_view password) {
    const std::string hash = Passwords::Hash(password);
    Transaction transaction(database_, /*forGood=*/true);
    if (Query(database_, "SELECT 1 FROM accounts WHERE username = ?", username).Next()) {
        return AccountRefusal::NameIsTaken;
    }
    if (Query count(database_, "SELECT count(*) FROM accounts"); count.Next() && count.Integer(0) >= MaxAccounts) {
        return AccountRefusal::ServerIsFull;
    }
    Query added(database_, "INSERT INTO accounts (id, username, password) VALUES (?, ?, ?) RETURNING owner",
                FreshUid().ToString(), username, hash);
    added.Next();
    const std::int64_t owner = added.Integer(0);
    added.Next();

    NewAccount account{Open(owner, 0), {}};
    while (account.RecoveryCodes.size() < NewAccount::CodeCount) {
        const SecretText& code = account.RecoveryCodes.emplace_back(FreshReadableToken());
        database_.Change("INSERT INTO recovery_codes VALUES (?, ?)", owner, HashOfToken(code.View()));
    }
    transaction.Keep();
    return account;
}

std::optional<SessionGrant> AccountStore::SignIn(std::string_view username, std::string_view password) {
    std::int64_t owner = 0;
    std::string hash;
    {
        Query account(database_, "SELECT owner, password FROM accounts WHERE username = ?", username);
        if (account.Next()) {
            owner = account.Integer(0);
            hash = account.Text(1);
        }
    }
    if (!Passwords::Matches(password, hash)) {
        return std::nullopt;
    }
    Transaction transaction(database_);
    SessionGrant session = Open(owner, 0);
    transaction.Keep();
    return session;
}

std::optional<SessionGrant> AccountStore::Refresh(std::string_view refreshToken) {
    Transaction transaction(database_);
    std::int64_t old = 0;
    std::int64_t owner = 0;
    {
        Query session(database_,
                      "SELECT session, parent, owner FROM sessions WHERE refresh_token = ? AND refresh_expires > ?",
                      HashOfToken(refreshToken), clock_());
        if (!session.Next()) {
            return std::nullopt;
        }
        old = session.Integer(0);
        owner = session.Integer(2);
        // It was received, so the one before it has served its time; one that followed it was not.
        database_.Change("DELETE FROM sessions WHERE session = ? OR parent = ?", session.Integer(1), old);
    }
    SessionGrant next = Open(owner, old);
    transaction.Keep();
    return next;
}

void AccountStore::SignOut(std::string_view accessToken) {
    database_.Change(
        "DELETE FROM sessions WHERE session IN"
        " (SELECT session FROM sessions WHERE access_token = ?1 UNION SELECT parent FROM sessions WHERE access_token = "
        "?1)",
        HashOfToken(accessToken));
}

bool AccountStore::Recover(std::string_view username, std::string_view recoveryCode, std::string_view newPassword) {
    const std::string hash = Passwords::Hash(newPassword);
    Transaction transaction(database_);
    std::int64_t owner = 0;
    {
        Query spent(database_,
                    "DELETE FROM recovery_codes WHERE code IN (?, ?) AND owner ="
                    " (SELECT owner FROM accounts WHERE username = ?) RETURNING owner",
                    HashOfToken(recoveryCode), HashOfToken(Capitals(recoveryCode).View()), username);
        if (!spent.Next()) {
            return false;
        }
        owner = spent.Integer(0);
        spent.Next();
    }
    database_.Change("UPDATE accounts SET password = ? WHERE owner = ?", hash, owner);
    database_.Change("DELETE FROM sessions WHERE owner = ?", owner);
    transaction.Keep();
    return true;
}

bool AccountStore::Delete(std::int64_t owner, std::string_view password) {
    std::string hash;
    {
        Query account(database_, "SELECT password FROM accounts WHERE owner = ?", owner);
        if (account.Next()) {
            hash = account.Text(0);
        }
    }
    if (!Passwords::Matches(password, hash)) {
        return false;
    }
    database_.Change("DELETE FROM accounts WHERE owner = ?", owner);
    return true;
}

bool AccountStore::Remove(std::string_view username) {
    Query removed(database_, "DELETE FROM accounts WHERE username = ? RETURNING owner", username);
    const bool isRemoved = removed.Next();
    while (removed.Next()) {
    }
    return isRemoved;
}

void AccountStore::Award(const Match::MatchStamp& match, std::int64_t owner, Match::OnlineMatchFacts facts) {
    constexpr std::int64_t secondsPerDay = 86'400;
    Transaction transaction(database_);
    facts.UtcDay = clock_() / secondsPerDay;
    Query computers(database_,
                    "SELECT day, count(*) FROM awards WHERE owner = ? AND mode = ? AND xp > 0 AND day <= ?"
                    " GROUP BY day ORDER BY day DESC LIMIT 1",
                    owner, Number(Match::OnlineRewardMode::CoopAi), facts.UtcDay);
    if (computers.Next()) {
        facts.PreviousAiDay = computers.Integer(0);
        facts.AiDailyCount = static_cast<int>(computers.Integer(1));
    }
    const auto worth = Match::OnlineRewardRules::Evaluate(facts);
    const std::int64_t revision = worth.Xp > 0 ? Profile(owner).Revision() + 1 : 0;
    // Who has deleted their account meanwhile gets nothing.
    database_.Change(
        "INSERT OR IGNORE INTO awards (owner, match, epoch, generation, mode, day, xp, wins, losses, revision)"
        " SELECT owner, ?, ?, ?, ?, ?, ?, ?, ?, ? FROM accounts WHERE owner = ?",
        match.MatchUid.ToString(), match.Epoch, match.Generation, Number(facts.Mode), facts.UtcDay, worth.Xp,
        worth.Wins, worth.Losses, revision, owner);
    transaction.Keep();
}

SecretText AccountStore::Secret() {
    Query secret(database_, "SELECT token FROM invitation");
    secret.Next();
    return SecretText(secret.Text(0));
}

bool AccountStore::IsSecret(std::string_view tried) {
    const SecretText secret = Secret();
    return tried.size() == secret.View().size() && CRYPTO_memcmp(tried.data(), secret.View().data(), tried.size()) == 0;
}

void AccountStore::RenewSecret() {
    database_.Change("UPDATE invitation SET token = ?", FreshToken().View());
}

std::vector<Identity> AccountStore::Accounts() {
    std::vector<Identity> accounts;
    Query account(database_, "SELECT id, owner, username FROM accounts ORDER BY username");
    while (account.Next()) {
        accounts.push_back({std::string(account.Text(0)), account.Integer(1), std::string(account.Text(2)), 1});
    }
    return accounts;
}

std::optional<Identity> AccountStore::Find(std::string_view accessToken) {
    Query session(database_, "SELECT owner FROM sessions WHERE access_token = ? AND access_expires > ?",
                  HashOfToken(accessToken), clock_());
    return session.Next() ? FindAccount(session.Integer(0)) : std::nullopt;
}

bool AccountStore::CanRefresh(std::string_view refreshToken) {
    return Query(database_, "SELECT 1 FROM sessions WHERE refresh_token = ? AND refresh_expires > ?",
                 HashOfToken(refreshToken), clock_())
        .Next();
}

std::optional<Identity> AccountStore::FindAccount(std::int64_t owner) {
    Query account(database_, "SELECT id, username FROM accounts WHERE owner = ?", owner);
    if (!account.Next()) {
        return std::nullopt;
    }
    return Identity{std::string(account.Text(0)), owner, std::string(account.Text(1)), 1};
}

SessionGrant AccountStore::Open(std::int64_t owner, std::int64_t parent) {
    const std::int64_t now = clock_();
    SessionGrant session{FindAccount(owner).value(), FreshToken(), FreshToken(), now + AccessSeconds,
                         now + RefreshSeconds};
    database_.Change(
        "INSERT INTO sessions (owner, parent, access_token, access_expires, refresh_token, refresh_expires)"
        " VALUES (?, ?, ?, ?, ?, ?)",
        owner, parent, HashOfToken(session.Access.View()), session.AccessExpiresAt, HashOfToken(session.Refresh.View()),
        session.RefreshExpiresAt);
    database_.Change(
        "DELETE FROM sessions WHERE owner = ?1 AND session NOT IN"
        " (SELECT session FROM sessions WHERE owner = ?1 ORDER BY session DESC LIMIT ?2)",
        owner, std::int64_t{MaxSessions});
    return session;
}

OnlineProfile AccountStore::Profile(std::int64_t owner) {
    OnlineProfile profile;
    Query modes(
        database_,
        "SELECT mode, count(*), sum(wins), sum(losses), sum(xp) FROM awards WHERE owner = ? AND xp > 0 GROUP BY mode",
        owner);
    while (modes.Next()) {
        auto& mode = modes.Integer(0) == Number(Match::OnlineRewardMode::Pvp) ? profile.Pvp : profile.Coop;
        mode = {modes.Integer(1), modes.Integer(2), modes.Integer(3)};
        profile.TotalXp += modes.Integer(4);
    }
    Query latest(
        database_,
        "SELECT match, epoch, generation, xp, revision FROM awards WHERE owner = ? ORDER BY award DESC LIMIT 1", owner);
    if (latest.Next()) {
        const auto match = Match::MatchStamp::TryCreate(latest.Text(0), latest.Integer(1), latest.Integer(2));
        const std::int64_t xp = latest.Integer(3);
        const auto status = xp > 0 ? OnlineAward::Status::Saved : OnlineAward::Status::Ineligible;
        profile.Latest = OnlineAward{match.value(), status, xp, latest.Integer(4)};
    }
    return profile;
}

LeaderboardPage AccountStore::Leaderboard(int page) {
    LeaderboardPage board{.Number = page};
    Query rows(database_,
               "SELECT username, sum(xp) FROM awards JOIN accounts USING (owner) GROUP BY owner HAVING sum(xp) > 0"
               " ORDER BY sum(xp) DESC, owner LIMIT ?",
               std::int64_t{LeaderboardPage::Count * LeaderboardPage::Size});
    while (rows.Next()) {
        const int rank = ++board.Total;
        if (rank >= board.FirstRank() && rank < board.FirstRank() + LeaderboardPage::Size) {
            board.Rows.push_back({std::string(rows.Text(0)), rows.Integer(1)});
        }
    }
    return board;
}

}  // namespace Ordovan::Server
