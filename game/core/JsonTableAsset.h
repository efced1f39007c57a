#pragma once

#include "engine/base/Content.h"

#include <algorithm>
#include <string>
#include <vector>

// Static game data: content/tables/<key> with a JSON file for each sheet. Managers read their rows once and keep them.
// Texts lie beside them in a folder of their own.
class JsonTableAsset {
public:
    explicit JsonTableAsset(const std::string& key, const std::string& kind = "tables");

    bool HasSheet(const std::string& sheet) const;
    // In the order of their names.
    const std::vector<std::string>& Sheets() const { return sheets; }

    // A sheet in whatever form it has. Without a name it is the table's only one.
    template <class T>
    T Read(const std::string& sheet = "") const {
        return Content::Read<T>(PathOf(sheet));
    }

private:
    std::filesystem::path PathOf(const std::string& sheet) const;

    std::filesystem::path folder;
    std::vector<std::string> sheets;
};

// The rows of a sheet: Table<WeekendRound>("EventExcel.Weekend", "WeekendRound").
template <class Row>
std::vector<Row> Table(const std::string& key, const std::string& sheet = "") {
    return JsonTableAsset(key).Read<std::vector<Row>>(sheet);
}

// The first of them with such a key, or none: FindRow(quests, &QuestInfo::questID, "Q_001_04").
template <class Row, class Key, class Wanted>
const Row* FindRow(const std::vector<Row>& rows, Key key, const Wanted& wanted) {
    auto row = std::ranges::find(rows, wanted, key);
    return row == rows.end() ? nullptr : &*row;
}
