#include "Server/Accounts/Database.h"

#include <sqlite3.h>

#include "Base/Errors.h"
#include "Base/Text.h"

namespace Ordovan::Server {

namespace {

void Check(sqlite3* connection, int result) {
    if (result != SQLITE_OK) {
        throw IoError(std::string("The accounts in ") + sqlite3_db_filename(connection, "main") +
                      " can't be reached: " + sqlite3_errmsg(connection));
    }
}

}  // namespace

Database::Database(const std::filesystem::path& file) {
    constexpr int flags = SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE | SQLITE_OPEN_NOMUTEX;
    if (sqlite3_open_v2(file.c_str(), &connection_, flags, nullptr) != SQLITE_OK) {
        const std::string reason = sqlite3_errmsg(connection_);
        sqlite3_close(connection_);
        throw IoError("Can't open " + file.string() + ": " + reason);
    }
    constexpr int patienceInMilliseconds = 2000;
    sqlite3_busy_timeout(connection_, patienceInMilliseconds);
    // Else the journal would go at the end, and a copy of the folder that is laid over an earlier one would find an old
    // journal there, which doesn't fit.
    int stays = 1;
    sqlite3_file_control(connection_, "main", SQLITE_FCNTL_PERSIST_WAL, &stays);
}

Database::~Database() {
    sqlite3_close(connection_);
}

void Database::Upgrade(std::span<const char* const> steps) {
    Transaction transaction(*this, /*forGood=*/true);
    const auto version = [this] {
        Query query(*this, "PRAGMA user_version");
        query.Next();
        return static_cast<std::size_t>(query.Integer(0));
    }();
    if (version > steps.size()) {
        throw IoError(std::string("A newer ordovan-server has written the accounts in ") +
                      sqlite3_db_filename(connection_, "main") + ". Start that one, or a later one.");
    }
    if (version == steps.size()) {
        return;
    }
    for (const char* step : steps.subspan(version)) {
        Execute(step);
    }
    Execute(("PRAGMA user_version = " + ToText(steps.size())).c_str());
    transaction.Keep();
}

void Database::Execute(const char* statements) {
    Check(connection_, sqlite3_exec(connection_, statements, nullptr, nullptr, nullptr));
}

Query::Query(Database& database, const char* statement) : connection_(database.connection_) {
    Check(connection_, sqlite3_prepare_v2(connection_, statement, -1, &statement_, nullptr));
}

Query::~Query() {
    sqlite3_finalize(statement_);
}

bool Query::Next() {
    const int result = sqlite3_step(statement_);
    if (result != SQLITE_ROW && result != SQLITE_DONE) {
        Check(connection_, result);
    }
    return result == SQLITE_ROW;
}

std::int64_t Query::Integer(int column) const {
    return sqlite3_column_int64(statement_, column);
}

std::string_view Query::Text(int column) const {
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement_, column));
    return {text ? text : "", static_cast<std::size_t>(sqlite3_column_bytes(statement_, column))};
}

void Query::Bind(std::int64_t value) {
    Check(connection_, sqlite3_bind_int64(statement_, ++bound_, value));
}

void Query::Bind(std::string_view value) {
    Check(connection_,
          sqlite3_bind_text(statement_, ++bound_, value.data(), static_cast<int>(value.size()), SQLITE_TRANSIENT));
}

Transaction::~Transaction() {
    if (!isKept_) {
        try {
            database_.Execute("ROLLBACK");
        } catch (const IoError&) {
            // A full disk has ended it already.
        }
    }
}

}  // namespace Ordovan::Server
