/*
 * Opens the SQLite file, brings older files up to the current tables and runs statements for the
 * rest of the server. Queries go through Run, which copies the rows out as text, so that a result
 * outlives its statement. Errors become exceptions with SQLite's own message. The view "towns" is
 * temporary, so it belongs to this connection and is made anew at each start.
 */
#include "Database.h"

#include <sqlite3.h>

#include <memory>
#include <stdexcept>

namespace Server {

namespace {

// AUTOINCREMENT keeps the ids of deleted rows from being reused, because clients remember them.
constexpr const char* Schema = R"(
    PRAGMA foreign_keys = ON;
    PRAGMA journal_mode = WAL;
    PRAGMA synchronous = FULL;
    PRAGMA busy_timeout = 5000;
    CREATE TABLE IF NOT EXISTS users (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        name TEXT NOT NULL DEFAULT 'Player',
        avatar TEXT NOT NULL DEFAULT 'def:0',
        lang TEXT NOT NULL,
        rules INTEGER NOT NULL DEFAULT 0,
        profile INTEGER NOT NULL DEFAULT 0,  -- the profile that was used last, which friends visit
        updated_at TEXT NOT NULL DEFAULT CURRENT_TIMESTAMP);
    CREATE TABLE IF NOT EXISTS devices (
        id TEXT PRIMARY KEY,
        user INTEGER NOT NULL REFERENCES users);
    CREATE TABLE IF NOT EXISTS profiles (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        user INTEGER NOT NULL REFERENCES users,
        origin INTEGER NOT NULL DEFAULT 0,  -- the account from which an earlier server has moved it, or 0
        town TEXT NOT NULL DEFAULT '',  -- the town's id, usually chosen by the game; empty until the first save
        created_at TEXT NOT NULL DEFAULT CURRENT_TIMESTAMP);
    CREATE INDEX IF NOT EXISTS profiles_by_user ON profiles (user);
    CREATE TABLE IF NOT EXISTS saves (
        id INTEGER PRIMARY KEY AUTOINCREMENT,
        profile INTEGER NOT NULL REFERENCES profiles ON DELETE CASCADE,
        device TEXT NOT NULL DEFAULT '',
        level INTEGER NOT NULL,
        summary TEXT NOT NULL,
        played INTEGER NOT NULL DEFAULT 0,  -- the player's last press there, which names the state; 0 if unknown
        updated_at TEXT NOT NULL DEFAULT CURRENT_TIMESTAMP,
        archive TEXT NOT NULL);
    CREATE INDEX IF NOT EXISTS saves_by_profile ON saves (profile);
    CREATE TABLE IF NOT EXISTS identities (
        network TEXT NOT NULL,
        id TEXT NOT NULL,
        user INTEGER NOT NULL REFERENCES users,
        PRIMARY KEY (network, id));
    CREATE TABLE IF NOT EXISTS contacts (  -- a user's friends on a social network
        user INTEGER NOT NULL REFERENCES users,
        network TEXT NOT NULL,
        id TEXT NOT NULL,
        PRIMARY KEY (user, network, id));
    CREATE TABLE IF NOT EXISTS friendships (
        inviter INTEGER NOT NULL REFERENCES users,
        invited INTEGER NOT NULL REFERENCES users,
        status INTEGER NOT NULL,
        network TEXT NOT NULL DEFAULT '',  -- empty if the friendship comes from an invitation
        PRIMARY KEY (inviter, invited));
    CREATE TABLE IF NOT EXISTS statistics (
        id INTEGER PRIMARY KEY,
        received_at TEXT NOT NULL DEFAULT CURRENT_TIMESTAMP,
        device TEXT, version TEXT, level TEXT, events TEXT);
    CREATE TABLE IF NOT EXISTS log (
        id INTEGER PRIMARY KEY,
        received_at TEXT NOT NULL DEFAULT CURRENT_TIMESTAMP,
        device TEXT, version TEXT, line TEXT);
)";

}  // namespace

