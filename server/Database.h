#pragma once

#include <filesystem>
#include <string>
#include <vector>

struct sqlite3;

// An SQLite file. What fails throws.
class Database {
public:
    using Row = std::vector<std::string>;

    explicit Database(const std::filesystem::path& file);
    Database(const Database&) = delete;
    ~Database();

    // One statement, in which each "?" stands for one of the values.
    std::vector<Row> Run(const std::string& statement, const Row& values = {});

    // Makes it where there is none. One of an older version gets what has been added since: columns at the end of the
    // list, which have no PRIMARY KEY, and no NOT NULL without a DEFAULT.
    void AddTable(const std::string& name, const std::string& columns);

    // Whatever ends the program meanwhile: all that `work` does, or none of it if it throws.
    template <class Work>
    auto InOneGo(Work work) {
        Run("BEGIN IMMEDIATE");
        try {
            auto result = work();
            Run("COMMIT");
            return result;
        } catch (...) {
            Undo();
            throw;
        }
    }

    // For those who can't bear to lose anything in a power cut: what is done by now is on the disk when Sync returns.
    // Any number of threads may wait for it at once, and share the disk's time.
    void OpenLog();
    void Sync() const;

private:
    void Undo();

    sqlite3* file = nullptr;
    int log = -1; // SQLite's own, into which it writes first
};
