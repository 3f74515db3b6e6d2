#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace VXN {

void Trim(std::string& text);
bool StrICompare(std::string_view one, std::string_view other);

// Every piece between separators, empty ones included.
std::vector<std::string> split(std::string_view text, std::string_view separator);
// From left to right, going on behind each replacement.
void stringReplaceAll(std::string& text, std::string_view pattern, std::string_view replacement);
// Single forward slashes only.
void fixPathSeparators(std::string& path);
// A relative path that can't leave its folder. Names in downloads and lists have to pass before they become files.
bool IsInnerPath(std::string_view path);
// For a value in an address; a space becomes "+".
std::string uriEncodeComponent(std::string_view text);

// The next line that isn't empty, from the position on; the position moves behind it and is npos at the end.
std::string GetNextToken(const std::string& text, size_t& position, size_t& delimiter, const char* delimiters = "\r\n");
// The first header of that name, whatever its case; empty when there is none.
std::string FindHeaderValue(const std::string& headers, const std::string& name);
// The header with the answer's keyed hash.
bool FindHash(const std::string& headers, std::string& hash);

} // namespace VXN