Database::Database(const std::filesystem::path& file) {
    // The schema runs at each start. IF NOT EXISTS leaves existing tables as they are, which is
    // why missing columns are added separately below.
    if (sqlite3_open(file.c_str(), &connection) != SQLITE_OK ||
        sqlite3_exec(connection, Schema, nullptr, nullptr, nullptr) != SQLITE_OK) {
        // SQLite usually provides a connection even if opening fails. The message belongs to it,
        // so it is copied before the connection is closed.
        const std::string reason = sqlite3_errmsg(connection);
        sqlite3_close(connection);
        throw std::runtime_error("Can't open " + file.string() + ": " + reason);
    }
    // Older files lack some columns.
    const auto lacks = [this](std::string_view table, std::string_view column) {
        return Number("SELECT count(*) FROM pragma_table_info(?1) WHERE name = ?2", {table, column}) == 0;
    };
    if (lacks("saves", "device")) {
        // SQLite adds a NOT NULL column to a table only with a default that isn't null. The rows
        // already there get that default.
        Run("ALTER TABLE saves ADD COLUMN device TEXT NOT NULL DEFAULT ''");
        Run("UPDATE saves SET device = coalesce((SELECT id FROM devices WHERE profile = saves.profile), '')");
    }
    if (lacks("saves", "played")) Run("ALTER TABLE saves ADD COLUMN played INTEGER NOT NULL DEFAULT 0");
    // The update below needs this column, and the view reads it together with "played", so the
    // columns must be added first.
    if (lacks("profiles", "town")) Run("ALTER TABLE profiles ADD COLUMN town TEXT NOT NULL DEFAULT ''");
    if (lacks("profiles", "origin")) Run("ALTER TABLE profiles ADD COLUMN origin INTEGER NOT NULL DEFAULT 0");
    // The first versions of the game gave their towns no ids. All devices that play such a town learn this one.
    Run("UPDATE profiles SET town = lower(hex(randomblob(8))) WHERE town = '' AND id IN (SELECT profile FROM saves)");
    // Each profile with its newest save.
    Run(R"(CREATE TEMP VIEW towns AS
           SELECT profiles.id, user, town, created_at, saves.id AS save, saves.level, played
           FROM profiles LEFT JOIN saves ON saves.id = (SELECT max(id) FROM saves WHERE profile = profiles.id))");
}

// Run has finalized its statements by now, which sqlite3_close requires in order to succeed.
Database::~Database() { sqlite3_close(connection); }

std::vector<Row> Database::Run(const char* statement, Parameters parameters) {
    sqlite3_stmt* prepared = nullptr;
    // Only the first statement in the text is compiled; anything after it would be ignored. On
    // failure there is nothing to finalize, so the owner can follow.
    if (sqlite3_prepare_v2(connection, statement, -1, &prepared, nullptr) != SQLITE_OK) Fail();
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> owner(prepared, sqlite3_finalize);

    int position = 0;
    for (const auto& parameter : parameters) {
        const auto* text = std::get_if<std::string_view>(&parameter);
        // An empty view may have a null pointer, which SQLite would bind as NULL and a NOT NULL
        // column would refuse, hence the "". SQLITE_STATIC means that SQLite doesn't copy the
        // text, so the caller's strings must live until this method returns.
        const int result = text != nullptr
                               ? sqlite3_bind_text64(prepared, ++position, text->empty() ? "" : text->data(),
                                                     text->size(), SQLITE_STATIC, SQLITE_UTF8)
                               : sqlite3_bind_int64(prepared, ++position, std::get<int64_t>(parameter));
        if (result != SQLITE_OK) Fail();
    }

    std::vector<Row> rows;
    // Stepping until SQLITE_DONE completes statements that write, even if the caller ignores the
    // rows.
    for (int step = sqlite3_step(prepared); step != SQLITE_DONE; step = sqlite3_step(prepared)) {
        if (step != SQLITE_ROW) Fail();
        Row& row = rows.emplace_back();
        for (int column = 0; column < sqlite3_column_count(prepared); ++column) {
            // The text must be fetched before its size, because this call may convert the value.
            // An integer 42 arrives as "42", which Row::Number parses again. A null column gives a
            // null pointer and size 0.
            const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(prepared, column));
            row.columns.emplace_back(text != nullptr ? text : "", sqlite3_column_bytes(prepared, column));
        }
    }
    return rows;
}

// With INSERT ... RETURNING id this gives the new row's id. A result of 0 can mean no row, a null
// or a real 0.
int64_t Database::Number(const char* statement, Parameters parameters) {
    const std::vector<Row> rows = Run(statement, parameters);
    return rows.empty() ? 0 : rows.front().Number(0);
}

// The result is ignored, since SQLite may have rolled back by itself after a serious error. Run
// would throw here and hide the exception that Transact passes on.
void Database::RollBack() noexcept { sqlite3_exec(connection, "ROLLBACK", nullptr, nullptr, nullptr); }

// The message describes the latest call on this connection, so this must directly follow the
// failed one.
void Database::Fail() const { throw std::runtime_error(std::string("Database error: ") + sqlite3_errmsg(connection)); }

}  // namespace Server
