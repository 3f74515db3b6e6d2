#include "server-sdk/formats/Text.h"

#include <algorithm>
#include <cctype>
#include <iterator>

namespace VXN {

namespace {

char Lower(char c) {
    return static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
}

bool IsPlain(unsigned char c) {
    return c < 128 && std::isalnum(c);
}

// Calls back with each header line's name and value until it answers true.
template <class Found> bool FindHeader(const std::string& headers, Found&& found) {
    size_t position = 0, delimiter = 0;
    while (position != std::string::npos) {
        const std::string line = GetNextToken(headers, position, delimiter);
        const size_t colon = line.find(':');
        std::string name = line.substr(0, colon);
        std::string value = colon == std::string::npos ? line : line.substr(colon + 1);
        Trim(name);
        Trim(value);
        if (!line.empty() && found(name, value)) return true;
    }
    return false;
}

} // namespace

void Trim(std::string& text) {
    constexpr const char* space = "\t\n\v\r ";
    const size_t first = text.find_first_not_of(space);
    if (first == std::string::npos) return text.clear();
    text = text.substr(first, text.find_last_not_of(space) - first + 1);
}

bool StrICompare(std::string_view one, std::string_view other) {
    return std::equal(one.begin(), one.end(), other.begin(), other.end(),
                      [](char a, char b) { return Lower(a) == Lower(b); });
}

std::vector<std::string> split(std::string_view text, std::string_view separator) {
    std::vector<std::string> pieces;
    for (size_t end; (end = text.find(separator)) != std::string_view::npos; text.remove_prefix(end + separator.size()))
        pieces.emplace_back(text.substr(0, end));
    pieces.emplace_back(text);
    return pieces;
}

void stringReplaceAll(std::string& text, std::string_view pattern, std::string_view replacement) {
    for (size_t at = 0; (at = text.find(pattern, at)) != std::string::npos; at += replacement.size())
        text.replace(at, pattern.size(), replacement);
}

void fixPathSeparators(std::string& path) {
    std::replace(path.begin(), path.end(), '\\', '/');
    path.erase(std::unique(path.begin(), path.end(), [](char a, char b) { return a == '/' && b == '/'; }), path.end());
}

bool IsInnerPath(std::string_view path) {
    constexpr size_t longest = 994; // what a zip entry's header has room for
    if (path.empty() || path.size() > longest || path.front() == '/') return false;
    if (path.find_first_of(std::string_view("\\\0", 2)) != std::string_view::npos) return false;
    const std::vector<std::string> names = split(path, "/");
    return std::find(names.begin(), names.end(), "..") == names.end();
}

std::string uriEncodeComponent(std::string_view text) {
    constexpr const char* digits = "0123456789ABCDEF";
    std::string encoded;
    for (const unsigned char c : text) {
        if (c == ' ')
            encoded += '+';
        else if (IsPlain(c))
            encoded += static_cast<char>(c);
        else
            encoded += {'%', digits[c >> 4], digits[c & 15]};
    }
    return encoded;
}

std::string GetNextToken(const std::string& text, size_t& position, size_t& delimiter, const char* delimiters) {
    const size_t start = text.find_first_not_of(delimiters, position);
    if (start == std::string::npos) {
        position = delimiter = std::string::npos;
        return {};
    }
    delimiter = text.find_first_of(delimiters, start);
    position = delimiter == std::string::npos ? delimiter : delimiter + 1;
    return text.substr(start, delimiter - start);
}

std::string FindHeaderValue(const std::string& headers, const std::string& name) {
    std::string result;
    FindHeader(headers, [&](const std::string& found, const std::string& value) {
        if (!StrICompare(found, name)) return false;
        result = value;
        return true;
    });
    return result;
}

bool FindHash(const std::string& headers, std::string& hash) {
    return FindHeader(headers, [&](const std::string& name, const std::string& value) {
        if (!StrICompare(name, "content-hash") && !StrICompare(name, "ch")) return false;
        hash = value;
        return true;
    });
}

} // namespace VXN
