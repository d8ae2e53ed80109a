#pragma once

// SQLite, as far as the server needs it. Values only ever travel beside the statements, never inside them.
//
//     Query query(database, "SELECT name FROM accounts WHERE owner = ?", owner);
//     while (query.Next()) greet(query.Text(0));
//
// Everything throws IoError.

#include <cstdint>
#include <filesystem>
#include <span>
#include <string>
#include <string_view>

struct sqlite3;
struct sqlite3_stmt;

namespace Ordovan::Server {

class Database {
public:
    /// Creates the file if there is none.
    explicit Database(const std::filesystem::path& file);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    /// Brings the file up to date: each step takes it from the version of its place, 0 at first, to the next one. What
    /// players have kept went through the steps that are here, so never change one: add another.
    /// Refuses a file that has gone through more steps than these.
    void Upgrade(std::span<const char* const> steps);
    /// Statements without values.
    void Execute(const char* statements);

    template <typename... Values>
    void Change(const char* statement, const Values&... values);

private:
    friend class Query;
    sqlite3* connection_ = nullptr;
};

class Query {
public:
    Query(Database& database, const char* statement);
    template <typename... Values>
    Query(Database& database, const char* statement, const Values&... values) : Query(database, statement) {
        (Bind(values), ...);
    }
    ~Query();
    Query(const Query&) = delete;
    Query& operator=(const Query&) = delete;

    /// The next row. A statement that changes something does so at the first call.
    bool Next();
    std::int64_t Integer(int column) const;
    /// Until the next row.
    std::string_view Text(int column) const;

private:
    void Bind(std::int64_t value);
    void Bind(std::string_view value);

    sqlite3* connection_;
    sqlite3_stmt* statement_ = nullptr;
    int bound_ = 0;
};

template <typename... Values>
void Database::Change(const char* statement, const Values&... values) {
    Query(*this, statement, values...).Next();
}

/// All that is done to the database until Keep, or nothing of it.
class Transaction {
public:
    /// What is kept `forGood` outlasts even a power cut a moment later, and is in the file itself, since a copy of the
    /// folder may miss the journal. On a slow disk, that takes a while. No Query may be open at Keep then.
    explicit Transaction(Database& database, bool forGood = false) : database_(database) {
        database_.Execute(forGood ? "PRAGMA synchronous = FULL; PRAGMA wal_autocheckpoint = 1; BEGIN IMMEDIATE"
                                  : "PRAGMA synchronous = NORMAL; PRAGMA wal_autocheckpoint = 1000; BEGIN IMMEDIATE");
    }
    ~Transaction();
    Transaction(const Transaction&) = delete;
    Transaction& operator=(const Transaction&) = delete;

    void Keep() {
        database_.Execute("COMMIT");
        isKept_ = true;
    }

private:
    Database& database_;
    bool isKept_ = false;
};

}  // namespace Ordovan::Server
