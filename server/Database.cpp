/*
 * Owns one SQLite connection and, after OpenLog, a descriptor of its write-ahead log. Run prepares
 * a statement, binds the values, steps through it and returns all rows as text, or throws. Sync
 * forces the log to the disk and does nothing without that descriptor. AddTable uses Run to create
 * a table or to add the columns that an existing one lacks.
 */
#include "server/Database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <unistd.h>

#include <cstring>
#include <memory>
#include <stdexcept>

Database::Database(const std::filesystem::path& path) {
    if (sqlite3_open(path.c_str(), &file) == SQLITE_OK) {
        sqlite3_busy_timeout(file, 5000); // somebody else may look into it
        std::error_code error;            // in memory there is no file
        using std::filesystem::perms;
        std::filesystem::permissions(path, perms::owner_read | perms::owner_write, error); // it has players' tokens
        return;
    }
    // Copied before sqlite3_close, as the message belongs to the connection, which even a failed
    // open can leave behind.
    std::string problem = path.string() + ": " + sqlite3_errmsg(file);
    sqlite3_close(file);
    throw std::runtime_error(problem);
}

Database::~Database() {
    if (log >= 0) close(log);
    sqlite3_close(file);
}

void Database::OpenLog() {
    const char* name = sqlite3_db_filename(file, "main");
    if (!name || !*name) return; // it is in memory
    name = sqlite3_filename_wal(name);
    // Nothing creates the log here, so SQLite must have made it before. Reading is enough, as
    // fdatasync flushes what other descriptors have written to the file.
    log = open(name, O_RDONLY | O_CLOEXEC);
    if (log < 0) throw std::runtime_error(std::string(name) + ": " + std::strerror(errno));
}

void Database::Sync() const {
    if (log >= 0 && fdatasync(log)) throw std::runtime_error(std::string("The disk fails: ") + std::strerror(errno));
}

// Where the disk is full SQLite may have done so already.
void Database::Undo() { sqlite3_exec(file, "ROLLBACK", nullptr, nullptr, nullptr); }

std::vector<Database::Row> Database::Run(const std::string& text, const Row& values) {
    sqlite3_stmt* made = nullptr;
    int status = sqlite3_prepare_v2(file, text.c_str(), -1, &made, nullptr);
    std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(made, sqlite3_finalize);
    // SQLite counts parameters from 1 and doesn't copy these values, which outlive the statement.
    for (size_t i = 0; i < values.size() && status == SQLITE_OK; i++)
        status = sqlite3_bind_text(made, int(i) + 1, values[i].data(), int(values[i].size()), SQLITE_STATIC);

    std::vector<Row> rows;
    if (status == SQLITE_OK)
        while ((status = sqlite3_step(made)) == SQLITE_ROW) {
            auto& row = rows.emplace_back();
            for (int i = 0; i < sqlite3_column_count(made); i++) {
                // Text first, then its length, since the conversion to text can change the number
                // of bytes. NULL becomes an empty string.
                auto value = reinterpret_cast<const char*>(sqlite3_column_text(made, i));
                row.emplace_back(value ? value : "", sqlite3_column_bytes(made, i));
            }
        }
    if (status != SQLITE_DONE) throw std::runtime_error(std::string("SQLite: ") + sqlite3_errmsg(file));
    return rows;
}

void Database::AddTable(const std::string& name, const std::string& columns) {
    Run("CREATE TABLE IF NOT EXISTS " + name + " (" + columns + ")");
    // Lets SQLite itself parse the columns, to compare them by name. If "a TEXT, b INTEGER DEFAULT
    // 0" is wanted and only a is there, "b INTEGER DEFAULT 0" is added.
    Run("CREATE TEMP TABLE wanted (" + columns + ")");
    for (auto& column : Run("SELECT name || ' ' || type || IFNULL(' DEFAULT ' || dflt_value, '') FROM "
                            "pragma_table_info('wanted') WHERE name NOT IN (SELECT name FROM pragma_table_info(?))",
                            {name}))
        Run("ALTER TABLE " + name + " ADD COLUMN " + column[0]);
    Run("DROP TABLE wanted");
}
