/*
 * Stores string maps as text, one line for each key or group of keys, with a tab before the value.
 * Values are escaped so that their own line feeds and tabs can't be taken for the end of a line or
 * field; the parser splits first and unescapes after. Keys are written raw, so they must be free
 * of tabs, line feeds and "|".
 */
#include "corvel/view/BGDManagerHelper.h"

#include "corvel/game/BCommonHelper.h"
#include "engine/files/Files.h"

using engine::Files;
using Strings = std::map<std::string, std::string>;

namespace {

// Line feeds, returns and tabs are written as "/n", "/r" and "/t". Slashes that stand before such a letter
// anyway are doubled; all others stay single, so that paths remain readable.
bool isMarkLetter(char c) { return c == 'n' || c == 'r' || c == 't'; }

std::string escaped(const std::string& value) {
    std::string text;
    size_t slashes = 0;
    for (const char c : value) {
        const char letter = c == '\n' ? 'n' : c == '\r' ? 'r' : c == '\t' ? 't' : '\0';
        // The slashes before this letter are already in the text, so adding as many doubles them.
        // A slash and an n become "//n"; a slash and a line feed become "///n".
        if (letter || isMarkLetter(c)) text.append(slashes, '/');
        slashes = c == '/' ? slashes + 1 : 0;
        if (letter) text += {'/', letter};
        else text += c;
    }
    return text;
}

std::string unescaped(std::string_view text) {
    std::string value;
    size_t slashes = 0;
    for (const char c : text) {
        if (!slashes || !isMarkLetter(c)) {
            slashes = c == '/' ? slashes + 1 : 0;
            value += c;
            continue;
        }
        const bool isMark = slashes % 2;
        // Takes off the mark's slash and one of each doubled pair. "//n" has 2 slashes, loses 1
        // and stays a slash and an n; "///n" has 3, loses 2 and ends as a slash and a line feed.
        value.resize(value.size() - (slashes + 1) / 2);
        slashes = 0;
        // Returns are dropped.
        if (!isMark) value += c;
        else if (c != 'r') value += c == 'n' ? '\n' : '\t';
    }
    return value;
}

} // namespace

void BGDManagerHelper::writeStringMapToTSVFile(const std::string& path, const Strings& strings, bool grouped) {
    if (strings.empty()) return;
    std::string text;
    Strings keysByValue;
    for (const auto& [key, value] : strings) {
        // Keys with equal values share a line, such as "a|b|" before the tab. The closing "|"
        // shows the parser a group even for one key.
        if (grouped) keysByValue[escaped(value)] += key + "|";
        else text += key + "\t" + escaped(value) + "\n";
    }
    for (const auto& [value, keys] : keysByValue) text += keys + "\t" + value + "\n";
    if (const size_t folder = path.rfind('/'); folder != std::string::npos) Files::get().createFolder(path.substr(0, folder));
    Files::get().write(text, path);
}

void BGDManagerHelper::parseTSVFileToStringMap(const std::string& path, Strings& strings) {
    const std::string text = path.empty() ? std::string() : Files::get().readText(path);
    if (text.empty()) return;
    // Only reached with text in hand, so a missing or empty file leaves the old strings in place.
    strings.clear();
    for (const std::string& line : BCommonHelper::getSplitStringsVecWithSeparator(text, "\n")) {
        const size_t tab = line.find('\t');
        if (tab == std::string::npos) continue;
        const std::string keys = line.substr(0, tab), value = unescaped(std::string_view(line).substr(tab + 1, line.find('\r', tab) - tab - 1));
        // The first line that names a key wins.
        if (keys.find('|') == std::string::npos) strings.try_emplace(keys, value);
        else for (const std::string& key : BCommonHelper::getSplitStringsVecWithSeparator(keys, "|", true)) strings.try_emplace(key, value);
    }
}
