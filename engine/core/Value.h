#pragma once

#include <map>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

namespace engine {

// What a property list holds: a number, a truth value, a text, a list or a map. Texts convert to numbers when asked.
class Value {
public:
    using List = std::vector<Value>;
    using Map = std::map<std::string, Value, std::less<>>;

    Value() = default;
    Value(bool value) : content_(value) {}
    Value(int value) : content_(static_cast<double>(value)) {}
    Value(double value) : content_(value) {}
    Value(const char* value) : content_(std::string(value)) {}
    Value(std::string value) : content_(std::move(value)) {}
    Value(List value) : content_(std::move(value)) {}
    Value(Map value) : content_(std::move(value)) {}

    bool operator==(const Value&) const = default;

    bool isNull() const { return std::holds_alternative<std::monostate>(content_); }
    bool isText() const { return std::holds_alternative<std::string>(content_); }
    bool isList() const { return std::holds_alternative<List>(content_); }
    bool isMap() const { return std::holds_alternative<Map>(content_); }

    double asDouble(double otherwise = 0) const;
    int asInt(int otherwise = 0) const;
    bool asBool(bool otherwise = false) const;
    std::string asText() const;
    // Empty where the value is of another kind.
    const List& asList() const;
    const Map& asMap() const;
    // A member of a map; a null value where there is none.
    const Value& operator[](std::string_view key) const;

private:
    std::variant<std::monostate, bool, double, std::string, List, Map> content_;
};

} // namespace engine
