/*
 * Writes numbers, dates and whole sentences with placeholders in the way of the current language,
 * by means of ICU. FormatList finds the placeholders and FormatOne picks the form for each value;
 * numbers then go through NumberPattern to FormatNumber, dates to FormatDate. The formatters are
 * made at first use and kept by pattern until Culture::Set changes the language. Nothing locks
 * this shared state, so calls must come from one thread at a time.
 */
#include "engine/base/Culture.h"

#include <unicode/decimfmt.h>
#include <unicode/dtptngen.h>
#include <unicode/smpdtfmt.h>

#include <charconv>
#include <map>

using icu::UnicodeString;

static icu::Locale locale("en");
// Making a formatter takes far longer than using one.
static std::map<std::string, std::unique_ptr<icu::DecimalFormat>, std::less<>> numberFormats;
static std::map<std::string, std::unique_ptr<icu::SimpleDateFormat>, std::less<>> dateFormats;
static std::unique_ptr<icu::DateTimePatternGenerator> datePatterns;

void Culture::Set(const std::string& code) {
    if (code.empty()) return;
    locale = icu::Locale::createCanonical(code.c_str());
    // The formatters and the pattern generator were made for the old language, so they must go
    // along with it.
    numberFormats.clear();
    dateFormats.clear();
    datePatterns.reset();
}

static std::string ToUtf8(UnicodeString text) {
    // Few fonts have the narrow space that some languages put between digits.
    text.findAndReplace(UnicodeString(char16_t(0x202F)), UnicodeString(char16_t(0xA0)));
    std::string utf8;
    return text.toUTF8String(utf8);
}

// The patterns are ICU's own.
template <class Number>
static std::string FormatNumber(const std::string& pattern, Number number) {
    // A new pattern gets an empty pointer here, which is filled just below.
    auto& format = numberFormats[pattern];
    if (!format) {
        UErrorCode status = U_ZERO_ERROR;
        format = std::make_unique<icu::DecimalFormat>(UnicodeString::fromUTF8(pattern),
                                                      icu::DecimalFormatSymbols(locale, status), status);
        // ICU would otherwise round halves to the even neighbour: 2.5 without decimals becomes 3
        // here, not 2.
        format->setRoundingMode(icu::DecimalFormat::kRoundHalfUp);
    }
    UnicodeString text;
    return ToUtf8(format->format(number, text));
}

