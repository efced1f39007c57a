#pragma once

#include <string_view>

// Calls `see(sign, text)` for each sign of a JSON text that is inside none of its texts, with the last of these.
template <class See>
void ForEachSign(std::string_view json, See see) {
    std::string_view last;
    for (size_t i = 0; i < json.size(); ++i) {
        if (json[i] != '"') {
            see(json[i], last);
            continue;
        }
        const size_t start = ++i;
        while (i < json.size() && json[i] != '"') i += json[i] == '\\' ? 2 : 1;
        last = json.substr(start, i - start);
    }
}
