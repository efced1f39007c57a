#include "server/RunnerName.h"

#include "engine/base/Contain.h"
#include "engine/base/Content.h"
#include "engine/text/Characters.h"

#include <unicode/normalizer2.h>
#include <unicode/uchar.h>
#include <unicode/utf8.h>

#include <set>
#include <span>

static bool IsVisible(UChar32 letter) {
    constexpr UChar32 brailleBlank = 0x2800;
    return u_isgraph(letter) && letter != brailleBlank &&
           !u_hasBinaryProperty(letter, UCHAR_DEFAULT_IGNORABLE_CODE_POINT);
}

static bool IsReadable(const std::string& name) {
    constexpr int mostMarks = 2;                             // on one letter, or they grow over the lines above
    constexpr UChar32 inColour = 0xFE0F, notJoined = 0x200C; // an emoji, and a letter of a Persian name
    UChar32 before = ' ';
    for (int32_t at = 0, marks = 0, size = int32_t(name.size()); at < size;) {
        UChar32 letter;
        U8_NEXT(name.data(), at, size, letter);
        if ((letter == inColour || letter == notJoined) && before != ' ') continue; // it is still the same letter
        marks = letter >= 0 && U_GET_GC_MASK(letter) & (U_GC_MN_MASK | U_GC_ME_MASK) ? marks + 1 : 0;
        if (marks > mostMarks) return false;
        if (letter != ' ' && (letter < 0 || letter == '<' || letter == '>' || !IsVisible(letter))) return false;
        before = letter;
    }
    return name.front() != ' ' && name.back() != ' ';
}

namespace {
// What the lists of rude words of 28 languages lack for this.
struct RudeWords {
    RECORD(RudeWords, anywhere, more, innocent)
    std::vector<std::string> anywhere; // no name has them in it, not even a longer one
    std::vector<std::string> more;     // of languages without a list, and as phones write them: from A to Z
    std::vector<std::string> innocent; // that are names, towns, flowers or no harm at all elsewhere
};
} // namespace

// In small letters, without anything else. Languages without blanks have their words as well.
static std::vector<std::string> WordsOf(const std::string& text) {
    UErrorCode error = U_ZERO_ERROR;
    icu::UnicodeString plain, letters;
    plain = icu::Normalizer2::getNFKCCasefoldInstance(error)->normalize(icu::UnicodeString::fromUTF8(text), error);
    for (int32_t at = 0; at < plain.length(); at = plain.moveIndex32(at, 1)) {
        const UChar32 letter = plain.char32At(at);
        const bool isAccent = ublock_getCode(letter) == UBLOCK_COMBINING_DIACRITICAL_MARKS; // that fits no letter
        const bool isLetter = U_GET_GC_MASK(letter) & (U_GC_L_MASK | U_GC_M_MASK);
        if (!isAccent) letters.append(isLetter ? letter : UChar32(' '));
    }
    std::string all;
    letters.toUTF8String(all);
    thread_local const std::unique_ptr<icu::BreakIterator> iterator(
        icu::BreakIterator::createWordInstance(icu::Locale::getRoot(), error));
    std::vector<std::string> words;
    const auto bounds = Bounds(*iterator, all);
    for (size_t i = 1; i < bounds.size(); ++i)
        if (all[bounds[i - 1]] != ' ') words.push_back(all.substr(bounds[i - 1], bounds[i] - bounds[i - 1]));
    return words;
}

static std::string Joined(std::span<const std::string> words, const char* between = "") {
    return fmt::format("{}", fmt::join(words, between));
}

// By WordsOf and joined.
static std::set<std::string> ReadRudeWords(const RudeWords& own) {
    std::set<std::string> rude(own.more.begin(), own.more.end());
    Contain("Reading the lists of rude words", [&] {
        for (auto& file :
             std::filesystem::directory_iterator(Content::Root().parent_path() / "node_modules" / "naughty-words"))
            if (file.path().extension() == ".json")
                if (const Json list = Content::ReadJson(file); list.is_array())
                    for (auto& word : list) rude.insert(Joined(WordsOf(word)));
    });
    for (auto& word : own.innocent) rude.erase(word);
    return rude;
}

static bool IsRude(const std::string& name) {
    static const auto own = Content::Read<RudeWords>(Content::Path("server", "RudeWords.json"));
    static const auto rude = ReadRudeWords(own);
    const auto words = WordsOf(name);
    const std::string all = Joined(words);
    if (std::ranges::any_of(own.anywhere, [&](auto& word) { return all.find(word) != all.npos; })) return true;
    // Something else may stand between its letters.
    for (size_t from = 0; from < words.size(); ++from)
        for (size_t count = 1; from + count <= words.size(); ++count)
            if (const std::span part(&words[from], count);
                rude.contains(Joined(part)) && !std::ranges::count(own.innocent, Joined(part, " ")))
                return true;
    return false;
}

// Digits may stand between letters, or for those that they look like.
static std::string WithoutDigits(std::string name) {
    constexpr std::string_view digits = "013457@$!", letters = "oieastasi";
    for (char& each : name)
        if (size_t at = digits.find(each); at != digits.npos) each = letters[at];
    return name;
}

bool IsFitForAll(const std::string& name) { return IsReadable(name) && !IsRude(name) && !IsRude(WithoutDigits(name)); }