static std::string FormatDate(const UnicodeString& pattern, DateTime time) {
    std::string key;
    auto& format = dateFormats[pattern.toUTF8String(key)];
    if (!format) {
        UErrorCode status = U_ZERO_ERROR;
        format = std::make_unique<icu::SimpleDateFormat>(pattern, locale, status);
        // Times are walls already.
        format->setTimeZone(*icu::TimeZone::getGMT());
        // A weekday or a month by itself is a heading, which begins with a capital.
        if (pattern.startsWith("ccc") || pattern.startsWith("LLL"))
            format->setContext(UDISPCTX_CAPITALIZATION_FOR_BEGINNING_OF_SENTENCE, status);
    }
    UnicodeString text;
    // ICU counts milliseconds from 1970, and 10,000 ticks make one: a day later is 864,000,000,000
    // ticks, or 86,400,000 milliseconds.
    return ToUtf8(format->format(UDate((time - DateTime::Of(1970, 1, 1)).ticks / 10'000), text));
}

// The language's own order of the parts that a skeleton asks for.
static std::string FormatParts(const char16_t* skeleton, DateTime time) {
    UErrorCode status = U_ZERO_ERROR;
    if (!datePatterns) datePatterns.reset(icu::DateTimePatternGenerator::createInstance(locale, status));
    return FormatDate(datePatterns->getBestPattern(skeleton, status), time);
}

std::string Culture::ShortDate(DateTime time) { return FormatParts(u"yMd", time); }
std::string Culture::LongDate(DateTime time) { return FormatParts(u"yMMMMd", time); }
// The "j" stands for the hour as the language counts it, so German gets 15:05 where English gets
// 3:05 with PM.
std::string Culture::ShortTime(DateTime time) { return FormatParts(u"jmm", time); }

// Turns "N2", "D3" and pictures of digits into ICU's patterns; empty if it is none of them.
static std::string NumberPattern(std::string_view form) {
    // A picture of digits is a pattern of ICU's already. The form must not be empty, since its
    // first letter is read below; FormatOne sees to that.
    if (form.find_first_not_of("0#,.") == form.npos) return std::string(form);
    int digits = 0;
    auto [end, error] = std::from_chars(form.data() + 1, form.data() + form.size(), digits);
    // What follows the letter must be a number to the very end. A letter alone leaves `digits` at
    // 0, so "N" gives "#,##0" and "D" gives "0".
    if (end != form.data() + form.size() || digits < 0 || digits > 20) return "";
    // "N2" becomes "#,##0.00", and "D3" becomes "000", which writes 7 as 007.
    if (form[0] == 'N') return digits ? "#,##0." + std::string(digits, '0') : "#,##0";
    if (form[0] == 'D') return std::string(std::max(digits, 1), '0');
    return "";
}

// Gives nothing if the form doesn't suit the value, and FormatList then leaves the placeholder as
// it stands. Text ignores its form.
static std::optional<std::string> FormatOne(const FormatArgument& argument, std::string_view form) {
    if (auto* text = std::get_if<std::string>(&argument.value)) return *text;
    if (auto* time = std::get_if<DateTime>(&argument.value)) {
        if (form.empty()) return Culture::ShortDate(*time) + " " + Culture::ShortTime(*time);
        auto pattern = UnicodeString::fromUTF8(std::string(form));
        // Fractions of a second are "f" in the forms and "S" in ICU, so "ss.fff" turns into
        // "ss.SSS".
        return FormatDate(pattern.findAndReplace("f", "S"), *time);
    }
    auto* whole = std::get_if<int64_t>(&argument.value);
    if (form.empty()) form = whole ? "0" : "0.##############";
    // Only whole numbers have this form: 255 with "X4" gives "00FF". A negative one shows its 64
    // bits, so -1 is sixteen times F.
    if (form[0] == 'X' && whole) {
        int digits = 0;
        std::from_chars(form.data() + 1, form.data() + form.size(), digits);
        return fmt::format("{:0{}X}", uint64_t(*whole), std::clamp(digits, 0, 16));
    }
    auto pattern = NumberPattern(form);
    if (pattern.empty()) return {};
    return whole ? FormatNumber(pattern, *whole) : FormatNumber(pattern, std::get<double>(argument.value));
}

// In English "{0:N2}" with 1234.5 becomes "1,234.50". A placeholder with no matching argument, or
// with a form that isn't understood, stays in the text as written.
std::string FormatList(std::string_view text, const std::vector<FormatArgument>& arguments) {
    std::string result;
    while (!text.empty()) {
        size_t open = std::min(text.find('{'), text.size());
        result += text.substr(0, open);
        text.remove_prefix(open);
        // "{12:form}"
        size_t index = 0, close = text.find('}');
        // Without a closing brace nothing more can be filled in, so the rest is added as it is.
        // When no opening brace was left, that rest is empty.
        if (close == text.npos) return result += text;
        auto inside = text.substr(1, close - 1);
        auto [end, error] = std::from_chars(inside.data(), inside.data() + inside.size(), index);
        auto form = inside.substr(end - inside.data());
        std::optional<std::string> value;
        // Behind the number comes either nothing or a colon with at least one letter, so "{0:}"
        // and "{0 }" are left alone.
        if (error == std::errc() && index < arguments.size() && (form.empty() || (form[0] == ':' && form.size() > 1)))
            value = FormatOne(arguments[index], form.empty() ? form : form.substr(1));
        // Only the brace is passed over, as another one may open right behind it.
        result += value ? *value : "{";
        // In "{{0}" the first brace is kept as text, and the next round fills in "{0}".
        text.remove_prefix(value ? close + 1 : 1);
    }
    return result;
}
