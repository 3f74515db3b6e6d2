#include "engine/core/Text.h"

#include <charconv>
#include <cmath>
#include <limits>

namespace engine {

std::u32string utf32FromUtf8(std::string_view text) {
    std::u32string result;
    result.reserve(text.size());
    for (size_t i = 0; i < text.size();) {
        const auto first = static_cast<unsigned char>(text[i++]);
        if (first < 0x80) {
            result.push_back(first);
            continue;
        }
        // Stray continuation bytes, C0, C1 and anything from F5 up get 0 and so become U+FFFD on
        // their own.
        const int following = first >= 0xF0 && first < 0xF5 ? 3 : first >= 0xE0 && first < 0xF0 ? 2 : first >= 0xC2 && first < 0xE0 ? 1 : 0;
        // The mask keeps the lead byte's payload. E2 82 AC starts with 2, then grows to 0x82 and
        // to 0x20AC.
        char32_t code = following ? first & (0x3Fu >> following) : 0xFFFD;
        int read = 0;
        // A byte that breaks the sequence is not consumed, so it starts the next character: C3 41
        // gives U+FFFD and then "A".
        while (read < following && i < text.size() && (static_cast<unsigned char>(text[i]) & 0xC0) == 0x80) {
            code = code << 6 | (static_cast<unsigned char>(text[i++]) & 0x3F);
            ++read;
        }
        // Rejects overlong forms: E0 80 80 decodes to 0, below the 0x800 that three bytes must
        // reach.
        static constexpr char32_t smallest[] = {0, 0x80, 0x800, 0x10000};
        const bool valid = read == following && code >= smallest[following] && code <= 0x10FFFF && (code < 0xD800 || code > 0xDFFF);
        result.push_back(valid ? code : 0xFFFD);
    }
    return result;
}

std::string utf8FromUtf32(std::u32string_view text) {
    std::string result;
    result.reserve(text.size());
    for (char32_t code : text) {
        if (code > 0x10FFFF || (code >= 0xD800 && code <= 0xDFFF)) code = 0xFFFD;
        if (code < 0x80) {
            result.push_back(static_cast<char>(code));
            continue;
        }
        const int following = code < 0x800 ? 1 : code < 0x10000 ? 2 : 3;
        static constexpr unsigned char leads[] = {0, 0xC0, 0xE0, 0xF0};
        result.push_back(static_cast<char>(leads[following] | code >> (6 * following)));
        for (int shift = 6 * (following - 1); shift >= 0; shift -= 6)
            result.push_back(static_cast<char>(0x80 | (code >> shift & 0x3F)));
    }
    return result;
}

std::optional<double> leadingNumber(std::string_view text) {
    text = trimmed(text);
    if (text.starts_with('+')) text.remove_prefix(1);
    double number = 0;
    // from_chars accepts neither leading blanks nor a plus sign, hence the steps before. It stops
    // at the first character that doesn't fit, so "12px" gives 12.
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    // "inf" and "nan" parse without an error, so they are turned away here.
    if (error != std::errc() || !std::isfinite(number)) return std::nullopt;
    return number;
}

double toDouble(std::string_view text, double otherwise) { return leadingNumber(text).value_or(otherwise); }

int toInt(std::string_view text, int otherwise) {
    const auto number = leadingNumber(text);
    // Converting a double outside int's range is undefined, so the range is checked first.
    // Fractions are cut towards zero: "-2.9" gives -2.
    if (!number || *number < std::numeric_limits<int>::min() || *number > std::numeric_limits<int>::max()) return otherwise;
    return static_cast<int>(*number);
}

std::string toText(double number) {
    char buffer[32];
    const auto [end, error] = std::to_chars(buffer, buffer + sizeof buffer, number);
    return {buffer, end};
}

std::vector<std::string> split(std::string_view text, char separator) {
    std::vector<std::string> pieces;
    for (size_t begin = 0;;) {
        const size_t end = text.find(separator, begin);
        // Empty pieces are kept: "a,,b" gives three, and an empty text gives one. For the last
        // piece substr clamps the oversized length.
        pieces.emplace_back(text.substr(begin, end - begin));
        if (end == std::string_view::npos) return pieces;
        begin = end + 1;
    }
}

// The result points into the caller's text and must not outlive it.
std::string_view trimmed(std::string_view text) {
    static constexpr std::string_view blank = " \t\r\n\f\v";
    const size_t begin = text.find_first_not_of(blank);
    if (begin == std::string_view::npos) return {};
    return text.substr(begin, text.find_last_not_of(blank) - begin + 1);
}

std::string lowerCase(std::string_view text) {
    std::string result(text);
    for (char& c : result)
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + ('a' - 'A'));
    return result;
}

} // namespace engine
