#pragma once

#include <cstdint>
#include <filesystem>
#include <initializer_list>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

struct sqlite3;

namespace Server {

/// One row of a query's result. A null column reads as 0 or as an empty string.
class Row {
public:
    const std::string& Text(size_t column) const { return columns.at(column); }
    int64_t Number(size_t column) const { return Text(column).empty() ? 0 : std::stoll(Text(column)); }

private:
    friend class Database;

    std::vector<std::string> columns;
};

/// The server's SQLite file. Values reach SQL only as parameters of prepared statements. Failures throw. One thread at
/// a time may use it.
class Database {
public:
    using Parameters = std::initializer_list<std::variant<int64_t, std::string_view>>;

    /// Opens the file, and creates it and its tables if necessary.
    explicit Database(const std::filesystem::path& file);
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;
    ~Database();

    /// Runs one statement, in which ?1, ?2 and so on stand for `parameters`.
    std::vector<Row> Run(const char* statement, Parameters parameters = {});
    /// Returns the first column of the first row, or 0 if there is no row.
    int64_t Number(const char* statement, Parameters parameters = {});

    /// Runs `work` in a transaction, which is on disk when this returns. If `work` throws, nothing is changed.
    template<class F>
    void Transact(F&& work) {
        Run("BEGIN IMMEDIATE");
        try {
            work();
            Run("COMMIT");
        } catch (...) {
            RollBack();
            throw;
        }
    }

private:
    void RollBack() noexcept;
    [[noreturn]] void Fail() const;

    sqlite3* connection = nullptr;
};

}  // namespace Server
