#include "engine/core/Value.h"

#include "engine/core/Text.h"

#include <limits>

namespace engine {

double Value::asDouble(double otherwise) const {
    if (const auto* number = std::get_if<double>(&content_)) return *number;
    if (const auto* truth = std::get_if<bool>(&content_)) return *truth ? 1 : 0;
    if (const auto* text = std::get_if<std::string>(&content_)) return toDouble(*text, otherwise);
    return otherwise;
}

int Value::asInt(int otherwise) const {
    const double number = asDouble(otherwise);
    // Written as a negated range test so that NaN, which fails both comparisons, also yields the
    // fallback.
    if (!(number >= std::numeric_limits<int>::min() && number <= std::numeric_limits<int>::max())) return otherwise;
    return static_cast<int>(number);
}

bool Value::asBool(bool otherwise) const {
    // A text never yields the fallback: empty, "0" and "false" are false, and others, even "0.0",
    // are true.
    if (const auto* text = std::get_if<std::string>(&content_)) return !text->empty() && *text != "0" && *text != "false";
    return isNull() || isList() || isMap() ? otherwise : asDouble() != 0;
}

std::string Value::asText() const {
    if (const auto* text = std::get_if<std::string>(&content_)) return *text;
    if (const auto* truth = std::get_if<bool>(&content_)) return *truth ? "true" : "false";
    if (const auto* number = std::get_if<double>(&content_)) return toText(*number);
    return {};
}

const Value::List& Value::asList() const {
    static const List none;
    const auto* list = std::get_if<List>(&content_);
    return list ? *list : none;
}

const Value::Map& Value::asMap() const {
    static const Map none;
    const auto* map = std::get_if<Map>(&content_);
    return map ? *map : none;
}

const Value& Value::operator[](std::string_view key) const {
    // A shared null keeps the returned reference valid, so lookups can be chained through missing
    // keys.
    static const Value none;
    const auto found = asMap().find(key);
    return found == asMap().end() ? none : found->second;
}

} // namespace engine
