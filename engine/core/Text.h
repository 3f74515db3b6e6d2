#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

// Damaged sequences become U+FFFD.
std::u32string utf32FromUtf8(std::string_view text);
std::string utf8FromUtf32(std::u32string_view text);

// The number that a text begins with, whatever the locale; nothing where it begins with none.
std::optional<double> leadingNumber(std::string_view text);
double toDouble(std::string_view text, double otherwise = 0);
int toInt(std::string_view text, int otherwise = 0);

// Shortest text that reads back as the same number.
std::string toText(double number);

std::vector<std::string> split(std::string_view text, char separator);
std::string_view trimmed(std::string_view text);
std::string lowerCase(std::string_view text);

} // namespace engine
