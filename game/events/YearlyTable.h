#pragma once

#include "game/core/JsonTableAsset.h"
#include "game/core/TimeManager.h"

// The rows of an event that comes round: each stands there once, and "{year}" in its texts is this year and the last.
//
//   {"id": "SOUP_{year}", "start": "{year}-11-09T00:00:00", "end": "{year}-11-23T00:00:00"}
template <class Row>
class YearlyTable {
public:
    YearlyTable(const std::string& key, const std::string& sheet)
        : sheet(JsonTableAsset(key).Read<std::vector<Json>>(sheet)) {}

    // Don't keep them: they change at New Year.
    const std::vector<Row>& Rows() const {
        const int now = TimeManager::Instance().GetNow().Year();
        if (std::exchange(year, now) == now) return rows;
        rows.clear();
        for (const Json& row : sheet)
            for (int each : {now, now - 1}) {
                std::string text = row.dump();
                const bool comesRound = text.find(placeholder) != std::string::npos;
                for (size_t at; (at = text.find(placeholder)) != std::string::npos;)
                    text.replace(at, placeholder.size(), std::to_string(each));
                ReadExactly([&] { rows.push_back(FromText<Row>(text)); });
                if (!comesRound) break;
            }
        return rows;
    }

private:
    std::vector<Json> sheet;
    mutable std::vector<Row> rows;
    mutable int year = 0;
    static constexpr std::string_view placeholder = "{year}";
};
