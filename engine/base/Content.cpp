/*
 * Finds the folders of the content and reads its files; a missing file or bad JSON becomes a
 * ContentError that names the file and, where known, the place. The paths hang on two points: the
 * content folder, which is looked for once, and the program's own folder. JSON passes through
 * ReadText, the parser and then a search for doubled members. The rest helps the messages, with
 * lines and columns and with names that come close.
 */
#include "engine/base/Content.h"

#include "engine/base/JsonSigns.h"

#include <cstdlib>
#include <fstream>
#include <iterator>
#include <set>

namespace fs = std::filesystem;

static fs::path ProgramFolder() { return fs::read_symlink("/proc/self/exe").parent_path(); }

static fs::path FindRoot() {
    if (const char* set = std::getenv("BRASVELT_CONTENT")) return fs::absolute(set);
    // Climbs from each start towards the root, which is not searched itself: a program in
    // /a/b/build finds /a/content if nothing nearer has one.
    for (fs::path start : {ProgramFolder(), fs::current_path()})
        for (fs::path folder = start; folder != folder.root_path(); folder = folder.parent_path())
            if (fs::is_directory(folder / "content")) return folder / "content";
    throw ContentError("content", "",
                       "no such folder above the program or the working folder; "
                       "BRASVELT_CONTENT can name it");
}

const fs::path& Content::Root() {
    // If the search throws, nothing is kept, and the next call searches again.
    static const fs::path root = FindRoot();
    return root;
}

static fs::path Package(const char* name) { return Content::Root().parent_path() / "node_modules" / name; }

fs::path Content::Images() { return Package("@lobehub/fluent-emoji-3d") / "assets"; }
fs::path Content::Fonts() { return Package("@fontsource/nunito") / "files"; }
fs::path Content::Generated() { return ProgramFolder() / "generated"; }

std::string Content::ReadText(const fs::path& file) {
    std::ifstream stream(file, std::ios::binary);
    // On Linux a folder can be opened as a stream too, so the kind of file is checked as well.
    if (!fs::is_regular_file(file) || !stream) throw ContentError(file, "", "no such file");
    return {std::istreambuf_iterator<char>(stream), {}};
}

// The parser takes the later of two members of one name, without a word.
static void RefuseDoubles(const fs::path& file, std::string_view text) {
    // The names are views into the text, so subtracting pointers gives the place of a doubled one.
    // Each brace opens a set of its own, so a name may come again in another object.
    std::vector<std::set<std::string_view>> objects; // those around the place, with their members so far
    ForEachSign(text, [&](char sign, std::string_view last) {
        if (sign == '{') objects.emplace_back();
        if (sign == '}') objects.pop_back();
        if (sign == ':' && !objects.back().insert(last).second)
            throw ContentError(file, LineAndColumn(text, size_t(last.data() - text.data())),
                               fmt::format("there is another \"{}\"", last));
    });
}

Json Content::ReadJson(const fs::path& file) {
    std::string text = ReadText(file);
    try {
        Json json = ParseJson(text);
        // Only after parsing, so that the braces are known to match when objects are popped.
        RefuseDoubles(file, text);
        return json;
    } catch (const RecordError& error) {
        throw ContentError(file, "", error.problem);
    } catch (const Json::parse_error& error) {
        // The library's message repeats the place in front of what matters.
        std::string problem = error.what();
        if (size_t start = problem.find("syntax error"); start != problem.npos) problem = problem.substr(start);
        // The parser counts bytes from 1, LineAndColumn from 0.
        throw ContentError(file, LineAndColumn(text, error.byte ? error.byte - 1 : 0), problem);
    }
}

ContentError::ContentError(const fs::path& file, const std::string& place, const std::string& problem)
    : std::runtime_error(file.string() + (place.empty() ? "" : ":" + place) + ": " + problem) {}

// With offset 4 in "ab\ncd", what lies before is "ab\nc": one line break and one byte behind it,
// which gives "2:2".
std::string LineAndColumn(std::string_view text, size_t offset) {
    text = text.substr(0, offset);
    size_t lineStart = text.rfind('\n') + 1; // npos + 1 is 0
    return fmt::format("{}:{}", std::count(text.begin(), text.end(), '\n') + 1, text.size() - lineStart + 1);
}

// How many letters must be changed, added or left out to get from one word to the other, whatever their case.
static size_t Distance(std::string_view from, std::string_view to) {
    // One row of the table is enough: row[j] is the distance from the letters of `from` read so
    // far to the first j of `to`, and `diagonal` keeps the value of the row before that was just
    // overwritten. "Coin" and "corn" are 1 apart.
    std::vector<size_t> row(to.size() + 1);
    for (size_t i = 0; i < row.size(); i++) row[i] = i;
    for (size_t i = 0; i < from.size(); i++) {
        size_t diagonal = std::exchange(row[0], i + 1);
        for (size_t j = 0; j < to.size(); j++) {
            bool same = std::tolower((unsigned char)from[i]) == std::tolower((unsigned char)to[j]);
            size_t best = std::min({diagonal + !same, row[j] + 1, row[j + 1] + 1});
            diagonal = std::exchange(row[j + 1], best);
        }
    }
    return row.back();
}

std::string Closest(std::string_view name, std::vector<std::string> candidates) {
    // Sorting by name comes first because unique needs it, and because the stable sort then leaves
    // equally close names in alphabetical order.
    std::ranges::sort(candidates);
    candidates.erase(std::unique(candidates.begin(), candidates.end()), candidates.end());
    std::stable_sort(candidates.begin(), candidates.end(),
                     [&](auto& a, auto& b) { return Distance(name, a) < Distance(name, b); });
    if (candidates.size() > 5) candidates.resize(5);
    return fmt::format("{}", fmt::join(candidates, ", "));
}
