/*
 * Finds a table's folder and turns sheet names into paths. The constructor lists the sheets once;
 * a wrong table or sheet name throws an error that suggests existing ones.
 */
#include "game/core/JsonTableAsset.h"

namespace fs = std::filesystem;

// The files and folders in one, without their endings.
static std::vector<std::string> NamesIn(const fs::path& folder) {
    std::vector<std::string> names;
    // A folder keeps its whole name, as stem would cut EventExcel.Weekend down to EventExcel.
    for (auto& entry : fs::directory_iterator(folder))
        names.push_back(entry.is_directory() ? entry.path().filename() : entry.path().stem());
    // directory_iterator promises no order.
    std::ranges::sort(names);
    return names;
}

JsonTableAsset::JsonTableAsset(const std::string& key, const std::string& kind) : folder(Content::Path(kind, key)) {
    if (!fs::is_directory(folder))
        throw ContentError(folder, "", "no such table; there are " + Closest(key, NamesIn(folder.parent_path())));
    sheets = NamesIn(folder);
}

bool JsonTableAsset::HasSheet(const std::string& sheet) const { return std::ranges::count(sheets, sheet) > 0; }

fs::path JsonTableAsset::PathOf(const std::string& sheet) const {
    // With several sheets an empty name falls through to the error below.
    if (sheet.empty() && sheets.size() == 1) return folder / (sheets[0] + ".json");
    if (!HasSheet(sheet))
        throw ContentError(folder, "", fmt::format("no sheet \"{}\"; there are {}", sheet, Closest(sheet, sheets)));
    return folder / (sheet + ".json");
}
